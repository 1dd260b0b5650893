import type { Carpeta } from '../../platform/archivos.ts';
import { codificar } from '../../platform/red.ts';
import { unoMas } from '../escritura.ts';
import { dicenIgual, entero, type Fila, fecha, texto } from '../filas.ts';
import type { OpcionesDatos } from '../peticiones.ts';
import { type Sentencia, sentencia } from '../sentencia.ts';
import { pedirConSesion } from '../solicitud.ts';
import { tablasYek } from '../yek.acceso.ts';
import { formularioYek, leerTablaYek, servicioYek } from '../yek.ts';
import type { Adjunto } from './adjuntos.ts';
import { cajaCopia } from './copias.ts';
import { subirArchivo } from './subida.ts';

const columnas = {
  nombre: texto('nom_docum'),
  comentario: texto('comentarios'),
  bytes: entero('tamano'),
  fecha: fecha('fecha'),
  hora: entero('hora'),
  registro: texto('id_regis'),
  id: entero('id_archi_exter'),
};

/** A file that is attached to a record of the second server. */
export type Externo = Fila<typeof columnas>;

/** The files of a record. `tipo` is what the server calls its kind of record there. */
export const leerExternos = (
  registro: string,
  tipo: string,
  archivos = tablasYek().archivos,
  opciones?: OpcionesDatos,
): Promise<Externo[] | undefined> =>
  leerTablaYek(
    1,
    columnas,
    sentencia`FROM ${archivos} WHERE id_regis = ${registro} AND ID_tabla = ${tipo}`,
    opciones,
  );

/** The box that downloads such a file into a folder of this device and opens it there. One without a number has none. */
export const cajaExterno = (
  lugar: Carpeta,
  tipo: string,
  { id, nombre, registro }: Externo,
  opciones?: Parameters<typeof cajaCopia>[2],
): HTMLElement | undefined => {
  if (Number.isNaN(id)) return undefined;
  const ruta = `PortalV2/downl/${codificar(nombre)}`;
  const traer = (alAvanzar?: (hechos: number, total: number) => void) =>
    pedirConSesion(servicioYek(1, ruta, { id: registro, tab: tipo, ae: id }, 'ss'), {
      archivo: true,
      alAvanzar,
    });
  return cajaCopia(lugar, { clave: id, nombre, traer }, opciones);
};

const limite = 40 * 1024 * 1024;

/** Why the server would refuse a file, if it would. */
export const noCabeExterno = ({ size }: File): string | undefined =>
  size > limite ? 'Máximo archivos de 40Mb' : undefined;

export interface Destino {
  registro: string;
  /** Number of the table that the record is in. */
  tabla: number;
  /** Where the server lists its files. */
  lista: { tipo: string; archivos?: Sentencia };
  comentario: string;
  /** A picture has no name of its own and is stored under this one. */
  referencia?: string;
  /** When its form was begun. */
  formulario: number;
}

/** Attaches a file to a record. True only when the server has it; otherwise the user has been told. */
export function subirExterno(
  { nombre, contenido, forma }: Adjunto,
  { registro, tabla, lista: { tipo, archivos }, comentario, referencia = nombre, formulario }: Destino,
): Promise<boolean> {
  const esImagen = forma === 'imagen';
  const guardado = esImagen ? `${referencia}.png` : nombre;
  const contar = async (uno: { nombre: string; comentario: string }) =>
    (await leerExternos(registro, tipo, archivos, { callada: true }))?.filter(
      (otro) => otro.nombre === uno.nombre && dicenIgual(otro.comentario, uno.comentario),
    ).length;
  return subirArchivo(nombre, {
    ...formularioYek(1, '4DACTION/Web_GetFile_Gen/', {
      id_reg: registro,
      id_tab: String(tabla),
      ...(esImagen && { filename: guardado }),
      obs: comentario,
      // A picture goes as data without a name of its own: that stands in `filename`.
      archivo: esImagen ? new Blob([contenido], { type: contenido.type }) : contenido,
    }),
    registro: `archivo ${tabla} ${registro}`,
    formulario,
    contenido: JSON.stringify([guardado, comentario, contenido.size]),
    ...unoMas({ nombre: guardado, comentario }, contar),
  });
}
