import { expect, test } from 'vitest';
import { aceptada } from './empresa.reglas.ts';

test.each([
  ['OK', true],
  ['', true],
  ['[{"c1":1}]', true],
  ['[{"ERR":"Sin permiso"}]', false],
  ['[{"c1":-1,"c2":"Sin permiso"}]', false],
  ['ERR: Sin permiso', false],
  ['<!doctype html><p>Compra tu conexión</p>', false],
])('a server that answers %j to a binding has done it: %s', (respuesta, hecha) => {
  expect(aceptada(respuesta)).toBe(hecha);
});
