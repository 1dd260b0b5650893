import { expect, test } from 'vitest';
import { nombreGuardado } from './captura.reglas.ts';

test.each([
  ['Recibo de luz', 'IMG.jpg', 'Recibo de luz.jpg'],
  ['recibo.JPG', 'IMG.jpg', 'recibo.JPG'],
  ['Acta 3.2', 'scan.pdf', 'Acta 3.2.pdf'],
  ['Notas', 'LEEME', 'Notas'],
])('“%s”, which came as %s, is stored as “%s”', (referencia, original, nombre) => {
  expect(nombreGuardado(referencia, original)).toBe(nombre);
});
