import { sumar } from '../shell/numeros.ts';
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

/** The money of the days from the first to the last, both included, the most first. Without any collection, nothing. */
export function sumarPorForma(cobros: Cobrado[], desde: string, hasta: string): Suma[] {
  if (!cobros.length) return [];
  const sumas = new Map(orden.map((forma) => [forma, 0]));
  for (const { nomb_pago, valor, fecha_cobro } of cobros) {
    const enPeriodo = restaFechas(desde, fecha_cobro) >= 0 && restaFechas(fecha_cobro, hasta) >= 0;
    if (enPeriodo && esForma(nomb_pago))
      sumas.set(nomb_pago, sumar(sumas.get(nomb_pago) ?? 0, Number(valor) || 0));
  }
  return [...sumas]
    .map(([forma, valor]) => ({ forma, nomb_pago: formas[forma].nombre, valor }))
    .sort((una, otra) => otra.valor - una.valor);
}
