/*
 * Checks the pure rules of the login: reading a server's version, completing its address and
 * turning the login's rows into named fields.
 */
import { expect, test } from 'vitest';
import { normalizar } from '../platform/red.ts';
import { leerLogin, versionMayor } from './login.reglas.ts';

// An empty version after the bar is still an answer, ''; without a bar, or without OK, there is
// none.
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
  ['Http://192.168.1.20', 'http://192.168.1.20'],
])('the address %j is %j', (escrita, direccion) => expect(normalizar(escrita)).toBe(direccion));

test('a row of the login means what its place says, also after rows that are none', () => {
  // Rows count by place, so null ones must keep theirs: the seventh is the empty `registro`, and
  // companies start at the eighth.
  const filas = [
    { c1: 1, c2: 'T1' },
    { c1: 7, c2: 'Ana' },
    null,
    {},
    { c2: 'V1,false,0,MON1=MN,MON2=US,0,Pesos,Dólares,' },
    { c1: '01', c2: '001' },
    null,
    { c1: '01', c2: 'Uno' },
    null,
    { c1: 2, c2: null },
  ];
  expect(leerLogin(JSON.stringify(filas))).toEqual({
    token: 'T1',
    codigo: '7',
    nombre: 'Ana',
    vendedor: 'V1',
    fechas: 'false',
    moneda: 'MN',
    nombreMoneda: 'pesos',
    registro: '',
    empresa: '01',
    sucursal: '001',
    empresas: [
      { codigo: '01', nombre: 'Uno' },
      { codigo: '2', nombre: '' },
    ],
  });
  // A refusal's code may come as text.
  expect(leerLogin('[{"c1":"-1","c2":"No"}]')).toEqual({ rechazo: 'No' });
  // An empty code counts as 0, not -1, so the token is accepted.
  expect(leerLogin('[{"c1":"","c2":"T1"}]')).toMatchObject({ token: 'T1' });
  expect(leerLogin('[{"c1":1}]')).toBeUndefined();
});
