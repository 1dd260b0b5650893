import type { Producto } from '../products/productos.datos.ts';

/** An entry of a coded list: what the server knows it by and what the user reads. */
export interface Codigo {
  id: string;
  nombre: string;
}

/** The prices that the server sets for a line; they travel back with it. */
export interface PreciosLinea {
  pr_incimp: string | number;
  pr_precio_alt: number;
  pr_tipo_precio: string | number;
  pr_preciovta_orig: number;
  pr_desc_cliente: number;
  pr_dsctomaxlineagp: number;
  pr_dsctolineagp: number;
  pr_preciofinal_con_dscto: number;
}

/** A line of an order or quotation, on the form and on the device: the picked product and what was added to it. */
export interface order_item extends Partial<Producto>, Partial<PreciosLinea> {
  /** Code, name and unit of the product. */
  c1: string;
  c2: string;
  c3: string;
  id: string;
  nombre: string;
  stock?: string;
  /** Unit price when the product was picked. */
  pu: number;
  /** Name of the currency. */
  moneda: string;
  cantidad: number | string;
  num?: number;
  /** Price by quantity, set at each drawing. */
  valor?: number;
  /** Taxed. */
  imp1?: 0 | 1;
  /** Free units, and how many the server granted. */
  gratis?: number;
  unigratis?: number;
  cant_orig?: number;
  pu_gratis?: 0;
  prom_cod?: string;
  promo?: 0 | 1;
  /** What the salesperson asks for; null when nothing was typed. */
  precio_sol?: number | null;
  precio_descto?: number | null;
  motiv_solic?: string;
  /** Set at the first drawing with a requested price; documents keep it. */
  abc?: true;
  /** "|field;value" for every additional field. */
  info_adicional?: string;
}
