import { expect, test } from 'vitest';
import { normalizar } from '../platform/red.ts';
import { leerRanuras, versionMayor } from './login.reglas.ts';

test.each([
  ['OK|21 R5.2.1', '21'],
  ['OK|19.4.2', '19'],
  ['KIV3 OK|20|x', '20'],
  ['OK|', ''],
  ['OK', undefined],
  ['<html>|21', undefined],
])('a server that answers %j has version %j', (texto, version) => expect(versionMayor(texto)).toBe(version));

test.each([
  [' servidor:8080/ ', 'http://servidor:8080/'],
  ['https://servidor', 'https://servidor'],
])('the address %j is %j', (escrita, direccion) => expect(normalizar(escrita)).toBe(direccion));

test('a second-server slot needs user, password and an address', () => {
  const una = { usuario: 'ana', clave: 'x', ip: 'http://uno' };
  expect(leerRanuras('ana;x;http://uno;;;http://;')).toEqual([una, undefined]);
  expect(leerRanuras('ana;x;http://;ana;x;http://uno')).toEqual([undefined, una]);
  expect(leerRanuras('ana;x')).toEqual([undefined, undefined]);
});
