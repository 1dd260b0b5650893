import { expect, test } from 'vitest';
import { formaDe, puntosVisibles } from './panel.reglas.ts';

test.each([
  [11, 480, 10],
  [12, 480, 10],
  [10, 480, 10],
  [11, 600, 11],
  [35, 600, 30],
  [29, 600, 29],
  [35, 800, 35],
])('of %i points a screen of %i px shows %i', (puntos, ancho, visibles) => {
  expect(puntosVisibles(puntos, ancho)).toBe(visibles);
});

test('the first row decides the columns; one without a value has none, and those after it keep their own', () => {
  const filas = [
    { c1: 'Matriz', c2: undefined, c3: 12.5 },
    { c1: 'León', c2: 'x', c3: undefined },
  ];
  const { columnas } = formaDe(['Sucursal Asignada', 'Nota', 'Total Cobros'], filas);
  expect(columnas.map(({ titulo, minimo }) => [titulo, minimo])).toEqual([
    ['Sucursal Asignada', '119px'],
    ['Total Cobros', '112px'],
  ]);
  expect(filas.map((fila) => columnas[1]?.valor?.(fila))).toEqual([12.5, Number.NaN]);
});

test.each([
  ['PESOS', 'suma'],
  ['DOLARES', undefined],
])('pesos and %s have this total: %s', (c1, total) => {
  const { columnas } = formaDe(
    ['Moneda', 'Valor'],
    [
      { c1: 'PESOS', c2: 1 },
      { c1, c2: 2 },
    ],
  );
  expect(columnas[1]?.total).toBe(total);
});
