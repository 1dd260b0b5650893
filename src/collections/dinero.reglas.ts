import { importe, sumar } from '../shell/numeros.ts';
import { restaFechas } from '../shell/tiempo.ts';
import { type CodigoForma, esForma, formas } from './formas.ts';

/** What was collected in a form of payment. */
export interface Suma {
  forma: CodigoForma;
  nomb_pago: string;
  valor: number;
}

const orden: CodigoForma[] = ['EF', 'TC', 'TD', 'TR', 'CK', 'OT'];

interface Cobrado {
  nomb_pago: string;
  valor: string;
  fecha_cobro: string;
}

/** The money of some collections, the most first. */
function sumarPorForma(cobros: Pick<Cobrado, 'nomb_pago' | 'valor'>[]): Suma[] {
  const sumas = new Map(orden.map((forma) => [forma, 0]));
  for (const { nomb_pago, valor } of cobros)
    if (esForma(nomb_pago)) sumas.set(nomb_pago, sumar(sumas.get(nomb_pago) ?? 0, Number(valor) || 0));
  return [...sumas]
    .map(([forma, valor]) => ({ forma, nomb_pago: formas[forma].nombre, valor }))
    .sort((una, otra) => otra.valor - una.valor);
}

/** What was collected in a currency: money of several ones is never added up. */
export interface EnMoneda {
  /** Its name; empty where nothing was collected. */
  moneda: string;
  sumas: Suma[];
  total: number;
}

/**
 * The money of the days from the first to the last, both included, in each currency. Without any collection on the
 * device, nothing.
 */
export function sumarPorMoneda<C extends Cobrado>(
  cobros: C[],
  monedaDe: (cobro: C) => string,
  desde: string,
  hasta: string,
): EnMoneda[] {
  const monedas = new Map<string, C[]>();
  for (const cobro of cobros) {
    const { fecha_cobro } = cobro;
    if (restaFechas(desde, fecha_cobro) < 0 || restaFechas(fecha_cobro, hasta) < 0) continue;
    const moneda = monedaDe(cobro);
    monedas.set(moneda, [...(monedas.get(moneda) ?? []), cobro]);
  }
  if (cobros.length && !monedas.size) monedas.set('', []);
  return [...monedas].map(([moneda, suyos]) => {
    const sumas = sumarPorForma(suyos);
    return { moneda, sumas, total: sumar(...sumas.map(({ valor }) => valor)) };
  });
}

/** Whose money it is needs saying only where there is some of another currency. */
export const conMoneda = (valor: number, moneda: string, monedas: EnMoneda[]): string =>
  importe(valor, monedas.length > 1 ? moneda : '');
