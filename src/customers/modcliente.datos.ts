import { edicionActual } from '../shell/ediciones.ts';
import { consultar, pedirFilas, pedirListado, servicioKiv } from '../shell/peticiones.ts';
import { contiene, Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

/** A customer in a list, as every picker hands it over. */
export interface FilaCliente {
  /** Customer code. */
  c1: string;
  /** Name. */
  c2: string;
  /** Tax id. */
  c3: string;
  /** Number of the price list. */
  c4: number;
  /** Currency code. */
  c5: string;
  /** Country, state and city, as codes of the zones tree. */
  c6: string;
  c7: string;
  c8: string;
  /** Open balance; a credit is negative. */
  c9: number;
  /** Customer code with its company: the key of instalments and receivables. */
  c10: string;
  /** Salesman. */
  c11: string;
  /** E-mail address. */
  c12: string;
  /** Whether orders are blocked. */
  c13: 'true' | 'false';
  /** The letter that the name is filed under. */
  indice?: string;
}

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

function clientes(
  { sql_add, sql_cobros, clnt_inactivo }: Condiciones,
  propia: Sentencia,
  fin = sinCondicion,
) {
  return consultar<FilaCliente>(
    sentencia`SELECT CODIGO_CLIENTE, NOMBRE_CLIENTE, IDENTIFICACION_FISCAL, PRICELIST, TIPO_MONEDA, Codigo_pais,
      Codigo_estado, Codigo_ciudad, balance, CODIGO_CLIENTE_EMPRESA, SALESMAN, E_MAIL, bloqueadopedidos
      FROM CLNT_Ficha_Principal WHERE EMPRESA = ${sesion.leer('id_emp_kiv')} ${propia} AND TEMP_MODIFY = FALSE
      ${condicionVendedor(sql_add)} ${sql_cobros} ${clnt_inactivo} ${fin}
      INTO :atGen1, :atGen2, :atGen3, :alGen4, :atGen5, :atGen6, :atGen7, :atGen8, :arGen9, :atGen10, :atGen11,
      :atGen12, :abGen13`,
  );
}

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
  if (edicionActual().edicion === 'labels') return pedirFilas<FilaCliente>(servicioKiv('movil_clnt'));
  return pedirListado<FilaCliente>(
    servicioKiv('movil_clnt', { vtipo }),
    () => clientes(condiciones, sinCondicion, sentencia`LIMIT 250`),
    ' Intente nuevamente',
  );
}
