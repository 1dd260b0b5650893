import type { Producto } from '../products/producto.reglas.ts';
import { sumar } from '../shell/numeros.ts';

/** A product that is to leave the warehouse. */
export interface Linea extends Producto {
  cantidad: number;
  /** What the server would give with it in a sale. */
  gratis?: number;
  unigratis?: number;
  cant_orig?: number;
  prom_cod?: string;
  pu_gratis?: 0;
}

/** Takes a product, whose quantity is asked for later, or one more of it. */
export const agregar = (lineas: Linea[], producto: Producto): Linea[] =>
  lineas.some(({ codigo }) => codigo === producto.codigo)
    ? lineas.map((una) =>
        una.codigo === producto.codigo ? { ...una, cantidad: sumar(una.cantidad, 1) } : una,
      )
    : [...lineas, { ...producto, cantidad: 0 }];

interface Regalo {
  codigo: string;
  gratis: number;
  promocion: string;
}

export const conRegalos = (lineas: Linea[], regalos: Regalo[]): Linea[] =>
  lineas.map((linea, n) => {
    const { codigo, gratis = 0, promocion: prom_cod = '' } = regalos[n] ?? {};
    if (codigo !== linea.codigo) return linea;
    return { ...linea, gratis, unigratis: gratis, cant_orig: gratis, prom_cod, pu_gratis: 0 };
  });

export const totalDe = (lineas: Linea[]): number => sumar(...lineas.map(({ cantidad }) => cantidad));
