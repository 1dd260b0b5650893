import './registros.css';
import { html } from 'lit-html';
import { Lock, LockOpen } from 'lucide';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { add_documents } from '../shell/files/externos.formulario.ts';
import { elemento, fragmento } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { enIndice, enListado, Listado } from '../shell/list/listado.ts';
import { conmutador } from '../shell/list/listado.vistas.ts';
import { pantalla } from '../shell/pantalla.ts';
import { type ClaveSesion, sesion } from '../shell/sesion.ts';
import { modoInterno } from '../shell/yek.ts';
import { add_coments } from './comentario.ts';
import { type ClaseDetalle, crearDetalle } from './detalle.ts';
import {
  type Filtro,
  leerComentarios,
  type Registro,
  sinEmpresas,
  type TablaComentarios,
} from './registros.datos.ts';
import { type ConNombre, filaIndice, filaListado } from './registros.vistas.ts';

/** What tells opportunities and prospects apart. */
export interface Clase<F extends ConNombre> extends Omit<ClaseDetalle<F>, 'comentarios' | 'archivos'> {
  titulo: string;
  marcador: string;
  /** Where this device remembers the look of the list, and whose records it holds. */
  claveAspecto: ClaveSesion;
  claveFiltro: ClaveSesion;
  /** Words for the open ones and the closed ones. */
  estados: [abiertos: string, cerrados: string];
  buscar(texto: string): Promise<Registro[] | undefined>;
  /** Stands above what was searched for. */
  sobreHalladas?(filas: Registro[]): unknown;
  /** Nothing when nobody knows which companies the user may see. */
  listar(filtro: Filtro): Promise<Registro[] | undefined> | undefined;
  comentarios: TablaComentarios;
  /** What the server calls its files, and the number of its table there and on a KIV3 server. */
  archivos: { tipo: string; externa: number; interna: number };
  /** After a file was sent, the next one begins with what was entered for it. */
  repiteEntradas?: boolean;
  alFallarEscaner?(motivo: string): void;
}

/** The page of one kind of the CRM's records: their list, and the detail of each with its comments and files. */
export function paginaRegistros<F extends ConNombre>(clase: Clase<F>): void {
  const { claveFiltro } = clase;
  let estatus: Filtro['estatus'] = 2;

  const candado = elemento(html`<button type="button" @click=${changemode}></button>`);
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
    titulo: clase.titulo,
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
    sobreFilas: (filas): unknown => listado.escrito && clase.sobreHalladas?.(filas),
    alTocar: ({ datos }) => detalles(datos),
  });

  async function listar(): Promise<Registro[] | undefined> {
    const pedidos = clase.listar({ soloPropios: sesion.leer(claveFiltro) === '1', estatus });
    if (!pedidos) {
      await alerta(sinEmpresas);
      return undefined;
    }
    // Records that somebody made to try the system out have this mark in their name.
    return (await pedidos)?.filter(({ nombre }) => !nombre.includes('*Prueba'));
  }

  const { comentarios, archivos } = clase;
  const detalles = crearDetalle(
    { ...clase, comentarios: (id) => leerComentarios(comentarios, id) },
    {
      comentar: (registro, recargar) => add_coments(comentarios, registro, recargar),
      adjuntar(registro, alCambiar) {
        const { repiteEntradas, alFallarEscaner } = clase;
        const tabla = archivos[modoInterno() ? 'interna' : 'externa'];
        const opciones = { conFotos: true, repiteEntradas, alFallarEscaner };
        const { id, nombre } = registro;
        add_documents({ registro: id, nombre, tabla, lista: archivos, alCambiar, ...opciones });
      },
    },
  );

  pantalla(html`${listado.vista}`, () => {});
}
