import type { Caja, Calidad, LugarCaja, TipoDoc } from './caja.datos.ts';

/** A box on the screen: its record, and the address that everything about it is sent to. */
export interface CajaCargada extends LugarCaja {
  registro: Caja;
}

/** The supplier's packing takes the place of the purchase order's; that of an inventory movement keeps its number. */
export const packingDe = (registro: Caja, tipo: TipoDoc, abierto: string): string =>
  tipo === 'MA' ? abierto : registro.packing;

/**
 * The record as its label tells it: under the numbers that the box was found by. Zeros that somebody typed before its
 * number, or that a supplier's code has there, would make another serial number of the same box.
 */
export const paraEtiqueta = ({ registro, caja, packing }: CajaCargada): Caja => ({
  ...registro,
  numero: Number(registro.numero) === Number(caja) ? registro.numero : caja,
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
