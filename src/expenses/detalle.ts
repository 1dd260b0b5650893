import { html, type TemplateResult } from 'lit-html';
import { LoaderCircle, Pencil } from 'lucide';
import { imagen, texto } from '../shell/filas.ts';
import { icono } from '../shell/iconos.ts';
import { type DetalleUsuario, fichaUsuario } from '../shell/list/moduser.datos.ts';
import { enLinea } from '../shell/listas.ts';
import { leerServicio } from '../shell/peticiones.ts';
import { cargarDetalle, type IdsPestanas, vistaDetalle } from '../shell/record/detalle.ts';
import { contarFotos, direccionFotoUnica, leerFotoUnica } from '../shell/record/fotos.datos.ts';
import { direccionFoto, esBase64 } from '../shell/record/imagenes.ts';
import { cargarRetrato, detenerRetrato } from '../shell/record/retrato.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { sesion } from '../shell/sesion.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import { lugarRecibo } from './gastos.datos.ts';
import type { Anexo } from './registros.vistas.ts';

/** A record on show, as far as the server has told it. */
export interface Registro<D> {
  codigo: string;
  /** It may be edited here. */
  edicion: boolean;
  pestana: number;
  /** Everything was asked for, and has come or won't. */
  leido: boolean;
  datos: Partial<D>;
  anexos?: Anexo[];
  /** The picture in base64 once it has come, empty without one. */
  foto: Promise<string>;
}

export interface AccionesRegistro {
  reintentar(): void;
  verFoto(): void;
}

/** Element ids of a detail. */
interface IdsDetalle extends IdsPestanas {
  vista: string;
  titulo: string;
  /** The box for the record's picture, where it's shown with its small ones. */
  foto?: string;
}

export interface DescripcionDetalle<D> {
  ids: IdsDetalle;
  titulo(uno: Registro<D>): string;
  /** The part that is the record itself. */
  propia: keyof D;
  /** What the record is made of. Each part is asked for by itself; nothing when it doesn't come. */
  leer: { [N in keyof D]: (codigo: string) => Promise<D[N] | undefined> };
  pestanas(uno: Abierta<Registro<D>>, acciones: AccionesRegistro): [titulo: string, pagina: TemplateResult][];
  /** What else the bar holds. */
  controles?(uno: Abierta<Registro<D>>): unknown;
  /** Changes the record, once everything that it takes has come. */
  editar?(uno: Abierta<Registro<D>>): void;
  editable?(datos: Partial<D>): boolean;
}

/** The only row of an answer; `null` when there is none. */
export const unica = async <F>(filas: Promise<F[] | undefined>): Promise<F | null | undefined> => {
  const leidas = await filas;
  return leidas && (leidas[0] ?? null);
};

/** Who is logged in, with his department; `null` for a user without one, or of another branch. */
export const leerUsuario = (): Promise<DetalleUsuario | null | undefined> =>
  unica(fichaUsuario(sesion.leer('id_kiv')));

export const nombreCompleto = (usuario: DetalleUsuario | null | undefined): string =>
  usuario ? enLinea(usuario.nombre, usuario.apellido) : '';

/** The small pictures of a record. */
export async function leerAnexos(codigo: string): Promise<Anexo[] | undefined> {
  const anexos = await leerServicio(
    'miniaturas',
    { vlista: referenciaDe(codigo), vCat: 'G', vTam: 100 },
    { texto: texto('c1'), foto: imagen('c2') },
    { callada: true },
  );
  return anexos?.filter(({ foto }) => foto && esBase64(foto));
}

interface Foto {
  titulo: string;
  foto?: string;
}

const vistaFoto = crearVista<Foto>('ver_imagen', ({ estado: { titulo, foto } }) => {
  const dibujo = foto ? html`<img alt="" src=${direccionFoto(foto)} />` : vacia('No se pudo cargar');
  return html`
    <section id="ver_imagen" class="vista" hidden>
      ${cabecera(titulo, { volver: () => vistaFoto.cerrar() })}
      <main class="contenido"><div class="foto-completa">${foto === undefined ? icono(LoaderCircle, 'girando') : dibujo}</div></main>
    </section>
  `;
});

/** A large picture takes its time, in which the user may go back. */
export async function verFoto(titulo: string, foto: Promise<string>): Promise<void> {
  const una = vistaFoto.abrir({ titulo });
  una.poner({ foto: await foto });
}

/** The detail of expenses, reports or budgets: each opening has its own record, over the view in sight. */
export function crearDetalle<D extends object>(descripcion: DescripcionDetalle<D>) {
  const { ids, titulo, propia, leer, pestanas, controles, editar, editable } = descripcion;

  const vista = crearVista<Registro<D>>(ids.vista, (uno) => {
    const { estado } = uno;
    return vistaDetalle({
      id: ids.vista,
      idTitulo: ids.titulo,
      titulo: titulo(estado),
      volver: cerrar,
      controles: html`<button class="simple" aria-label="Editar" ?hidden=${!estado.edicion || !editable?.(estado.datos)} @click=${() => editar?.(uno)}>
          ${icono(Pencil)}
        </button>
        ${controles?.(uno)}`,
      ids,
      pestana: estado.pestana,
      alElegir: (pestana) => uno.poner({ pestana }),
      pestanas: pestanas(uno, {
        reintentar: () => abrir(estado.codigo, estado.edicion),
        verFoto: () => verFoto(titulo(estado), estado.foto),
      }),
    });
  });

  async function cargarFoto(uno: Abierta<Registro<D>>, idFoto: string): Promise<string> {
    const lugar = lugarRecibo(uno.estado.codigo);
    detenerRetrato(idFoto);
    if (!(await contarFotos(lugar)) || uno !== vista.actual()) return '';
    return cargarRetrato(idFoto, direccionFotoUnica(lugar), leerFotoUnica);
  }

  async function cargarParte<N extends keyof D>(uno: Abierta<Registro<D>>, parte: N): Promise<unknown> {
    const leida = await leer[parte](uno.estado.codigo);
    if (leida !== undefined) uno.poner({ datos: { ...uno.estado.datos, [parte]: leida } });
    return leida;
  }

  async function abrir(codigo: string, edicion = false): Promise<void> {
    const foto = Promise.resolve('');
    const uno = vista.abrir({ codigo, edicion, pestana: 0, leido: false, datos: {}, foto });
    const demas = (Object.keys(leer) as (keyof D)[]).filter((parte) => parte !== propia);
    const partes = demas.map((parte) => cargarParte(uno, parte));
    if (ids.foto) {
      uno.poner({ foto: cargarFoto(uno, ids.foto) });
      partes.push(leerAnexos(codigo).then((anexos) => uno.poner({ anexos })));
    }
    await cargarDetalle(uno, cargarParte(uno, propia), ...partes);
  }

  function cerrar(): void {
    vista.cerrar();
    if (ids.foto) detenerRetrato(ids.foto);
  }

  return { abrir };
}
