import { sesionPerdida } from '../shell/caducidad.ts';
import { enMarcha, type Lector, puedeLlegarHasta, sinConexion } from '../shell/escritura.reglas.ts';
import { enviarCambio, grabar } from '../shell/escritura.ts';
import { type Fila, real, texto } from '../shell/filas.ts';
import { leerServicio, type OpcionesDatos, servicioKiv } from '../shell/peticiones.ts';
import { sesion } from '../shell/sesion.ts';
import type { Respuesta } from './cola.ts';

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

export const ST_ListarDocs = (opciones?: OpcionesDatos): Promise<Documento[] | undefined> =>
  leerServicio('ST_ListarDocs', sucursal(), documento, opciones);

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
  /** How much the server has of it from who had the document open before. */
  anterior: real('c7'),
};

export type Producto = Fila<typeof producto>;

/** The server's own work may take a while. */
const sinPrisa = { limite: 60_000 };

export const ST_EnvioProductoDoc = (
  vNumeroST: string,
  opciones?: OpcionesDatos,
): Promise<Producto[] | undefined> =>
  leerServicio('ST_EnvioProductoDoc', { ...empresa(), vNumeroST }, producto, { ...sinPrisa, ...opciones });

/** What a service says that speaks in bare words. */
const leerDicho =
  (hecho: (respuesta: string) => boolean): Lector =>
  (respuesta) => {
    if (hecho(respuesta)) return true;
    return /^\s*(<|[[{]|$)/.test(respuesta) ? undefined : respuesta;
  };

/** Sets the whole quantity of a line. */
export async function ST_ManejoCantidad(vRecNum_ST: string, vCantidad_ST: string): Promise<Respuesta> {
  const hasta = Date.now() + enMarcha;
  const { solicitud, ...fin } = await enviarCambio({
    lugar: servicioKiv('ST_ManejoCantidad', { ...sucursal(), vRecNum_ST, vCantidad_ST }),
    leer: leerDicho((respuesta) => respuesta.startsWith('Q=')),
  });
  if (fin.fin === 'guardado') return { motivo: '' };
  // A server that has answered is done with it.
  if (fin.fin === 'dudoso') return { hasta: fin.respondio ? 0 : puedeLlegarHasta(hasta, solicitud) };
  return sesionPerdida(solicitud.texto) || fin.motivo === sinConexion ? {} : { motivo: fin.motivo };
}

/** Whether the server has ended a document; nothing when it doesn't say. What has ended isn't listed any more. */
export const yaTerminado = async (numero: string, opciones?: OpcionesDatos): Promise<boolean | undefined> =>
  (await ST_ListarDocs(opciones))?.every((otro) => otro.numero !== numero);

/** Ends a document, once. True when the server has; otherwise the user has been told. */
const terminar = (
  servicio: 'ST_Confirmar' | 'ST_Anular',
  { numero }: Documento,
  hecho: string,
  valores = {},
): Promise<boolean> =>
  grabar({
    lugar: servicioKiv(servicio, { ...sucursal(), vNumeroST: numero, ...valores }),
    leer: leerDicho((respuesta) => respuesta === hecho),
    // A second one would be refused, as if the first had been.
    unaVez: true,
    // Whoever changes his mind waits until the server can't be at the other one any more.
    registro: `fin de ${numero}`,
    contenido: servicio,
    hace: servicio === 'ST_Anular' ? 'anular' : undefined,
    // One that ended before says nothing of this attempt.
    marcar: async () => ((await yaTerminado(numero, { callada: true })) ? undefined : numero),
    esta: (marca) => yaTerminado(marca, { callada: true }),
  });

export const ST_Confirmar = (documento: Documento, hecho: string): Promise<boolean> =>
  terminar('ST_Confirmar', documento, hecho, { vSucDestinoSolicitud: documento.sucursalDestino });

export const ST_Anular = (documento: Documento, hecho: string): Promise<boolean> =>
  terminar('ST_Anular', documento, hecho);
