import { type Punto, trazar } from './trazo.ts';

/** Red, green, blue from 0 to 255. */
export type Color = [number, number, number];

/** "#1a73e8" as a colour. */
export const color = (texto: string): Color => {
  const valor = Number.parseInt(texto.slice(1), 16);
  return [valor >> 16, (valor >> 8) & 255, valor & 255];
};

/** Nearer to white for a positive share, to black for a negative one. */
export const aclarar = (base: Color, parte: number): Color =>
  base.map((uno) => Math.round(uno + ((parte > 0 ? 255 : 0) - uno) * Math.abs(parte))) as Color;

/** Scan lines for each row of pixels; the more, the smoother the slanted edges. */
const lineasPorFila = 4;

/** A picture drawn with filled paths, whose edges blend with what lies beneath. */
export class Lienzo {
  readonly pixeles: Uint8Array;

  /** Paths use units of which `escala` pixels make one. */
  constructor(
    readonly ancho: number,
    readonly alto: number,
    fondo: Color,
    private readonly escala = 1,
  ) {
    this.pixeles = new Uint8Array(ancho * alto * 3);
    for (let n = 0; n < this.pixeles.length; n++) this.pixeles[n] = fondo[n % 3] as number;
  }

  /** Fills an SVG path; with a second colour, from the first at its top to the second at its bottom. */
  rellenar(trazo: string, arriba: Color, abajo: Color = arriba): this {
    return this.pintar(trazar(trazo), arriba, abajo);
  }

  /** Draws along an SVG path with a round pen. */
  linea(trazo: string, grosor: number, tinta: Color): this {
    const capsulas = trazar(trazo).flatMap((figura) =>
      figura.slice(1).map((punto, n) => capsula(figura[n] as Punto, punto, grosor / 2)),
    );
    return this.pintar(capsulas, tinta, tinta);
  }

  circulo(x: number, y: number, radio: number, arriba: Color, abajo: Color = arriba): this {
    return this.pintar([capsula([x, y], [x, y], radio)], arriba, abajo);
  }

  private pintar(figuras: Punto[][], arriba: Color, abajo: Color): this {
    const bordes = figuras.flatMap((figura) => bordesDe(figura, this.escala));
    const cima = Math.min(...bordes.map((borde) => borde.cima));
    const base = Math.max(...bordes.map((borde) => borde.base));
    for (let fila = Math.max(0, Math.floor(cima)); fila < Math.min(this.alto, base); fila++) {
      const parte = Math.max(0, (fila - cima) / (base - cima));
      const tinta = arriba.map((uno, n) => uno + ((abajo[n] as number) - uno) * parte) as Color;
      this.mezclar(fila, this.cubrir(bordes, fila), tinta);
    }
    return this;
  }

  /** How much of each pixel of a row lies inside the figures, from 0 to 1. */
  private cubrir(bordes: Borde[], fila: number): Float32Array {
    const cubierto = new Float32Array(this.ancho);
    const cercanos = bordes.filter(({ cima, base }) => cima < fila + 1 && base > fila);
    for (let linea = 0; linea < lineasPorFila; linea++)
      for (const [desde, hasta] of tramos(cercanos, fila + (linea + 0.5) / lineasPorFila)) {
        const ultimo = Math.min(this.ancho - 1, Math.floor(hasta));
        for (let x = Math.max(0, Math.floor(desde)); x <= ultimo; x++)
          cubierto[x] =
            (cubierto[x] as number) + (Math.min(hasta, x + 1) - Math.max(desde, x)) / lineasPorFila;
      }
    return cubierto;
  }

  private mezclar(fila: number, cubierto: Float32Array, tinta: Color): void {
    for (let x = 0; x < this.ancho; x++) {
      const parte = Math.min(1, cubierto[x] as number);
      if (!parte) continue;
      const lugar = (fila * this.ancho + x) * 3;
      for (let n = 0; n < 3; n++) {
        const debajo = this.pixeles[lugar + n] as number;
        this.pixeles[lugar + n] = Math.round(debajo + ((tinta[n] as number) - debajo) * parte);
      }
    }
  }
}

/** A thick line with round ends; a circle when both ends are the same point. */
function capsula([x1, y1]: Punto, [x2, y2]: Punto, radio: number): Punto[] {
  const rumbo = Math.atan2(y2 - y1, x2 - x1) + Math.PI / 2;
  const pasos = 16;
  return Array.from({ length: 2 * pasos + 2 }, (_, n): Punto => {
    const primero = n <= pasos;
    const angulo = rumbo + (Math.PI * (primero ? n : n - 1)) / pasos;
    return [(primero ? x1 : x2) + radio * Math.cos(angulo), (primero ? y1 : y2) + radio * Math.sin(angulo)];
  });
}

/** One side of a figure, in pixels; `giro` tells whether it runs down or up. */
interface Borde {
  cima: number;
  base: number;
  /** Where it is at its top, and how far it moves sideways with each pixel down. */
  x: number;
  pendiente: number;
  giro: 1 | -1;
}

function bordesDe(figura: Punto[], escala: number): Borde[] {
  return figura.flatMap((punto, n) => {
    const [x1, y1] = punto.map((uno) => uno * escala) as Punto;
    const [x2, y2] = (figura[(n + 1) % figura.length] as Punto).map((uno) => uno * escala) as Punto;
    if (y1 === y2) return [];
    const pendiente = (x2 - x1) / (y2 - y1);
    return y1 < y2
      ? { cima: y1, base: y2, x: x1, pendiente, giro: 1 }
      : { cima: y2, base: y1, x: x2, pendiente, giro: -1 };
  });
}

/** Where a horizontal line runs inside the figures. Overlapping figures count as one. */
function tramos(bordes: Borde[], y: number): [desde: number, hasta: number][] {
  const cruces = bordes
    .filter(({ cima, base }) => cima <= y && y < base)
    .map(({ cima, x, pendiente, giro }) => ({ x: x + (y - cima) * pendiente, giro }))
    .sort((a, b) => a.x - b.x);
  const resultado: [number, number][] = [];
  let vueltas = 0;
  let desde = 0;
  for (const { x, giro } of cruces) {
    if (vueltas === 0) desde = x;
    vueltas += giro;
    if (vueltas === 0) resultado.push([desde, x]);
  }
  return resultado;
}
