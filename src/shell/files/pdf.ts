const punto = 72 / 25.4;

/** What the standard fonts keep under the numbers from 128 on. */
const propios = '€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ';

/** A sign as the standard fonts number it; they have those of Western Europe. */
function signo(uno: string): string {
  if (/[ -~\u00a0-ÿ]/.test(uno)) return uno;
  const propio = propios.indexOf(uno);
  return propio < 0 ? '?' : String.fromCharCode(128 + propio);
}

/** A text with one character for each byte of Windows-1252. */
export const enOccidental = (texto: string): string => Array.from(texto, signo).join('');

const literal = (texto: string) => enOccidental(texto).replace(/[\\()]/g, '\\$&');

/** A place on the page in millimetres: left, top, width, height. */
export type Caja = [x: number, y: number, ancho: number, alto: number];

/**
 * A PDF file of one page, measured in millimetres from its top left corner. Files and pictures are texts with one
 * character for each byte.
 */
export class PaginaPdf {
  private dibujo = '';
  private readonly fotos: string[] = [];

  constructor(
    readonly ancho: number,
    readonly alto: number,
  ) {}

  private puntos(...milimetros: number[]): string {
    return milimetros.map((uno) => (uno * punto).toFixed(2)).join(' ');
  }

  /** Writes a line whose letters stand on `y`, in a size in points. */
  texto(texto: string, x: number, y: number, tamano: number): void {
    this.dibujo += `BT /F1 ${tamano} Tf ${this.puntos(x, this.alto - y)} Td (${literal(texto)}) Tj ET\n`;
  }

  /** Puts a JPEG picture of so many pixels into the place. */
  foto(jpeg: string, [anchoFoto, altoFoto]: [number, number], [x, y, ancho, alto]: Caja): void {
    this.fotos.push(
      `<< /Type /XObject /Subtype /Image /Width ${anchoFoto} /Height ${altoFoto} /ColorSpace /DeviceRGB
/BitsPerComponent 8 /Filter /DCTDecode /Length ${jpeg.length} >>\nstream\n${jpeg}\nendstream`,
    );
    const [w, h, ...esquina] = [ancho, alto, x, this.alto - y - alto].map((uno) => this.puntos(uno));
    this.dibujo += `q ${w} 0 0 ${h} ${esquina.join(' ')} cm /Im${this.fotos.length} Do Q\n`;
  }

  archivo(): string {
    const fotos = this.fotos.map((_, n) => `/Im${n + 1} ${n + 6} 0 R`).join(' ');
    const objetos = [
      '<< /Type /Catalog /Pages 2 0 R >>',
      '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${this.puntos(this.ancho, this.alto)}] /Contents 4 0 R
/Resources << /Font << /F1 5 0 R >> /XObject << ${fotos} >> >> >>`,
      `<< /Length ${this.dibujo.length} >>\nstream\n${this.dibujo}\nendstream`,
      '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
      ...this.fotos,
    ];
    let texto = '%PDF-1.4\n%\u00e2\u00e3\u00cf\u00d3\n';
    const lugares = objetos.map((objeto, n) => {
      const lugar = texto.length;
      texto += `${n + 1} 0 obj\n${objeto}\nendobj\n`;
      return `${String(lugar).padStart(10, '0')} 00000 n \n`;
    });
    const cuenta = objetos.length + 1;
    return `${texto}xref\n0 ${cuenta}\n0000000000 65535 f \n${lugares.join('')}trailer
<< /Size ${cuenta} /Root 1 0 R >>\nstartxref\n${texto.length}\n%%EOF\n`;
  }
}
