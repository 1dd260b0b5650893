/*
 * Creates the tables that the order services need and then fills them by placing orders through
 * those services, so that demo orders take the same path as real requests. For each order
 * `llenarEnviados` picks a customer and products, `lineasDe` prices them, `guardar` stores the
 * order and returns its number, and `avanzar` moves it on according to its age. Customers,
 * warehouses and products must be there before.
 */
import type { Base } from '../motor/base.ts';
import { guardar, type Linea } from '../servicios/pedidos.ts';
import { valorar } from '../servicios/precios.ts';
import { Azar, dia } from './azar.ts';

/** What the order services keep beside the tables that statements read. */
export function llenarPedidos(base: Base): void {
  // `CONTRATO_NUM` is the order's number throughout, the same as `contrato_id` in
  // `CLNT_Pedidos_Principal`.
  base.crearTabla('SRV_Pedidos', {
    CONTRATO_NUM: 'int',
    HORA: 'text',
    DESCUENTO: 'real',
    DISPOSITIVO: 'text',
  });
  // The requested price and discount are texts, because an empty one means that nothing was asked
  // for.
  base.crearTabla('SRV_Pedidos_Lineas', {
    CONTRATO_NUM: 'int',
    PRODUCT_ID: 'text',
    CANTIDAD: 'real',
    PRECIO: 'real',
    PROMOCION: 'text',
    PRECIO_SOLICITADO: 'text',
    DESCUENTO_SOLICITADO: 'text',
    MOTIVO: 'text',
    INFO_ADICIONAL: 'text',
    ASIGNADO: 'real',
  });
  base.crearTabla('SRV_Pedidos_Rastro', {
    CONTRATO_NUM: 'int',
    TIPO: 'text',
    NUMERO: 'int',
    FECHA: 'date',
    HORA: 'text',
    USUARIO: 'text',
  });
  base.crearTabla('SRV_Correos', { PARA: 'text', COPIA: 'text', DOCUMENTO: 'int' });

  // The cold store sells only through the people who know it.
  base.crearTabla('SRV_Bodegas_Usuarios', { WARE_CODE: 'text', USUARIOS: 'text' });
  // The users stand in one text, separated by commas: here 1 and 5.
  base.insertar('SRV_Bodegas_Usuarios', [{ WARE_CODE: 'B02', USUARIOS: '1,5' }]);

  base.crearTabla('SRV_Campos_Linea', {
    NUMERO: 'int',
    REFERENCIA: 'text',
    OBLIGATORIO: 'bool',
    CONSULTA: 'bool',
  });
  base.insertar('SRV_Campos_Linea', [
    { NUMERO: 3, REFERENCIA: 'Caducidad mínima', OBLIGATORIO: false, CONSULTA: false },
    { NUMERO: 7, REFERENCIA: 'Empaque especial', OBLIGATORIO: false, CONSULTA: false },
  ]);

  // Last, because saving and advancing orders writes to the tables created above.
  llenarEnviados(base);
}

/**
 * Named after the aliases in the query, so that a row can be spread into the calls to `valorar`
 * and `guardar` as it is.
 */
interface Venta {
  empresa: string;
  cliente: string;
  vendedor: string;
  moneda: string;
  sucursal: string;
  bodega: string;
}

/** What is left of the last months' sales, the oldest first. */
function llenarEnviados(base: Base): void {
  const azar = new Azar(23);
  // One row per customer and listed warehouse of its company. AND binds before OR: the conditions
  // on state and code narrow the other companies, while customers of company 02 pass whatever
  // their state.
  const ventas = base.filas<Venta>(
    `SELECT EMPRESA empresa, CODIGO_CLIENTE cliente, SALESMAN vendedor, TIPO_MONEDA moneda,
       Codigo_Local sucursal, WARE_CODE bodega
     FROM CLNT_Ficha_Principal JOIN INVT_Bodegas_Lista ON CORP = EMPRESA AND WARE_CODE IN ('B01', 'B04', 'B06', 'P01')
     WHERE INACTIVO = 'false' AND bloqueadopedidos = 'false' AND CODIGO_CLIENTE < 'C0060' OR EMPRESA = '02'
     ORDER BY CODIGO_CLIENTE, WARE_CODE`,
  );
  // Numbering within each company gives both their first 400 products; a plain LIMIT over the
  // large catalogue could leave one of them without any.
  const productos = base.filas<{ codigo: string; empresa: string }>(
    `SELECT codigo, empresa FROM (
       SELECT PRODUCT_ID codigo, corp empresa, PRODUCT_ID_CORP orden,
         ROW_NUMBER() OVER (PARTITION BY corp ORDER BY PRODUCT_ID_CORP) lugar
       FROM INVT_Ficha_Principal WHERE INACTIVE = 'false' AND ESTATUS_PRODUCTO = 'false')
     WHERE lugar <= 400 ORDER BY orden`,
  );
  // `antes` is the order's age in days. A step of 0 puts another order on the same day, and the
  // loop ends before today.
  for (let antes = 75; antes > 0; antes -= azar.entre(0, 2)) {
    // Favours the main warehouse B01; otherwise any sale may come up, B01 included.
    const venta = azar.elegir(azar.suerte(60) ? ventas.filter(({ bodega }) => bodega === 'B01') : ventas);
    const ofrecidos = productos.filter(({ empresa }) => empresa === venta.empresa);
    // The set drops products drawn twice, so each has one line and an order may have fewer lines
    // than were drawn.
    const codigos = new Set(Array.from({ length: azar.entre(1, 7) }, () => azar.elegir(ofrecidos).codigo));
    const lineas = lineasDe(
      base,
      venta,
      [...codigos].map((codigo) => ({ codigo, cantidad: azar.entre(1, 24) })),
    );
    const numero = guardar(
      base,
      venta,
      {
        ...venta,
        tipo: 'PE',
        fecha: dia(-antes),
        hora: '10:15',
        entrega: dia(-antes + 3),
        contacto: azar.elegir(['Recepción', 'Leticia Ramírez', 'Javier Ortega', '']),
        notas: azar.suerte(30) ? 'Entregar antes del mediodía.\nCobrar contra entrega.' : '',
        descuento: azar.elegir(['0', '0', '5']),
        dispositivo: 'web',
        transporte: azar.elegir(['ninguno', 'T01', 'T02']),
      },
      lineas,
    );
    avanzar(base, numero, antes, azar);
  }
}

/** The lines as the app sends them, with the free units of promotions after all others. */
function lineasDe(base: Base, venta: Venta, renglones: { codigo: string; cantidad: number }[]): Linea[] {
  // The fields of a line where a salesperson could ask for another price or discount, all left
  // blank.
  const solicitud = { info_adicional: '', descto_soli: '', precio_soli: '', motiv_solic: '', promo: '0' };
  // `una` keeps the priced line at hand for the second pass over the promotions.
  const valoradas = valorar(base, { ...venta, lista: 0 }, renglones, 0).lineas.map((una) => ({
    ...solicitud,
    id_prod: una.codigo,
    cant: una.cantidad,
    precio_unit: una.final,
    cod_promo: '',
    una,
  }));
  // Twelve sold with two free become a line of 12 without a promotion code and, behind all the
  // ordinary lines, a line of 2 with the code.
  return [
    ...valoradas,
    ...valoradas
      .filter(({ una }) => una.gratis)
      .map((linea) => ({ ...linea, cant: linea.una.gratis, cod_promo: linea.una.promo })),
  ];
}

/** What the warehouse and the office did with an order, more with an older one. */
function avanzar(base: Base, numero: number, dias: number, azar: Azar): void {
  const cerrado = dias > 40;
  // Share of each line that has been assigned. After 40 days it is everything, from 16 to 40 days
  // half or all, and for newer orders nothing or half, with 0 listed twice to make it likelier.
  const parte = cerrado ? 1 : azar.elegir(dias > 15 ? [0.5, 1] : [0, 0, 0.5]);
  // `floor` keeps whole units: half of 5 assigns 2.
  base.ejecutar('UPDATE SRV_Pedidos_Lineas SET ASIGNADO = floor(CANTIDAD * ?) WHERE CONTRATO_NUM = ?', [
    parte,
    numero,
  ]);
  // Flags are written as the texts 'true' and 'false', which is what queries compare with. The
  // order is valid from its own date until 30 days later.
  base.ejecutar(
    `UPDATE CLNT_Pedidos_Principal SET PEDIDO_CERRADO = ?, Pedido_Cerrado_Despachos = ?, fecha_desde = fecha_pedido,
       fecha_hasta = ?, ORDEN_COMPRA = ?, Orden_Compra_Cliente = ?, Packing_numero = ? WHERE contrato_id = ?`,
    [
      String(cerrado),
      String(cerrado),
      dia(30 - dias),
      azar.suerte(30) ? `M-${numero * 3}` : '',
      azar.suerte(50) ? `OC-${4000 + numero}` : '',
      azar.suerte(20) ? numero - 500 : 0,
      numero,
    ],
  );
  // A closed order has all three documents, an open one the assignment at most, and one with
  // nothing assigned none.
  const documentos = [
    ...(parte ? ['Asignación de inventario'] : []),
    ...(cerrado ? ['Remisión', 'Factura'] : []),
  ];
  // Four numbers are set aside per order, enough for three documents: order 10 uses 40 to 42 and
  // order 11 starts at 44. The first document is dated the day after the order, the next ones a
  // day later each.
  base.insertar(
    'SRV_Pedidos_Rastro',
    documentos.map((TIPO, n) => ({
      CONTRATO_NUM: numero,
      TIPO,
      NUMERO: numero * 4 + n,
      FECHA: dia(1 + n - dias),
      HORA: `1${n}:4${n}`,
      USUARIO: n ? 'Mariana Robles Ibarra' : 'Lucía Peña Arriaga',
    })),
  );
}
