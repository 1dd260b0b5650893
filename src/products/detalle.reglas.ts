import { sumar } from '../shell/numeros.ts';
import type { Existencia } from './detalle.datos.ts';

const ventas = ['Difícil ++', 'Difícil +', 'Difícil', 'Normal', 'Fácil', 'Fácil +', 'Fácil ++'];

/** How easily a product sells, from -3 to 3. */
export const facilidad = (nivel: number): string => ventas[nivel + 3] ?? '';

const calculadoras = ['Sin calculadora', 'Calculadora área', 'Calculadora lineal'];

/** What the quantity of a product is worked out with. */
export const calcu = (tipo: number): string => calculadoras[tipo] ?? '';

const cifras = ['hay', 'asignado', 'disponible'] as const;

export interface PorSucursal {
  lineas: Existencia[];
  total: Existencia;
}

/** One line for each branch, whatever number of warehouses it has, with the branch's name where it is known. */
export function porSucursal(
  filas: Existencia[],
  sucursales: { codigo: string; nombre: string }[],
): PorSucursal {
  const nombres = new Map(sucursales.map(({ codigo, nombre }) => [codigo, nombre]));
  const vacia = (sucursal = ''): Existencia => ({ sucursal, hay: 0, asignado: 0, disponible: 0 });
  const lineas = new Map<string, Existencia>();
  const total = vacia();
  for (const fila of filas) {
    const linea = lineas.get(fila.sucursal) ?? vacia(nombres.get(fila.sucursal) || fila.sucursal);
    lineas.set(fila.sucursal, linea);
    for (const suma of [linea, total]) for (const cual of cifras) suma[cual] = sumar(suma[cual], fila[cual]);
  }
  return { lineas: [...lineas.values()], total };
}
