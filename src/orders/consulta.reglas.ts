import { sumar } from '../shell/numeros.ts';
import type { LineaEnviada, PedidoEnviado } from './consulta.datos.ts';

/** The orders by their number, as a number; those without one come last. */
export const porNumero = (pedidos: PedidoEnviado[]): PedidoEnviado[] =>
  pedidos
    .map((pedido) => ({ pedido, numero: Number.parseFloat(pedido.numero) || Number.POSITIVE_INFINITY }))
    .sort((a, b) => (a.numero < b.numero ? -1 : a.numero > b.numero ? 1 : 0))
    .map(({ pedido }) => pedido);

/** What an order's lines come to. Only the second tax is added: the first one is in the price. */
export function totalesEnviado(lineas: LineaEnviada[]) {
  const subtotal = sumar(...lineas.map(({ total }) => total));
  const impuestos = sumar(...lineas.map(({ impuesto2 }) => impuesto2));
  return { subtotal, impuestos, total: sumar(subtotal, impuestos) };
}
