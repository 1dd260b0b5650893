import { expect, test } from 'vitest';
import { hayEspacio, journalSano } from './estatuskiv.reglas.ts';
import { etiquetaPrueba } from './impresoras.reglas.ts';

test('a disk without room and a journal that no backup took in are told', () => {
  expect(['', '60', '60.5'].map(hayEspacio)).toEqual([false, false, true]);
  expect(journalSano('50', '100')).toBe(true);
  expect(journalSano('50.1', '100')).toBe(false);
  expect(journalSano('50.1', '0')).toBe(true);
});

test('the test label carries the logo only where there is one', () => {
  expect(etiquetaPrueba('8', '')).toMatch(/^.CT~~CD.*\^PR8,7~SD8.*\^PQ1,0,1,Y\^XZ$/);
  expect(etiquetaPrueba('5', '4,4,1,:Z64:a*b:C0DE')).toMatch(
    /\^PR5,7.*\^PQ1,0,1,Y\^FO672,65\^GFA,4,4,1,:Z64:a\*b:C0DE\^XZ$/,
  );
});
