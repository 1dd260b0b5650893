import { expect, test } from 'vitest';
import { cajaDeCodigo, contenidoGS1, leerGS1, leerSerie } from './gs1.ts';

const leer = (codigo: string) => leerGS1(codigo)?.map(({ ai, contenido }) => [ai, contenido]);

test.each([
  [
    'a box label of our own',
    '0191234567000896320200441021000012300045',
    [
      ['01', '91234567000896'],
      ['3202', '44.1'],
      ['21', '000012300045'],
    ],
  ],
  ['the same with its kind before it', ']C10191234567000896', [['01', '91234567000896']]],
  [
    'a number of 13 digits at the end',
    '3102001250017501234567893',
    [
      ['3102', '12.5'],
      ['01', '7501234567893'],
    ],
  ],
  [
    'data of free length before others',
    '\x1d10L-7\x1d3705\x1d17260300',
    [
      ['10', 'L-7'],
      ['37', '05'],
      ['17', '03/2026'],
    ],
  ],
  ['a price in a currency', '3932840123457', [['3932', '1234.57']]],
  ['the code of a product', '7501234567893', undefined],
  ['a weight that breaks off', '32020044', undefined],
  ['a count that runs into the next element', '37052112345678', undefined],
  ['an element of no known kind behind a good one', '01912345670008966612', undefined],
  ['nothing', '', undefined],
])('%s', (_, codigo, elementos) => {
  expect(leer(codigo)).toEqual(elementos);
});

test('elements say what they are and what they count in', () => {
  expect(leerGS1('32020044103912840123')).toEqual([
    { ai: '3202', titulo: 'NET WEIGHT (lb)', contenido: '44.1', unidad: 'lb' },
    { ai: '3912', titulo: 'AMOUNT', contenido: '1.23', unidad: '840' },
  ]);
  expect(contenidoGS1(leerGS1('21A\x1d21B') ?? [], '21')).toBe('B');
});

test('the box number of a label keeps its zeros, that of a supplier only in a short code', () => {
  expect(leerSerie('0000123045')).toEqual({ packing: 123, caja: '045' });
  expect(leerSerie('0000123').caja).toBe('');
  expect(cajaDeCodigo('750123000000012345')).toBe('12345');
  expect(cajaDeCodigo('000000012345')).toBe('000000012345');
});
