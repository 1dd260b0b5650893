import { expect, test } from 'vitest';
import type { Caso } from './casos.datos.ts';
import { edad, ordenes, pares } from './casos.reglas.ts';

test.each([
  ['', '1 Minuto'],
  ['0', '1 Minuto'],
  ['0.03', '43 Minutos'],
  ['0.5', '12 Horas'],
  ['1', '1 Día'],
  ['2.9', '2 Días'],
  ['ayer', '—'],
])('a ticket that is %s days old shows "%s"', (dias, texto) => {
  expect(edad(dias)).toBe(texto);
});

test('numbers are ordered as numbers, and tickets of the same day keep their order', () => {
  const casos = [
    { id: '12', dias: '0.2', prioridad: '10' },
    { id: '3', dias: '0.7', prioridad: '9' },
    { id: '107', dias: '3.1', prioridad: '' },
  ] as Caso[];
  const ids = ordenes.map(([nombre, comparar]) => [nombre, [...casos].sort(comparar).map(({ id }) => id)]);
  expect(Object.fromEntries(ids)).toEqual({
    Nuevos: ['3', '12', '107'],
    'Prioridad Desc.': ['12', '3', '107'],
    'Prioridad Asc.': ['107', '3', '12'],
    'Días abierto Desc.': ['107', '12', '3'],
    'Días abierto Asc.': ['12', '3', '107'],
  });
});

test.each([
  ['4,7', 'Ana,Luis', ['Ana', 'Luis']],
  ['4,7', 'Ana,Luis, hijo', ['Ana', 'Luis, hijo']],
  // Whose name has the comma can't be told.
  ['4,7', 'Ana,Luis,hijo', []],
  ['4,7', 'Ana, tía,Luis,hijo', []],
  ['', '', []],
])('the ids %s and the names %s are paired, or not at all', (ids, nombres, leidos) => {
  expect(pares(ids, nombres)).toEqual(leidos.map((nombre, n) => [ids.split(',')[n], nombre]));
});
