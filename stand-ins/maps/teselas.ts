/*
 * Draws map tiles of 256 by 256 pixels as PNG. The coordinates choose one of `variantes`, which is
 * drawn when first asked for and then kept in `hechas`, so that later requests share the same
 * Buffer and must not change it.
 */
import { type Color, color, Lienzo } from '../kiv3/dibujos/lienzo.ts';
import { comoPng } from '../kiv3/dibujos/png.ts';

const tinta = {
  suelo: color('#eef0ea'),
  manzana: color('#e3e5de'),
  calle: color('#ffffff'),
  avenida: color('#f9dc8f'),
  parque: color('#c4e3b5'),
  agua: color('#a9d3ea'),
};

const cuadro = (x: number, y: number, lado: number) =>
  `M${x} ${y}L${x + lado} ${y}L${x + lado} ${y + lado}L${x} ${y + lado}Z`;

const hechas = new Map<string, Buffer>();

/** What fills the four blocks of a tile. Streets and avenues meet at its edges, so that any tiles fit together. */
const variantes: [Color, Color, Color, Color][] = [
  [tinta.manzana, tinta.manzana, tinta.manzana, tinta.manzana],
  [tinta.manzana, tinta.parque, tinta.manzana, tinta.manzana],
  [tinta.manzana, tinta.manzana, tinta.manzana, tinta.suelo],
  [tinta.manzana, tinta.manzana, tinta.agua, tinta.manzana],
];

function dibujar(manzanas: [Color, Color, Color, Color]): Buffer {
  const hoja = new Lienzo(256, 256, tinta.calle);
  for (const [n, relleno] of manzanas.entries()) {
    // Blocks run left to right, then down: n = 2 gives x 10, y 134. The first column ends at 10 +
    // 112 = 122, which leaves a street of 12 before 134.
    const [x, y] = [n % 2 ? 134 : 10, n < 2 ? 10 : 134];
    hoja.rellenar(cuadro(x, y, 112), relleno);
    if (relleno !== tinta.manzana) continue;
    hoja.linea(`M${x} ${y + 56}L${x + 112} ${y + 56}M${x + 56} ${y}L${x + 56} ${y + 112}`, 6, tinta.calle);
  }
  // Centred 2 outside the edge, a line of 16 shows 6 within, and the neighbouring tile adds its
  // own 6.
  hoja.linea('M0 -2L256 -2M0 258L256 258M-2 0L-2 256M258 0L258 256', 16, tinta.avenida);
  return Buffer.from(comoPng(hoja), 'base64');
}

/** A piece of a city that never was. */
export function tesela(x: number, y: number): Buffer {
  // For x = 1, y = 2 this is (7 + 26 + 2) % 4 = 3, the variant with water.
  const n = (x * 7 + y * 13 + x * y) % variantes.length;
  const hecha = hechas.get(String(n)) ?? dibujar(variantes[n] as (typeof variantes)[0]);
  hechas.set(String(n), hecha);
  return hecha;
}
