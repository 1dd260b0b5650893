import type { Fila } from '../shell/filas.ts';
import { number_format, redondear, sumar } from '../shell/numeros.ts';
import type { columnasCuota } from './formulario.datos.ts';

/** An open instalment of a customer, as the server tells it. */
export type Cuota = Fila<typeof columnasCuota>;

/** An open instalment in a collection, with what is paid of it. */
export interface Factura extends Cuota {
  /** Its place in the list. */
  num: number;
  /** Name of the currency that its amounts are shown in. */
  moneda: string;
  /** What is paid: a text with two decimals, or the whole balance as the server told it. */
  cantidad: number | string;
  /** What is left to pay then. */
  saldo: string;
}

const centavos = (importe: number | string) => Number(redondear(Number(importe), 2));

/** An instalment of which so much is paid. */
export const conCantidad = <F extends Cuota>(factura: F, cantidad: number | string) => ({
  ...factura,
  cantidad,
  saldo: number_format(Math.max(0, sumar(factura.deuda, -centavos(cantidad))), 2),
});

/** What an amount pays of an instalment: all of it, but no more than is owed, which may have more decimals than are shown. */
export const porElTotal = ({ deuda }: Cuota, valor: string): number | string =>
  centavos(valor) <= deuda ? redondear(Number(valor), 2) : deuda;

export const pagadas = (facturas: Factura[]): Factura[] =>
  facturas.filter(({ cantidad }) => Number(cantidad) > 0);

export const totalAplicado = (facturas: Factura[]): number =>
  centavos(sumar(...facturas.map(({ cantidad }) => Number(cantidad))));

/** What of the collected amount is still to be applied; negative when too much was. */
export const diferencia = (valor: string, facturas: Factura[]): number =>
  centavos(centavos(valor) - totalAplicado(facturas));

/** Instalments as they are owed now, with what was to be paid of them before. */
export function conPagos(cuotas: Cuota[], antes: Factura[]) {
  const pagos = pagadas(antes);
  return cuotas.map((cuota) => {
    const n = pagos.findIndex(
      ({ referencia, vence }) => referencia === cuota.referencia && vence === cuota.vence,
    );
    // An invoice may have two of the same day.
    const [suya] = n < 0 ? [] : pagos.splice(n, 1);
    return conCantidad(cuota, suya ? porElTotal(cuota, String(suya.cantidad)) : 0);
  });
}

type Deuda = Pick<Cuota, 'referencia' | 'deuda'>;

/**
 * Whether the server booked a collection, as what the customer owed before and owes now tells; nothing when it doesn't:
 * where more was paid than this, there is other money, with this one or without it.
 */
export function cobrado(
  pagadas: Pick<Factura, 'referencia' | 'cantidad'>[],
  antes: Deuda[],
  ahora: Deuda[],
): boolean | undefined {
  const sobra = pagadas.map(({ referencia }) => {
    // All instalments of an invoice bear its number.
    const deEsta = (una: { referencia: string }) => una.referencia === referencia;
    const debe = (cuotas: Deuda[]) => sumar(...cuotas.filter(deEsta).map(({ deuda }) => deuda));
    const pagado = sumar(...pagadas.filter(deEsta).map(({ cantidad }) => Number(cantidad)));
    return centavos(debe(antes) - debe(ahora) - pagado);
  });
  if (sobra.some((una) => una < 0)) return false;
  return sobra.every((una) => una === 0) || undefined;
}
