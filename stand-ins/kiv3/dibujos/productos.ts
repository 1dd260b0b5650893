/*
 * Draws packaged goods and fruit on a page of 100 units, tinted in the product's colour. Each
 * shape first lays a shadow on the ground, then its body, then labels and details, and this order
 * matters because later fills cover earlier ones. Light and dark variants of the single tint give
 * volume, while greys, wood and food keep fixed colours. The object's keys double as the names by
 * which orders ask for a shape.
 */
import { aclarar, type Color, color, type Lienzo } from './lienzo.ts';

const blanco = color('#ffffff');
/** Labels; white would vanish on a white page. */
const palido = (tinta: Color) => aclarar(tinta, 0.85);
/**
 * A flat ellipse centred on height 90, from `x` to `x + ancho`. Its control points lie 5 units
 * off, so the curve itself reaches only 86.25 and 93.75.
 */
const sombra = (lienzo: Lienzo, x: number, ancho: number) =>
  lienzo.rellenar(
    `M${x} 90C${x} 85 ${x + ancho} 85 ${x + ancho} 90C${x + ancho} 95 ${x} 95 ${x} 90Z`,
    color('#d9dee5'),
  );

/**
 * Checked with `satisfies` below, which types the parameters of each shape yet keeps the exact
 * keys.
 */
type Forma = (lienzo: Lienzo, tinta: Color) => void;

/** How products look: one shape for each kind of package, in the colour of the product. */
export const formas = {
  lata(lienzo, tinta) {
    sombra(lienzo, 22, 56);
    // The lid comes after the body, as its ellipse hides the straight top edge at 22.
    lienzo
      .rellenar('M28 22L72 22L72 84C72 92 28 92 28 84Z', aclarar(tinta, 0.15), aclarar(tinta, -0.15))
      .rellenar('M28 38L72 38L72 68L28 68Z', palido(tinta))
      .rellenar('M28 22C28 12 72 12 72 22C72 32 28 32 28 22Z', color('#cfd6de'), color('#eef1f5'))
      .circulo(50, 53, 9, aclarar(tinta, 0.2), tinta);
  },
  bolsa(lienzo, tinta) {
    sombra(lienzo, 18, 64);
    // The darker line at 24 marks the seam where the outline is narrowest, just under the top.
    lienzo
      .rellenar('M28 14L72 14L70 24C80 40 80 74 74 88L26 88C20 74 20 40 30 24Z', aclarar(tinta, 0.2), tinta)
      .linea('M31 24L69 24', 1.6, aclarar(tinta, -0.25))
      .rellenar('M32 40L68 40L70 66L30 66Z', palido(tinta))
      .linea('M38 50L62 50M42 57L58 57', 2.6, aclarar(tinta, -0.1));
  },
  botella(lienzo, tinta) {
    sombra(lienzo, 30, 40);
    // The drop goes on after the pale label, which would otherwise cover it.
    lienzo
      .rellenar(
        'M44 16L56 16L56 28C56 36 67 38 67 50L67 84C67 90 33 90 33 84L33 50C33 38 44 36 44 28Z',
        aclarar(tinta, 0.35),
        tinta,
      )
      .rellenar('M42 8L58 8L58 17L42 17Z', aclarar(tinta, -0.3))
      .rellenar('M33 54L67 54L67 74L33 74Z', palido(tinta))
      .rellenar('M50 57C56 64 56 70 50 71C44 70 44 64 50 57Z', tinta)
      .linea('M39 46L39 50', 2.4, aclarar(tinta, 0.7));
  },
  carton(lienzo, tinta) {
    sombra(lienzo, 24, 54);
    // Front, side and top share corners such as 62 34 and 74 28, so moving one means moving it in
    // every path. The wavy tinted band covers only the front.
    lienzo
      .rellenar('M30 34L62 34L62 88L30 88Z', color('#f3f6f9'), color('#e3e9ef'))
      .rellenar('M62 34L74 28L74 82L62 88Z', color('#d5dce4'))
      .rellenar('M30 34L38 18L70 14L74 28L62 34Z', aclarar(tinta, 0.25), tinta)
      .rellenar('M38 12L69 8L70 15L38 19Z', aclarar(tinta, -0.15))
      .rellenar('M30 62C40 54 50 70 62 60L62 88L30 88Z', aclarar(tinta, 0.15), tinta)
      .circulo(46, 48, 6, tinta);
  },
  charola(lienzo, tinta) {
    sombra(lienzo, 10, 80);
    // Rim, hollow and contents are nested, each drawn inside the one before; only the contents
    // take the tint.
    lienzo
      .rellenar('M10 44C10 36 90 36 90 44L84 80C82 88 18 88 16 80Z', color('#eef2f6'), color('#d5dce4'))
      .rellenar('M18 46C18 40 82 40 82 46L78 70C76 76 24 76 22 70Z', color('#c6ced8'))
      .rellenar(
        'M24 56C22 42 44 42 50 48C60 40 80 44 76 58C72 74 52 66 46 70C34 74 26 68 24 56Z',
        aclarar(tinta, 0.25),
        tinta,
      )
      .linea('M34 55Q42 50 48 57M56 54Q64 50 69 57', 2.6, aclarar(tinta, 0.65));
  },
  fruta(lienzo, tinta) {
    sombra(lienzo, 24, 52);
    // The stalk starts at 50 34, the notch where both halves of the outline meet, and the leaf
    // grows from the stalk.
    lienzo
      .rellenar(
        'M50 34C38 22 18 30 20 54C22 78 38 92 50 86C62 92 78 78 80 54C82 30 62 22 50 34Z',
        aclarar(tinta, 0.2),
        aclarar(tinta, -0.1),
      )
      .linea('M50 34Q49 22 55 14', 3.4, color('#7a5230'))
      .rellenar('M55 22C62 10 76 12 80 16C74 26 62 28 55 22Z', color('#6fb24a'), color('#3f8f3a'))
      .linea('M30 46Q32 38 38 37', 3.4, aclarar(tinta, 0.6));
  },
  caja(lienzo, tinta) {
    sombra(lienzo, 16, 68);
    // Three shades of the tint make the box solid: the side is darkened by a quarter and the top
    // is the lightest. The biscuit keeps its own colours whatever the tint.
    lienzo
      .rellenar('M18 28L66 28L66 88L18 88Z', aclarar(tinta, 0.2), tinta)
      .rellenar('M66 28L82 20L82 80L66 88Z', aclarar(tinta, -0.25))
      .rellenar('M18 28L34 20L82 20L66 28Z', aclarar(tinta, 0.45))
      .circulo(42, 60, 16, color('#e9b872'), color('#cf9448'))
      .circulo(36, 55, 2.4, color('#6b4423'))
      .circulo(47, 53, 2.4, color('#6b4423'))
      .circulo(41, 65, 2.4, color('#6b4423'))
      .circulo(50, 63, 2.4, color('#6b4423'))
      .linea('M25 37L58 37', 4, blanco);
  },
  atomizador(lienzo, tinta) {
    sombra(lienzo, 26, 46);
    // The cross is centred at 50 68, the middle of the label that runs from 58 to 78, and must
    // follow it.
    lienzo
      .rellenar(
        'M42 32L56 32C58 42 70 44 70 56L70 84C70 90 30 90 30 84L30 56C30 44 40 42 42 32Z',
        aclarar(tinta, 0.3),
        tinta,
      )
      .rellenar('M40 24L58 24L58 33L40 33Z', color('#eef1f5'), color('#cdd5de'))
      .rellenar('M26 10L58 10C68 10 72 18 72 24L40 24C38 18 34 18 26 18Z', aclarar(tinta, -0.3))
      .linea('M38 25Q36 32 31 34', 3.4, aclarar(tinta, -0.3))
      .rellenar('M30 58L70 58L70 78L30 78Z', palido(tinta))
      .linea('M40 68L60 68M50 62L50 74', 2.8, tinta);
  },
  frasco(lienzo, tinta) {
    sombra(lienzo, 28, 44);
    // The pump is one bent line from the collar up to 14, then left and down to the spout. The
    // white disc, of radius 11, keeps the tinted drop visible against a body of the same tint.
    lienzo
      .rellenar('M34 38C34 34 66 34 66 38L68 84C68 90 32 90 32 84Z', aclarar(tinta, 0.4), tinta)
      .rellenar('M43 26L57 26L57 36L43 36Z', color('#e6eaf0'), color('#c6ced8'))
      .linea('M50 26L50 15M50 14L32 14L32 19', 4.4, color('#b4bdc9'))
      .circulo(50, 61, 11, blanco)
      .rellenar('M50 53C56 60 56 67 50 68C44 67 44 60 50 53Z', tinta);
  },
} satisfies Record<string, Forma>;

/**
 * Follows the keys above, so a new shape is added to the type by itself. Orders arrive as text and
 * are only cast to it, so the compiler cannot catch a misspelt name there.
 */
export type NombreForma = keyof typeof formas;
