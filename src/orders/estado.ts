import type { FilaCliente } from '../customers/modcliente.datos.ts';
import type { Lugar } from '../platform/posicion.ts';
import { modo } from './modo.ts';
import type { order_item } from './pedidos.tipos.ts';

/** The document on the form, and what its screens know of each other. */
export const vars = {
  /** How questions name the document. */
  modulo_selec: modo.modulo_selec,
  /** The customer last tapped in the picker, and the one that the document is for. */
  cliente: undefined as FilaCliente | undefined,
  elegido: undefined as FilaCliente | undefined,
  lineas: [] as order_item[],
  /** The user changed the free units, so prices that arrive leave the lines as they are. */
  promociones: false,
  /** The last change isn't priced, or not yet, so the totals are unknown. */
  sinPrecios: false,
  /** When and where the form was opened. */
  hora: '',
  geo_inicio: undefined as Lugar | undefined,
  /** The date that the user is choosing. */
  div_fecha: '',
  /** Mode of the keypad for quantities; empty until the company's decimals are known. */
  decimales_cant: '',
  /** The last quotation that the server numbered. */
  id_cotizacion: '',
  /** The line whose additional data are open, its price, and how many fields they have. */
  num: 0,
  pre_ref: 0,
  longitud: 0,
  /** Runs when a document was stored on the device; the page refreshes its counters. */
  alGuardar: async (): Promise<void> => {},
};

/** The free units of a line's promotion, as a row of their own. */
export interface free_goods_entry extends Pick<order_item, 'id' | 'nombre' | 'c3' | 'pu' | 'moneda'> {
  codigo: string;
  cantidad: number;
  /** What the server granted. */
  unigratis: number;
  num: number;
}

/** The free goods of the document, as the last prices gave them. Quotations have none. */
export const Prod_Promociones: free_goods_entry[] = [];
