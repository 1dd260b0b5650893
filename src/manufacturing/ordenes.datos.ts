import { cambio } from '../shell/cambios.ts';
import type { Fin } from '../shell/escritura.reglas.ts';
import { intentar } from '../shell/escritura.ts';
import { entero, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { leerTabla, type OpcionesDatos } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { contiene, decimal, entero as numeroSql, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { diasDe, type Rango } from './ordenes.reglas.ts';

/** A large plant's server takes its time, and asking it again would begin anew. */
const sinPrisa: OpcionesDatos = { limite: 90_000 };

/** An order of the plant that is neither void nor confirmed. */
const abierta = (): Sentencia =>
  sentencia`ADJUSTMENT_TYPE = 'PR' AND void = False AND Confirmed = False AND Corp = ${sesion.leer('id_emp_kiv')}`;

/** Open orders with the requisition that says what is made, and its document. One without them isn't shown. */
const ordenes = () =>
  sentencia`FROM INVT_AJUSTES_PRINCIPAL, INVT_Produccion_Requi_Detalle, INVT_Produccion_Ordenes_Princip
    WHERE ${abierta()} AND INVT_AJUSTES_PRINCIPAL.Doc_ID = INVT_Produccion_Requi_Detalle.Proceso_ID
    AND INVT_Produccion_Requi_Detalle.code_doc_corp = INVT_Produccion_Ordenes_Princip.code_doc_corp`;

const columnasFila = {
  id: entero('INVT_AJUSTES_PRINCIPAL.Doc_ID'),
  producto: texto('INVT_AJUSTES_PRINCIPAL.NOMBRE_PRODUCTO_PRODUC'),
  codigo: texto('INVT_Produccion_Requi_Detalle.[PRODUCT ID]'),
  cliente: texto('INVT_AJUSTES_PRINCIPAL.pedidoProduccion_Clientes'),
  ingreso: fecha('INVT_AJUSTES_PRINCIPAL.FECHA_INGRESO_orden'),
};

export type FilaOrden = Fila<typeof columnasFila>;

/** The orders that are due in a range of days. */
export function ordenesDe(rango: Rango): Promise<FilaOrden[] | undefined> {
  const dias = diasDe(rango, new Date());
  const plazo = dias
    ? sentencia`AND FECHA_REQUERIDA_PROD >= ${dias[0]} AND FECHA_REQUERIDA_PROD <= ${dias[1]}`
    : sentencia``;
  return leerTabla(columnasFila, sentencia`${ordenes()} ${plazo}`, sinPrisa);
}

/** Finds an order by its number, or orders by their product. */
export function buscarOrdenes(buscado: string): Promise<FilaOrden[] | undefined> {
  const numero = decimal(buscado.trim().replace(/^\+/, ''));
  const patron = contiene(buscado);
  const condicion = numero
    ? sentencia`INVT_AJUSTES_PRINCIPAL.Doc_ID = ${numero}`
    : sentencia`(NOMBRE_PRODUCTO_PRODUC LIKE ${patron} OR INVT_Produccion_Requi_Detalle.[PRODUCT ID] LIKE ${patron})`;
  return leerTabla(columnasFila, sentencia`${ordenes()} AND ${condicion}`, sinPrisa);
}

/** A day as the server writes it: the Gantt reads short and long ones itself, and only pairs of one kind. */
const comoViene = (columna: string) => ({ ...fecha(columna), leer: texto(columna).leer });

const columnasPlazo = {
  id: entero('Doc_ID'),
  producto: texto('NOMBRE_PRODUCTO_PRODUC'),
  inicio: comoViene('Fecha_inicio_proceso_prod'),
  fin: comoViene('FechaEstimadaEntrega'),
  estatus: texto('STATUS_PROCESO_PROD'),
  prioridad: texto('Tipo_Prioridad_OP'),
  entregadas: entero('Unidades_entregadas'),
  elaborar: entero('UNIDADES_A_ELABORAR'),
};

/** The open orders of the highest priorities, as many as one can look over. */
export const leerPrimeras = (): Promise<Fila<typeof columnasPlazo>[] | undefined> =>
  leerTabla(
    columnasPlazo,
    sentencia`FROM INVT_AJUSTES_PRINCIPAL WHERE ${abierta()} ORDER BY Tipo_Prioridad_OP DESC LIMIT 50`,
    sinPrisa,
  );

/** What a user may change of an order. */
const escritas = {
  tipo: texto('Tipo_OP_Trf'),
  prioridad: texto('Tipo_Prioridad_OP'),
  estatus: texto('STATUS_PROCESO_PROD'),
  documento: texto('[DOC REF PRODUCC]'),
  lote: texto('[LOTE PRODUCCION]'),
  memoGeneral: texto('MEMO_GENERAL_PRODUC'),
  memoBodega: texto('MEMO_BODEGA_PRODUC'),
  memoResponsable: texto('MEMO_RESPONSABLE_PRODUC'),
  memoAvance: texto('MEMO_AVANCE_PRODUC'),
};

export type Escrita = keyof typeof escritas;
export type Cambios = Partial<Record<Escrita, string>>;

const columnas = {
  id: columnasFila.id,
  cliente: texto('pedidoProduccion_Clientes'),
  codigo: columnasFila.codigo,
  producto: texto('NOMBRE_PRODUCTO_PRODUC'),
  ...escritas,
  referenciaProduccion: texto('RE_ORDER_N'),
  observacion: texto('PedidoProduccion_Observacion'),
  referencia: texto('PedidoProduccion_Referencia'),
  elaborar: entero('UNIDADES_A_ELABORAR'),
  elaboradas: entero('Unidades_elaboradas'),
  porElaborar: entero('Unidades_pdts_elaborar'),
  entregadas: entero('Unidades_entregadas'),
  porEntregar: entero('Unidades_pdtes_entregar'),
  cajaInicial: real('Numero_caja_inicial'),
  unidadControl: real('UnidadesProduccion_UMC'),
  ingreso: fecha('[ENTERED DATE]'),
  requerida: fecha('FECHA_REQUERIDA_PROD'),
  entregaCliente: fecha('FECHA_ENTREGA_CLIENTE'),
  inicioPrevisto: fecha('Fecha_inicio_proceso_prod'),
  finProbable: fecha('FECHA_PROB_FIN_PROCESO'),
  entregaEstimada: fecha('FechaEstimadaEntrega'),
  tiempoEjecucion: real('GenericoInteger'),
  inicioReal: fecha('FECHA_INGRESO_orden'),
  fin: fecha('FECHA_FIN_PROCESO'),
  cierre: fecha('DATE_I'),
  /** What its product and its components are kept under. */
  claveProducto: texto('INVT_AJUSTES_PRINCIPAL.PRODUCCproducto'),
  clave: texto('DOC_ID_CORP'),
};

export type Orden = Fila<typeof columnas>;

/** Without quotes, as the server compares numbers; what is no number finds nothing. */
const numeroOrden = (id: number): Sentencia | string => numeroSql(id) ?? '';

/** The order of a number, once for each line of its requisition; an empty list when it isn't open any more. */
export const leerOrden = (id: number, opciones?: OpcionesDatos): Promise<Orden[] | undefined> =>
  leerTabla(columnas, sentencia`${ordenes()} AND INVT_AJUSTES_PRINCIPAL.Doc_ID = ${numeroOrden(id)}`, {
    ...sinPrisa,
    ...opciones,
  });

/** Changes an order, unless it was confirmed or voided meanwhile. */
export const cambiarOrden = (id: number, cambios: Cambios): Promise<Fin> =>
  intentar(
    cambio({
      tabla: sentencia`INVT_AJUSTES_PRINCIPAL`,
      columnas: escritas,
      valores: cambios,
      donde: sentencia`Doc_ID = ${numeroOrden(id)}`,
      si: abierta(),
    }),
  );

const columnasProducto = {
  um: texto('UM'),
  tipo: texto('PRODUCT_TYPE'),
  categoria: texto('CATEGORY'),
};

export type Producto = Fila<typeof columnasProducto>;

export const leerProducto = ({ claveProducto }: Orden): Promise<Producto[] | undefined> =>
  leerTabla(
    columnasProducto,
    sentencia`FROM INVT_Ficha_Principal WHERE PRODUCT_ID_CORP = ${claveProducto}`,
    sinPrisa,
  );

const columnasComponente = {
  codigo: texto('PRODUCT_ID'),
  nombre: texto('PRODUCT_NAME'),
  um: texto('UM'),
  disponible: entero('ORIGINAL_QTY'),
  receta: real('NEW_QTY'),
};

export type Componente = Fila<typeof columnasComponente>;

/** What the order consumes. */
export const leerComponentes = ({ clave }: Orden): Promise<Componente[] | undefined> =>
  leerTabla(
    columnasComponente,
    sentencia`FROM INVT_Producto_Movimientos WHERE DOC_ID_CORP = ${clave} AND I_E_SIGN = '-'`,
    sinPrisa,
  );

export interface Prioridad {
  codigo: string;
  nombre: string;
  /** Red, green and blue as one number. */
  color: number;
}

export interface Listas {
  tipos: Opcion[];
  prioridades: Prioridad[];
}

/** The types and priorities that orders may have. */
export async function leerListas(): Promise<Listas | undefined> {
  const entradas = await leerTabla(
    {
      lista: texto('Codigo_Lista'),
      codigo: texto('Codigo'),
      nombre: texto('Descripcion'),
      lugar: entero('Integer_1'),
      color: entero('color'),
    },
    sentencia`FROM SIST_Listas_Produccion WHERE Codigo_Lista IN ('TIPOP', 'PRIOP')`,
    sinPrisa,
  );
  if (!entradas) return undefined;
  const de = (clave: string) => entradas.filter(({ lista }) => lista === clave);
  return {
    tipos: de('TIPOP').map(({ codigo, nombre }) => [codigo, nombre]),
    prioridades: de('PRIOP').sort((a, b) => a.lugar - b.lugar),
  };
}
