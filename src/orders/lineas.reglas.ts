import { seguir } from './areas_adicionales.reglas.ts';
import type { order_item, PreciosLinea } from './pedidos.tipos.ts';

/** What a document is priced by. */
export interface order_pricing_request {
  corp: string;
  suc: string;
  cliente: string;
  lista: string | number;
  bodega: string;
  transporte: string;
  moneda: string;
  /** The day of the request, dd/mm/yyyy. */
  fecha: string;
  descuento: string;
  productos: { codigo: string; cantidad: number }[];
}

/** The totals of a document under its discount. */
export interface Totales {
  sub_tot_1: number;
  val_descuen: number;
  sub_tot_2: number;
  tot_impuesto: number;
  tot_fin: number;
}

/** What the server says of a line. Older servers leave prices out. */
export interface PrecioRecibido extends Partial<PreciosLinea> {
  pr_cod: string;
  /** Free units, and the promotion that gives them. */
  uni_gra: number;
  prom_cod: string;
  imp1: string;
}

export interface PreciosRecibidos {
  totales: Totales;
  /** In the order of the document's lines. */
  lineas: PrecioRecibido[];
}

const campos = [
  'pr_incimp',
  'pr_precio_alt',
  'pr_tipo_precio',
  'pr_preciovta_orig',
  'pr_desc_cliente',
  'pr_dsctomaxlineagp',
  'pr_dsctolineagp',
  'pr_preciofinal_con_dscto',
] as const;

/** Prices count only together: one that is missing makes all of them 0. */
function preciosDe(precio: PrecioRecibido): PreciosLinea {
  const completo = campos.every((campo) => precio[campo] !== undefined);
  return Object.fromEntries(
    campos.map((campo) => [campo, completo ? precio[campo] : 0]),
  ) as unknown as PreciosLinea;
}

/**
 * The lines with the prices that the server gave them. While the user's own free units stand (`conservar`), only lines
 * that it hasn't priced yet take them. Quotations have no promotions.
 */
export const conPrecios = (
  lineas: order_item[],
  precios: PrecioRecibido[],
  { conservar, esCotizacion }: { conservar: boolean; esCotizacion: boolean },
): order_item[] =>
  lineas.map((linea, n) => {
    const precio = precios[n];
    if (precio?.pr_cod !== linea.codigo || (conservar && linea.prom_cod !== undefined)) return linea;
    const { prom_cod } = precio;
    const uni_gra = precio.uni_gra || 0;
    return {
      ...linea,
      ...preciosDe(precio),
      gratis: uni_gra,
      unigratis: uni_gra,
      cant_orig: uni_gra,
      prom_cod,
      pu_gratis: 0,
      imp1: precio.imp1 === 'true' ? 1 : 0,
      ...(!esCotizacion && { promo: prom_cod ? 1 : 0 }),
    };
  });

/**
 * The line with another quantity. Its free units belonged to the old one, and a server refuses an order that claims too
 * many, so they are gone until it has priced the new one.
 */
export function conCantidad(linea: order_item, cantidad: number): order_item {
  const { gratis, unigratis, cant_orig, prom_cod, promo, ...resto } = linea;
  return { ...resto, cantidad };
}

/** The salesperson asks for another price of the line. */
export const conSolicitud = ({ precio_sol, precio_descto }: order_item): boolean =>
  Number.isFinite(precio_sol) && Number.isFinite(precio_descto);

/**
 * The line at another price. What its customer was told stays, and the discount follows, unless the product costs no more
 * than that by now.
 */
export function conOtroPrecio(linea: order_item, precio: number): order_item {
  const { precio_sol, precio_descto, abc, ...resto } = linea;
  if (precio === linea.precio || !conSolicitud(linea)) return { ...linea, precio };
  // Some ask for more than the price.
  if (Number(precio_descto) >= 0 && precio <= Number(precio_sol)) return { ...resto, precio };
  const { descuento } = seguir('precio', String(precio_sol), precio);
  return { ...linea, precio, precio_descto: Number(descuento) };
}

/** The lines, each with its place and value. */
export const valorar = (lineas: order_item[]): order_item[] =>
  lineas.map((linea, num) => ({
    ...linea,
    num,
    valor: linea.precio * linea.cantidad,
    ...(conSolicitud(linea) && { abc: true }),
  }));

export const subtotal = (lineas: order_item[]): number =>
  lineas.reduce((suma, { valor = 0 }) => suma + valor, 0);

/** The free units of a line's promotion, as a row of their own. */
export interface free_goods_entry
  extends Pick<order_item, 'codigo' | 'nombre' | 'unidad' | 'precio' | 'moneda'> {
  cantidad: number;
  /** What the server granted. */
  unigratis: number;
  num: number;
}

/** The free goods of a document. Quotations have none. */
export const Prod_Promociones = (lineas: order_item[]): free_goods_entry[] =>
  lineas
    .filter(({ promo }) => promo)
    .map(({ codigo, nombre, unidad, precio, moneda, gratis = 0, unigratis = 0 }, num) => ({
      codigo,
      nombre,
      unidad,
      precio,
      moneda,
      cantidad: gratis,
      unigratis,
      num,
    }));
