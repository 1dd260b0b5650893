import { expect, test } from 'vitest';
import { luz } from './cuotas.reglas.ts';

test.each([
  ['27/02/2024', 'roja'],
  ['28/02/2024', 'amarilla'],
  ['07/03/2024', 'amarilla'],
  ['08/03/2024', 'verde'],
])('on 28 February what is due on %s has the light "%s"', (vence, color) =>
  expect(luz(vence, '28/02/2024')).toBe(color),
);
