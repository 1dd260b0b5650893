import { expect, test } from 'vitest';
import { cajaLeida, esDeProducto, etiquetaGeneralLeida, etiquetaLeida } from './codigos.reglas.ts';

const propia = '01912345670001553202004410210000123045';

test.each([
  ['an own label', propia, '', 'GS1', '045'],
  ['the serial number of a supplier', '0191234567000155\x1d21X-77', '1', 'GS1', 'X-77'],
  ['a number filled up with zeros', '000000000000123456', '3', 'GS1', '123456'],
  ['a short one of the same supplier', '000123456789', '3', 'GS1', '000123456789'],
  ['the whole number', '0000000000000012345', '', 'ScanCaja', '12345'],
  ['four digits', '750123', '', 'descomp_cuatro', '0123'],
  ['fewer than four', '123', '', 'descomp_cuatro', '123'],
  ['a code of another kind', '7501234567893', '', 'GS1', ''],
  ['a label without a serial number', '0191234567000155', '', 'GS1', ''],
] as const)('%s', (_, codigo, plantilla, modo, caja) => {
  expect(cajaLeida(codigo, plantilla, modo)).toMatchObject({ caja });
});

test.each([
  ['of a piece', '7501234567893', true],
  ['of a carton', '17501234567890', true],
  ['a number with another last digit', '7501234567890', false],
  ['a box number filled up with zeros', '000123456784', false],
  ['an own label', propia, false],
])('the code of a product, %s', (_, codigo, suyo) => {
  expect(esDeProducto(codigo)).toBe(suyo);
});

test('an own label names its packing, its weight and its product', () => {
  expect(etiquetaLeida(propia)).toEqual({ packing: 123, caja: '045' });
  expect(etiquetaGeneralLeida(propia, '1234567')).toEqual({
    packing: 123,
    caja: '045',
    peso: '44.1',
    codigo: '00015',
  });
  expect(etiquetaGeneralLeida(propia, '7654321'), 'of another company').toBeUndefined();
});
