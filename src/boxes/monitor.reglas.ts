import type { Caja, Calidad, LugarCaja, TipoDoc } from './caja.datos.ts';
import type { CajaLeida } from './codigos.reglas.ts';
import type { Etiqueta } from './impresion.ts';

/** How the line came to a box. */
export interface Lectura extends CajaLeida {
  /** What was read or typed. */
  leido: string;
  /** The user only wants to see it. */
  soloVer?: boolean;
}

/** A box that was read and isn't done with. */
export interface Faltante extends Lectura {
  /** What went wrong; empty while it's under way. */
  motivo: string;
  /** Its labels that aren't out, where one is. */
  etiquetas?: Etiqueta[];
  /** The server hasn't noted it. `rechazada`: it won't, unless it's asked to. */
  sinAnotar?: { lugar: LugarCaja; conEtiqueta: boolean; rechazada: boolean };
}

/** A box on the screen: its record, and the address that everything about it is sent to. */
export interface CajaCargada extends LugarCaja {
  registro: Caja;
  lectura: Lectura;
}

/** The packing numbers whose labels stand for boxes of the open one. */
interface Numeros {
  numeros: number[];
}

/** Whether a code stands for a box of the open packing. Only the company's own labels can say that it doesn't. */
export const esPropia = ({ numeros }: Numeros, { packing }: CajaLeida, registro?: Caja): boolean =>
  !packing || numeros.includes(packing) || packing === Number(registro?.packing);

/** Whether two numbers of one packing mean the same box. Some are filled up with zeros. */
export const mismaCaja = (una: string, otra: string): boolean => una === otra || Number(una) === Number(otra);

/** Whether two codes mean one box, or are the same where nobody knows a box for them. */
export function esMisma(abierto: Numeros, una: Lectura, otra: Lectura): boolean {
  if (!una.caja || !otra.caja) return una.leido === otra.leido;
  const mismoPacking = una.packing === otra.packing || (esPropia(abierto, una) && esPropia(abierto, otra));
  return mismoPacking && mismaCaja(una.caja, otra.caja);
}

/** The supplier's packing takes the place of the purchase order's; that of an inventory movement keeps its number. */
export const packingDe = (registro: Caja, tipo: TipoDoc, abierto: string): string =>
  tipo === 'MA' ? abierto : registro.packing;

/**
 * The record as its label tells it: under the numbers that the box was found by. Zeros that somebody typed before its
 * number, or that a supplier's code has there, would make another serial number of the same box.
 */
export const paraEtiqueta = ({
  registro,
  caja,
  packing,
}: Pick<CajaCargada, 'registro' | 'caja' | 'packing'>): Caja => ({
  ...registro,
  numero: mismaCaja(registro.numero, caja) ? registro.numero : caja,
  packing,
});

/** Whether the box's customer has a label of his own. */
export const conEtiquetaCliente = ({ cliente, modelo }: Caja): boolean =>
  cliente !== '' && /^[123]$/.test(modelo);

export const calidadDe = ({ calificacion, comentario, temperatura, pesoVerificado }: Caja): Calidad => ({
  calificacion,
  comentario,
  temperatura,
  pesoVerificado,
});

/** Whether something was written about the box that the server doesn't have. */
export const sinGuardar = (registro: Caja, calidad: Calidad): boolean =>
  JSON.stringify(calidadDe(registro)) !== JSON.stringify(calidad);

/** The boxes of a packing, each once, in the order of its products. */
export function cajasDe(masiva: string): string[] {
  const listas = masiva.split('*').filter((_, n) => n % 2);
  return [...new Set(listas.flatMap((lista) => lista.split(';')).filter(Boolean))];
}

export const productosDe = (masiva: string): number => (masiva.split('*').length - 1) / 2;
