import { sumar } from '../shell/numeros.ts';
import type { LineaEnviada, PedidoEnviado } from './consulta.datos.ts';

/** The orders by their number, as a number; those without one come last. */
export function porNumero(pedidos: PedidoEnviado[]): PedidoEnviado[] {
  const numeroDe = ({ numero }: PedidoEnviado) => Number.parseFloat(numero) || Number.MAX_VALUE;
  return [...pedidos].sort((uno, otro) => numeroDe(uno) - numeroDe(otro));
}

/** What an order's lines come to. Only the second tax is added: the first one is in the price. */
export function totalesEnviado(lineas: LineaEnviada[]) {
  const subtotal = sumar(...lineas.map(({ total }) => total));
  const impuestos = sumar(...lineas.map(({ impuesto2 }) => impuesto2));
  return { subtotal, impuestos, total: sumar(subtotal, impuestos) };
}
