import type { Existencia } from './detalle.datos.ts';

const ventas = ['Dificil ++', 'Dificil +', 'Dificil', 'Normal', 'Facil', 'Facil +', 'Facil ++'];

/** How easily a product sells, from -3 to 3. */
export const facilidad = (nivel: number | string): string => ventas[Number(nivel) + 3] ?? '';

const calculadoras = ['Sin calculadora', 'Calculadora área', 'Calculadora lineal'];

/** What the quantity of a product is worked out with. */
export const calcu = (tipo: number | string): string => calculadoras[Number(tipo)] ?? '';

/** A number in its shortest form, without what binary fractions add to a sum. */
export const cifra = (numero: number): string => String(Number(Number(numero).toPrecision(12)));

/** One line for each branch, whatever number of warehouses it has, with the branch's name where it is known. */
export function porSucursal(
  filas: Existencia[],
  sucursales: { c1: string; c2: string }[],
): { lineas: Existencia[]; total: Existencia } {
  const nombres = new Map(sucursales.map(({ c1, c2 }) => [c1, c2]));
  const lineas = new Map<string, Existencia>();
  const total = { c1: '', c2: 0, c3: 0, c4: 0 };
  for (const fila of filas) {
    const linea = lineas.get(fila.c1) ?? { c1: nombres.get(fila.c1) ?? fila.c1, c2: 0, c3: 0, c4: 0 };
    lineas.set(fila.c1, linea);
    for (const suma of [linea, total])
      for (const columna of ['c2', 'c3', 'c4'] as const) suma[columna] += Number(fila[columna]);
  }
  return { lineas: [...lineas.values()], total };
}
