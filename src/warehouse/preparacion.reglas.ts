import { sortJSON } from '../shell/listas.ts';
import { cifra, sumar } from '../shell/numeros.ts';
import type { Negado } from './lecturas.reglas.ts';

/** A product of an order, with how much of it has been taken from the shelves. */
export interface Linea {
  /** Its place in the order, however the lines are sorted. */
  lugar: number;
  codigo: string;
  nombre: string;
  unidad: string;
  cantidad: number;
  barras: string;
  ubicacion: string;
  nota: string;
  /** Missing until something was counted, which may be 0. */
  preparada?: number;
}

export type Orden = 'codigo' | 'nombre' | 'ubicacion';

export const ordenar = (lineas: Linea[], orden: Orden): Linea[] => sortJSON([...lineas], orden, 'ASC');

/** Why so much of a product can't be taken; nothing when it can. */
export const excede = (cantidad: number, pedida: number): string | undefined =>
  cantidad <= pedida
    ? undefined
    : `El pedido es de (${cifra(pedida)}) unidades, no puede asignar (${cifra(cantidad)})`;

/** Adds one to every line that has the code, as far as there is one to take. */
export function sumarUna(lineas: Linea[], codigo: string): { lineas: Linea[]; negados: Negado[] } {
  const negados: Negado[] = [];
  const sumadas = lineas.map((linea) => {
    if (linea.barras !== codigo) return linea;
    const preparada = (linea.preparada ?? 0) + 1;
    const motivo = excede(preparada, linea.cantidad);
    if (motivo) negados.push([motivo, linea.nombre]);
    return motivo ? linea : { ...linea, preparada };
  });
  return { lineas: sumadas, negados };
}

export function totales(lineas: Linea[]) {
  const preparadas = lineas.flatMap(({ preparada = 0 }) => (preparada >= 1 ? [preparada] : []));
  return {
    productos: lineas.length,
    unidades: sumar(...lineas.map(({ cantidad }) => cantidad)),
    preparados: preparadas.length,
    unidadesPreparadas: sumar(...preparadas),
  };
}
