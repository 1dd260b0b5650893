import { expect, test } from 'vitest';
import { leerCampos } from '../../stand-ins/kiv3/motor/consulta.ts';
import { lineasGuardadas, lineasNuevas, order_header, order_line, quotation_header } from './envio.reglas.ts';
import { filaPendiente, leerLineas } from './guardados.datos.ts';
import type { Documento, order_item } from './pedidos.tipos.ts';

const codigo = (id: string) => ({ id, nombre: id });

const encabezado: Documento = {
  cliente: { ...codigo('C#1&'), lista: 1 },
  vendedor: codigo('V01'),
  bodega: codigo('B01'),
  moneda: codigo('MN'),
  transp: codigo('ninguno'),
  fecha_pedido: '05/03/2024',
  fecha_entrega: '08/03/2024',
  hora: '09:05',
  contacto: 'José & Co',
  observaciones: '50% | urgente',
  descuento: '5',
  productos: [],
};

const arroz: order_item = {
  codigo: 'ABA1',
  nombre: 'Arroz',
  unidad: 'CAJA',
  precio: 12.5,
  moneda: 'pesos',
  cantidad: 2,
  gratis: 0,
  cant_orig: 0,
  prom_cod: '',
  promo: 0,
  imp1: 1,
  pr_incimp: 'N',
  pr_precio_alt: 0,
  pr_tipo_precio: 'L1',
  pr_preciovta_orig: 13,
  pr_desc_cliente: 1.5,
  pr_dsctomaxlineagp: 10,
  pr_dsctolineagp: 4,
  pr_preciofinal_con_dscto: 12.5,
};
const frijol: order_item = {
  ...arroz,
  codigo: 'ABA2',
  gratis: 2,
  cant_orig: 3,
  prom_cod: 'P7',
  promo: 1,
  imp1: 0,
};

/** What the server sees after the browser has encoded the rest of the address. */
function leer(lineas: string): Record<string, unknown>[] {
  const consulta = new URL(`http://kiv3/?vData2=${lineas}&vFin=1`).search.slice(1);
  return JSON.parse(leerCampos(consulta, 'vData2').join('|'));
}

test('joins the head of an order, and that of a quotation in its own order', () => {
  expect(order_header(encabezado, 'web')).toBe(
    'C%231%26|05/03/2024|09:05|V01|B01|08/03/2024|MN|Jos%E9%20%26%20Co|50%25%20/%20urgente|5|web|ninguno',
  );
  expect(quotation_header(encabezado, 'uuid-1')).toBe(
    'C%231%26|05/03/2024|08/03/2024|V01|MN|B01|ninguno|Jos%E9%20%26%20Co|50%25%20/%20urgente|uuid-1',
  );
});

test('writes a line with its members in the order that the server reads', () => {
  expect(order_line(arroz)).toBe(
    '{"id_prod":"ABA1","cant":2,"precio_unit":12.5,"imp1":1,"info_adicional":"undefined",' +
      '"descto_soli":"undefined","precio_soli":"undefined","motiv_solic":"","promo":"0","cod_promo":"",' +
      '"pr_incimp":"N","pr_precio_alt":0,"pr_tipo_precio":"L1","pr_preciovta_orig":13,"pr_desc_cliente":1.5,' +
      '"pr_dsctomaxlineagp":10,"pr_dsctolineagp":4,"pr_preciofinal_con_dscto":12.5}',
  );
});

test('puts the free goods of an order after its lines, and leaves them out of a quotation', () => {
  expect(leer(lineasNuevas([arroz, frijol], false)).slice(2)).toEqual([
    {
      id_prod: 'ABA2',
      cant: 2,
      precio_unit: 12.5,
      info_adicional: '',
      descto_soli: '',
      precio_soli: '',
      motiv_solic: '',
      promo: '1',
      cod_promo: 'P7',
      cant_orig: 3,
    },
  ]);
  expect(leer(lineasNuevas([arroz, frijol], true))).toHaveLength(2);
});

test.each([
  ['no reason and no free units', {}, ''],
  ['no reason and free units', { gratis: 1 }, 'undefined'],
  ['a line that was never priced', { gratis: undefined }, 'undefined'],
  ['a reason', { motiv_solic: 'Daño "leve" \\ 5%+1|2\n' }, 'Daño "leve" \\ 5%+1|2\n'],
])('sends as reason of %s', (_, cambios, motiv_solic) => {
  expect(leer(lineasNuevas([{ ...arroz, ...cambios }], true))[0]).toMatchObject({ motiv_solic });
});

test('brings typed texts and strange codes whole to the server', () => {
  const [linea] = leer(
    lineasNuevas([{ ...arroz, codigo: 'TUBO#2+1 "½" & más', info_adicional: '|3;50% "A&B" #1|7;' }], true),
  );
  expect(linea).toMatchObject({ id_prod: 'TUBO#2+1 "½" & más', info_adicional: '|3;50% "A&B" #1|7;' });
});

test('a kept order goes without tax marks, and gives free goods only where nothing was requested', () => {
  const pedida = {
    ...frijol,
    codigo: 'ABA3',
    motiv_solic: 'Cliente nuevo',
    precio_sol: 11,
    precio_descto: 12,
  };
  const guardadas = JSON.parse(JSON.stringify([{ ...arroz, precio_sol: null }, frijol, pedida]));
  const lineas = leer(lineasGuardadas(guardadas, false));
  expect(lineas.map(({ id_prod }) => id_prod)).toEqual(['ABA1', 'ABA2', 'ABA3', 'ABA2']);
  expect(lineas.some((una) => 'imp1' in una || 'cant_orig' in una)).toBe(false);
  expect(lineas[0]).toMatchObject({ precio_soli: 'null', descto_soli: 'undefined' });
  expect(lineas[2]).toMatchObject({ precio_soli: '11', descto_soli: '12', motiv_solic: 'Cliente nuevo' });
  expect(lineas[3]).toMatchObject({ cant: 2, precio_soli: 'undefined', promo: '1', cod_promo: 'P7' });
  expect(leer(lineasGuardadas(guardadas, true)), 'a quotation has no free goods').toHaveLength(3);
});

test('a line waits on the device as every version reads it', () => {
  const guardada = {
    ...{ c1: 'ABA1', c2: 'Arroz', c3: 'CAJA', c5: 'Venta', c10: 12.5 },
    ...{ id: 'ABA1', nombre: 'Arroz', indice: 'A', pu: 12.5, stock: 'Venta', moneda: 'pesos' },
  };
  const { productos } = filaPendiente(
    { ...encabezado, productos: [{ ...arroz, tipo: 'Venta' }] },
    { iva: '', total: '', geo_inicio: '' },
  );
  expect(JSON.parse(String(productos))).toMatchObject([{ ...guardada, cantidad: 2 }]);
  // Earlier versions kept some quantities as texts.
  const [leida] = leerLineas(JSON.stringify([{ ...guardada, cantidad: '2' }]));
  expect(leida).toMatchObject({ codigo: 'ABA1', nombre: 'Arroz', unidad: 'CAJA', precio: 12.5, cantidad: 2 });
});
