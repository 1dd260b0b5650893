/*
 * Fills the plant's area: the lists of order types and priorities, then for each company up to 14
 * production orders with their product, their reference and the materials they use. `ordenDe`
 * derives a whole order from its position `n` without drawing anything, so each special case sits
 * at a known place. The detail tables are built from the finished orders and joined to them by
 * `DOC_ID_CORP`. Products must already be in `INVT_Ficha_Principal`.
 */
import type { Base } from '../motor/base.ts';
import { conCeros, dia } from './azar.ts';
import { empresas } from './empresas.ts';

const tipos = [
  ['STK', 'Para inventario'],
  ['PED', 'Sobre pedido'],
  ['MUE', 'Muestra'],
] as const;

/**
 * The order counts: it becomes the rank 1 to 3 in `Integer_1`.
 */
const prioridades: [codigo: string, nombre: string, color: number][] = [
  ['P1', 'Baja', 0x2e7d4f],
  ['P2', 'Media', 0xb26a00],
  ['P3', 'Urgente', 0xc42d2c],
];

/**
 * Fields are named like the columns, because the query's rows are used as they come.
 */
interface Producto {
  PRODUCT_ID: string;
  PRODUCT_ID_CORP: string;
  PRODUCT_NAME: string;
}

/**
 * The last one is empty, so the orders at positions 5 and 11 have no status.
 */
const estados = ['PL', 'PE', 'PP', 'EE', 'F', ''];
const clientes = ['Abarrotes El Roble', "Hotel D'Angelo", 'Comedor Las Palmas'];

function ordenDe({ PRODUCT_ID_CORP, PRODUCT_NAME }: Producto, Corp: string, Doc_ID: number, n: number) {
  // Sizes rise by 150 and progress goes in quarters, from nothing at `n % 5` = 0 to everything at
  // 4. For `n` = 3, 850 are ordered, 637.5 rounds to 638 made, 319 are delivered, 212 are still to
  // make and 531 to deliver.
  const elaborar = 400 + n * 150;
  const elaboradas = Math.round((elaborar * (n % 5)) / 4);
  const entregadas = Math.round(elaboradas / 2);
  // Positions with a special case: 5 has neither type nor priority, 11 no start and no estimated
  // delivery, 12 is void and 13 confirmed. Required dates repeat after twelve, so the void order
  // is due today like the first; those at 8 and 9 are overdue.
  return {
    ADJUSTMENT_TYPE: 'PR',
    void: n === 12,
    Confirmed: n === 13,
    Corp,
    Doc_ID,
    DOC_ID_CORP: `OP${conCeros(Doc_ID, 5)}-${Corp}`,
    NOMBRE_PRODUCTO_PRODUC: PRODUCT_NAME,
    PRODUCCproducto: PRODUCT_ID_CORP,
    pedidoProduccion_Clientes: clientes[n % clientes.length] as string,
    // Some are due today and tomorrow, the others in the weeks around.
    FECHA_REQUERIDA_PROD: dia([0, 1, 0, 3, 8, 15, 25, 40, -5, -12, 60, 2][n % 12] as number),
    FECHA_INGRESO_orden: dia(-10 - n),
    'DOC REF PRODUCC': `REF-${Doc_ID}`,
    'LOTE PRODUCCION': `L${conCeros(n + 1, 3)}`,
    Tipo_OP_Trf: n === 5 ? '' : (tipos[n % tipos.length]?.[0] as string),
    Tipo_Prioridad_OP: n === 5 ? '' : (prioridades[n % prioridades.length]?.[0] as string),
    STATUS_PROCESO_PROD: estados[n % estados.length] as string,
    RE_ORDER_N: `RO-${n + 1}`,
    PedidoProduccion_Observacion: n % 2 ? '' : 'Etiqueta nueva en el frente',
    PedidoProduccion_Referencia: `Pedido ${300 + n}`,
    MEMO_GENERAL_PRODUC: n % 3 ? '' : 'Limpiar la línea antes de empezar.\nUsar guantes.',
    MEMO_BODEGA_PRODUC: '',
    MEMO_RESPONSABLE_PRODUC: 'Turno de la mañana',
    MEMO_AVANCE_PRODUC: '',
    UNIDADES_A_ELABORAR: elaborar,
    Unidades_elaboradas: elaboradas,
    Unidades_pdts_elaborar: elaborar - elaboradas,
    Unidades_entregadas: entregadas,
    Unidades_pdtes_entregar: elaborar - entregadas,
    Numero_caja_inicial: 1000 + n * 100,
    UnidadesProduccion_UMC: elaborar / 8,
    'ENTERED DATE': dia(-11 - n),
    FECHA_ENTREGA_CLIENTE: dia(20 + n),
    Fecha_inicio_proceso_prod: n === 11 ? '' : dia(-6 + n * 2),
    FECHA_PROB_FIN_PROCESO: dia(4 + n * 2),
    FechaEstimadaEntrega: n === 11 ? '' : dia(3 + n * 3),
    GenericoInteger: 8 + n,
    FECHA_FIN_PROCESO: '',
    DATE_I: '',
  };
}

/** Orders of the plant with what each consumes. One is void and one confirmed; the others are open. */
export function llenarManufactura(base: Base): void {
  // Both lists share the table and are told apart by `Codigo_Lista`; types have no rank or colour
  // and get 0.
  base.insertar('SIST_Listas_Produccion', [
    ...tipos.map(([Codigo, Descripcion]) => ({
      Codigo_Lista: 'TIPOP',
      Codigo,
      Descripcion,
      Integer_1: 0,
      color: 0,
    })),
    ...prioridades.map(([Codigo, Descripcion, color], n) => ({
      Codigo_Lista: 'PRIOP',
      Codigo,
      Descripcion,
      Integer_1: n + 1,
      color,
    })),
  ]);
  // The company's place keeps document numbers apart: 501 to 514 for the first, 601 to 614 for the
  // second. That holds up to 100 orders per company.
  for (const [lugar, { codigo }] of empresas.entries()) {
    // 14 is just enough to reach positions 12 and 13; a company with fewer products has no void or
    // no confirmed order.
    const productos = base.filas<Producto>(
      'SELECT PRODUCT_ID, PRODUCT_ID_CORP, PRODUCT_NAME FROM INVT_Ficha_Principal WHERE corp = ? LIMIT 14',
      [codigo],
    );
    const ordenes = productos.map((producto, n) => ordenDe(producto, codigo, 501 + lugar * 100 + n, n));
    base.insertar('INVT_AJUSTES_PRINCIPAL', ordenes);
    // Orders and products share their index, since one was mapped from the other.
    base.insertar(
      'INVT_Produccion_Requi_Detalle',
      ordenes.map(({ Doc_ID, DOC_ID_CORP }, n) => ({
        Proceso_ID: Doc_ID,
        'PRODUCT ID': productos[n]?.PRODUCT_ID ?? '',
        code_doc_corp: DOC_ID_CORP,
      })),
    );
    base.insertar(
      'INVT_Produccion_Ordenes_Princip',
      ordenes.map(({ DOC_ID_CORP, Doc_ID }) => ({
        code_doc_corp: DOC_ID_CORP,
        reference: `OP ${Doc_ID}`,
        confirm_info: '',
      })),
    );
    // Only the first eight orders have materials, three each, so later ones show how an order
    // without any looks. Per unit they need 1, 1.5 and 2.
    base.insertar(
      'INVT_Producto_Movimientos',
      ordenes.slice(0, 8).flatMap(({ DOC_ID_CORP }, n) =>
        ['Frasco 250 g', 'Tapa metálica', 'Etiqueta'].map((PRODUCT_NAME, parte) => ({
          DOC_ID_CORP,
          I_E_SIGN: '-',
          PRODUCT_ID: `MP${conCeros(parte + 1, 4)}`,
          PRODUCT_NAME,
          UM: 'PZA',
          ORIGINAL_QTY: 5000 - n * 100,
          NEW_QTY: 1 + parte / 2,
        })),
      ),
    );
  }
}
