import { expect, test } from 'vitest';
import { leerImporte } from './gastos.reglas.ts';
import { gastado } from './graficos.reglas.ts';

test.each([
  ['1500.50', 1500.5],
  ['.5', 0.5],
  [' 80 ', 80],
  ['1,500.00', Number.NaN],
  ['12,5', 12.5],
  ['1,800', Number.NaN],
  ['2.000', Number.NaN],
  ['0.125', 0.125],
  ['-3', Number.NaN],
  ['1e3', Number.NaN],
  ['', Number.NaN],
])('the typed amount "%s" is %d', (texto, numero) => {
  expect(leerImporte(texto)).toBe(numero);
});

test('a week begins on Monday and a month on its first day, and cents add up', () => {
  // A Thursday.
  const hoy = new Date(2024, 7, 1);
  const gasto = (fecha: string, valor: number, categoria = 'TRA') => ({ fecha, valor, categoria });
  const gastos = [
    gasto('01/08/2024', 0.1),
    gasto('01/08/2024', 0.2),
    gasto('01/08/2024', Number.NaN, 'ALI'),
    gasto('31/07/2024', 7, 'HOS'),
    gasto('29/07/2024', 5, 'HOS'),
    gasto('28/07/2024', 100),
    gasto('02/08/2024', 100),
  ];
  expect(gastado(gastos, 'hoy', hoy)).toEqual(new Map([['TRA', 0.3]]));
  expect(gastado(gastos, 'semana', hoy)).toEqual(
    new Map([
      ['TRA', 0.3],
      ['HOS', 12],
    ]),
  );
  expect(gastado(gastos, 'mes', hoy)).toEqual(new Map([['TRA', 0.3]]));
});
