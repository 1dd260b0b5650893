import { html, render, type TemplateResult } from 'lit-html';
import { alerta, dialogo, pedirTexto } from '../shell/dialogs/dialogos.ts';
import { teclearNumero } from '../shell/dialogs/modnumerico.ts';
import { elemento, porId } from '../shell/fragmento.ts';
import { leerConCamara } from '../shell/lector.ts';
import { campo, type Opcion } from '../shell/record/formulario.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { avisarPerdidos, avisarSinContar, lecturas } from './lecturas.ts';
import { CF_EnvioDetProducto, leerEstatus } from './modconteo.datos.ts';
import {
  buscarEntrada,
  codigoBodega,
  conteoDe,
  type Entrada,
  marcar,
  nuevasEntradas,
  type Producto,
  porPiezas,
  revisarConteo,
} from './modconteo.reglas.ts';
import { type Abierto, type Avance, vistaControl } from './modconteo.vistas.ts';

type Conteo = Abierta<Abierto>;

/** The serials, boxes or lots of one product of the open count. */
interface Control extends Avance {
  conteo: Conteo;
  /** The product's place in the count. */
  lugar: number;
}

const productoDe = (conteo: Conteo, lugar: number): Producto => conteo.estado.productos?.[lugar] as Producto;

const tramo = 50;

const ventana = crearVista<Control>('modconteocontrol', (una): TemplateResult => {
  const { conteo, lugar } = una.estado;
  return vistaControl(productoDe(conteo, lugar), una.estado, {
    mas: () => una.poner({ visibles: una.estado.visibles + tramo }),
    atras() {
      ventana.cerrar();
      avisarPerdidos(conteo.estado.porContar);
      conteo.poner({ abierto: undefined, porContar: [] });
    },
    reintentar: () => cargar(una),
    escanear: async () => {
      const codigo = await leerConCamara();
      if (codigo && una.visible()) leidos.leer(codigo);
    },
    check: (pos) => check(una, pos),
    teclear: () => teclear(conteo, lugar),
    status: (pos) => status(conteo, lugar, pos),
    add_observ: (pos) => add_observ(conteo, lugar, pos),
  });
});

function poner(conteo: Conteo, lugar: number, cambios: Partial<Producto>, resto?: Partial<Abierto>): void {
  conteo.poner({
    productos: conteo.estado.productos?.map((uno, n) => (n === lugar ? { ...uno, ...cambios } : uno)),
    ...resto,
  });
  ventana.actual()?.poner({});
}

/** Changes what the user has counted. */
const cambiar = (conteo: Conteo, lugar: number, cambios: Partial<Producto>): void =>
  poner(conteo, lugar, cambios, { cambiado: true });

/** Opens the serials, boxes or lots of a product. */
export async function windows_info(conteo: Conteo, lugar: number): Promise<void> {
  conteo.poner({ abierto: lugar });
  const una = ventana.abrir({ conteo, lugar, leido: false, visibles: tramo });
  await cargar(una);
}

async function cargar(una: Abierta<Control>): Promise<void> {
  const { conteo, lugar } = una.estado;
  const { codigo, entradas } = productoDe(conteo, lugar);
  if (!entradas) {
    const filas = await una.esperar(CF_EnvioDetProducto(codigo, codigoBodega(conteo.estado.conteo)));
    if (filas) poner(conteo, lugar, { entradas: nuevasEntradas(filas) });
  }
  una.poner({ leido: true });
  leidos.seguir();
}

/** What is read for the open product waits until its entries have come. */
export const leidos = lecturas<Abierto>(
  () => ventana.actual()?.estado.conteo,
  ({ productos, abierto = -1 }) => productos?.[abierto]?.entradas !== undefined,
  contar,
);

/** Finds what was read among the entries. */
function contar(conteo: Conteo, codigos: readonly string[]): void {
  const una = ventana.actual();
  if (!una) return;
  const { lugar } = una.estado;
  const producto = productoDe(conteo, lugar);
  if (!porPiezas(producto)) {
    avisarPerdidos(codigos, 'Este producto no se cuenta por códigos. Escribe la cantidad.');
    return;
  }
  let { entradas = [] } = producto;
  let leida: number | undefined;
  for (const codigo of codigos) {
    const hallada = buscarEntrada(producto.control, entradas, codigo);
    if (hallada) {
      leida = hallada.pos;
      entradas = marcar(entradas, leida, 'A');
    } else avisarSinContar(['Serie y/o Caja no encontrada', codigo]);
  }
  if (leida === undefined) return;
  const orden = entradas.findIndex(({ pos }) => pos === leida);
  una.poner({ leida, visibles: Math.max(una.estado.visibles, orden + tramo) });
  cambiar(conteo, lugar, { entradas });
  porId('modconteo_entradas')?.querySelector('.leida')?.scrollIntoView({ block: 'nearest' });
}

/** Marks an entry that the user has found himself. */
function check({ estado: { conteo, lugar } }: Abierta<Control>, pos: number): void {
  const { entradas = [] } = productoDe(conteo, lugar);
  cambiar(conteo, lugar, { entradas: marcar(entradas, pos, 'M') });
}

/** Asks how much there is of a product. */
export async function teclear(conteo: Conteo, lugar: number): Promise<void> {
  const producto = productoDe(conteo, lugar);
  const tecleado = await teclearNumero({
    inicio: conteoDe(producto) || 0,
    nombre: producto.nombre,
    modo: 'cont_fisico',
    revisar: (numero) => revisarConteo(productoDe(conteo, lugar), numero),
  });
  if (tecleado !== undefined) cambiar(conteo, lugar, { tecleado });
}

function cambiarEntrada(conteo: Conteo, lugar: number, pos: number, cambios: Partial<Entrada>): void {
  const { entradas } = productoDe(conteo, lugar);
  cambiar(conteo, lugar, {
    entradas: entradas?.map((una) => (una.pos === pos ? { ...una, ...cambios } : una)),
  });
}

/** Asks for a remark on a product, or on one of its entries. */
export async function add_observ(conteo: Conteo, lugar: number, pos?: number): Promise<void> {
  const producto = productoDe(conteo, lugar);
  const suya = pos === undefined ? producto : producto.entradas?.find((una) => una.pos === pos);
  const obs = await pedirTexto('Observaciones', { valor: suya?.obs ?? '', largo: true });
  if (obs === undefined) return;
  if (pos === undefined) cambiar(conteo, lugar, { obs });
  else cambiarEntrada(conteo, lugar, pos, { obs });
  await alerta('¡Comentario agregado correctamente!', 'OK', 'success');
}

/** The choices that the server gave last, by control. */
const estatus: Record<string, Opcion[]> = {};

/** "Ninguno" is a choice like the others, and none is made when the window opens. */
const ninguno: Opcion = ['ninguno', 'Ninguno'];

/** Lets the user say in what state a serial or box is. A choice counts at once. */
async function status(conteo: Conteo, lugar: number, pos: number): Promise<void> {
  const { control } = productoDe(conteo, lugar);
  let elegido = '';
  const caja = elemento(html`<div class="estatus"></div>`);
  const dibujar = () =>
    render(
      campo({
        id: 'modconteo_estatus',
        forma: 'lista',
        etiqueta: 'Estatus',
        valor: elegido,
        opciones: estatus[control] ?? [],
        escribir: changue_status,
      }),
      caja,
    );
  function changue_status(valor: string): void {
    elegido = valor;
    dibujar();
    cambiarEntrada(conteo, lugar, pos, { estatus: valor === ninguno[0] ? '' : valor });
  }
  async function cargar(): Promise<void> {
    const filas = await leerEstatus(control);
    if (filas?.length === 0) return alerta('No existen Estatus configurados', 'OK', 'warning');
    if (!filas) return;
    estatus[control] = [
      ninguno,
      ...filas.map(({ codigo, nombre }): Opcion => [codigo, nombre.toLowerCase()]),
    ];
    // The only one is the one that is meant.
    if (filas.length === 1) elegido ||= filas[0]?.codigo ?? '';
    dibujar();
  }
  dibujar();
  cargar();
  const respuesta = await dialogo(
    html`${caja}
      <div class="botones"><button value="">Cancelar</button><button value="si">Aceptar</button></div>`,
    'con-texto',
  );
  if (respuesta && elegido) changue_status(elegido);
}
