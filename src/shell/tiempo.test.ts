import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getMonday, restaFechas, secondsToTime, semanaISO, sumaFecha, tiempo } from './tiempo.ts';

beforeEach(() => vi.useFakeTimers({ now: new Date(2024, 1, 29, 23, 30) }));
afterEach(() => vi.useRealTimers());

test.each([
  ['29/12/2024', 52],
  ['30/12/2024', 1],
  ['01/01/2025', 1],
  ['31/12/2020', 53],
  ['03/01/2021', 53],
  ['04/01/2021', 1],
  ['01-01-2016', 53],
  ['1/3/2024', 9],
])('the ISO week of %s is %i', (fecha, semana) => expect(semanaISO(fecha)).toBe(semana));

test.each([
  ['28/02/2024', '01/03/2024', 2],
  ['28/02/2023', '01/03/2023', 1],
  ['10/01/2024', '01/01/2024', -9],
  ['30/03/2024', '01/04/2024', 2],
])('from %s to %s are %i days', (desde, hasta, dias) => expect(restaFechas(desde, hasta)).toBe(dias));

test('server times and durations', () => {
  expect([0, 3725, '3725', 90061, 360000].map(tiempo.hora)).toEqual([
    '00:00:00',
    '01:02:05',
    '01:02:05',
    '25:01:01',
    '100:00:00',
  ]);
  expect(secondsToTime(59)).toBe('00:00:59');
  expect(secondsToTime(91_800)).toBe('25:30:00');
});

test('date texts', () => {
  const cuando = new Date(2024, 2, 5, 9, 5, 7);
  expect(tiempo.fecha(cuando)).toBe('05/03/2024');
  expect([tiempo.horas(cuando), tiempo.horas(cuando, 2)]).toEqual(['09:05', '09:05:07']);
  expect(tiempo.momento(cuando)).toBe('05/03/2024 09:05');
  expect(['5/3/2024', '15/11/2024', '', 'Hoy'].map(tiempo.completa)).toEqual([
    '05/03/2024',
    '15/11/2024',
    '',
    'Hoy',
  ]);
  expect(tiempo.month(cuando)).toBe('marzo-2024');
  expect(tiempo.larga(cuando)).toBe('martes, 5 de marzo de 2024');
  expect(tiempo.reordenar('05/03/2024')).toBe('03/05/2024');
  expect(tiempo.dia_actual(new Date(2024, 2, 2))).toBe('sábado');
});

test('today and tomorrow go by the calendar, also over the end of February', () => {
  expect(tiempo.hoy(new Date(2024, 1, 29, 0, 1))).toBe(true);
  expect(tiempo.manana(new Date(2024, 2, 1, 23, 59))).toBe(true);
  expect(tiempo.manana(new Date(2024, 1, 29, 23, 59))).toBe(false);
});

test('a week begins on its Monday, and days are added across months and clock changes', () => {
  expect(['21/12/2026', '27/12/2026', '1/3/2026'].map(getMonday)).toEqual([
    '21/12/2026',
    '21/12/2026',
    '23/02/2026',
  ]);
  expect(sumaFecha(30, '31/01/2026')).toBe('02/03/2026');
});
