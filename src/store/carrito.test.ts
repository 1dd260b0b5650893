import { expect, test } from 'vitest';
import {
  type Articulo,
  conCantidad,
  conUnoMas,
  encabezado,
  escribirLineas,
  esDe,
  excede,
  type Linea,
  leerFactura,
  leerLineas,
  renglones,
  sinLinea,
  totales,
} from './carrito.reglas.ts';

const articulo = (codigo: string, precio: number, disponible = 10): Articulo => ({
  codigo,
  nombre: `El ${codigo}`,
  unidad: 'PZA',
  disponible,
  precio,
});

const con = (lineas: Linea[], ...articulos: Articulo[]): Linea[] =>
  articulos.reduce<Linea[]>((unas, uno) => conUnoMas(unas, uno) as Linea[], lineas);

test('a cart adds up its lines, and numbers them anew when one goes', () => {
  const lleno = con([], articulo('A', 10), articulo('B', 0.1, 0), articulo('C', 0.2), articulo('A', 10));
  const lineas = conCantidad(lleno, 'A', 2.5);
  expect(totales(lineas)).toEqual({ subtotal: 25.3, piezas: 4 });
  expect(sinLinea(lineas, 'B').map(({ codigo, num }) => [codigo, num])).toEqual([
    ['A', 0],
    ['C', 1],
  ]);
});

test('one more is bounded by the stock that the list has now', () => {
  const lineas = con([], articulo('A', 10, 1));
  expect(conUnoMas(lineas, articulo('A', 10, 1))).toBe(excede);
  expect(totales(con(lineas, articulo('A', 10, 2))).piezas).toBe(2);
});

test('a kept cart comes back with its company and what is known of its sending', () => {
  const lugar = { servidor: 'http://uno', empresa: '01', sucursal: '002' };
  const lineas = con([], { ...articulo('A', 10), disponible: Number.NaN, descripcion: 'Descripción' });
  expect(leerLineas(escribirLineas(lineas, { lugar, enviado: 'ayer' }))).toMatchObject({
    lineas: [{ codigo: 'A', disponible: Number.NaN, descripcion: 'Descripción', cantidad: 1, valor: 10 }],
    lugar,
    enviado: 'ayer',
  });
  expect(leerLineas('[{"c1":"A","c10":3,"cantidad":"2.5"}]')).toMatchObject({
    lineas: [{ cantidad: 2.5, valor: 7.5 }],
    lugar: undefined,
    enviado: '',
  });
  expect(leerLineas('')).toBeUndefined();
});

test.each([
  [{}, true],
  [{ sucursal: '003' }, false],
  [{ empresa: '02' }, false],
  [{ servidor: 'http://dos' }, false],
  // Earlier versions didn't note the branch.
  [{ sucursal: '' }, true],
])('a cart that differs in %j may be sent from here: %s', (cambio, suyo) => {
  const aqui = { servidor: 'http://uno', empresa: '01', sucursal: '002' };
  expect(esDe({ ...aqui, ...cambio }, aqui)).toBe(suyo);
});

test('an invoice is written in fields, which a typed sign cannot break', () => {
  const factura = { vendedor: 'V01', moneda: 'US', sucursal: '02', referencia: 'Mesa|4' };
  expect(encabezado(factura)).toBe('||||V01|US||0|02|Mesa 4|');
  const lineas = conCantidad(con([], articulo('A1', 10.5), articulo('B2', 3)), 'A1', 2.5);
  expect(renglones(lineas)).toBe('A1|2.5|10.5|0|0|0|B2|1|3|0|0|0|');
});

test.each<[string, string | true | undefined, string?]>([
  ['OK: factura 12', true],
  ['OK: factura 12', true, 'Errores: 0'],
  ['Factura 12 OK', true],
  ['Error: TOKEN vencido', 'Error: TOKEN vencido'],
  ['El vendedor no existe', 'El vendedor no existe'],
  ['', undefined],
  ['', 'Error: sin permiso', 'Error: sin permiso'],
])('the server says "%s" of an invoice: %s', (c2, dicho, antes) => {
  const respuesta = [antes, c2].map((texto, n) => ({ c1: `Resul${n + 1}`, c2: texto }));
  expect(leerFactura(JSON.stringify(respuesta))).toBe(dicho);
});

test('an answer that is none leaves it open whether the invoice exists', () => {
  for (const nada of ['', '[]', '[null]', '<html>OK</html>']) expect(leerFactura(nada)).toBeUndefined();
});
