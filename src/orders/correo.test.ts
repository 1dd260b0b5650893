import { expect, test } from 'vitest';
import { ValidateEmail } from './correo.reglas.ts';

test.each([
  ['ana.maria-lopez@frutas-valle.com.ec', true],
  ['a@b.co', true],
  ['ana@frutas.info', false],
  ['ana lopez@frutas.ec', false],
  ['ana.frutas.ec', false],
  ['ana@frutas.ec.', false],
  ['ana..lopez@frutas.ec', false],
  ['peña@frutas.ec', false],
  ['', false],
])('%j can be mailed to: %s', (direccion, valida) => {
  expect(ValidateEmail(direccion)).toBe(valida);
});

test('an address is judged at once, however long it is', { timeout: 1000 }, () => {
  for (const larga of ['a'.repeat(60), `${'a.'.repeat(20_000)}@`]) expect(ValidateEmail(larga)).toBe(false);
});
