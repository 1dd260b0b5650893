import { expect, test } from 'vitest';
import { formatearNumero } from './oportunidades.reglas.ts';

test.each([
  [1048576.25, '1.048.576,25'],
  [999, '999'],
  [-102400, '-102.400'],
  [-1024.5, '-1.024,5'],
  [0, '0'],
])('%d is written as %s', (valor, escrito) => {
  expect(formatearNumero(valor)).toBe(escrito);
});
