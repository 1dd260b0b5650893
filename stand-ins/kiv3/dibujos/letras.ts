/*
 * Writes text with a pen instead of a font. Each character is looked up as a stroke path 100 units
 * high, then moved and scaled to its place and drawn as a line on the canvas. Widths from the same
 * table advance the pen and, for centred text, decide where it starts. The tilde of Ñ has negative
 * heights, so it rises above the given top.
 */
import type { Color, Lienzo } from './lienzo.ts';

/** Capital letters as pen strokes, 100 units high, each with its width. */
const letras: Record<string, [ancho: number, trazo: string]> = {
  A: [60, 'M4 100L30 0L56 100M14 66L46 66'],
  B: [60, 'M8 48L8 0L30 0C56 0 56 48 30 48L8 48L8 100L30 100C62 100 62 48 30 48'],
  C: [60, 'M56 18C40 -8 6 -4 6 50C6 104 40 108 56 82'],
  D: [62, 'M8 0L8 100L24 100C68 100 68 0 24 0L8 0'],
  E: [56, 'M52 0L8 0L8 100L52 100M8 49L46 49'],
  F: [54, 'M52 0L8 0L8 100M8 49L44 49'],
  G: [64, 'M56 18C40 -8 6 -4 6 50C6 104 40 106 58 84L58 54L36 54'],
  H: [64, 'M8 0L8 100M56 0L56 100M8 49L56 49'],
  I: [20, 'M10 0L10 100'],
  J: [52, 'M44 0L44 70C44 106 10 106 6 76'],
  K: [58, 'M8 0L8 100M52 0L8 58M24 42L56 100'],
  L: [52, 'M8 0L8 100L50 100'],
  M: [76, 'M8 100L8 0L38 60L68 0L68 100'],
  N: [64, 'M8 100L8 0L56 100L56 0'],
  Ñ: [64, 'M8 100L8 0L56 100L56 0M20 -18Q28 -30 34 -22Q40 -14 46 -24'],
  O: [68, 'M34 0C-4 0 -4 100 34 100C72 100 72 0 34 0'],
  P: [58, 'M8 100L8 0L30 0C60 0 60 54 30 54L8 54'],
  Q: [68, 'M34 0C-4 0 -4 100 34 100C72 100 72 0 34 0M42 74L62 102'],
  R: [60, 'M8 100L8 0L30 0C60 0 60 54 30 54L8 54M32 54L56 100'],
  S: [60, 'M52 16C42 -8 8 -4 8 24C8 56 54 42 54 74C54 106 14 108 6 82'],
  T: [64, 'M4 0L60 0M32 0L32 100'],
  U: [64, 'M8 0L8 64C8 112 56 112 56 64L56 0'],
  V: [64, 'M4 0L32 100L60 0'],
  W: [84, 'M4 0L22 100L42 20L62 100L80 0'],
  X: [62, 'M6 0L56 100M56 0L6 100'],
  Y: [64, 'M4 0L32 50L60 0M32 50L32 100'],
  Z: [62, 'M6 0L56 0L6 100L56 100'],
  ' ': [34, ''],
};

/**
 * In the same units as the letters, so the gap scales with the text.
 */
const separacion = 18;
/**
 * Ñ is found directly; Á has no entry and falls back to A, the first character of its decomposed
 * form. A character without either, such as a digit, has no width and no strokes but still takes
 * up a gap.
 */
const letraDe = (una: string) => letras[una] ?? letras[una.normalize('NFD').charAt(0)] ?? [0, ''];

/**
 * Starting at minus one gap cancels the one after the last letter: LI measures 52 + 18 + 20 = 90.
 */
const anchoDe = (texto: string) =>
  [...texto].reduce((suma, una) => suma + letraDe(una)[0] + separacion, -separacion);

interface Estilo {
  alto: number;
  tinta: Color;
  /** Share of the height that the pen is thick. */
  grosor?: number;
  centrado?: true;
}

/** Writes a text in capitals with its top left corner, or the middle of its top, at a place. */
export function escribirTexto(
  lienzo: Lienzo,
  texto: string,
  x: number,
  y: number,
  { alto, tinta, grosor = 0.17, centrado }: Estilo,
): void {
  const capitales = texto.toUpperCase();
  const escala = alto / 100;
  // Centred at 50 with a height of 13, LI is 11.7 wide and starts at 44.15.
  let lugar = x - (centrado ? (anchoDe(capitales) * escala) / 2 : 0);
  for (const una of capitales) {
    const [ancho, trazo] = letraDe(una);
    // A space has an empty path, which draws nothing; only the advance below counts.
    lienzo.linea(colocar(trazo, lugar, y, escala), alto * grosor, tinta);
    lugar += (ancho + separacion) * escala;
  }
}

/** Moves and scales a path of number pairs. */
function colocar(trazo: string, x: number, y: number, escala: number): string {
  // The captures are strings, but the multiplication makes them numbers before the addition.
  // Command letters pass through untouched.
  return trazo.replace(/(-?\d+) (-?\d+)/g, (_, a, b) => `${x + a * escala} ${y + b * escala}`);
}
