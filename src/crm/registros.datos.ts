import { alta } from '../shell/cambios.ts';
import { grabar } from '../shell/escritura.ts';
import { entero, type Fila, fecha, texto } from '../shell/filas.ts';
import { sinLimite } from '../shell/peticiones.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { tiempo } from '../shell/tiempo.ts';
import { deEmpresas, idUsuarioYek, propios, tablasYek, visibles } from '../shell/yek.acceso.ts';
import { leerTablaYek, tablasDe } from '../shell/yek.ts';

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

/** Said where records of other companies would show if everything was listed. */
export const sinEmpresas = 'No se pudo saber qué empresas puedes ver. Cierra la sesión y vuelve a entrar.';

/** The name that a code has in one of the server's lists; a record may have none. */
export async function nombreEn(
  codigo: string,
  columna: string,
  resto: Sentencia,
): Promise<string | undefined> {
  if (!codigo) return 'Ninguno';
  const filas = await leerTablaYek(1, { nombre: texto(columna) }, resto, sinLimite);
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

// Texts come after the date: a first one that begins with "Error:" would be taken for a refusal.
const columnas = ({ sql }: Sentencia, usuarios: Sentencia) => ({
  fecha: fecha(`${sql}.fecha`),
  asunto: texto(`${sql}.asunto`),
  texto: texto(`${sql}.observacion`),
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
    sinLimite,
  );
}

const columnasNuevo = {
  usuario: entero('usuario'),
  fecha: fecha('fecha'),
  asunto: texto('asunto'),
  texto: texto('observacion'),
  hora: entero('hora'),
};

/** Adds a comment of the user to a record. He, the minute and the words tell it from all others. */
export function guardarComentario(
  { comentarios, clave }: TablaComentarios,
  id: string,
  { asunto, texto: escrito, formulario }: Pick<Comentario, 'asunto' | 'texto'> & { formulario: number },
): Promise<boolean> {
  const ahora = new Date();
  return grabar({
    ...alta({
      servidor: tablasDe(1),
      tabla: comentarios,
      columnas: { registro: texto(clave.sql), ...columnasNuevo },
      valores: {
        registro: id,
        usuario: idUsuarioYek(),
        fecha: tiempo.fecha(ahora),
        asunto,
        texto: escrito,
        hora: tiempo.horas(ahora),
      },
      donde: sentencia`${clave} = ${id}`,
      unica: ['usuario', 'fecha', 'hora', 'asunto', 'texto'],
    }),
    contenido: JSON.stringify([asunto, escrito]),
    formulario,
  });
}
