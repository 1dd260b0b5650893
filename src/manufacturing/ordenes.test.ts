import { expect, test } from 'vitest';
import { avanceOrden, decimalToHex, plazoOrden } from './manu_gantt.reglas.ts';
import { diasDe, type Rango } from './ordenes.reglas.ts';

test.each<[Rango, Date, string[] | undefined]>([
  ['Todas', new Date(2024, 2, 5), undefined],
  ['Hoy', new Date(2024, 2, 5, 23, 59), ['5/3/2024', '5/3/2024']],
  ['Mañana', new Date(2024, 0, 31), ['1/2/2024', '1/2/2024']],
  ['Mañana', new Date(2024, 11, 31), ['1/1/2025', '1/1/2025']],
  ['Mes', new Date(2024, 1, 10), ['1/2/2024', '29/2/2024']],
])('%s on %s asks for its own days', (rango, hoy, dias) => {
  expect(diasDe(rango, hoy)).toEqual(dias);
});

test.each([
  ['15/03/2024', '01/04/2024', '15/03/2024', '01/04/2024'],
  ['03/15/24', '04/01/24', '15-03-2024', '01-04-2024'],
  ['03/15/24', '00/00/00', '', ''],
  ['15/03/2024', '04/01/24', '', ''],
  ['', '', '', ''],
])('an order from %s to %s', (desde, hasta, inicio, fin) => {
  expect(plazoOrden(desde, hasta)).toEqual({ inicio, fin });
});

test('an order that makes nothing is not begun, and colours keep their zeros', () => {
  expect([avanceOrden(1, 3), avanceOrden(5, 0), avanceOrden(0, 0), avanceOrden(Number.NaN, 4)]).toEqual([
    0.33, 0, 0, 0,
  ]);
  expect([255, 16711680, 0].map(decimalToHex)).toEqual(['#0000ff', '#ff0000', '#000000']);
});
