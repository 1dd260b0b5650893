import { expect, test } from 'vitest';
import { arbolZonas } from '../shell/record/zonas.ts';
import { leerRanuras, normalizar, versionMayor } from './login.reglas.ts';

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

test('zones whose country or state has no row of its own are kept, without a name', () => {
  const zona = (c1: string, c2: string, ...codigos: string[]) => {
    const [c3 = '', c4 = '', c5 = ''] = codigos;
    return { c1, c2, c3, c4, c5 };
  };
  expect(
    arbolZonas([
      zona('Viejo', 'PAIS', 'MX'),
      zona('México', 'País', 'MX'),
      zona('Jalisco', 'ESTAD', 'MX', 'JAL'),
      zona('Zapopan', 'CIUDA', 'MX', 'JAL', 'ZAP'),
      zona('Quito', 'CIUDA', 'EC', 'P', 'UIO'),
      zona('Centro', 'SECTO', 'MX', 'JAL', 'ZAP'),
    ]),
  ).toEqual({
    MX: { nombre: 'México', JAL: { nombre: 'Jalisco', ZAP: { nombre: 'Zapopan' } } },
    EC: { P: { UIO: { nombre: 'Quito' } } },
  });
});
