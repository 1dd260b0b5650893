import { expect, test } from 'vitest';
import { totales } from './totales.reglas.ts';

const valores = (...unos: number[]) => unos.map((valor) => ({ valor }));

test.each([
  [200, [100, 50.5], [60.25], 210.75, -10.75],
  [0.3, [0.1], [0.2], 0.3, 0],
  [150, [], [], 0, 150],
  [150, [Number.NaN], [10], Number.NaN, Number.NaN],
])('of a budget of %d with lines of %j and expenses of %j, %d is spent and %d left', (...caso) => {
  const [presupuesto, lineas, gastos, gastado, diferencia] = caso;
  expect(totales(presupuesto, valores(...lineas), valores(...gastos))).toMatchObject({ gastado, diferencia });
});
