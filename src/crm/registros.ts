import './registros.css';
import { html } from 'lit-html';
import { Lock, LockOpen } from 'lucide';
import { carpeta } from '../platform/archivos.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { cajaExterno, leerExternos } from '../shell/files/externos.ts';
import { elemento, fragmento } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { enIndice, enListado, Listado } from '../shell/list/listado.ts';
import { conmutador } from '../shell/list/listado.vistas.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { type ClaveSesion, sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { modoInterno } from '../shell/yek.ts';
import { add_documents } from './adjuntar.ts';
import { add_coments } from './comentario.ts';
import { type Filtro, leerComentarios, type Registro, type TablaComentarios } from './registros.datos.ts';
import { type ConNombre, type Detalle, filaIndice, filaListado, vistaRegistro } from './registros.vistas.ts';

/** What tells opportunities and prospects apart. */
export interface Clase<F extends ConNombre> {
  titulo: string;
  marcador: string;
  /** What the maker's usage log calls the page. */
  uso: string;
  /** Where this device remembers the look of the list, and whose records it holds. */
  claveAspecto: ClaveSesion;
  claveFiltro: ClaveSesion;
  /** Words for the open ones and the closed ones. */
  estados: [abiertos: string, cerrados: string];
  buscar(texto: string): Promise<Registro[] | undefined>;
  /** Nothing when nobody knows which companies the user may see. */
  listar(filtro: Filtro): Promise<Registro[] | undefined> | undefined;
  leer(id: string): Promise<F[] | undefined>;
  /** Asks what the codes of a record stand for. */
  nombres(ficha: F): Record<string, Promise<string | undefined> | string>;
  secciones(ficha: F, detalle: Detalle<F>): unknown;
  comentarios: TablaComentarios;
  /** What the server calls its files, and the number of its table there and on a KIV3 server. */
  archivos: { tipo: string; externa: number; interna: number };
  /** Folder of the copies on this device. They live no longer than a record is looked at. */
  carpeta: string;
  /** After a file was sent, the next one begins with what was entered for it. */
  repiteEntradas?: boolean;
  alFallarEscaner?(motivo: string): void;
}

/** The page of one kind of the CRM's records: their list, and the detail of each with its comments and files. */
export function paginaRegistros<F extends ConNombre>(clase: Clase<F>): void {
  const { titulo, claveFiltro } = clase;
  const copias = carpeta(clase.carpeta);
  let estatus: Filtro['estatus'] = 2;

  const candado = elemento(html`<button type="button" class="secundario" @click=${changemode}></button>`);
  function mostrarCandado(): void {
    candado.replaceChildren(
      fragmento(html`${icono(estatus === 2 ? Lock : LockOpen)}${clase.estados[estatus - 1]}`),
    );
  }
  function changemode(): void {
    estatus = estatus === 2 ? 1 : 2;
    mostrarCandado();
  }
  mostrarCandado();

  const listado = new Listado<Registro>({
    ids: {
      vista: 'modclibusq',
      buscador: 'modcrm_bus',
      cuenta: 'modcrm_num',
      lista: 'modcrm_lista',
      indices: 'modcrm_indices',
    },
    titulo,
    marcador: clase.marcador,
    aspectos: [enListado(filaListado), enIndice(filaIndice)],
    claveAspecto: clase.claveAspecto,
    filtro: html`<div class="filtro-registros">
      ${conmutador({
        id: 'modcrm_filtro',
        nombre: 'Filtrar',
        opciones: ['Mis Registros', 'Todos los Registros'],
        elegida: sesion.leer(claveFiltro) === '1' ? 0 : 1,
        alElegir: (cual) => sesion.escribir(claveFiltro, String(cual + 1)),
      })}
      ${candado}
    </div>`,
    nombre: ({ nombre }) => nombre,
    buscar: clase.buscar,
    listar,
    alTocar: ({ datos }) => detalles(datos),
  });

  async function listar(): Promise<Registro[] | undefined> {
    const pedidos = clase.listar({ soloPropios: sesion.leer(claveFiltro) === '1', estatus });
    if (!pedidos) {
      await alerta('No se pudo saber qué empresas puedes ver. Cierra la sesión y vuelve a entrar.');
      return undefined;
    }
    // Records that somebody made to try the system out have this mark in their name.
    return (await pedidos)?.filter(({ nombre }) => !nombre.includes('*Prueba'));
  }

  const detalle = crearVista<Detalle<F>>('modclidetal', (una) => {
    const { registro } = una.estado;
    const recargar = () => detalles(registro);
    const tabla = clase.archivos[modoInterno() ? 'interna' : 'externa'];
    return vistaRegistro(una.estado, {
      volver: () => detalle.cerrar(),
      reintentar: recargar,
      elegir: (pestana) => una.poner({ pestana }),
      comentar: () => add_coments(clase.comentarios, registro.id, recargar),
      adjuntar: () => add_documents({ registro: registro.id, tabla, alCambiar: recargar }, clase),
      secciones: (ficha) => clase.secciones(ficha, una.estado),
    });
  });

  async function detalles(registro: Registro): Promise<void> {
    copias.vaciar();
    const una = detalle.abrir({ registro, textos: {}, comentado: false, leido: false, pestana: 0 });
    await una.esperar(Promise.all([cargarFicha(una), cargarArchivos(una)]));
    una.poner({ leido: true });
  }

  /** Shows the record with its codes at once; what they stand for and its comments follow, each as it comes. */
  async function cargarFicha(una: Abierta<Detalle<F>>): Promise<void> {
    const fichas = await clase.leer(una.estado.registro.id);
    if (!fichas) return una.poner({ comentado: true });
    const [ficha = null] = fichas;
    una.poner({ ficha });
    if (!ficha) return una.poner({ comentarios: [] });
    for (const [nombre, pedido] of Object.entries(clase.nombres(ficha)))
      Promise.resolve(pedido).then((texto) =>
        una.poner({ textos: { ...una.estado.textos, [nombre]: texto } }),
      );
    leerComentarios(clase.comentarios, una.estado.registro.id).then((comentarios) =>
      una.poner({ comentarios, comentado: true }),
    );
  }

  async function cargarArchivos(una: Abierta<Detalle<F>>): Promise<void> {
    const { tipo } = clase.archivos;
    const externos = await leerExternos(una.estado.registro.id, tipo);
    const archivos = externos?.map((externo) => ({
      externo,
      caja: Number.isNaN(externo.id) ? undefined : cajaExterno(copias, tipo, externo, { eliminable: false }),
    }));
    una.poner({ archivos });
  }

  pantalla(html`${listado.vista}`, () => {
    modulos_reg_navegacion(clase.uso);
    monit_navegacion('');
    copias.vaciar();
    listado.abrirComo('pantalla', titulo);
  });
}
