import { expect, test } from 'vitest';
import { arbolDe, escalaDe, plazoDe, type TareaGantt } from './gantt.reglas.ts';

const tarea = (id: number, padre?: number): TareaGantt => ({ id, padre, inicio: '', avance: 0 });

test('no task gets lost, whatever it says it is a part of', () => {
  const tareas = [tarea(5, 1), tarea(1), tarea(2, 99), tarea(3, 4), tarea(4, 3), tarea(6, 6), tarea(7, 5)];
  expect(arbolDe(tareas).map(({ tarea, nivel }) => [tarea.id, nivel])).toEqual([
    [1, 0],
    [5, 1],
    [7, 2],
    [2, 0],
    [3, 0],
    [4, 1],
    [6, 0],
  ]);
});

test.each<[string, Partial<TareaGantt>, [string, string] | undefined]>([
  ['hours, over the change of the clocks', { inicio: '30-03-2024', horas: 36 }, ['30T00', '31T12']],
  ['days, the last one included', { inicio: '05/03/2024', fin: '05/03/2024' }, ['05T00', '06T00']],
  ['an end before the start', { inicio: '05/03/2024', fin: '01/03/2024' }, ['05T00', '05T00']],
  ['an end that was never set', { inicio: '05/03/2024', fin: '00/00/0000' }, ['05T00', '05T00']],
  ['a start that was never set', { inicio: '00-00-0000', horas: 8 }, undefined],
  ['a start that is no date', { inicio: 'pronto' }, undefined],
  ['a mistyped year', { inicio: '05/03/0204', horas: 8 }, undefined],
  ['a mistyped year at its end', { inicio: '05/03/2024', fin: '05/03/2204' }, ['05T00', '05T00']],
])('a bar for %s', (_, partes, esperado) => {
  const plazo = plazoDe({ id: 1, inicio: '', avance: 0, ...partes });
  expect(plazo?.map((uno) => new Date(uno).toISOString().slice(8, 13))).toEqual(esperado);
});

test('the scale grows coarser with the time that it covers, and holds all of it', () => {
  const inicio = Date.UTC(2024, 1, 28);
  for (const [dias, chica] of [
    [1, '26'],
    [200, '26'],
    [1500, 'feb'],
    [20_000, '2024'],
  ] as const) {
    const fin = inicio + dias * 86_400_000;
    const { ancho, marcas, lugar } = escalaDe([[inicio, fin]]);
    expect(marcas.at(-1)?.[0]?.nombre).toBe(chica);
    expect(lugar(inicio)).toBeGreaterThanOrEqual(0);
    expect(lugar(fin)).toBeLessThanOrEqual(ancho);
    for (const linea of marcas)
      expect(linea.reduce((suma, marca) => suma + marca.ancho, 0)).toBeCloseTo(ancho);
  }
});
