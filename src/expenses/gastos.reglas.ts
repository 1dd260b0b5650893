import type { Opcion } from '../shell/record/formulario.ts';

/**
 * A typed amount. It counts only as a whole: "1,500.00" would otherwise be 1. Some phones have no other sign for cents
 * than a comma. Before three digits a comma or a point may stand for thousands.
 */
export function leerImporte(texto: string): number {
  const escrito = texto.trim().replace(/^(\d*),(\d\d?)$/, '$1.$2');
  if (/^[1-9]\d{0,2}\.\d{3}$/.test(escrito)) return Number.NaN;
  return /^(\d+\.?\d*|\.\d+)$/.test(escrito) ? Number(escrito) : Number.NaN;
}

/** Said beside an amount that can't be taken. */
export const motivoImporte = 'Solo números, sin separar los miles: 1500.50';

export const formasPago: readonly Opcion[] = [
  ['CK', 'Cheque'],
  ['EF', 'Efectivo'],
  ['TC', 'Tarjeta de Crédito'],
  ['TD', 'Tarjeta de Débito'],
  ['TR', 'Transferencia'],
  ['OT', 'Otros'],
];

export const nombreForma = (codigo: string): string =>
  formasPago.find(([otro]) => otro === codigo)?.[1] ?? codigo;

/** Whether an expense belongs to a report. Its code begins so; the others are those of trip budgets. */
export const enInforme = ({ enlace }: { enlace: string }): boolean => enlace.startsWith('INF');
