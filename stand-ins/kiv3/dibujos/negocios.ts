/*
 * Paints shops, works, receipts and logos from filled paths, circles and pen-written text. Each
 * function covers its background first and builds forward from there, since whatever is painted
 * later hides what is beneath. Shades of one tint keep a picture in its company's colour. The logo
 * is the exception: it leaves the page as it is and needs a canvas wider than the usual 100 units.
 */
import { escribirTexto } from './letras.ts';
import { aclarar, type Color, color, type Lienzo } from './lienzo.ts';

const blanco = color('#ffffff');

/** A customer's shop with the initials on its sign. */
export function tienda(lienzo: Lienzo, tinta: Color, iniciales: string): void {
  lienzo
    .rellenar('M0 0L100 0L100 100L0 100Z', aclarar(tinta, 0.8), aclarar(tinta, 0.9))
    .rellenar('M0 88L100 88L100 100L0 100Z', color('#cfd6de'))
    .rellenar('M14 12L86 12L86 90L14 90Z', color('#fdfaf5'), color('#efe8dd'))
    .rellenar('M22 16L78 16L78 38L22 38Z', tinta);
  // Must follow the sign, which spans 16 to 38; the white letters fill 20.5 to 33.5 within it.
  escribirTexto(lienzo, iniciales, 50, 20.5, { alto: 13, tinta: blanco, centrado: true });
  lienzo
    .rellenar('M20 56L56 56L56 80L20 80Z', color('#a9cfe8'), color('#d5e8f5'))
    .rellenar('M62 56L80 56L80 90L62 90Z', aclarar(tinta, -0.25))
    .circulo(66, 74, 1.6, color('#f4d58d'));
  // Six strips of 13.4 make an awning from 10 to 90.4, a little wider than the walls at 14 to 86.
  // It comes last because it hangs over the top of the window and door.
  for (let n = 0; n < 6; n++) {
    const x = 10 + n * 13.4;
    // The control points at 62 pull the scalloped edge down to 60 at its middle, from 54 at its
    // sides.
    const franja = `M${x} 42L${x + 13.4} 42L${x + 13.4} 54C${x + 13.4} 62 ${x} 62 ${x} 54Z`;
    lienzo.rellenar(franja, n % 2 ? blanco : aclarar(tinta, 0.15));
  }
}

/** A supplier's works. */
export function fabrica(lienzo: Lienzo, tinta: Color, iniciales: string): void {
  lienzo
    .rellenar('M0 0L100 0L100 100L0 100Z', color('#e4eef7'), color('#f7fafc'))
    .rellenar('M72 14L82 14L84 50L70 50Z', aclarar(tinta, -0.2))
    .circulo(80, 9, 5, color('#ced8e2'))
    .circulo(89, 6, 6, color('#dbe3ea'))
    .rellenar('M12 90L12 44L34 30L34 44L56 30L56 44L90 44L90 90Z', aclarar(tinta, 0.15), tinta)
    .rellenar('M0 89L100 89L100 100L0 100Z', color('#cfd6de'));
  escribirTexto(lienzo, iniciales, 50, 56, { alto: 18, tinta: blanco, centrado: true });
}

/** A till receipt, with its total in bars: the pen writes no figures. */
export function recibo(lienzo: Lienzo, total: string): void {
  lienzo
    .rellenar('M0 0L100 0L100 100L0 100Z', color('#8d6f55'), color('#6f5540'))
    .rellenar('M24 6L76 6L76 94L70 90L63 94L56 90L50 94L44 90L37 94L30 90L24 94Z', blanco, color('#f1efe9'));
  escribirTexto(lienzo, 'RECIBO', 50, 12, { alto: 7, tinta: color('#333333'), centrado: true });
  // The left strokes end at 46, 53, 48, 55, 50 and 57, so they look like uneven item names and
  // stay clear of the prices at 64.
  for (let n = 0; n < 6; n++) {
    const y = 28 + n * 7;
    lienzo.linea(`M30 ${y}L${46 + ((n * 7) % 12)} ${y}M64 ${y}L70 ${y}`, 1.6, color('#8b8b8b'));
  }
  [...total].forEach((cifra, n) => {
    // A bar is one unit longer than its digit, so 0 still leaves a mark and 9 reaches from 80 up
    // to 70.
    lienzo.linea(`M${70 - n * 5} 80L${70 - n * 5} ${79 - Number(cifra)}`, 3, color('#333333'));
  });
}

/** A company's wide logo: a broad-crowned tree beside its name. */
export function logo(lienzo: Lienzo, tinta: Color, nombre: string, detalle: string): void {
  // The trunk goes under the crowns and the branches over them. The tree ends at 98, and the text
  // starts at 116.
  lienzo
    .rellenar('M46 54C50 70 48 86 40 94L68 94C60 86 58 70 62 54Z', color('#8a5a33'), color('#6d4526'))
    .circulo(30, 44, 20, aclarar(tinta, 0.25), tinta)
    .circulo(78, 44, 20, aclarar(tinta, 0.25), tinta)
    .circulo(54, 32, 26, aclarar(tinta, 0.35), tinta)
    .linea('M54 60L54 40M54 52L42 42M54 50L67 40', 3, color('#6d4526'));
  escribirTexto(lienzo, nombre, 116, 16, { alto: 44, tinta: color('#094976'), grosor: 0.19 });
  escribirTexto(lienzo, detalle, 117, 74, { alto: 15, tinta: aclarar(tinta, -0.15), grosor: 0.15 });
}
