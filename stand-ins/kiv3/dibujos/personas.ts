/*
 * Paints a portrait in layers from back to front: background, hair behind the head, shoulders,
 * neck, face, front hair, then eyes and mouth. One number picks from all the palettes, so nothing
 * is random or stored.
 */
import { aclarar, color, type Lienzo } from './lienzo.ts';

const pieles = ['#f2c9a5', '#d9a06f', '#e8b88f', '#b97f51', '#c99064'].map(color);
const pelos = ['#2f2320', '#5a3a28', '#1d1c22', '#8d8a88', '#3b2a24', '#7b4a2d'].map(color);
const ropas = ['#094976', '#b8433a', '#2e7d5b', '#6d4c9f', '#c77d1e', '#3d5a80'].map(color);
const fondos = ['#dbeafe', '#fde8d7', '#dcf3e4', '#ece4f9'].map(color);

/**
 * Wraps round the list, so any whole number from 0 up is valid; a negative or fractional one can
 * miss the list.
 */
const elegir = <T>(lista: T[], n: number) => lista[n % lista.length] as T;

export type Peinado = 'largo' | 'recogido' | 'corto' | 'calvo';

/** A portrait; the number picks the colours, so that the same person always looks the same. */
export function retrato(lienzo: Lienzo, peinado: Peinado, n: number): void {
  const piel = elegir(pieles, n);
  const pelo = elegir(pelos, n);
  // Steps through the six clothes backwards as hair goes forwards: 0, 1, 2 and 3 give entries 2,
  // 1, 0 and 5.
  const ropa = elegir(ropas, n * 5 + 2);
  lienzo.rellenar('M0 0L100 0L100 100L0 100Z', elegir(fondos, n), aclarar(elegir(fondos, n), -0.08));
  // Long hair is painted before the shoulders and face so that it falls behind them.
  if (peinado === 'largo') lienzo.rellenar('M27 44C24 12 76 12 73 44L77 82L23 82Z', pelo);
  if (peinado === 'recogido') lienzo.circulo(50, 15, 9, pelo);
  lienzo
    .rellenar('M8 100C10 78 26 73 40 71L60 71C74 73 90 78 92 100Z', aclarar(ropa, 0.1), ropa)
    .rellenar('M42 58L58 58L58 71C58 80 42 80 42 71Z', aclarar(piel, -0.12))
    .rellenar('M30 40C30 18 70 18 70 40C70 56 62 67 50 67C38 67 30 56 30 40Z', piel)
    .circulo(30, 45, 3.6, piel)
    .circulo(70, 45, 3.6, piel);
  // Both `largo` and `recogido` end in the last branch and share a fringe; `calvo` gets only a
  // stroke at each temple.
  if (peinado === 'corto')
    lienzo.rellenar('M28 42C24 10 76 8 72 42C70 34 68 31 62 29C52 33 40 32 34 30C31 33 30 36 28 42Z', pelo);
  else if (peinado === 'calvo') lienzo.linea('M31 40Q29 34 32 29M69 40Q71 34 68 29', 3.5, pelo);
  else lienzo.rellenar('M28 46C24 12 76 12 72 46C70 36 62 30 54 25C48 34 36 34 28 46Z', pelo);
  lienzo
    .circulo(42, 45, 2, color('#33292a'))
    .circulo(58, 45, 2, color('#33292a'))
    .linea('M43 55Q50 60 57 55', 2, color('#a34a45'));
}
