import type { Vigente } from '../shell/apertura.ts';
import type { ElementoFila } from '../shell/list/listado.ts';
import { puede } from '../shell/menu/accesos.ts';
import { parametro } from '../shell/pagina.ts';
import type { Relacionado } from './detalle.datos.ts';
import type { Producto } from './producto.reglas.ts';

/** The drawn row of a product, with the product in `datos`. */
export type FilaProducto = ElementoFila<Producto>;

/**
 * Takes found products, and settles when it has drawn them or told why it can't. What it asks for them counts only while
 * `vigente` says that they are still looked for. The wait veil is up until then.
 */
export type GanchoFilas = (filas: Producto[], vigente: Vigente) => Promise<void>;

/** State and hooks of the product module. A page sets its hooks once, before or right after its first `busqueda`. */
export const vars = {
  /** What a tap on a product of the list does; it opens the product when no page says otherwise. */
  callback: undefined as ((fila: FilaProducto) => void) | undefined,
  /** What a tap on an alternative or a complement does, in a product's detail. */
  callback2: undefined as ((fila: ElementoFila<Relacionado>) => void) | undefined,
  /**
   * Prices alternatives and complements for the page's customer. Without it they have the price of their records. False
   * when none of them can be shown so: the list offers to try again.
   */
  valorar: undefined as ((filas: Relacionado[]) => Promise<boolean>) | undefined,
  /** Takes the found products in place of the drawing, prices them for its own document and draws them with `render`. */
  callback_pre_render: undefined as GanchoFilas | undefined,
  /** The same for the digital catalogue, which draws them with `render_visual`. */
  callback_pre_render_visual: undefined as GanchoFilas | undefined,
  /** Runs after every drawing that has products. */
  post_render: undefined as (() => void) | undefined,

  /** The products that the digital catalogue hands to its hook are those of a search. */
  slider_buscar: false,
  /** What the digital catalogue's page does with the product on show: it fills its cart and opens the product. */
  producto_agregar_visual: undefined as
    | ((codigo: string, promocion: boolean, existencia: number, modo: 'init') => void)
    | undefined,
  producto_detalle_visual: undefined as ((codigo: string) => void) | undefined,
  /** Shows the cart's quantities on the products again; runs while the cart in `product_select` has lines. */
  burbujas: undefined as (() => void) | undefined,
  product_select: [] as { codigo: string }[],

  /** "ALMACEN" on the page where photos are kept up, for who may do so. */
  tipo_html: (puede('ADFotPro') && parametro('tipo')) || '',
  /** The photo on show in the detail, from 0; the next picture taken is for its place. */
  tabs_select: 0,
  /** Lists the products behind the detail again; missing on pages that open only the detail. */
  recargar: undefined as (() => void) | undefined,
};
