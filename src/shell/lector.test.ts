import { expect, test } from 'vitest';
import { Rafaga } from './lector.reglas.ts';

/** Types signs so many milliseconds apart, the last one `tarde` later, and gives what a pause finds. */
function teclear(texto: string, intervalo: number, { rafaga = new Rafaga(4), desde = 0, tarde = 0 } = {}) {
  [...texto].forEach((signo, n) => {
    rafaga.agregar(signo, desde + n * intervalo + (n === texto.length - 1 ? tarde : 0));
  });
  return rafaga.terminar();
}

test.each([
  ['a reader', '0112345678901231', 8, '0112345678901231'],
  ['a slow reader with blanks in its code', 'AB 1234', 45, 'AB 1234'],
  ['a reader whose last sign is held back', 'BOX00012', 8, 'BOX00012', 80],
  ['a reader slower than that', 'BOX00012', 60, 'BOX00012'],
  ['quick fingers', 'arroz', 80, undefined],
  ['quick fingers with a long number', 'lote 20240915', 60, undefined],
  ['a short burst of fingers', 'que', 30, undefined],
])('what %s types', (_, texto, intervalo, leido, tarde = 0) => {
  expect(teclear(texto, intervalo, { tarde })).toBe(leido);
});

test('a code begins after the pause, not with what was typed before it', () => {
  const rafaga = new Rafaga(3);
  rafaga.agregar('x', 0);
  expect(teclear('750', 5, { rafaga, desde: 400 })).toBe('750');
  expect(teclear('751', 5, { rafaga, desde: 600 })).toBe('751');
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
