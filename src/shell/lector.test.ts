import { expect, test } from 'vitest';
import { Rafaga } from './lector.reglas.ts';

/** Types signs so many milliseconds apart, and gives what a pause finds. */
function teclear(texto: string, intervalo: number, rafaga = new Rafaga(4), desde = 0) {
  [...texto].forEach((signo, n) => {
    rafaga.agregar(signo, desde + n * intervalo);
  });
  return rafaga.terminar();
}

test.each([
  ['a reader', '0112345678901231', 8, '0112345678901231'],
  ['a slow reader with blanks in its code', 'AB 1234', 45, 'AB 1234'],
  ['quick fingers', 'arroz', 80, undefined],
  ['a short burst of fingers', 'que', 30, undefined],
])('what %s types', (_, texto, intervalo, leido) => {
  expect(teclear(texto, intervalo)).toBe(leido);
});

test('a code begins after the pause, not with what was typed before it', () => {
  const rafaga = new Rafaga(3);
  rafaga.agregar('x', 0);
  expect(teclear('750', 5, rafaga, 400)).toBe('750');
  expect(teclear('751', 5, rafaga, 600)).toBe('751');
});

test('a short code is one when the reader ends it at once', () => {
  const leer = (cierre: number) => {
    const rafaga = new Rafaga(4);
    [...'A12'].forEach((signo, n) => {
      rafaga.agregar(signo, n * 10);
    });
    return rafaga.terminar(cierre);
  };
  expect(leer(30)).toBe('A12');
  expect(leer(300)).toBeUndefined();
});
