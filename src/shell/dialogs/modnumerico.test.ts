import { expect, test } from 'vitest';
import { aceptable, pulsar } from './modnumerico.reglas.ts';

const teclear = (inicio: string, teclas: string, modo: string, intacto = false) =>
  teclas.split(' ').reduce((pantalla, tecla) => pulsar(pantalla, tecla, modo), { texto: inicio, intacto })
    .texto;

test.each([
  ['cont_fisico', '0', '5 2', '52'],
  ['cont_fisico', '0', '. 0 5', '0.05'],
  ['cont_fisico', '0', 'C . 5', '.5'],
  ['cont_fisico', '0', 'C . 0 5', '.05'],
  ['pedidos_sin_decimal', '0.00', '7 . 1', '71'],
  ['pedidos_sin_decimal', '10', '0', '100'],
  ['pedidos', '12', '3 . . 5', '123.5'],
  ['', '0', '5', '05'],
  ['cobros', '0.5', '-1', '0'],
  ['cobros', '2.5', '+1', '3.5'],
  ['cobros', '', '+1', '1'],
  ['cobros', '', '. +1', '1'],
  ['cobros', '4.35', '-1', '3.35'],
  ['cobros', '1234567', '+1', '1234568'],
])('mode "%s": %s and the keys %s give %s', (modo, inicio, teclas, resultado) => {
  expect(teclear(inicio, teclas, modo)).toBe(resultado);
});

test.each([
  ['', '1', '1 0', '10'],
  ['', '12.50', '. 3', '3'],
  ['', '1', '. 5', '1.5'],
  ['', '2', '+1 5', '35'],
  ['', '120', 'Backspace 7', '7'],
  ['cont_fisico', '0', '. 5', '0.5'],
  ['cont_fisico', '0.00', '. 2 5', '0.25'],
  ['cont_fisico', '12.50', '. 5', '0.5'],
  ['cont_fisico', '1', '. 5', '1.5'],
  ['pedidos_sin_decimal', '0.00', '. 5', '5'],
])('mode "%s": an untouched %s and the keys %s give %s', (modo, inicio, teclas, resultado) => {
  expect(teclear(inicio, teclas, modo, true)).toBe(resultado);
});

test('only a count may be zero or empty', () => {
  const textos = ['', '0', '.', '0.', '0.00', '.5', '12'];
  expect(textos.filter((texto) => aceptable(texto, 'pedidos_sin_decimal'))).toEqual(['.5', '12']);
  expect(textos.filter((texto) => aceptable(texto, ''))).toEqual(['.5', '12']);
  expect(textos.filter((texto) => aceptable(texto, 'cont_fisico'))).toEqual(textos);
});
