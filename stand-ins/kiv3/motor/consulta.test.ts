/*
 * Checks how a raw query is decoded, whichever way the client wrote its letters, and how a value
 * is cut into fields.
 */
import { expect, test } from 'vitest';
import { leerCampos, leerConsulta } from './consulta.ts';

// A lone %F1 is not valid UTF-8 and falls back to windows-1252. Plus signs become blanks before
// decoding, so %2B survives as a plus.
test.each([
  ['UTF-8', 'v=Pe%C3%B1a%20%E2%82%AC', 'Peña €'],
  ['one byte for a letter', 'v=Pe%F1a', 'Peña'],
  ['the long form', 'v=%u20AC%20caf%E9', '€ café'],
  ['a blank as plus and a real plus', 'v=a+b%2Bc', 'a b+c'],
  ['a percent sign that starts no code', 'v=100%&x=1', '100%'],
  ['a wildcard', "v='%25ma%25'", "'%ma%'"],
  ['signs that end a value elsewhere', 'v=a%26b%23c=d', 'a&b#c=d'],
])('reads %s', (_, texto, esperado) => {
  expect(leerConsulta(texto).get('v')).toBe(esperado);
});

test('keeps both values of a name that comes twice', () => {
  expect(leerConsulta('vApp=full&vApp=1.0.0').getAll('vApp')).toEqual(['full', '1.0.0']);
});

test('cuts a value into its fields once it is decoded', () => {
  // The encoded bar in `d%7Ce` parts too, and the closing bar leaves an empty last field.
  expect(leerCampos('vSesion=1&vData=C1|a+b%2Bc|d%7Ce|Jos%E9%20%26%20Co|&vData2=[]', 'vData')).toEqual([
    'C1',
    'a b+c',
    'd',
    'e',
    'José & Co',
    '',
  ]);
});
