import { codificar, type Desenlace, type Opciones, type Peticion, pedir } from '../../platform/red.ts';
import { pedirDatos, pedirFilas, servicioKiv } from '../peticiones.ts';

/** Documents of products, of customers, of the user, and of no record. */
export type CategoriaDocumento = 'INVT_FICHA' | 'CLNT_FICHA' | 'USUARIOS' | 'Usuarios' | 'NO_RELACION';

export interface Documento {
  id: number;
  /** The file's name as it was uploaded. */
  nomb: string;
  /** A small picture of it in base64, for pictures and when the list was asked for them. */
  mini: string;
  /** Registered on; the first ten characters are the date. */
  fec: string;
  /** Size in bytes. */
  tama: number;
  /** May be seen in the server's own screens. */
  web: boolean;
  /** Code of its owner. */
  user: number;
  priv: boolean;
  comen: string;
}

export interface FiltroDocumentos {
  /** The record they belong to: its code, "-" and the company. */
  vRegRel?: string;
  /** A part of their names. */
  vDocNom?: string;
  vOpc1?: 'mini';
}

export const GAD_Lista = (
  vDocCat: CategoriaDocumento,
  filtro: FiltroDocumentos = {},
): Promise<Documento[] | undefined> =>
  pedirFilas<Documento>(servicioKiv('GAD_Lista', { vDocCat, ...filtro }));

/** The whole file in base64, to be shown on the page. */
export const GAD_get = (vDocCat: CategoriaDocumento, vDocID: number): Promise<string | undefined> =>
  pedirDatos(servicioKiv('GAD_get', { vDocCat, vDocID, vOpc: 'full' }), leerContenido);

function leerContenido(texto: string): string | undefined {
  try {
    const { data } = JSON.parse(texto);
    return typeof data === 'string' ? data : undefined;
  } catch {
    return undefined;
  }
}

/** The file itself, to be kept on the device. It takes as long as it takes. */
export const GAD_get_bin = (
  { id, nomb }: Pick<Documento, 'id' | 'nomb'>,
  alAvanzar?: Opciones['alAvanzar'],
): Peticion =>
  pedir(servicioKiv(`GAD_get/${codificar(nomb)}`, { vDocID: id, vOpc: 'bin' }), { archivo: true, alAvanzar });

/** The file in an answer. The server refuses with an answer too, and an empty file is none. */
export async function archivoDe(desenlace: Desenlace): Promise<Blob | undefined> {
  if (desenlace.fin !== 'respuesta' || desenlace.estado !== 200 || !desenlace.archivo?.size) return undefined;
  const principio = await desenlace.archivo.slice(0, 20).text();
  return /^\s*\[\s*\{\s*"ERR"/.test(principio) ? undefined : desenlace.archivo;
}
