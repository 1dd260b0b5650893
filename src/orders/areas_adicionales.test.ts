import { expect, test } from 'vitest';
import { leerNumero, seguir } from './areas_adicionales.reglas.ts';

test.each([
  ['', null],
  ['1,250.50', 1250.5],
  ['1.250,50', 1250.5],
  ['1,250', 1250],
  ['0,125', 0.125],
  ['7,5', 7.5],
  ['-2.5', -2.5],
  ['12,34.5', undefined],
  ['-', undefined],
])('reads the typed number %j', (escrito, numero) => {
  expect(leerNumero(escrito)).toBe(numero);
});

test.each([
  ['descuento', '10', 1234.5, { descuento: '10', precio: '1111.05' }],
  ['precio', '12', 10, { precio: '12', descuento: '-20.00' }],
  ['precio', '', 10, { precio: '', descuento: '' }],
  ['descuento', '.', 10, { descuento: '.', precio: '' }],
  ['precio', '5', 0, { precio: '5', descuento: '0.00' }],
] as const)('a change of the %s to "%s" at a price of %d', (campo, escrito, referencia, solicitud) => {
  expect(seguir(campo, escrito, referencia)).toEqual(solicitud);
});
