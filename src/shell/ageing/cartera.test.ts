import { expect, test } from 'vitest';
import type { Cuota } from './cartera.datos.ts';
import { porDia, porMes, porSemana, sumarCuotas } from './cartera.reglas.ts';

const cuota = (vence: string, saldo: number, moneda = 'MN') => ({ vence, saldo, moneda }) as Cuota;

test('sums are whole cents, and a third currency is only counted', () => {
  const cuotas = [cuota('', 0.1), cuota('', 0.2), cuota('', -0.3), cuota('', 5, 'EU'), cuota('', 7, 'US')];
  expect(sumarCuotas(cuotas)).toEqual({
    cuotas: 5,
    MN: { total: 0, cuotas: 3 },
    US: { total: 7, cuotas: 1 },
  });
  expect(Object.is(sumarCuotas(cuotas).MN.total, 0)).toBe(true);
});

test('months of two years are two, and a leap month is asked for to its last day', () => {
  const meses = porMes([
    cuota('3/02/2027', 1),
    cuota('29/02/2028', 2),
    cuota('01/2/2028', 3, 'EU'),
    cuota('31/10/2028', 4),
    cuota('', 9),
  ]);
  expect(meses.map(({ nombre, desde, hasta, cuotas }) => [nombre, desde, hasta, cuotas])).toEqual([
    ['febrero-2027', '01/2/2027', '28/2/2027', 1],
    ['febrero-2028', '01/2/2028', '29/2/2028', 2],
    ['octubre-2028', '01/10/2028', '31/10/2028', 1],
    ['Sin fecha', undefined, undefined, 1],
  ]);
});

test('the next seven days are all there, across the end of a year', () => {
  const dias = porDia([cuota('28/12/2026', 1), cuota('1/1/2027', 2), cuota('04/01/2027', 4)], '28/12/2026');
  expect(dias.map(({ nombre }) => nombre)).toEqual([
    'Lunes 28',
    'Martes 29',
    'Miércoles 30',
    'Jueves 31',
    'Viernes 01',
    'Sábado 02',
    'Domingo 03',
  ]);
  expect(dias.map(({ cuotas }) => cuotas)).toEqual([1, 0, 0, 0, 1, 0, 0]);
});

test('four weeks end on their Sundays; what is older counts in the first, what is later in none', () => {
  const vencen = ['20/12/2026', '27/12/2026', '28/12/2026', '17/01/2027', '18/01/2027', ''];
  const semanas = porSemana(
    vencen.map((vence) => cuota(vence, 1)),
    '21/12/2026',
  );
  expect(semanas.map(({ cuotas }) => cuotas)).toEqual([2, 1, 0, 1]);
  expect(semanas[1]).toMatchObject({
    rotulo: ['Semana 2', '28 al 3'],
    desde: '28/12/2026',
    hasta: '03/01/2027',
  });
});
