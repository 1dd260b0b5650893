import { bandera, entero, type Fila, fecha, real, texto } from '../filas.ts';
import { leerTabla } from '../peticiones.ts';
import { contiene, entero as enteroSql, Sentencia, sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';

export const columnasPedido = {
  numero: entero('CONTRATO_ID'),
  codigoCliente: texto('CLIENT_ID'),
  fecha: fecha('FECHA_DESDE'),
  entrega: fecha('FECHA_ENTREGA'),
  /** Its picking sheet has been printed, under that number. */
  impreso: bandera('Preparacion_Impreso'),
  transporte: texto('Codigo_Transporte'),
  preparacion: entero('preparacion_numero'),
  /** Four flags: warning (1 or 2), transport, shipping date, changed. */
  estado: texto('Status'),
  mensaje1: texto('Mensaje_1'),
  mensaje2: texto('Mensaje_2'),
  mensaje3: texto('Mensaje_3'),
  mensaje4: texto('Mensaje_4'),
  mensaje5: texto('Mensaje_5'),
  mensaje6: texto('Mensaje_6'),
  cliente: texto('NOMBRE_CLIENTE'),
  /** Ready for shipping. */
  listo: bandera('embarque_listo'),
};

/** An order that is still open for dispatch. */
export type Pedido = Fila<typeof columnasPedido>;

const conHoja = (soloImpresos: boolean) =>
  new Sentencia(soloImpresos ? 'AND Preparacion_Impreso = TRUE' : '');

/**
 * Where the branch's open orders stand, from FROM on: all of them, or those whose picking sheet is printed. More
 * conditions may follow.
 */
export const pendientes = (soloImpresos: boolean): Sentencia =>
  sentencia`FROM CLNT_Pedidos_Principal, CLNT_Ficha_Principal
    WHERE CLNT_Pedidos_Principal.CLIENT_ID_CORP = CLNT_Ficha_Principal.CODIGO_CLIENTE_EMPRESA
    AND CLNT_Pedidos_Principal.CORP = ${sesion.leer('id_emp_kiv')}
    AND CLNT_Pedidos_Principal.ORIGIN = ${sesion.leer('id_suc_kiv')}
    AND Pedido_Cerrado_Despachos = FALSE AND Tipo_Doc_OC_PE_CT = 'PE' AND PEDIDO_CERRADO = FALSE
    AND CONFIRMED = TRUE AND PedidoInterno = '' AND VOID = FALSE
    ${conHoja(soloImpresos)}`;

/**
 * The open orders that a typed text names, by a part of the customer's name or by their whole number. Who names one order
 * wants that one, whether its sheet is printed or not.
 */
export const pendientesCon = (buscado: string, soloImpresos: boolean): Sentencia => {
  const numero = enteroSql(buscado.trim());
  const deCliente = sentencia`(NOMBRE_CLIENTE LIKE ${contiene(buscado)} ${conHoja(soloImpresos)})`;
  return sentencia`${pendientes(false)} AND ${numero ? sentencia`(CONTRATO_ID = ${numero} OR ${deCliente})` : deCliente}`;
};

export const columnasLinea = {
  codigo: texto('PRODUCT_ID'),
  nombre: texto('PRODUCT_NAME'),
  unidad: texto('UM'),
  cantidad: real('QUANTITY'),
};

/** A product of an order. */
export type LineaPedido = Fila<typeof columnasLinea>;

/** What an order has, by name. */
export async function leerLineasPedido(numero: number): Promise<LineaPedido[] | undefined> {
  const pedido = enteroSql(numero);
  return (
    pedido &&
    leerTabla(
      columnasLinea,
      sentencia`FROM CLNT_Pedidos_Detalle WHERE CONTRATO_NUM = ${pedido} ORDER BY PRODUCT_NAME`,
    )
  );
}
