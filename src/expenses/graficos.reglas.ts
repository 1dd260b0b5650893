import { sumar } from '../shell/numeros.ts';
import { restaFechas, tiempo } from '../shell/tiempo.ts';
import type { Gasto } from './gastos.datos.ts';

/** How many days back a period began, today being 0. */
export const periodos = {
  hoy: (): number => 0,
  /** Weeks begin on Monday. */
  semana: (hoy: Date): number => (hoy.getDay() + 6) % 7,
  mes: (hoy: Date): number => hoy.getDate() - 1,
};

export type Periodo = keyof typeof periodos;

/** What was spent in a period until today, by category. Amounts that can't be read are left out. */
export function gastado(
  gastos: Pick<Gasto, 'categoria' | 'fecha' | 'valor'>[],
  periodo: Periodo,
  hoy: Date,
): Map<string, number> {
  const sumas = new Map<string, number>();
  for (const { categoria, fecha, valor } of gastos) {
    const hace = restaFechas(fecha, tiempo.fecha(hoy));
    if (hace >= 0 && hace <= periodos[periodo](hoy) && Number.isFinite(valor))
      sumas.set(categoria, sumar(sumas.get(categoria) ?? 0, valor));
  }
  return sumas;
}
