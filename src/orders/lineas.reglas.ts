import type { order_item, PreciosLinea } from './pedidos.tipos.ts';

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
  imp1?: string;
}

/** The totals, then a price for each line. */
export type order_pricing_reply = [Totales, ...PrecioRecibido[]];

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
 * Puts the server's prices on the lines they belong to. While the user's own free units stand (`conservar`), only
 * lines that were never priced take them. Quotations have no promotions.
 */
export function aplicarPrecios(
  lineas: order_item[],
  precios: PrecioRecibido[],
  { conservar, esCotizacion }: { conservar: boolean; esCotizacion: boolean },
): void {
  for (const [n, linea] of lineas.entries()) {
    const precio = precios[n];
    if (precio?.pr_cod !== linea.c1 || (conservar && linea.prom_cod !== undefined)) continue;
    const { uni_gra, prom_cod } = precio;
    Object.assign(linea, preciosDe(precio), {
      gratis: uni_gra,
      unigratis: uni_gra,
      cant_orig: uni_gra,
      prom_cod,
      pu_gratis: 0,
      imp1: precio.imp1 === 'true' ? 1 : 0,
      ...(!esCotizacion && { promo: prom_cod ? 1 : 0 }),
    });
  }
}

/**
 * Takes the free units off a line whose quantity the server hasn't seen: they belong to another quantity, and a
 * server refuses an order that claims too many.
 */
export function quitarPromocion(linea: order_item): void {
  if (linea.prom_cod === undefined) return;
  Object.assign(linea, { gratis: 0, unigratis: 0, cant_orig: 0, prom_cod: '' });
  if (linea.promo !== undefined) linea.promo = 0;
}

const esNumero = (valor: unknown) => typeof valor === 'number' && !Number.isNaN(valor);

/** The salesperson asks for another price of the line. */
export const conSolicitud = ({ precio_sol, precio_descto }: order_item): boolean =>
  esNumero(precio_sol) && esNumero(precio_descto);

/** Sets each line's place and value, and gives the sum. */
export function valorar(lineas: order_item[]): number {
  let suma = 0;
  for (const [num, linea] of lineas.entries()) {
    const valor = linea.pu * Number(linea.cantidad);
    Object.assign(linea, { num, valor, ...(conSolicitud(linea) && { abc: true }) });
    suma += valor;
  }
  return suma;
}
