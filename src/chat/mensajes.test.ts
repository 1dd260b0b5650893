import { expect, test } from 'vitest';
import {
  type Estado,
  enlazar,
  leerMomento,
  nombreDia,
  type Saliente,
  sinMostrar,
  unir,
} from './mensajes.reglas.ts';

const a = (...partes: [number, number, number, number?, number?, number?]) => new Date(...partes).getTime();

test.each([
  ['04/03/2020 09:05', a(2020, 2, 4, 9, 5)],
  ['4-3-2020 23:59:58', a(2020, 2, 4, 23, 59, 58)],
  ['04/03/2020', Number.NaN],
  ['00/00/00 00:00', Number.NaN],
  ['', Number.NaN],
])('the moment of a message: %s', (fec, momento) => expect(leerMomento(fec)).toBe(momento));

test('days are named as people name them, also over the end of a year', () => {
  const hoy = new Date(2021, 0, 1, 0, 5);
  const dias = [a(2021, 0, 1), a(2020, 11, 31, 23, 59), a(2020, 2, 4, 12), a(2020, 11, 26)];
  expect(dias.map((dia) => nombreDia(dia, hoy))).toEqual([
    'Hoy',
    'Ayer',
    'miércoles, 4 de marzo de 2020',
    'sábado, 26 de diciembre de 2020',
  ]);
});

test('a message joins the one above it only from the same sender on the same day', () => {
  const globo = (propio: boolean, momento: number) => ({ propio, momento, texto: '' });
  const primero = globo(true, a(2020, 2, 4, 10));
  const casos = [
    globo(true, a(2020, 2, 4, 11)),
    globo(false, a(2020, 2, 4, 11)),
    globo(true, a(2020, 2, 5, 10)),
  ];
  expect(casos.map((uno) => enlazar(uno, primero))).toEqual([
    { dia: '', apegado: true },
    { dia: '', apegado: false },
    { dia: 'jueves, 5 de marzo de 2020', apegado: false },
  ]);
});

test('overlapping answers make one conversation, and messages of the same minute keep their order', () => {
  const uno = (ref: string, momento: number) => ({ ref, momento, texto: ref });
  const lista = unir([uno('1_2_1', 5), uno('2_1_2', 5)], [uno('2_1_2', 5), uno('1_2_3', 5), uno('2_1_0', 4)]);
  expect(lista.map(({ ref }) => ref)).toEqual(['2_1_0', '1_2_1', '2_1_2', '1_2_3']);
});

test('a text gives way to the server’s message that came after it, and one that was refused never does', () => {
  const salientes = (['pendiente', 'fallido', 'dudoso', 'enviando', 'enviado'] as Estado[]).map(
    (estado, clave): Saliente => ({ clave, para: 2, texto: 'Hola', momento: 0, estado, antes: ['1_2_z'] }),
  );
  const quedan = (...textos: [ref: string, texto: string][]) =>
    sinMostrar(
      salientes,
      textos.map(([ref, texto]) => ({ ref: `1_2_${ref}`, texto, momento: 0 })),
    ).map(({ estado }) => estado);
  expect(quedan(['a', 'Hola'])).toEqual(['pendiente', 'fallido', 'dudoso', 'enviando']);
  expect(quedan(['a', 'Hola'], ['x', 'Hola '], ['b', 'Hola'], ['c', 'Hola'])).toEqual([
    'pendiente',
    'fallido',
  ]);
  // An older one that says the same isn't this one.
  expect(quedan(['z', 'Hola'])).toEqual(['pendiente', 'fallido', 'dudoso', 'enviando', 'enviado']);
  // The server may have changed the text that it took.
  expect(quedan(['a', 'hola'])).toEqual(['pendiente', 'fallido', 'dudoso', 'enviando']);
});

test('a message stands for one text only, also when the conversation is read again', () => {
  const texto = (clave: number): Saliente => ({
    clave,
    para: 2,
    texto: 'Sí',
    momento: 0,
    estado: 'dudoso',
    antes: [],
  });
  const leido = [{ ref: '1_2_a', texto: 'Sí', momento: 0 }];
  const quedan = sinMostrar([texto(1), texto(2)], leido);
  expect(sinMostrar(quedan, leido)).toMatchObject([{ clave: 2 }]);
});
