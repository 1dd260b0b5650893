import { expect, test } from 'vitest';
import { luz } from './cuotas.reglas.ts';

test.each([
  ['27/02/2024', 'Vencida'],
  ['28/02/2024', 'Vence pronto'],
  ['07/03/2024', 'Vence pronto'],
  ['08/03/2024', 'Al día'],
  ['', undefined],
])('on 28 February what is due on "%s" is "%s"', (vence, estado) =>
  expect(luz(vence, '28/02/2024')?.[1]).toBe(estado),
);
