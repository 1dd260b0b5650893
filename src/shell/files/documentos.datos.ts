import { codificar, type Opciones, type Peticion } from '../../platform/red.ts';
import { entero, type Fila, texto } from '../filas.ts';
import { leerServicio, type OpcionesDatos, servicioKiv } from '../peticiones.ts';
import { pedirConSesion } from '../solicitud.ts';

/** Documents of products, of customers, of the user, and of no record. */
export type CategoriaDocumento = 'INVT_FICHA' | 'CLNT_FICHA' | 'USUARIOS' | 'Usuarios' | 'NO_RELACION';

const columnas = {
  id: entero('id'),
  /** The file's name as it was uploaded. */
  nombre: texto('nomb'),
  /** A small picture of it in base64, for pictures and when the list was asked for them. */
  miniatura: texto('mini'),
  /** When it was registered; the first ten characters are the day. */
  registrado: texto('fec'),
  bytes: entero('tama'),
  /** Whether it may be seen and downloaded in the system, and whether it's private: "true", "false", or not told. */
  visible: texto('web'),
  privado: texto('priv'),
  /** Code of its owner. */
  usuario: texto('user'),
  comentario: texto('comen'),
};

export type Documento = Fila<typeof columnas>;

interface FiltroDocumentos {
  /** The record they belong to: its code, "-" and the company. */
  vRegRel?: string;
  /** A part of their names. */
  vDocNom?: string;
  vOpc1?: 'mini';
}

export const GAD_Lista = (
  vDocCat: CategoriaDocumento,
  filtro: FiltroDocumentos,
  opciones?: OpcionesDatos,
): Promise<Documento[] | undefined> =>
  // Without a record the server sends the documents of all users, which takes its time.
  leerServicio('GAD_Lista', { vDocCat, ...filtro }, columnas, {
    ...(!filtro.vRegRel && { limite: 90_000 }),
    ...opciones,
  });

/** Address of the whole file in base64, to be shown on the page. */
export const direccionContenido = (vDocCat: CategoriaDocumento, vDocID: number): string =>
  servicioKiv('GAD_get', { vDocCat, vDocID, vOpc: 'full' });

/** The file in its answer, empty without one. */
export function leerContenido(respuesta: string): string {
  try {
    const { data } = JSON.parse(respuesta);
    return typeof data === 'string' ? data : '';
  } catch {
    return '';
  }
}

/** The file itself, to be kept on the device. It takes as long as it takes. */
export const GAD_get_bin = (
  { id, nombre }: Pick<Documento, 'id' | 'nombre'>,
  alAvanzar?: Opciones['alAvanzar'],
): Peticion =>
  pedirConSesion(servicioKiv(`GAD_get/${codificar(nombre)}`, { vDocID: id, vOpc: 'bin' }), {
    archivo: true,
    alAvanzar,
  });
