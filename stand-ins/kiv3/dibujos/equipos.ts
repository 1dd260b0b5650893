/*
 * Draws four kinds of equipment in a square of 100 units, each in the tint that the caller passes.
 * Every drawing starts with `sala`, which paints the whole square and so must run first, then lays
 * its shapes over it, later ones covering earlier ones. The keys are the words that the dispatcher
 * in `index.ts` looks up.
 */
import { aclarar, type Color, color, type Lienzo } from './lienzo.ts';

/**
 * The floor begins at 84, so wheels centred at 82 with a radius of 9 stand on it, reaching down to
 * 91.
 */
const sala = (lienzo: Lienzo): Lienzo =>
  lienzo
    .rellenar('M0 0L100 0L100 100L0 100Z', color('#eef1f4'), color('#fafbfc'))
    .rellenar('M0 84L100 84L100 100L0 100Z', color('#cfd6de'));

const negro = color('#2e3338');
const gris = color('#8f99a3');

/** What a company owns and puts a sticker on. */
export const equipos = {
  // The body is filled after the cab frame to hide the frame's lower ends.
  montacargas: (lienzo: Lienzo, tinta: Color) =>
    sala(lienzo)
      .linea('M30 16L30 84', 5, gris)
      .linea('M30 80L8 80', 4, negro)
      .linea('M40 48L46 20L74 20L80 50', 4, negro)
      .rellenar('M36 48L88 48L90 80L36 80Z', aclarar(tinta, 0.2), tinta)
      .circulo(46, 82, 9, negro)
      .circulo(80, 82, 9, negro),
  camioneta: (lienzo: Lienzo, tinta: Color) =>
    sala(lienzo)
      .rellenar('M6 28L60 28L60 78L6 78Z', color('#ffffff'), color('#e3e7eb'))
      .rellenar('M62 42L82 42L94 60L94 78L62 78Z', aclarar(tinta, 0.2), tinta)
      .rellenar('M67 47L80 47L87 59L67 59Z', color('#bcdcee'))
      .circulo(24, 80, 9, negro)
      .circulo(76, 80, 9, negro),
  // The screen sits 4 units inside the dark panel, which leaves a bezel.
  computadora: (lienzo: Lienzo, tinta: Color) =>
    sala(lienzo)
      .rellenar('M20 24L80 24L80 66L20 66Z', negro)
      .rellenar('M24 28L76 28L76 62L24 62Z', aclarar(tinta, 0.5), tinta)
      .rellenar('M12 70L88 70L94 80L6 80Z', gris),
  bascula: (lienzo: Lienzo, tinta: Color) =>
    sala(lienzo)
      .linea('M70 72L70 26', 5, gris)
      .rellenar('M52 12L88 12L88 34L52 34Z', aclarar(tinta, 0.2), tinta)
      .rellenar('M57 17L83 17L83 28L57 28Z', color('#d8efc9'))
      .rellenar('M10 70L80 70L84 82L6 82Z', gris),
};
