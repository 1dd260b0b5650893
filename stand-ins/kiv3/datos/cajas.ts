/*
 * Fills the demo tables for boxes of goods sold by weight: the packings they came in, the
 * customers' orders that ask for them, and the boxes themselves. Packings and orders name products
 * by their place in one list read from the inventory, which therefore has to be filled first.
 * Boxes point to their packing by `ORDEN` and, where one is already assigned, to an order by
 * `PEDIDO`. Weights and purchase numbers come from one seeded sequence, so they are the same in
 * every run, while dates move with today.
 */
import type { Base } from '../motor/base.ts';
import { Azar, centavos, conCeros, dia } from './azar.ts';

interface Packing {
  /** Number of the purchase order, of the inventory movement and of the supplier's own packing. */
  orden: number;
  movimiento: number;
  /**
   * Differs from `orden` in the second packing only, where 4813 goes with 20571. Boxes are tied to
   * `orden`, not to this.
   */
  delProveedor: number;
  proveedor: string;
  /** How the supplier writes the box numbers: 1 and 2 as a serial number, 3 filled up with zeros. */
  plantilla: string;
  /** Products by weight, by their place, with the number of boxes of each. */
  cajas: [producto: number, cuantas: number][];
  /** Begins the entry document of the boxes. */
  entrada: 'A' | 'C';
}

/**
 * Places go from 0 to 8, the nine products that `llenarCajas` reads. The second packing is the
 * large one, with 500 boxes; the others have between 4 and 12.
 */
const packings: Packing[] = [
  {
    orden: 4812,
    movimiento: 91004,
    delProveedor: 4812,
    proveedor: 'Ganadera Rancho Alto',
    plantilla: '',
    cajas: [
      [0, 7],
      [1, 5],
    ],
    entrada: 'C',
  },
  {
    orden: 4813,
    movimiento: 91005,
    delProveedor: 20571,
    proveedor: 'Agrícola Huerta Real',
    plantilla: '',
    cajas: [
      [5, 260],
      [8, 240],
    ],
    entrada: 'C',
  },
  {
    orden: 4814,
    movimiento: 91006,
    delProveedor: 4814,
    proveedor: 'Bright Foods Imports LLC',
    plantilla: '1',
    cajas: [[2, 6]],
    entrada: 'C',
  },
  {
    orden: 4815,
    movimiento: 91007,
    delProveedor: 4815,
    proveedor: 'Pesquera Mar Adentro',
    plantilla: '3',
    cajas: [[3, 6]],
    entrada: 'A',
  },
  {
    orden: 4816,
    movimiento: 91008,
    delProveedor: 4816,
    proveedor: 'Ganadera Rancho Alto',
    plantilla: '',
    cajas: [[0, 4]],
    entrada: 'A',
  },
];

/**
 * `lineas` holds places in the same product list as the packings' `cajas`, and each of them occurs
 * in some packing.
 */
const pedidos = [
  { numero: 7301, cliente: 'C0002', transporte: 'Transportes Hermanos Lara', modelo: '1', lineas: [0, 1] },
  { numero: 7302, cliente: 'C0005', transporte: 'Ruta Tonalá', modelo: '2', lineas: [5] },
  { numero: 7303, cliente: 'C0009', transporte: 'Recoge en bodega', modelo: '3', lineas: [2, 3] },
  { numero: 7304, cliente: 'C0012', transporte: 'Ruta Chapala', modelo: '0', lineas: [8] },
];

/** Packings with their boxes, and the orders that wait for some of them. */
export function llenarCajas(base: Base): void {
  // Draws are used up in order, first the purchase numbers, then one for each box's weight. One
  // more draw in between changes all values after it.
  const azar = new Azar(91);
  // The order by `ROWID` keeps the places steady. With fewer than nine such products, the places
  // beyond the end are stored as an empty code.
  const productos = base
    .filas<{ codigo: string }>(
      `SELECT PRODUCT_ID codigo FROM INVT_Ficha_Principal WHERE corp = '01' AND UM = 'KG' ORDER BY ROWID LIMIT 9`,
    )
    .map(({ codigo }) => codigo);

  base.crearTabla('SRV_Packings', {
    ORDEN: 'int',
    MOVIMIENTO: 'int',
    DEL_PROVEEDOR: 'int',
    CORP: 'text',
    PROVEEDOR: 'text',
    FECHA: 'date',
    PLANTILLA: 'text',
  });
  base.insertar(
    'SRV_Packings',
    packings.map((uno, n) => ({
      ORDEN: uno.orden,
      MOVIMIENTO: uno.movimiento,
      DEL_PROVEEDOR: uno.delProveedor,
      CORP: '01',
      PROVEEDOR: uno.proveedor,
      FECHA: dia(-n),
      PLANTILLA: uno.plantilla,
    })),
  );

  base.crearTabla('SRV_Pedidos_Cajas', {
    NUMERO: 'int',
    CORP: 'text',
    CODIGO_CLIENTE: 'text',
    FECHA_ENTREGA: 'date',
    TRANSPORTE: 'text',
    ORDEN_COMPRA: 'text',
    MODELO_ETIQUETA: 'text',
  });
  base.insertar(
    'SRV_Pedidos_Cajas',
    pedidos.map(({ numero, cliente, transporte, modelo }, n) => ({
      NUMERO: numero,
      CORP: '01',
      CODIGO_CLIENTE: cliente,
      FECHA_ENTREGA: dia(n + 1),
      TRANSPORTE: transporte,
      ORDEN_COMPRA: `OC-${azar.entre(1000, 9999)}`,
      MODELO_ETIQUETA: modelo,
    })),
  );
  base.crearTabla('SRV_Pedidos_Cajas_Lineas', { NUMERO: 'int', PRODUCT_ID: 'text', CAJAS: 'int' });
  // Every line asks for three boxes, whatever the packings hold.
  base.insertar(
    'SRV_Pedidos_Cajas_Lineas',
    pedidos.flatMap(({ numero, lineas }) =>
      lineas.map((producto) => ({ NUMERO: numero, PRODUCT_ID: productos[producto] ?? '', CAJAS: 3 })),
    ),
  );

  base.crearTabla('SRV_Cajas', {
    REGISTRO: 'int',
    ORDEN: 'int',
    NUMERO: 'int',
    PRODUCT_ID: 'text',
    PESO_NETO: 'real',
    ENTRADA: 'text',
    PEDIDO: 'int',
    ESTATUS: 'text',
    DISPONIBLE: 'bool',
    CALIFICACION: 'text',
    COMENTARIO: 'text',
    CALIFICADA_POR: 'text',
    TEMPERATURA: 'text',
    PESO_VERIFICADO: 'text',
    EMPAQUE: 'date',
    CADUCIDAD: 'date',
    IMPRESIONES: 'int',
  });
  // Counts on through all packings, while `numero` starts again in each: the first box of the
  // second packing has `REGISTRO` 13 and number 1.
  let registro = 0;
  for (const { orden, plantilla, cajas, entrada } of packings) {
    let numero = 0;
    base.insertar(
      'SRV_Cajas',
      cajas.flatMap(([producto, cuantas]) =>
        Array.from({ length: cuantas }, () => {
          // Counts through the products of a packing as well, so the second product of 4812 begins
          // with box 8.
          numero++;
          registro++;
          // The special cases go by the short count, not by the long number stored for some
          // suppliers, such as 48140001. Box 1 is already assigned to the first order that wants
          // its product, so 4812 gives one to 7301. Order 7304 gets none, as its product begins at
          // box 261. Box 4 is the one with `RET`, so a packing needs at least four boxes to show
          // that case.
          return {
            REGISTRO: registro,
            ORDEN: orden,
            // Suppliers have long numbers of their own.
            NUMERO: plantilla ? Number(`${orden}${conCeros(numero, 4)}`) : numero,
            PRODUCT_ID: productos[producto] ?? '',
            PESO_NETO: centavos(20 + azar.fraccion() * 20),
            ENTRADA: `${entrada}${orden}`,
            PEDIDO: numero === 1 ? (pedidos.find(({ lineas }) => lineas.includes(producto))?.numero ?? 0) : 0,
            ESTATUS: numero === 4 ? 'RET' : '',
            DISPONIBLE: numero === 4,
            EMPAQUE: dia(-2),
            CADUCIDAD: producto === 5 ? '' : dia(28),
          };
        }),
      ),
    );
  }
}
