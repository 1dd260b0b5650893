import { entero, type Fila, fecha, filasDe, real, rechazo, texto } from '../shell/filas.ts';
import { leerServicio, leerTabla, pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { contiene, entero as enteroSql, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

const empresa = () => sesion.leer('id_emp_kiv');

const cliente = { codigo: texto('CODIGO_CLIENTE'), nombre: texto('NOMBRE_CLIENTE') };

/** A customer whose orders may be looked up. */
export type ClienteConsulta = Fila<typeof cliente>;

const clientes = (condicion: Sentencia) =>
  leerTabla(
    cliente,
    sentencia`FROM CLNT_Ficha_Principal WHERE EMPRESA = ${empresa()} ${condicion} LIMIT 250`,
  );

export const todosLosClientes = (): Promise<ClienteConsulta[] | undefined> => clientes(sentencia``);

/** The customers whose code or name contains the text. */
export const buscarClientes = (buscado: string): Promise<ClienteConsulta[] | undefined> =>
  clientes(
    sentencia`AND (CODIGO_CLIENTE LIKE ${contiene(buscado)} OR NOMBRE_CLIENTE LIKE ${contiene(buscado)})`,
  );

const pedido = {
  cliente: texto('c1'),
  nombre: texto('c2'),
  numero: texto('c3'),
  fecha: texto('c4'),
  estado: texto('c6'),
  descripcion: texto('c7'),
};

/** An order in the list. */
export type PedidoEnviado = Fila<typeof pedido>;

/** What the server looks for. A criterion that is empty is no limit. */
interface Criterios {
  fecha1: string;
  fecha2: string;
  cliente: string;
  numero: string;
}

/** The orders of the session's branch. The server cuts the last character off every value but the branch. */
export const buscarPedidos = ({
  fecha1,
  fecha2,
  cliente,
  numero,
}: Criterios): Promise<PedidoEnviado[] | undefined> =>
  leerServicio(
    'WS_PedidoConf',
    {
      fecha1: `${fecha1 || 'undefined'} `,
      fecha2: `${fecha2 || 'undefined'} `,
      id_clnt: `${cliente} `,
      num_ped: `${numero} `,
      emp: `${empresa()} `,
      suc: sesion.leer('id_suc_kiv'),
    },
    pedido,
  );

const deCliente = (columna: string) => `CLNT_Ficha_Principal.${columna}`;
const dePedido = (columna: string) => `CLNT_Pedidos_Principal.${columna}`;

const encabezado = {
  cliente: texto(deCliente('CODIGO_CLIENTE')),
  nombre: texto(deCliente('NOMBRE_CLIENTE')),
  fiscal: texto(deCliente('IDENTIFICACION_FISCAL')),
  numero: entero(dePedido('contrato_id')),
  ciudad: texto(deCliente('ciudad_principal')),
  estado: texto(deCliente('estado')),
  segundoNombre: texto(deCliente('SEC_NAME_CLIENTE')),
  fecha: fecha(dePedido('fecha_pedido')),
  desde: fecha(dePedido('fecha_desde')),
  hasta: fecha(dePedido('fecha_hasta')),
  moneda: texto(dePedido('CURRENCY_TYPE')),
  bodega: texto(dePedido('WARE_CODE')),
  vendedor: texto(dePedido('SALESMAN')),
  manual: texto(dePedido('ORDEN_COMPRA')),
  contrato: texto(dePedido('REFERENCIA')),
  ordenCliente: texto(dePedido('Orden_Compra_Cliente')),
  cotizacion: entero(dePedido('Packing_numero')),
  transporte: texto(dePedido('CODIGO_TRANSPORTE')),
  solicitante: texto(dePedido('Nombre_solicitante')),
  memo: texto(dePedido('Memo')),
};

/** The head of one order. */
export type Encabezado = Fila<typeof encabezado>;

/** An order of a customer, first in the list. The list is empty when it isn't confirmed, or is void or internal. */
export async function leerEncabezado({ numero, cliente }: PedidoEnviado): Promise<Encabezado[] | undefined> {
  const contrato = numero && enteroSql(Number(numero));
  if (!contrato) return [];
  return leerTabla(
    encabezado,
    sentencia`FROM CLNT_Ficha_Principal, CLNT_Pedidos_Principal
      WHERE CLNT_Pedidos_Principal.client_id = CLNT_Ficha_Principal.CODIGO_CLIENTE
      AND CLNT_Pedidos_Principal.Tipo_Doc_OC_PE_CT = 'PE' AND CLNT_Pedidos_Principal.PedidoInterno = ''
      AND CLNT_Pedidos_Principal.CONFIRMED = TRUE AND CLNT_Pedidos_Principal.VOID = FALSE
      AND CLNT_Ficha_Principal.EMPRESA = ${empresa()} AND CLNT_Pedidos_Principal.contrato_id = ${contrato}
      AND CLNT_Ficha_Principal.CODIGO_CLIENTE = ${cliente}
      ORDER BY CLNT_Pedidos_Principal.contrato_id ASC LIMIT 20`,
  );
}

/** The name of the session's branch, if the server tells it. */
export async function nombreSucursal(): Promise<string | undefined> {
  const filas = await leerTabla(
    { codigo: texto('CODE'), nombre: texto('TEXTO1_20') },
    sentencia`FROM SIST_Lista_3 WHERE [GROUP CATEGORY] = 'ALMAC' AND CORP = ${empresa()}
      AND CODE = ${sesion.leer('id_suc_kiv')}`,
    { callada: true },
  );
  return filas?.[0]?.nombre;
}

const linea = {
  codigo: texto('pr_cod'),
  nombre: texto('pr_nom'),
  cantidad: real('pr_cant'),
  precio: real('pr_pre_un'),
  total: real('pr_pre_tot'),
  descuento: real('pr_des'),
  unidad: texto('pr_um'),
  impuesto1: real('imp1'),
  impuesto2: real('imp2'),
};

/** A product of an order, with its amounts. */
export type LineaEnviada = Fila<typeof linea>;

export const leerLineas = (vPedido: number): Promise<LineaEnviada[] | undefined> =>
  leerServicio('WS_Consu_Ped', { vPedido }, linea);

const documento = {
  tipo: texto('tr_tipo'),
  numero: entero('tr_num'),
  fecha: texto('tr_fec'),
  hora: texto('tr_hor'),
  usuario: texto('tr_user'),
};

/** A document that followed an order. */
export type DocumentoPedido = Fila<typeof documento>;

const desconocido = 'Numero de Pedido no se encuentra en BD';

/** What followed an order, or the server's word that it doesn't know it, which may come after documents. */
export const leerTrazabilidad = (
  vPedido: string,
): Promise<DocumentoPedido[] | typeof desconocido | undefined> =>
  pedirDatos(servicioKiv('WS_Ped_Trasa', { vPedido }), (respuesta) => {
    const filas = filasDe(respuesta, { ...documento, error: texto('ERR') });
    const negado = rechazo(respuesta) === desconocido || filas?.some(({ error }) => error === desconocido);
    return negado ? desconocido : filas?.filter(({ numero }) => numero >= 0);
  });
