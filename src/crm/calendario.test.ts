import { expect, test } from 'vitest';
import {
  avanzar,
  diasEnVista,
  eventosDe,
  finMovido,
  horasDe,
  llenaDia,
  repartir,
} from './calendario.reglas.ts';

const evento = (texto: string, inicio: string, fin: string) => ({
  inicio: new Date(`2025-03-${inicio}`),
  fin: new Date(`2025-03-${fin}`),
  asunto: texto,
  relacion: '',
  texto: '',
});
const martes = new Date(2025, 2, 4);

test('events that overlap stand side by side, and the hours grow as far as they reach', () => {
  const eventos = [
    evento('larga', '04T08:00', '04T11:00'),
    evento('corta', '04T08:30', '04T08:40'),
    evento('después', '04T09:00', '04T10:00'),
    evento('sola', '04T11:00', '04T12:00'),
    evento('noche', '04T22:15', '05T01:00'),
  ];
  const bloques = repartir(eventosDe(eventos, martes), martes);
  expect(bloques.map(({ evento, columna, columnas }) => [evento.asunto, columna, columnas])).toEqual([
    ['larga', 0, 2],
    ['corta', 1, 2],
    ['después', 1, 2],
    ['sola', 0, 1],
    ['noche', 0, 1],
  ]);
  expect(horasDe(bloques)).toEqual([...Array.from({ length: 14 }, (_, n) => n + 7), 22, 23]);
});

test.each([
  ['until midnight', '03T22:00', '04T00:00', false, false],
  ['over midnight', '03T22:00', '04T00:30', true, false],
  ['a moment at midnight', '04T00:00', '04T00:00', true, false],
  ['the whole day', '04T00:00', '04T23:59', true, true],
  ['several days', '02T10:00', '06T10:00', true, true],
  ['without an end', '04T10:00', 'xx', true, false],
  ['without a beginning', 'xx', '04T10:00', false, false],
])('an event %s', (_, inicio, fin, aparece, entero) => {
  const uno = evento('', inicio, fin);
  expect([eventosDe([uno], martes).length === 1, llenaDia(uno, martes)]).toEqual([aparece, entero]);
});

test('an event that is moved lasts as long as before, also onto another day', () => {
  const antes = { dia: '28/03/2026', hora: '22:00' };
  const fin = { dia: '30/03/2026', hora: '09:30' };
  expect(finMovido(antes, { dia: '31/12/2026', hora: '23:00' }, fin)).toEqual({
    dia: '02/01/2027',
    hora: '10:30',
  });
  expect(finMovido(antes, { dia: '', hora: '23:00' }, fin)).toBeUndefined();
});

test('weeks begin on Monday, and a month later is never two', () => {
  const domingo = new Date(2025, 2, 30);
  expect(diasEnVista('Semana', domingo).map((dia) => dia.getDate())).toEqual([24, 25, 26, 27, 28, 29, 30]);
  expect(avanzar('Mes', new Date(2025, 0, 31), 1)).toEqual(new Date(2025, 1, 28));
  expect(diasEnVista('Mes', new Date(2024, 1, 9))).toHaveLength(29);
});
