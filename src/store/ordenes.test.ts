import { expect, test } from 'vitest';
import { ordenDe } from './ordenes.reglas.ts';

test.each([
  ['Siguiente imagen dos', 2],
  ['imagen 12', 1],
  ['ver imagen', undefined],
  ['CERRAR', 'cerrar'],
  ['ayuda cerrar', 'cerrar'],
  ['codig de barra', 'barras'],
  ['CÓDIGO de barras anterior', 'anterior'],
  ['Siguiente imag', 'siguiente'],
])('"%s" asks for %s', (frase, orden) => {
  expect(ordenDe(frase)).toBe(orden);
});
