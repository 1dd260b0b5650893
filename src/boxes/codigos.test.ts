import { expect, test } from 'vitest';
import { cajaLeida, etiquetaGeneralLeida, etiquetaLeida } from './codigos.reglas.ts';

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
