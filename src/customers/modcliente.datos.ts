import { esEtiquetas } from '../shell/ediciones.ts';
import { bandera, enOrden, entero, type Fila, filasDe, real, texto } from '../shell/filas.ts';
import { leerServicio, leerTabla, pedirListado, servicioKiv } from '../shell/peticiones.ts';
import { contiene, Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

/** A customer in a list. */
export const columnasCliente = {
  codigo: texto('CODIGO_CLIENTE'),
  nombre: texto('NOMBRE_CLIENTE'),
  /** Tax id. */
  identificacion: texto('IDENTIFICACION_FISCAL'),
  /** Number of the price list. */
  lista: entero('PRICELIST'),
  /** Currency code. */
  moneda: texto('TIPO_MONEDA'),
  /** As codes of the zones tree. */
  pais: texto('Codigo_pais'),
  estado: texto('Codigo_estado'),
  ciudad: texto('Codigo_ciudad'),
  /** What is owed; a credit is negative. */
  saldo: real('balance'),
  /** The code with the company: the key of instalments and receivables. */
  clave: texto('CODIGO_CLIENTE_EMPRESA'),
  vendedor: texto('SALESMAN'),
  correo: texto('E_MAIL'),
  /** No orders are taken for it. */
  bloqueado: bandera('bloqueadopedidos'),
};

/** A customer as every picker hands it over. */
export type FilaCliente = Fila<typeof columnasCliente>;

/** What a caller wants of the customers, each a piece that begins with AND, or empty. */
export interface Condiciones {
  sql_add: Sentencia;
  sql_cobros: Sentencia;
  clnt_inactivo: Sentencia;
}

export const sinCondicion = new Sentencia('');

/**
 * A salesperson sees the customers that the company shows to salespeople: their own, or all. Only where the
 * company says neither, and for everybody else, the caller's own condition holds.
 */
function condicionVendedor(propia: Sentencia): Sentencia {
  const vendedor = sesion.leer('pedidos_vendedor');
  const mostrar = vendedor && sesion.leer('clnt_mostrar');
  if (mostrar === '1') return sentencia`AND SALESMAN = ${vendedor}`;
  return mostrar === '0' ? sinCondicion : propia;
}

const clientes = (
  { sql_add, sql_cobros, clnt_inactivo }: Condiciones,
  propia: Sentencia,
  fin = sinCondicion,
): Promise<FilaCliente[] | undefined> =>
  leerTabla(
    columnasCliente,
    sentencia`FROM CLNT_Ficha_Principal WHERE EMPRESA = ${sesion.leer('id_emp_kiv')} ${propia}
      AND TEMP_MODIFY = FALSE ${condicionVendedor(sql_add)} ${sql_cobros} ${clnt_inactivo} ${fin}`,
  );

/** The customers whose code or name contains the text. */
export const buscarClientes = (texto: string, condiciones: Condiciones): Promise<FilaCliente[] | undefined> =>
  clientes(
    condiciones,
    sentencia`AND (CODIGO_CLIENTE LIKE ${contiene(texto)} OR NOMBRE_CLIENTE LIKE ${contiene(texto)})`,
  );

/**
 * All customers, through the server's own service, which chooses them by the session and the use. Older servers
 * lack it and give the first 250 that the conditions leave. Nothing after the user has been told why.
 */
export async function todosLosClientes(
  vtipo: string,
  condiciones: Condiciones,
): Promise<FilaCliente[] | undefined> {
  const columnas = enOrden(columnasCliente);
  if (esEtiquetas()) return leerServicio('movil_clnt', {}, columnas);
  return pedirListado(
    servicioKiv('movil_clnt', { vtipo }),
    () => clientes(condiciones, sinCondicion, sentencia`LIMIT 250`),
    ' Intente nuevamente',
    (respuesta) => filasDe(respuesta, columnas),
  );
}
