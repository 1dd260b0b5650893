import { entero, type Fila, fecha, texto } from '../shell/filas.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { tiempo } from '../shell/tiempo.ts';
import { deEmpresas, diaYek, idUsuarioYek, propios, tablasYek, visibles } from '../shell/yek.acceso.ts';
import { dicenIgual, leerTablaYek, modificarYek } from '../shell/yek.ts';

/** What a list shows of a prospect, or of an opportunity under the name of its prospect. */
export interface Registro {
  id: string;
  nombre: string;
  registrado: string;
}

/** Which records a list of everything holds. */
export interface Filtro {
  /** Only those that were given to the user. */
  soloPropios: boolean;
  /** 1 open, 2 closed. */
  estatus: 1 | 2;
}

/** A whole list takes its time: it may come for as long as something moves. */
export const sinLimite = { limite: 0 };

/** Said where records of other companies would show if everything was listed. */
export const sinEmpresas = 'No se pudo saber qué empresas puedes ver. Cierra la sesión y vuelve a entrar.';

/** The name that a code has in one of the server's lists; a record may have none. */
export async function nombreEn(
  codigo: string,
  columna: string,
  resto: Sentencia,
): Promise<string | undefined> {
  if (!codigo) return 'Ninguno';
  const filas = await leerTablaYek(1, { nombre: texto(columna) }, resto);
  return filas && (filas[0]?.nombre ?? '');
}

/**
 * The condition for a list of everything in a table. Nothing when nobody knows which companies the user may see; then
 * nothing may be asked.
 */
export function condicionListado(tabla: Sentencia, { soloPropios, estatus }: Filtro): Sentencia | undefined {
  const empresas = deEmpresas(tabla);
  const alcance = soloPropios ? propios(tabla) : visibles(tabla);
  return (
    empresas &&
    sentencia`${empresas} AND ${tabla}.estatus = ${estatus === 1 ? sentencia`1` : sentencia`2`} AND ${alcance}
      AND ${tabla}.maduracion = false`
  );
}

/** Where the comments of a kind of record are kept, and the column that names the record there. */
export interface TablaComentarios {
  comentarios: Sentencia;
  clave: Sentencia;
}

const columnas = ({ sql }: Sentencia, usuarios: Sentencia) => ({
  asunto: texto(`${sql}.asunto`),
  texto: texto(`${sql}.observacion`),
  fecha: fecha(`${sql}.fecha`),
  hora: entero(`${sql}.hora`),
  nombres: texto(`${usuarios.sql}.nombres`),
  apellidos: texto(`${usuarios.sql}.apellidos`),
});

export type Comentario = Fila<ReturnType<typeof columnas>>;

export function leerComentarios(
  { comentarios, clave }: TablaComentarios,
  id: string,
  usuarios = tablasYek().usuarios,
): Promise<Comentario[] | undefined> {
  return leerTablaYek(
    1,
    columnas(comentarios, usuarios),
    sentencia`FROM ${comentarios}, ${usuarios}
      WHERE ${comentarios}.${clave} = ${id} AND ${comentarios}.usuario = ${usuarios}.id_usuario`,
  );
}

/** A comment of the user as it goes out. */
interface Nuevo extends Pick<Comentario, 'fecha' | 'asunto' | 'texto'> {
  hora: string;
}

/** Adds a comment of the user to a record. */
export const guardarComentario = (
  { comentarios, clave }: TablaComentarios,
  id: string,
  { fecha, asunto, texto, hora }: Nuevo,
): Promise<boolean> =>
  modificarYek(
    1,
    sentencia`INSERT INTO ${comentarios} (${clave}, usuario, fecha, asunto, observacion, hora)
      VALUES (${id}, ${idUsuarioYek()}, ${fecha}, ${asunto}, ${texto}, ${hora})`,
  );

/** Whether a record has such a comment; nothing after the user has been told why nobody knows. */
export async function hayComentario(
  tabla: TablaComentarios,
  id: string,
  { fecha, asunto, texto, hora }: Nuevo,
): Promise<boolean | undefined> {
  const cuando = `${fecha.split('/').reverse().join('-')} ${hora}`;
  const filas = await leerComentarios(tabla, id);
  return filas?.some(
    (uno) =>
      `${diaYek(uno.fecha)} ${tiempo.hora(uno.hora)}`.startsWith(cuando) &&
      dicenIgual(uno.asunto, asunto) &&
      dicenIgual(uno.texto, texto),
  );
}
