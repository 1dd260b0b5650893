import { expect, test } from 'vitest';
import { clasificar, formaDe, type Seccion, secciones, sumasPrincipales } from './tablero.secciones.ts';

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

test('no sum adds pesos to dollars, nor loses a cent', () => {
  const bancos = secciones.find(({ clave }) => clave === 'BancosSaldos') as Seccion;
  const cuentas = [
    { c3: 'PESOS', c4: 0.1 },
    { c3: 'DOLARES', c4: 50 },
    { c3: 'PESOS', c4: 0.2 },
  ];
  expect(sumasPrincipales(bancos, cuentas)).toEqual([
    ['PESOS', 0.3],
    ['DOLARES', 50],
  ]);
  const totales = (filas: typeof cuentas) => formaDe(bancos, filas).columnas.map(({ total }) => total);
  expect(totales(cuentas)).not.toContain('suma');
  expect(totales(cuentas.slice(0, 1))).toContain('suma');
});
