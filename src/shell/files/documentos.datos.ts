import { codificar, type Opciones, type Peticion, pedir } from '../../platform/red.ts';
import { bandera, entero, type Fila, texto } from '../filas.ts';
import { leerServicio, pedirDatos, servicioKiv } from '../peticiones.ts';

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
  /** May be seen and downloaded in the system. */
  visible: bandera('web'),
  /** Code of its owner. */
  usuario: texto('user'),
  privado: bandera('priv'),
  comentario: texto('comen'),
};

export type Documento = Fila<typeof columnas>;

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
): Promise<Documento[] | undefined> => leerServicio('GAD_Lista', { vDocCat, ...filtro }, columnas);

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
  { id, nombre }: Pick<Documento, 'id' | 'nombre'>,
  alAvanzar?: Opciones['alAvanzar'],
): Peticion =>
  pedir(servicioKiv(`GAD_get/${codificar(nombre)}`, { vDocID: id, vOpc: 'bin' }), {
    archivo: true,
    alAvanzar,
  });
