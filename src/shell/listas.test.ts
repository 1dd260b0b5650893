import { expect, test } from 'vitest';
import { boleanos, indiceDe, letra_posicion, searchJSON, sortJSON, tiene_letras } from './listas.ts';
import { cifra, divisas, importe, number_format, sumar, textoTamano, toFixedDown } from './numeros.ts';

test.each([
  [2468135.786, 2, '2,468,135.79'],
  ['3,750.5', 2, '3,750.50'],
  ['USD 1,200.00', 2, '1,200.00'],
  [-2500.5, 2, '2,500.50'],
  ['', 2, '0.00'],
  [null, 2, '0.00'],
  [5e-17, 2, '0.00'],
  [1.005, 2, '1.01'],
  [2.5, undefined, '3'],
  [7250, undefined, '7,250'],
  [Number.NaN, 2, '—'],
])('number_format(%j, %j) is %s', (cantidad, decimales, texto) =>
  expect(number_format(cantidad, decimales)).toBe(texto),
);

test.each([
  [2500.5, '2,500.50'],
  [-2500.567, '-2,500.57'],
  [-0.025, '-0.02'],
  [0, '0.00'],
  ['3141592.6', '3,141,592.60'],
  ['1,234.50', '—'],
  ['', '—'],
  [Number.NaN, '—'],
])('divisas(%j) is %s', (cantidad, texto) => expect(divisas(cantidad)).toBe(texto));

test('quantities are cut, not rounded, but for what four bytes or a difference took from them', () => {
  expect(
    [1.239, 12.567, 18987.839, 1.2, 5, 0.3 - 0.1 - 0.2, 0.00000015].map((n) => toFixedDown(n, 2)),
  ).toEqual([1.23, 12.56, 18987.83, 1.2, 5, 0, 0]);
  expect([17.6499996, 428.27 - 228.27].map((n) => toFixedDown(n, 2))).toEqual([17.65, 200]);
  expect([17.6499996185, 0.1000000015, 0.1 + 0.2].map(cifra)).toEqual(['17.65', '0.1', '0.3']);
  expect(sumar(27.9500007629, 18.7000007629)).toBe(46.65);
  // Money that looks like that keeps its cents: it would be 503.87.
  expect(sumar(9.11 * 55.309)).toBe(503.86499);
});

test('lists sort by the kind of their values and keep equal rows in order', () => {
  const de = (valores: (string | number)[]) => valores.map((c1, n) => ({ c1, n }));
  const claves = (lista: { c1: string | number }[]) => lista.map(({ c1 }) => c1);
  expect(claves(sortJSON(de(['10', '9', '2']), 'c1', 'ASC'))).toEqual(['10', '2', '9']);
  expect(claves(sortJSON(de([10, 9, 2]), 'c1', 'ASC'))).toEqual([2, 9, 10]);
  expect(sortJSON(de([1, 1, 2]), 'c1', 'DESC').map(({ n }) => n)).toEqual([2, 0, 1]);
  expect(claves(sortJSON(de([3, 1]), 'c1', 'otro'))).toEqual([3, 1]);
});

test('a row is found by exactly its value, and the first of several', () => {
  const filas = [
    { codigo: '1', n: 1 },
    { codigo: '1', n: 2 },
  ];
  expect(searchJSON(filas, 'codigo', '1')?.n).toBe(1);
  expect(searchJSON(filas, 'codigo', 1)).toBeNull();
});

test('the A-Z bar', () => {
  expect(['a', 'Z', 'ñ', '', null, '1', 'á', '#', ' '].map(tiene_letras)).toEqual([
    1, 1, 1, 1, 1, 0, 0, 0, 0,
  ]);
  expect(['A', 'Ñ', 'O', 'z', 'OTROS', '#'].map(letra_posicion)).toEqual([0, 14, 15, 26, 27, -1]);
  expect(['ñandú', 'Álvaro', '3M', '', 'zeta'].map(indiceDe)).toEqual(['Ñ', 'OTROS', 'OTROS', 'OTROS', 'Z']);
});

test('flags as servers write them', () => {
  expect(['true', true, 1, '1', 'false', '', 0].map(boleanos)).toEqual([
    'Sí',
    'Sí',
    'Sí',
    'Sí',
    'No',
    'No',
    'No',
  ]);
});

test('sizes are written in the largest unit that they reach', () => {
  const textos = [0, 1023, 1024, 1536, 1048575, 1048576, 5_000_000, Number.NaN].map(textoTamano);
  expect(textos).toEqual(['0 b', '1023 b', '1 Kb', '1.5 Kb', '1024 Kb', '1 Mb', '4.77 Mb', '—']);
});

test.each([
  [2000, '$ 2,000.00'],
  [1.005, '$ 1.01'],
  [-10.75, '$ -10.75'],
  [Number.NaN, '—'],
])('%d is written %s', (valor, texto) => {
  expect(importe(valor)).toBe(texto);
});
