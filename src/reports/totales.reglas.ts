import { sumar } from '../shell/numeros.ts';

interface ConValor {
  valor: number;
}

/** The sum of amounts, right to the cent. One that can't be read makes it unreadable. */
export const total = (unos: readonly ConValor[]): number => sumar(...unos.map(({ valor }) => valor));

export interface Totales {
  /** What the lines plan, what the expenses took, and both together. */
  lineas: number;
  gastos: number;
  gastado: number;
  /** What is left of the budget. */
  diferencia: number;
}

/** What was spent of a budget, once everything that it takes has come. */
export const totalesDe = ({ registro, lineas, gastos }: PartesPresupuesto): Totales | undefined =>
  registro && lineas && gastos ? totales(registro.valor, lineas, gastos) : undefined;

interface PartesPresupuesto {
  registro?: ConValor | null | undefined;
  lineas?: readonly ConValor[] | undefined;
  gastos?: readonly ConValor[] | undefined;
}

export function totales(
  presupuesto: number,
  lineas: readonly ConValor[],
  gastos: readonly ConValor[],
): Totales {
  const sumas = { lineas: total(lineas), gastos: total(gastos) };
  const gastado = sumar(sumas.lineas, sumas.gastos);
  return { ...sumas, gastado, diferencia: sumar(presupuesto, -gastado) };
}
