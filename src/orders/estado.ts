import type { TemplateResult } from 'lit-html';
import type { FilaCliente } from '../customers/modcliente.datos.ts';
import type { Lugar } from '../platform/posicion.ts';
import type { Producto } from '../products/producto.reglas.ts';
import type { Imagen } from '../shell/files/imagenes.ts';
import type { ConFaltas } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import type { order_pricing_request, Totales } from './lineas.reglas.ts';
import { modo } from './modo.ts';
import type { Codigo, order_item } from './pedidos.tipos.ts';

/** The fields in which the user chooses an entry of a list. */
export type Lista = 'vendedor' | 'moneda' | 'bodega' | 'transporte';

/** An order or quotation that is being written. In the fields with a list stand the codes of what was chosen. */
export interface Formulario extends Record<Lista, string>, ConFaltas {
  cliente: FilaCliente | undefined;
  contacto: string;
  /** dd/mm/yyyy */
  fecha_pedido: string;
  fecha_entrega: string;
  observaciones: string;
  /** As it was typed. */
  descuento: string;
  lineas: order_item[];
  /** What the company offers in each list that has come. */
  listas: { [L in Lista]?: Codigo[] };
  /** How many percent the user may take off; missing until the server has told it. */
  descuentoMaximo?: number | undefined;
  /** What the server priced last. It holds only while the document is still the same. */
  valoracion?: { documento: order_pricing_request; totales: Totales } | undefined;
  /** The user changed the free units, so prices that arrive leave the lines as they are. */
  promociones: boolean;
  /** When it was begun, which tells it from others. */
  inicio?: number;
  /** The day on which it was begun or taken up again, dd/mm/yyyy, and that of its prices while they are older. */
  dia?: string;
  preciosDe?: string | undefined;
  /** When and where the form was opened. */
  hora: string;
  geo_inicio?: Lugar | undefined;
  /** Where it waits on the device since it was first sent, and when it left without an answer. */
  id?: number | undefined;
  enviado: string;
  /** When it was last about to leave. */
  sale?: string;
  /** The document as it left last, as a text. */
  salio?: string | undefined;
  /** What stands in the lines' search box. */
  buscado: string;
  adjuntos: Imagen[];
  /** The icon that was used last, by its place. */
  icono?: number | undefined;
}

export type Abierto = Abierta<Formulario>;

/** A page of the form, with the caption of its button. */
export type Pagina = [titulo: string, contenido: TemplateResult];

/** What a page can want otherwise that holds the form. */
export interface Opciones {
  /** What the user is asked when he chooses the date of the delivery. */
  titulo_entrega: string;
  /** The form's pages. */
  paginas(una: Abierto, propias: Pagina[]): Pagina[];
  /** Whether a page may come into sight. If not, the user has been told why. */
  puedeVer(una: Abierto, pagina: number): boolean;
  /** Whether products may be looked for. */
  puedeBuscar(una: Abierto): boolean;
  /** What else becomes of a product that the user takes. True when it's no line of the document. */
  alTomar(producto: Producto): boolean;
  /** The document keeps its currency, whoever it is for. */
  monedaFija: boolean;
  /** Asks before the page is left with unsaved work. */
  puedeSalir(): Promise<boolean>;
}

/** What the page's screens know of each other. */
export const vars = {
  opciones: {} as Partial<Opciones>,
  /** The customer last tapped in the picker. */
  cliente: undefined as FilaCliente | undefined,
  /** The date that the user is choosing. */
  div_fecha: '',
  /** How questions name the document. */
  modulo_selec: modo.modulo_selec,
  /** Mode of the keypad for quantities; empty until the company's decimals are known. */
  decimales_cant: '',
  /** The last quotation that the server numbered. */
  id_cotizacion: '',
  /** Runs when a document was stored on the device; the page refreshes its counters. */
  alGuardar: async (): Promise<void> => {},
};
