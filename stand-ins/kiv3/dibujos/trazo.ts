export type Punto = [x: number, y: number];

/** How many numbers each command of a path takes. */
const medidas: Record<string, number> = { M: 2, L: 2, Q: 4, C: 6, Z: 0 };
const pasos = 12;

/** Reads an SVG path of the commands M, L, Q, C and Z (absolute) as figures of straight lines. */
export function trazar(trazo: string): Punto[][] {
  const figuras: Punto[][] = [];
  for (const [, orden = '', resto = ''] of trazo.matchAll(/([MLQCZ])([^MLQCZ]*)/g)) {
    const numeros = (resto.match(/-?\d*\.?\d+/g) ?? []).map(Number);
    const figura = figuras.at(-1) ?? [];
    if (orden === 'M') figuras.push([]);
    if (orden === 'Z') figura.push(figura[0] as Punto);
    for (let n = 0; n < numeros.length; n += medidas[orden] as number)
      agregar(figuras.at(-1) as Punto[], numeros.slice(n, n + (medidas[orden] as number)));
  }
  return figuras;
}

/** Adds a point, or the points of the curve that leads to it. */
function agregar(figura: Punto[], numeros: number[]): void {
  const puntos = [figura.at(-1) ?? [0, 0], ...parejas(numeros)];
  if (puntos.length === 2) return void figura.push(puntos[1] as Punto);
  for (let paso = 1; paso <= pasos; paso++) figura.push(enCurva(puntos, paso / pasos));
}

const parejas = (numeros: number[]): Punto[] =>
  numeros.flatMap((x, n) => (n % 2 ? [] : [[x, numeros[n + 1] as number]]));

/** The point of a Bézier curve at a share of its way. */
function enCurva(puntos: Punto[], parte: number): Punto {
  if (puntos.length === 1) return puntos[0] as Punto;
  const medios = puntos.slice(1).map(([x, y], n): Punto => {
    const [x0, y0] = puntos[n] as Punto;
    return [x0 + (x - x0) * parte, y0 + (y - y0) * parte];
  });
  return enCurva(medios, parte);
}
