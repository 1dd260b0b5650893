import { html, nothing } from 'lit-html';
import { Save } from 'lucide';
import { conBorrador } from '../shell/borrador.ts';
import { confirmar } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { irA } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { type ConFaltas, campo, exigir, ligado, type Opcion } from '../shell/record/formulario.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { type CasoNuevo, guardarCaso, type Listas, leerDeProducto, leerListas } from './casonuevo.datos.ts';

interface Formulario extends CasoNuevo, ConFaltas {
  listas?: Listas;
  /** The lists have come, or won't. */
  leido: boolean;
  /** What the last product that the server told about has to choose from. */
  deProducto?: { producto: string; modulos: string; versiones: string };
}

type Nuevo = Abierta<Formulario>;

const vacio: CasoNuevo = {
  producto: '',
  modulo: '',
  version: '',
  release: '',
  tipo: '',
  prioridad: '',
  patron: '',
  so: '',
  asunto: '',
  descripcion: '',
  pasos: '',
};

/** The server knows an entry by its place. */
const porLugar = (nombres: string): Opcion[] =>
  nombres.split(',').map((nombre, n) => [String(n + 1), nombre]);

/** Modules and versions, once they are those of the chosen product. */
const propias = ({ producto, deProducto }: Formulario) =>
  deProducto?.producto === producto ? deProducto : undefined;

function campos(una: Nuevo, listas: Listas) {
  const lista = (nombre: keyof CasoNuevo, etiqueta: string, marcador: string, nombres?: string) =>
    campo({
      ...ligado(una, nombre),
      forma: 'lista',
      etiqueta,
      marcador: nombres === undefined ? una.estado.producto && 'Cargando...' : marcador,
      opciones: nombres === undefined ? [] : porLugar(nombres),
      ...(nombre === 'producto' && { escribir: (producto: string) => elegirProducto(una, producto) }),
      ...(nombres === undefined && { valor: '' }),
    });
  const parrafo = (nombre: keyof CasoNuevo, etiqueta: string) =>
    campo({ ...ligado(una, nombre), forma: 'parrafo', etiqueta, motivo: 'Falta' });
  const suyas = propias(una.estado);
  return html`
    <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
      ${lista('producto', 'Producto', 'Selecciona el producto', listas.productos)}
        ${lista('modulo', 'Módulo', 'Selecciona el módulo', suyas?.modulos)}
        ${lista('version', 'Versión', 'Selecciona la versión', suyas?.versiones)}
      ${campo({ ...ligado(una, 'release'), etiqueta: 'Release' })}
        ${lista('tipo', 'Tipo de caso', 'Selecciona el tipo', listas.tipos)}
        ${lista('prioridad', 'Prioridad', 'Selecciona la prioridad', listas.prioridades)}
      ${lista('patron', 'Patron de reproducción', 'Selecciona el patrón', listas.patrones)}
      ${campo({ ...ligado(una, 'so'), etiqueta: 'Sistema operativo' })} ${parrafo('asunto', 'Asunto')}
      ${parrafo('descripcion', 'Descripción')} ${parrafo('pasos', 'Pasos de reproducción')}
    </form>
  `;
}

const formulario = crearVista<Formulario>('casonuevo', (una) => {
  const { listas, leido } = una.estado;
  return html`
    <section id="casonuevo" class="vista" hidden>
      ${cabecera('Caso nuevo', {
        controles: html`<button class="simple" aria-label="Guardar" ?hidden=${!listas} @click=${() => grabarcaso(una)}>
          ${icono(Save)}
        </button>`,
      })}
      <div class="contenido">${listas ? campos(una, listas) : noCargado(leido, () => cargar(una))}</div>
    </section>
  `;
});

async function cargar(una: Nuevo): Promise<void> {
  una.poner({ leido: false });
  const listas = await una.esperar(leerListas());
  una.poner({ leido: true, ...(listas && { listas }) });
}

/** Asks what a product has to choose from. When nobody knows, the form goes back to the product before. */
async function elegirProducto(una: Nuevo, producto: string): Promise<void> {
  const { faltas, listas } = una.estado;
  una.poner({ producto, faltas: faltas?.filter((otra) => otra !== 'producto') });
  const leidas = await leerDeProducto(listas?.idsProductos.split(',')[Number(producto) - 1] ?? '');
  if (una.estado.producto !== producto) return;
  if (leidas) una.poner({ deProducto: { producto, ...leidas }, modulo: '', version: '' });
  else una.poner({ producto: una.estado.deProducto?.producto ?? '' });
}

async function grabarcaso(una: Nuevo): Promise<void> {
  const { producto, modulo, version, tipo, prioridad, patron, asunto, descripcion, pasos } = una.estado;
  const suyas = propias(una.estado);
  const completo = exigir(una, {
    producto,
    modulo: suyas && modulo,
    version: suyas && version,
    tipo,
    prioridad,
    patron,
    asunto: asunto.trim(),
    descripcion: descripcion.trim(),
    pasos: pasos.trim(),
  });
  if (!completo) return;
  if (!(await una.guardar(() => guardarCaso(una.estado)))) return;
  // Neither a late tap nor the way back sends it again.
  una.poner(vacio);
  irA('casos?_CASOS_ABIERTOS');
}

const recuperar = conBorrador<Partial<Formulario>>('caso-nuevo');

pantalla(html`${nothing}`, async () => {
  const una = formulario.abrir({ ...vacio, leido: false });
  modulos_reg_navegacion('yek_tiketNew');
  monit_navegacion('');
  cargar(una);
  const leer = () => {
    const { listas: _, leido: __, faltas: ___, ...escrito } = una.estado;
    const { release, so, asunto, descripcion, pasos } = escrito;
    return release || so || asunto || descripcion || pasos ? escrito : undefined;
  };
  const { soltar } = await recuperar({ registro: '', leer, poner: (escrito) => una.poner(escrito) });
  alSalir(async () => {
    if (!leer()) return true;
    if (!(await confirmar('Todavía no has guardado. ¿Quieres salir de todos modos?', 'Salir'))) return false;
    await soltar();
    return true;
  });
});
