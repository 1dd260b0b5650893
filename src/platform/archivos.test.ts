import { expect, test } from 'vitest';
import { nombreSeguro } from './archivos.ts';

test.each([
  ['Disco Duro S.O  (500 GB).pdf', 'Disco Duro S.O  (500 GB).pdf'],
  ['../../otra/carpeta', '-.-otra-carpeta'],
  ['..', '-'],
  ['C:\\Ventas 01/2024?.xls', 'C--Ventas 01-2024-.xls'],
  ['un\u0000nombre\n\u202etxt.exe', 'un-nombre--txt.exe'],
  [' Total S.A..pdf ', 'Total S.A.pdf'],
  ['', '-'],
])('%j makes the file name %j', (texto, nombre) => {
  expect(nombreSeguro(texto)).toBe(nombre);
});
