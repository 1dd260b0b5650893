import { expect, test } from 'vitest';
import type { LineaEnviada, PedidoEnviado } from './consulta.datos.ts';
import { porNumero, totalesEnviado } from './consulta.reglas.ts';

test('orders stand by their number as a number', () => {
  const pedidos = ['100', 'sin número', '9', '', '10'].map((numero) => ({ numero }) as PedidoEnviado);
  expect(porNumero(pedidos).map(({ numero }) => numero)).toEqual(['9', '10', '100', 'sin número', '']);
});

test('the first tax takes no part in what an order comes to', () => {
  const lineas = [
    { total: 1520.5, impuesto1: 7, impuesto2: 12.5 },
    { total: 314.25, impuesto1: 9, impuesto2: 20 },
  ] as LineaEnviada[];
  expect(totalesEnviado(lineas)).toEqual({ subtotal: 1834.75, impuestos: 32.5, total: 1867.25 });
});
