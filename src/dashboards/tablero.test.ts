import { expect, test } from 'vitest';
import { clasificar } from './tablero.secciones.ts';

const filas = [30, Number.NaN, 9, 120].map((c8) => ({ c8 }));

test.each([
  ['DESC', '100', [120, 30, 9, Number.NaN]],
  ['ASC', '2', [9, 30]],
  ['asc', '100', [30, Number.NaN, 9, 120]],
  ['DESC', '500', [120, 30, 9, Number.NaN]],
  ['DESC', '0', []],
  ['DESC', '-3', []],
  ['DESC', 'cinco', []],
])('ranks %s, of which %s show', (orden, numero, esperadas) => {
  expect(clasificar(filas, 'c8', { orden, numero }).map(({ c8 }) => c8)).toEqual(esperadas);
});
