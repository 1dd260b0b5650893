/*
 * Finds boxes, records their grading or labelling and assigns them to orders. The lookups of
 * single boxes go through `buscar`, which puts a condition behind the shared `registro` query;
 * each row has the finished JSON in `texto` and the raw columns that the checks need. Before a box
 * is assigned, `completa` counts what the order still lacks from the same PEDIDO column that
 * `asignar` writes, so each assignment shows in the next count. A request that cannot be met gets
 * a text in place of a record.
 */
import type { Registro } from '../motor/base.ts';
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

type Llamado = Llamada & { sesion: Sesion };

const noEncontrada = 'No se encontró una caja con la información enviada';
/**
 * Goes out with each box as 'A;B;C;Rechazo;' and is also what a new grade is checked against, so a
 * change here reaches both.
 */
const calificaciones = ['A', 'B', 'C', 'Rechazo'];

/** A box as the app gets it, from a box, its packing, product, order and customer. */
const registro = `SELECT json_object('numero_caja', caja.NUMERO, 'nombre_caja', PRODUCT_NAME, 'pesoneto_caja', PESO_NETO,
    'pesobruto_caja', PESO_NETO + 1.25, 'detcalif_caja', '${calificaciones.join(';')};', 'codcalif_caja', CALIFICACION,
    'descalif_caja', COMENTARIO, 'Temperatura_caja', iif(TEMPERATURA = '', 0, TEMPERATURA),
    'PesoVerificado_caja', iif(PESO_VERIFICADO = '', 0, PESO_VERIFICADO), 'ItemCode_Producto_caja', substr(CODE_PROV_O_ALT, 8, 5),
    'ModeloEtiquetaMovil_caja', coalesce(MODELO_ETIQUETA, ''), 'PackingProveedor', DEL_PROVEEDOR, 'NombrePais_caja', 'México',
    'TipoOrigen_caja', Tipo_Origen, 'OrdenCompra', coalesce(ORDEN_COMPRA, ''), 'Nombreprod2_caja', PRODUCT_NAME_2,
    'Nombreprod3_caja', PRESENTACION, 'Numeropiezas_caja', '', 'pedidoasig_caja', coalesce(pedido.NUMERO, ''),
    'nomclienteasig_caja', coalesce(NOMBRE_CLIENTE, ''), 'nomtranspasig_caja', coalesce(TRANSPORTE, ''),
    'Cod_Prod_Cliente_caja', '', 'NombreSubcliente', '', 'FechaVentaPreferente_caja', '00/00/0000',
    'FechaEmpaque_caja', EMPAQUE, 'FechaCaducidad_caja', iif(CADUCIDAD = '', '00/00/0000', CADUCIDAD),
    'EntradaDocid_caja', ENTRADA, 'CodigoEstatus', ESTATUS, 'DispoEstatus', iif(DISPONIBLE = 'true', 'True', 'False')) texto,
    caja.*, packing.*
  FROM SRV_Cajas caja JOIN SRV_Packings packing ON packing.ORDEN = caja.ORDEN
  JOIN INVT_Ficha_Principal ficha ON ficha.PRODUCT_ID = caja.PRODUCT_ID AND ficha.corp = packing.CORP
  LEFT JOIN SRV_Pedidos_Cajas pedido ON pedido.NUMERO = PEDIDO
  LEFT JOIN CLNT_Ficha_Principal cliente ON cliente.CODIGO_CLIENTE = pedido.CODIGO_CLIENTE AND EMPRESA = packing.CORP`;

/**
 * A PEDIDO of 0 means that the box is free.
 */
type Caja = Registro & { texto: string; REGISTRO: number; NUMERO: number; PEDIDO: number };

/**
 * The condition becomes part of the SQL, while the values are bound. Columns found in more than
 * one joined table need their alias, as in `caja.NUMERO`. The order by REGISTRO makes callers that
 * take only the first row get the lowest one.
 */
const buscar = ({ base }: Llamada, condicion: string, valores: (string | number)[]): Caja[] =>
  base.filas<Caja>(`${registro} WHERE ${condicion} ORDER BY REGISTRO`, valores);

/**
 * The boxes under the address that the app knows: the packing is called by the number of its document or by that of the
 * supplier's own packing.
 */
function porDireccion(llamada: Llamada): Caja[] {
  const { valor } = llamada;
  const packing = Number(valor('vNumPacking'));
  // A column name cannot be bound, so it is picked here from two constants.
  const documento = valor('vTipoDoc') === 'MA' && valor('vModulo') !== 'CG' ? 'MOVIMIENTO' : 'packing.ORDEN';
  // The last number switches the supplier's packing on or off. For 25 the usual condition is ORDEN
  // = 25 or DEL_PROVEEDOR = 25; with MOVIMIENTO the second half ends in AND 0, and only the
  // movement counts. That is why `packing` is bound twice.
  return buscar(
    llamada,
    `packing.CORP = ? AND caja.NUMERO = ? AND (${documento} = ? OR (DEL_PROVEEDOR = ? AND ${Number(documento !== 'MOVIMIENTO')}))`,
    [valor('vCorpPacking'), Number(valor('vNumCaja')), packing, packing],
  );
}

function RecuperaInfoCaja(llamada: Llamada) {
  const [caja] = porDireccion(llamada);
  // `texto` is already JSON; parsing it gives the caller an object instead of a quoted text.
  return caja ? JSON.parse(caja.texto) : noEncontrada;
}

/** Level 2 stores how a box was graded, level 4 that it was labelled. */
function ActualizarInfoCaja(llamada: Llamada) {
  const { valor, base } = llamada;
  const [caja] = porDireccion(llamada);
  if (!caja) return noEncontrada;
  // Any level other than 4 is taken as grading. An empty grade passes the check and replaces the
  // stored one, while a grade outside the list ends the call before anything is written.
  if (valor('vNivelAct') === '4')
    base.ejecutar('UPDATE SRV_Cajas SET IMPRESIONES = IMPRESIONES + 1 WHERE REGISTRO = ?', [caja.REGISTRO]);
  else if (valor('vCodCalif') && !calificaciones.includes(valor('vCodCalif')))
    return `La calificación ${valor('vCodCalif')} no existe`;
  else
    base.ejecutar(
      `UPDATE SRV_Cajas SET CALIFICACION = ?, COMENTARIO = ?, TEMPERATURA = ?, PESO_VERIFICADO = ?, CALIFICADA_POR = ?
       WHERE REGISTRO = ?`,
      [
        ...['vCodCalif', 'vDescCalif', 'vTemperatura', 'vPesoVerificado', 'vUsuarioCalif'].map(valor),
        caja.REGISTRO,
      ],
    );
  return 'OK';
}

/** `c8` has each product with the numbers of its boxes. */
const BusquedaPacking = ({ base, valor }: Llamada) => {
  // The number is matched as part of the column: 12 finds 12, 120 and 312.
  const numero = valor('vTipoDoc') === 'MA' ? 'MOVIMIENTO' : 'ORDEN';
  // In `c8` a product P7 with boxes 1 and 2 reads 'P7*1;2;*', and the next product follows without
  // a separator. It stays empty when the packing has a PLANTILLA.
  return base.filas(
    `SELECT CORP c1, ORDEN c2, FECHA c3, '' c4, (SELECT count(*) FROM SRV_Cajas caja WHERE caja.ORDEN = packing.ORDEN) c5,
       PROVEEDOR c6, '' c7, iif(PLANTILLA = '', (SELECT group_concat(PRODUCT_ID || '*' || numeros || '*', '') FROM (
         SELECT PRODUCT_ID, group_concat(NUMERO || ';', '') numeros FROM SRV_Cajas caja WHERE caja.ORDEN = packing.ORDEN
         GROUP BY PRODUCT_ID)), '') c8, MOVIMIENTO c9, PLANTILLA c10
     FROM SRV_Packings packing WHERE CORP = ? AND ${numero} LIKE ? ORDER BY ORDEN`,
    [valor('vCorpPacking'), `%${valor('vNumPacking')}%`],
  );
};

/**
 * Boxes already given to an order line. It refers to `linea`, so a query that uses it must give
 * SRV_Pedidos_Cajas_Lineas that alias.
 */
const asignadas = `(SELECT count(*) FROM SRV_Cajas caja WHERE PEDIDO = linea.NUMERO AND caja.PRODUCT_ID = linea.PRODUCT_ID)`;

/**
 * `c9` is what the whole order still lacks: lines of 10 boxes with 4 given and of 5 with 5 given
 * make 6. Orders with nothing left drop out.
 */
function ListadoPedidosCajasGenerales({ base, valor }: Llamada) {
  const pedidos = base.filas(
    `SELECT pedido.CORP c1, 'PC-' || pedido.NUMERO c2, '' c3, NOMBRE_CLIENTE c4, FECHA_ENTREGA c5, '' c6, TRANSPORTE c7,
       pedido.NUMERO c8, sum(CAJAS - ${asignadas}) c9
     FROM SRV_Pedidos_Cajas pedido JOIN SRV_Pedidos_Cajas_Lineas linea USING (NUMERO)
     JOIN CLNT_Ficha_Principal cliente ON cliente.CODIGO_CLIENTE = pedido.CODIGO_CLIENTE AND EMPRESA = pedido.CORP
     WHERE pedido.CORP = ? GROUP BY pedido.NUMERO HAVING c9 > 0 ORDER BY pedido.NUMERO`,
    [valor('vCorpPacking')],
  );
  return pedidos.length ? pedidos : 'No existen Pedidos al momento para asignar Cajas Generales';
}

/**
 * The order is expected here with its prefix, like 'PC-12' in `c2` of the order list, whereas
 * `completa` and `asignar` need the bare 12 of `c8`. For 10 boxes ordered and 4 given, `c3` is 6
 * and `c5` is 4.
 */
const ProductosPedidosCajasGenerales = ({ base, valor }: Llamada) =>
  base.filas(
    `SELECT linea.PRODUCT_ID c1, PRODUCT_NAME c2, CAJAS - ${asignadas} c3, '' c4, ${asignadas} c5
     FROM SRV_Pedidos_Cajas_Lineas linea JOIN INVT_Ficha_Principal ficha ON ficha.PRODUCT_ID = linea.PRODUCT_ID AND corp = ?
     WHERE 'PC-' || NUMERO = ? ORDER BY linea.ROWID`,
    [valor('vCorpPacking'), valor('vNumPedido')],
  );

/** Why the order takes no more boxes of the product. */
function completa({ base, valor }: Llamada, producto: string): string | undefined {
  // With 10 boxes ordered and 9 given, `faltan` is 1 and one more is accepted; at 10 it is 0 and
  // the refusal comes back. Callers take undefined as leave to go on.
  const [linea] = base.filas<{ faltan: number }>(
    `SELECT CAJAS - ${asignadas} faltan FROM SRV_Pedidos_Cajas_Lineas linea WHERE NUMERO = ? AND PRODUCT_ID = ?`,
    [Number(valor('vNumPedido')), producto],
  );
  if (!linea) return `El pedido ${valor('vNumPedido')} no pide este producto`;
  return linea.faltan > 0 ? undefined : 'El producto ya tiene todas sus cajas';
}

/** The boxes of the product that have the number, and the weight where one is given. */
const candidatas = (llamada: Llamada, conPeso: boolean): Caja[] =>
  buscar(
    llamada,
    'packing.CORP = ? AND caja.PRODUCT_ID = ? AND caja.NUMERO = ? AND (? OR abs(PESO_NETO - ?) < 0.005)',
    [
      llamada.valor('vCorpPedido'),
      llamada.valor('vCodigoProducto'),
      Number(llamada.valor('vNumCaja')),
      Number(!conPeso),
      Number(llamada.valor('vPesoCaja')),
    ],
  );

function VerificarInfoAntesAsignacion(llamada: Llamada) {
  // A `vSinPeso` of 1 makes `candidatas` ignore the weight. Otherwise it has to agree within
  // 0.005: 12.504 fits a box of 12.50, but 12.51 does not.
  const halladas = candidatas(llamada, llamada.valor('vSinPeso') !== '1');
  const libres = halladas.filter(({ PEDIDO }) => !PEDIDO);
  const [caja] = libres;
  const motivo = completa(llamada, llamada.valor('vCodigoProducto'));
  // Comes before the checks on the box, so a full order is reported even when the box does not
  // exist.
  if (motivo) return motivo;
  // Tells a box that exists but is taken from one that was not found at all.
  if (!caja) return halladas[0] ? `La caja ya está en el pedido ${halladas[0].PEDIDO}` : noEncontrada;
  if (libres.length === 1) return JSON.parse(caja.texto);
  // Several free boxes share the number, so the user has to choose. `c1` carries REGISTRO, the key
  // by which `libre` finds the chosen one.
  return libres.map((una) => ({
    c1: una.REGISTRO,
    c2: una.NUMERO,
    c3: una.PESO_NETO,
    c4: '',
    c5: '',
    c6: una.FECHA,
    c7: una.ENTRADA,
  }));
}

/** Gives a box to the order. */
function asignar(llamada: Llamada, [caja]: Caja[]): string {
  // The update below does not look at PEDIDO, so callers must pass only free boxes. Of several,
  // the first is assigned.
  if (!caja) return noEncontrada;
  // The product is read from the box, because a call that sends only the register number need not
  // name it.
  const motivo = completa(llamada, String(caja.PRODUCT_ID));
  if (motivo) return motivo;
  llamada.base.ejecutar('UPDATE SRV_Cajas SET PEDIDO = ? WHERE REGISTRO = ?', [
    Number(llamada.valor('vNumPedido')),
    caja.REGISTRO,
  ]);
  return 'Ok';
}

/**
 * A box that was taken in the meantime gives an empty list, which the callers answer as not found.
 */
const libre = (llamada: Llamada) =>
  buscar(llamada, 'REGISTRO = ? AND PEDIDO = 0', [Number(llamada.valor('vNumRegistroEmpaque'))]);

export const cajas: Area = {
  servicios: {
    RecuperaInfoCaja,
    ActualizarInfoCaja,
    BusquedaPacking,
    ListadoPedidosCajasGenerales,
    ProductosPedidosCajasGenerales,
    VerificarInfoAntesAsignacion,
    // Shows the box chosen from the list without assigning it; `SeleccionarCajasdeLista` does that
    // with the same lookup.
    AsignaciondeListadoVerificarInfoAntes: (llamada: Llamado) => {
      const [caja] = libre(llamada);
      return caja ? JSON.parse(caja.texto) : noEncontrada;
    },
    // Here the weight is always compared, whatever `vSinPeso` says.
    AsignacionCajasGenerales: (llamada: Llamado) =>
      asignar(
        llamada,
        candidatas(llamada, true).filter(({ PEDIDO }) => !PEDIDO),
      ),
    SeleccionarCajasdeLista: (llamada: Llamado) => asignar(llamada, libre(llamada)),
  },
};
