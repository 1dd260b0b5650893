/*
 * Prices orders, takes in orders and quotations, and puts quotations in line to be mailed. recibir
 * makes both intake services: it splits the head, names its fields, lets rechazo check them and
 * stores the document with guardar. Orders then go on to surtir with their total; quotations
 * don't. valorarDocumento serves both the check of free units and that total, so the two rest on
 * the same pricing.
 */
import type { Base } from '../motor/base.ts';
import { leerCampos } from '../motor/consulta.ts';
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';
import { valorar } from './precios.ts';
import { surtir } from './surtido.ts';

type Llamado = Llamada & { sesion: Sesion };

interface Pregunta {
  corp: string;
  cliente?: string;
  lista?: string | number;
  moneda?: string;
  descuento?: string;
  productos: { codigo: string; cantidad: number }[];
}

/** Element 0 has the totals, and each further one prices a line. */
function WS_Pedido_Precios({ valor, base }: Llamado) {
  const {
    corp,
    cliente = '',
    lista,
    moneda = '',
    descuento,
    productos,
  }: Pregunta = JSON.parse(valor('vJSON'));
  // The list may come as a number, as text or not at all; what can't be read as a number becomes
  // 0.
  const venta = { empresa: corp, cliente, lista: Number(lista) || 0, moneda };
  const { lineas, totales } = valorar(base, venta, productos, Number(descuento) || 0);
  return [
    totales,
    ...lineas.map((una) => ({
      pr_cod: una.codigo,
      uni_gra: una.gratis,
      prom_cod: una.promo,
      pr_incimp: 'N',
      pr_precio_alt: 0,
      pr_tipo_precio: 'L',
      pr_preciovta_orig: una.original,
      pr_desc_cliente: 0,
      pr_dsctomaxlineagp: una.descuento,
      pr_dsctolineagp: una.descuento,
      pr_preciofinal_con_dscto: una.final,
      imp1: String(una.gravado),
    })),
  ];
}

/** What the app sends of a line; the free units of a promotion come as a line of their own. */
export interface Linea {
  id_prod: string;
  cant: number;
  precio_unit: number;
  info_adicional: string;
  descto_soli: string;
  precio_soli: string;
  motiv_solic: string;
  promo: string;
  /**
   * Any text here marks the line as free units: it is left out of the pricing, and its quantity is
   * held against what the promotion gives.
   */
  cod_promo: string;
}

const esDia = (texto: string) => /^\d\d\/\d\d\/\d{4}$/.test(texto);

/** The fields of each document's head, in the order in which they come. */
const camposPedido = [
  'cliente',
  'fecha',
  'hora',
  'vendedor',
  'bodega',
  'entrega',
  'moneda',
  'contacto',
  'notas',
  'descuento',
  'dispositivo',
  'transporte',
] as const;
/**
 * A quotation sends neither hora nor descuento, and the fields it shares with an order stand in
 * other places, so the two lists can't stand in for each other.
 */
const camposCotizacion = [
  'cliente',
  'fecha',
  'entrega',
  'vendedor',
  'moneda',
  'bodega',
  'transporte',
  'contacto',
  'notas',
  'dispositivo',
] as const;

type Encabezado = Record<(typeof camposPedido)[number], string> & { tipo: 'PE' | 'CT' };

/**
 * The defaults stand before the fields that were sent, so they hold only for a quotation, which
 * lacks those two.
 */
const nombrar = (tipo: Encabezado['tipo'], campos: readonly string[], datos: string[]): Encabezado =>
  ({
    hora: '',
    descuento: '0',
    ...Object.fromEntries(campos.map((campo, n) => [campo, datos[n]])),
    tipo,
  }) as Encabezado;

/** Why the server doesn't take a document; nothing when it does. */
function rechazo(base: Base, empresa: string, uno: Encabezado, lineas: Linea[]): string | undefined {
  // The company is added as the last value, so each statement passed here must have its CORP
  // placeholder at the end.
  const existe = (sql: string, ...valores: string[]) => base.filas(sql, [...valores, empresa]).length > 0;
  const [cliente] = base.filas<{ bloqueado: string; inactivo: string }>(
    `SELECT bloqueadopedidos bloqueado, INACTIVO inactivo FROM CLNT_Ficha_Principal
     WHERE CODIGO_CLIENTE = ? AND EMPRESA = ?`,
    [uno.cliente, empresa],
  );
  if (!cliente || cliente.inactivo === 'true') return `el cliente ${uno.cliente} no existe o está inactivo`;
  if (cliente.bloqueado === 'true') return `el cliente ${uno.cliente} está bloqueado para pedidos`;
  if (![uno.fecha, uno.entrega].every(esDia)) return 'las fechas no son válidas';
  // Stated as a range and then negated, so that text which isn't a number is refused too. 0 and
  // 99.5 pass, 100 doesn't.
  if (!(Number(uno.descuento) >= 0 && Number(uno.descuento) < 100)) return 'el descuento no es válido';
  if (
    !existe(
      `SELECT 1 FROM SIST_LISTA_1 WHERE GROUP_CATEGORY = 'SELLm' AND CODE = ? AND CORP = ?`,
      uno.vendedor,
    )
  )
    return `el vendedor ${uno.vendedor} no existe`;
  if (!existe('SELECT 1 FROM INVT_Bodegas_Lista WHERE WARE_CODE = ? AND CORP = ?', uno.bodega))
    return `la bodega ${uno.bodega} no existe`;
  // Has to be asked apart, since the search below finds nothing wrong in an empty list.
  if (!lineas.length) return 'el documento no tiene productos';
  const mala = lineas.find(
    ({ id_prod, cant }) =>
      !(cant > 0) ||
      !existe(
        `SELECT 1 FROM INVT_Ficha_Principal WHERE PRODUCT_ID = ? AND corp = ? AND INACTIVE = 'false'`,
        id_prod,
      ),
  );
  if (mala) return `el producto ${mala.id_prod} no existe o no tiene cantidad`;
  // Comes last because it prices the lines, whose products are known to exist by now.
  return promocionExcedida(base, empresa, uno, lineas);
}

/** What a document is worth; free units are no part of it. */
function valorarDocumento(base: Base, empresa: string, uno: Encabezado, lineas: Linea[]) {
  // Twelve units paid and two free, sent as two lines, are priced as twelve.
  const renglones = lineas
    .filter(({ cod_promo }) => !cod_promo)
    .map(({ id_prod, cant }) => ({ codigo: id_prod, cantidad: cant }));
  const venta = { empresa, cliente: uno.cliente, lista: 0, moneda: uno.moneda };
  return valorar(base, venta, renglones, Number(uno.descuento) || 0);
}

/** Nobody gets more free units than the promotion gives. */
function promocionExcedida(
  base: Base,
  empresa: string,
  uno: Encabezado,
  lineas: Linea[],
): string | undefined {
  const valoradas = valorarDocumento(base, empresa, uno, lineas).lineas;
  // A product without a paid line has 0 free units coming, so free units alone are refused. If
  // twelve paid units earn two, a promotion line of 2 passes and one of 3 doesn't.
  const excedida = lineas.find(
    ({ id_prod, cant, cod_promo }) =>
      cod_promo && cant > (valoradas.find(({ codigo }) => codigo === id_prod)?.gratis ?? 0),
  );
  return excedida && `la promoción del producto ${excedida.id_prod} no da tantas unidades`;
}

/** Stores a document under the next number, which is the result. */
export function guardar(
  base: Base,
  { empresa, sucursal }: Pick<Sesion, 'empresa' | 'sucursal'>,
  uno: Encabezado,
  lineas: Linea[],
): number {
  // Orders and quotations share this table and so one run of numbers. In an empty table the first
  // is max(812, 0) + 1 = 813.
  const [{ numero = 0 } = {}] = base.filas<{ numero: number }>(
    'SELECT max(812, coalesce(max(contrato_id), 0)) + 1 numero FROM CLNT_Pedidos_Principal',
  );
  // Tipo_Doc_OC_PE_CT tells orders (PE) from quotations (CT) in this table; gen_pdf relies on it.
  // The word 'ninguno' for the transport is stored as an empty code.
  base.insertar('CLNT_Pedidos_Principal', [
    {
      contrato_id: numero,
      client_id: uno.cliente,
      CLIENT_ID_CORP: `${uno.cliente}-${empresa}`,
      Tipo_Doc_OC_PE_CT: uno.tipo,
      CONFIRMED: true,
      fecha_pedido: uno.fecha,
      FECHA_ENTREGA: uno.entrega,
      CURRENCY_TYPE: uno.moneda,
      WARE_CODE: uno.bodega,
      SALESMAN: uno.vendedor,
      CODIGO_TRANSPORTE: uno.transporte === 'ninguno' ? '' : uno.transporte,
      Nombre_solicitante: uno.contacto,
      Memo: uno.notas,
      CORP: empresa,
      ORIGIN: sucursal,
    },
  ]);
  // json_each turns the lines into rows, whose key is the index in the array, so ordering by it
  // keeps the order in which they were sent. The name and the unit come from the product's record.
  // The join would drop a product that the company lacks, but recibir has had rechazo check for
  // that.
  base.ejecutar(
    `INSERT INTO CLNT_Pedidos_Detalle (CONTRATO_NUM, PRODUCT_ID, PRODUCT_NAME, UM, QUANTITY)
     SELECT ?, PRODUCT_ID, PRODUCT_NAME, UM, value ->> 'cant'
     FROM json_each(?) JOIN INVT_Ficha_Principal ON PRODUCT_ID = value ->> 'id_prod' AND corp = ? ORDER BY key`,
    [numero, JSON.stringify(lineas), empresa],
  );
  // Keeps the same lines again with what the detail above has no part of: the price, the promotion
  // and what the seller asked for.
  base.insertar(
    'SRV_Pedidos_Lineas',
    lineas.map((linea) => ({
      CONTRATO_NUM: numero,
      PRODUCT_ID: linea.id_prod,
      CANTIDAD: linea.cant,
      PRECIO: linea.precio_unit,
      PROMOCION: linea.cod_promo,
      PRECIO_SOLICITADO: linea.precio_soli,
      DESCUENTO_SOLICITADO: linea.descto_soli,
      MOTIVO: linea.motiv_solic,
      INFO_ADICIONAL: linea.info_adicional,
    })),
  );
  base.insertar('SRV_Pedidos', [
    { CONTRATO_NUM: numero, HORA: uno.hora, DESCUENTO: uno.descuento, DISPOSITIVO: uno.dispositivo },
  ]);
  return numero;
}

/** Numbers and stores a document, or says why it doesn't. The number stands at the end of the second row. */
const recibir =
  (tipo: Encabezado['tipo'], campos: readonly string[], rotulo: string) =>
  ({ base, sesion, peticion }: Llamado) => {
    const datos = leerCampos(peticion.consulta, 'vData');
    // An error has two rows like a success, with the second one empty where the number would be.
    const error = (motivo: string) => [
      { c1: '', c2: `Error: ${motivo}` },
      { c1: '', c2: '' },
    ];
    if (datos.length !== campos.length)
      return error(`se esperaban ${campos.length} datos y llegaron ${datos.length}`);
    let lineas: Linea[];
    try {
      // As bars also separate fields, a bar in a line's text has split the JSON; joining restores
      // it.
      lineas = JSON.parse(leerCampos(peticion.consulta, 'vData2').join('|'));
    } catch {
      return error('los productos no se pueden leer');
    }
    const encabezado = nombrar(tipo, campos, datos);
    const motivo = rechazo(base, sesion.empresa, encabezado, lineas);
    if (motivo) return error(motivo);
    // Declared outside the transaction because the answer needs it afterwards.
    let numero = 0;
    // Storing an order and surtir share one transaction, so that the order doesn't stand without
    // what surtir does for it.
    base.transaccion(() => {
      numero = guardar(base, sesion, encabezado, lineas);
      if (tipo === 'PE')
        surtir(base, numero, valorarDocumento(base, sesion.empresa, encabezado, lineas).totales.tot_fin);
    });
    return [
      { c1: '', c2: 'OK: documento recibido' },
      { c1: '', c2: `${rotulo} = ${numero}` },
    ];
  };

/** `res` names the users of a restricted warehouse. */
const Get_Lista_Bodegas = ({ base, sesion }: Llamado) =>
  base.filas(
    `SELECT WARE_CODE cod, WARE_NAME nom, iif(USUARIOS <> '', 2, 1) acc, coalesce(USUARIOS, '') res
     FROM INVT_Bodegas_Lista LEFT JOIN SRV_Bodegas_Usuarios USING (WARE_CODE)
     WHERE CORP = ? AND Codigo_Local = ? AND UsosBodega LIKE '%VTAS%' AND INACTIVE = 'false' ORDER BY ID`,
    [sesion.empresa, sesion.sucursal],
  );

/**
 * The table keeps both flags as text; the app gets them as booleans.
 */
const WS_CamposAdicionalesLinea = ({ base }: Llamado) => ({
  CamposAdicionales: base
    .filas<Record<'NumCampo' | 'Referencia' | 'Obligatorio' | 'Consulta', string>>(
      'SELECT NUMERO NumCampo, REFERENCIA Referencia, OBLIGATORIO Obligatorio, CONSULTA Consulta FROM SRV_Campos_Linea',
    )
    .map((campo) => ({
      ...campo,
      Obligatorio: campo.Obligatorio === 'true',
      Consulta: campo.Consulta === 'true',
    })),
});

/** Mails a quotation; the mails wait in a table. */
function gen_pdf({ valor, base }: Llamado) {
  const [documento] = base.filas(
    `SELECT 1 FROM CLNT_Pedidos_Principal WHERE contrato_id = ? AND Tipo_Doc_OC_PE_CT = 'CT'`,
    [Number(valor('vDocID'))],
  );
  // An order's number finds no row above, since only CT is looked for. Anything but a known
  // quotation ends here, before a mail is put in the table.
  if (valor('vDocTipo') !== 'COTIZ' || !documento) return `No existe la cotización ${valor('vDocID')}.`;
  base.insertar('SRV_Correos', [
    { PARA: valor('vCorreo'), COPIA: valor('vCC'), DOCUMENTO: Number(valor('vDocID')) },
  ]);
  return `La cotización ${valor('vDocID')} fue enviada a ${valor('vCorreo')}.`;
}

export const pedidos: Area = {
  servicios: {
    WS_Pedido_Precios,
    movil_ped: recibir('PE', camposPedido, 'Numero de pedido'),
    movil_cot: recibir('CT', camposCotizacion, 'Numero de Cotizacion'),
    Get_Lista_Bodegas,
    WS_CamposAdicionalesLinea,
    gen_pdf,
  },
};
