import { pedir } from '../platform/red.ts';
import { sesionPerdida } from '../shell/caducidad.ts';
import { type Fila, real, rechazo, texto } from '../shell/filas.ts';
import { leerServicio, pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';

const empresa = () => ({ vCorpSolicitud: sesion.leer('id_emp_kiv') });
const sucursal = () => ({ ...empresa(), vSucSolicitud: sesion.leer('id_suc_kiv') });

const documento = {
  numero: texto('c1'),
  fecha: texto('c2'),
  sucursalOrigen: texto('c3'),
  bodegaOrigen: texto('c4'),
  sucursalDestino: texto('c5'),
  bodegaDestino: texto('c6'),
  memo: texto('c7'),
};

/** What another warehouse sends. Branches and warehouses are codes. */
export type Documento = Fila<typeof documento>;

export const ST_ListarDocs = (): Promise<Documento[] | undefined> =>
  leerServicio('ST_ListarDocs', sucursal(), documento);

const producto = {
  codigo: texto('c1'),
  nombre: texto('c2'),
  unidad: texto('c3'),
  /** What the document says that comes. */
  referencia: real('c4'),
  /** Number of the line on the server. */
  registro: texto('c5'),
  /** The code on its boxes, without the last digit. */
  alterno: texto('c6'),
};

export type Producto = Fila<typeof producto>;

/** The server's own work may take a while. */
const sinPrisa = { limite: 60_000 };

export const ST_EnvioProductoDoc = (vNumeroST: string): Promise<Producto[] | undefined> =>
  leerServicio('ST_EnvioProductoDoc', { ...empresa(), vNumeroST }, producto, sinPrisa);

/** The text that a service answers; nothing for an empty answer or a page of something on the way to the server. */
const leerTexto = (respuesta: string): string | undefined =>
  /^\s*(<|$)/.test(respuesta) ? undefined : (rechazo(respuesta) ?? respuesta);

/**
 * Sets the whole quantity of a line. The result is why the server refuses it, the empty text when it took it, and nothing
 * when no answer came.
 */
export async function ST_ManejoCantidad(
  vRecNum_ST: string,
  vCantidad_ST: string,
): Promise<string | undefined> {
  const lugar = servicioKiv('ST_ManejoCantidad', { ...sucursal(), vRecNum_ST, vCantidad_ST });
  const { estado, texto: respuesta } = await pedir(lugar, { limite: 15_000 }).desenlace;
  if (estado === 404) return 'El servidor KIV3 no esta actualizado.';
  if (estado !== 200 || sesionPerdida(respuesta)) return undefined;
  return respuesta.startsWith('Q=') ? '' : leerTexto(respuesta);
}

/** Without an answer nobody knows whether the server did it. */
const consejo = '\nEs posible que el servidor ya lo haya hecho: revisa la lista antes de repetirlo.';

/** Ends a document. The result is what the server says to it; nothing after the user has been told that it didn't. */
const terminar = (servicio: string, valores: Record<string, string>) =>
  pedirDatos(servicioKiv(servicio, { ...sucursal(), ...valores }), leerTexto, { ...sinPrisa, consejo });

export const ST_Confirmar = ({ numero, sucursalDestino }: Documento): Promise<string | undefined> =>
  terminar('ST_Confirmar', { vNumeroST: numero, vSucDestinoSolicitud: sucursalDestino });

export const ST_Anular = ({ numero }: Documento): Promise<string | undefined> =>
  terminar('ST_Anular', { vNumeroST: numero });
