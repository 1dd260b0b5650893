import { expect, test } from 'vitest';
import {
  dias,
  fechas,
  lineaDeDuracion,
  meses,
  movimiento,
  porCalificacion,
  porCliente,
} from './graficos.reglas.ts';

test.each([
  [new Date(2026, 6, 31), '01/08/2025', '02/07/2026'],
  [new Date(2026, 11, 23), '01/01/2026', '24/11/2026'],
  [new Date(2024, 2, 1), '01/04/2023', '01/02/2024'],
])('on %s the windows begin on %s and on %s, as their charts do', (hoy, mes, dia) => {
  expect([fechas(2, hoy), fechas(3, hoy)]).toEqual([mes, dia]);
  const [primerMes, primerDia] = [meses(hoy)[0], dias(hoy)[0]];
  expect([primerMes?.mes, primerMes?.anio]).toEqual(mes.split('/').slice(1).map(Number));
  expect([primerDia?.dia, primerDia?.mes]).toEqual(dia.split('/').slice(0, 2).map(Number));
  expect(dias(hoy).at(-1)?.dia).toBe(hoy.getDate());
});

const cubos = [
  { anio: 2025, mes: 11, etiqueta: 'Nov 25' },
  { anio: 2025, mes: 12, etiqueta: 'Dic 25' },
  { anio: 2026, mes: 1, etiqueta: 'Ene 26' },
];
const en = (anio: number, mes: number, cuenta: number) => ({ anio, mes, cuenta });
const valores = (series: { nombre: string; valores: unknown[] }[]) =>
  Object.fromEntries(series.map(({ nombre, valores }) => [nombre, valores]));

test('what was open before is walked back from what is open now, also below zero', () => {
  const series = movimiento(cubos, [en(2026, 1, 9), en(2025, 12, 4)], [en(2026, 1, 2)], 6);
  expect(valores(series)).toEqual({ Cerrados: [0, 0, 2], Abiertos: [-5, -1, 6], Nuevos: [0, 4, 9] });
});

test('customers add up month by month, in whatever order their rows come', () => {
  const series = porCliente(cubos, [en(2026, 1, 50), en(2025, 11, 10)], 3, [
    en(2026, 1, 5),
    en(2025, 11, 1),
    en(0, 0, 9),
  ]);
  expect(valores(series)).toEqual({
    Clientes: [4, null, 9],
    Promedio: [2.5, null, 6],
    'Casos nuevos': [10, null, 50],
  });
});

test('only ratings from A to E count, with those of their customers who have no open case', () => {
  const una = (calificacion: string, cuenta: number) => ({ calificacion, cuenta });
  const { etiquetas, series } = porCalificacion(
    [una('', 40), una('B', 5), una('A', 7), una('AA', 1)],
    [una('A', 3), una('', 9)],
  );
  expect(etiquetas).toEqual(['B', 'A']);
  expect(valores(series)).toEqual({ 'Con casos': [null, 3], 'Sin casos': [5, 4] });
});

test('ten days for four cases are three for each, in the month in which they were closed', () => {
  const [{ anio, mes } = { anio: 0, mes: 0 }] = meses().slice(-2);
  const { nombre, valores } = lineaDeDuracion('', [{ anio, mes, cuenta: 4, dias: 10 }]);
  expect([nombre, ...valores.slice(-3)]).toEqual(['Sin área', null, 3, null]);
});
