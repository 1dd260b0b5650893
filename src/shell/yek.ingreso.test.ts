import { expect, test } from 'vitest';
import { leerRanuras } from './yek.ingreso.ts';

test('a second-server slot needs user, password and an address', () => {
  const una = { usuario: 'ana', clave: 'x', ip: 'http://uno' };
  expect(leerRanuras('ana;x;http://uno;;;http://;')).toEqual([una, undefined]);
  expect(leerRanuras('ana;x;http://;ana;x;http://uno')).toEqual([undefined, una]);
  expect(leerRanuras('ana;x')).toEqual([undefined, undefined]);
});
