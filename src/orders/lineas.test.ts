import { expect, test } from 'vitest';
import { sumar } from '../shell/numeros.ts';
import { conCantidad, conOtroPrecio, conPrecios, type PrecioRecibido } from './lineas.reglas.ts';
import type { order_item } from './pedidos.tipos.ts';

const linea = (codigo: string, mas: Partial<order_item> = {}): order_item => ({
  ...{ codigo, nombre: codigo, unidad: 'CAJA', precio: 10, moneda: 'pesos', cantidad: 10 },
  ...mas,
});
const precio: PrecioRecibido = {
  pr_cod: 'A',
  uni_gra: 2,
  prom_cod: 'P7',
  imp1: 'true',
  pr_incimp: 'N',
  pr_precio_alt: 0,
  pr_tipo_precio: 'L',
  pr_preciovta_orig: 11,
  pr_desc_cliente: 0,
  pr_dsctomaxlineagp: 9,
  pr_dsctolineagp: 9,
  pr_preciofinal_con_dscto: 10,
};
const pedido = { conservar: false, esCotizacion: false };

test.each<[string, order_item, PrecioRecibido, typeof pedido, Partial<order_item>]>([
  [
    'takes prices, taxes and free units',
    linea('A'),
    precio,
    pedido,
    { gratis: 2, unigratis: 2, cant_orig: 2, promo: 1, imp1: 1, pr_dsctolineagp: 9, precio: 10 },
  ],
  ['has no promotion without a code', linea('A'), { ...precio, prom_cod: '' }, pedido, { promo: 0 }],
  [
    'loses all prices when one is missing',
    linea('A'),
    { ...precio, pr_tipo_precio: undefined, imp1: '' },
    pedido,
    { pr_tipo_precio: 0, pr_preciovta_orig: 0, imp1: 0, gratis: 2 },
  ],
  ['ignores the price of another product', linea('B', { gratis: 5 }), precio, pedido, { gratis: 5 }],
  [
    'keeps the free units that the user set',
    linea('A', { gratis: 1, prom_cod: 'P7' }),
    precio,
    { ...pedido, conservar: true },
    { gratis: 1 },
  ],
  ['takes its first prices even then', linea('A'), precio, { ...pedido, conservar: true }, { gratis: 2 }],
  [
    'marks no promotion in a quotation',
    linea('A'),
    precio,
    { ...pedido, esCotizacion: true },
    { gratis: 2, promo: undefined },
  ],
])('a line %s', (_, una, recibido, opciones, esperado) => {
  const [valorada] = conPrecios([una], [recibido, { ...precio, pr_cod: 'X' }], opciones);
  expect({ promo: undefined, ...valorada }).toMatchObject(esperado);
});

test('another quantity has no free units until it is priced, even while the user keeps those of other lines', () => {
  const [valorada] = conPrecios([linea('A')], [precio], pedido);
  const cambiada = conCantidad(valorada as order_item, sumar(0.57, 1));
  expect(cambiada).toMatchObject({ cantidad: 1.57, imp1: 1 });
  expect(cambiada.gratis).toBeUndefined();
  const [otra] = conPrecios([cambiada], [{ ...precio, uni_gra: Number.NaN }], { ...pedido, conservar: true });
  expect(otra).toMatchObject({ gratis: 0, prom_cod: 'P7' });
});

test.each([
  ['follows a higher price', 23.44, 21.1, 10, 28.13, { precio_sol: 21.1, precio_descto: 24.99 }],
  ['stays as it was at the same price', 23.44, 21.1, 10, 23.44, { precio_sol: 21.1, precio_descto: 10 }],
  ['is gone once the product costs no more', 23.44, 21.1, 10, 21.1, {}],
  ['stays where more than the price was asked', 10, 12, -20, 11, { precio_sol: 12, precio_descto: -9.09 }],
])('what was asked for a line %s', (_, precio, precio_sol, precio_descto, nuevo, queda) => {
  const antes = linea('A', { precio, precio_sol, precio_descto, abc: true });
  const { abc, ...resto } = conOtroPrecio(antes, nuevo);
  expect(resto).toEqual(linea('A', { precio: nuevo, ...queda }));
  expect(abc).toBe('precio_sol' in queda || undefined);
});
