import type { Producto } from '../products/producto.reglas.ts';
import type { Codigo } from '../shell/company/monedas.datos.ts';

export type { Codigo };

/** The customer of a document. */
export interface ClienteDocumento extends Codigo {
  /** Number of the price list. */
  lista: number | string;
  email?: string;
}

/** The prices that the server sets for a line; they travel back with it. */
export interface PreciosLinea {
  pr_incimp: string | number;
  pr_precio_alt: string | number;
  pr_tipo_precio: string | number;
  pr_preciovta_orig: string | number;
  pr_desc_cliente: string | number;
  pr_dsctomaxlineagp: string | number;
  pr_dsctolineagp: string | number;
  pr_preciofinal_con_dscto: string | number;
}

/** A line of an order or quotation, on the form and on the device: the picked product and what was added to it. */
export interface order_item extends Partial<Producto>, Partial<PreciosLinea> {
  codigo: string;
  nombre: string;
  unidad: string;
  /** Unit price when the product was picked. */
  precio: number;
  /** Name of the currency. */
  moneda: string;
  cantidad: number;
  /** Place in the document, and price by quantity. */
  num?: number;
  valor?: number;
  /** Taxed. */
  imp1?: 0 | 1;
  /** Free units, and how many the server granted. Missing until the server has priced this quantity. */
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
  /** Marks lines with a requested price; documents keep it. */
  abc?: true;
  /** "|field;value" for every additional field. */
  info_adicional?: string;
}

/** A document as it stands at one moment: so it is priced, shown, sent and kept. */
export interface Documento {
  cliente: ClienteDocumento;
  vendedor: Codigo;
  bodega: Codigo;
  moneda: Codigo;
  /** Transport; the code "ninguno" stands for none. */
  transp: Codigo;
  /** dd/mm/yyyy */
  fecha_pedido: string;
  fecha_entrega: string;
  /** HH:MM */
  hora: string;
  contacto: string;
  observaciones: string;
  /** Percent. */
  descuento: string;
  productos: order_item[];
}
