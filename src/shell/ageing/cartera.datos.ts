import {
  type Columna,
  enOrden,
  entero,
  type Fila,
  fecha,
  filasDe,
  muchasFilasDe,
  real,
  texto,
} from '../filas.ts';
import { leerServicio, leerTabla, pedirListado, servicioKiv } from '../peticiones.ts';
import { Sentencia, sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';
import { sumaFecha } from '../tiempo.ts';

/** Whose open instalments: what customers owe the company, or what it owes its suppliers. */
export type Lado = 'cobros' | 'pagos';

/** A day that was never set is written in zeros. */
const dia = (columna: string): Columna<string> => {
  const una = fecha(columna);
  return { ...una, leer: (valor) => (/[1-9]/.test(una.leer(valor)) ? una.leer(valor) : '') };
};

/** An instalment, in the order of the old statement; the service numbers its values in the same way. */
const cobros = {
  codigo: texto('CLNT_Ficha_Principal.CODIGO_CLIENTE'),
  codigoEmpresa: texto('CLNT_Ficha_Principal.CODIGO_CLIENTE_EMPRESA'),
  nombre: texto('CLNT_Ficha_Principal.NOMBRE_CLIENTE'),
  saldo: real('CLNT_Factura_Cuotas.BALANCE'),
  emitida: dia('CLNT_Factura_Cuotas.FECHA_FACTURA'),
  vence: dia('CLNT_Factura_Cuotas.FECHA_VENCE'),
  cuota: entero('CLNT_Factura_Cuotas.CUOTA_NUMERO'),
  factura: texto('CLNT_Factura_Cuotas.NumeroEnTextoFactura'),
  moneda: texto('CLNT_Factura_Cuotas.CODIGO_MONEDA'),
};

/** On this side invoice and instalment have changed places. */
const pagos: typeof cobros = {
  codigo: texto('PROV_Factura_Cuotas.[COMPANY ID]'),
  codigoEmpresa: texto('PROV_Ficha_Principal.CODIGO_PROVEEDOR_EMPRESA'),
  nombre: texto('PROV_Ficha_Principal.VENDOR_NAME'),
  /** Open balance; a credit is negative. */
  saldo: real('BALANCE'),
  emitida: dia('PROV_Factura_Cuotas.INVOICE_DATE'),
  vence: dia('PROV_Factura_Cuotas.[PAY DATE]'),
  factura: texto('PROV_Factura_Cuotas.[DOC REFERENCE]'),
  cuota: entero('PROV_Factura_Cuotas.[PAYMENT N]'),
  moneda: texto('PROV_Factura_Cuotas.[CURRENCY TYPE]'),
};

export type Cuota = Fila<typeof cobros>;

const lados = {
  cobros: {
    columnas: cobros,
    lista: 'analisisCobros',
    totales: 'analisisCobrosResumTotal',
    tablas: sentencia`FROM CLNT_Ficha_Principal, CLNT_Factura_Cuotas
      WHERE CLNT_Ficha_Principal.CODIGO_CLIENTE_EMPRESA = CLNT_Factura_Cuotas.CODIGO_CLIENTE_EMPRESA
      AND CLNT_Factura_Cuotas.BALANCE <> 0 AND CLNT_Ficha_Principal.EMPRESA =`,
  },
  pagos: {
    columnas: pagos,
    lista: 'analisisPagos',
    totales: 'analisisPagosResumTotal',
    tablas: sentencia`FROM PROV_Ficha_Principal, PROV_Factura_Cuotas
      WHERE PROV_Factura_Cuotas.[COMPANY ID CORP] = PROV_Ficha_Principal.CODIGO_PROVEEDOR_EMPRESA
      AND BALANCE <> 0 AND PROV_Ficha_Principal.CORP =`,
  },
};

/** Which instalments are asked for, by their due days; the last two kinds are those behind a group. */
export type Plazo =
  | { tipo: 'Vencidas' | '7dias' | '30dias' | 'sinvencer' | 'fechaSinVencer' }
  | { tipo: 'fechas'; desde: string; hasta: string };

/** The same choice for a server that knows only statements. */
function condicion(lado: Lado, plazo: Plazo, hoy: string): Sentencia {
  const vence = new Sentencia(lados[lado].columnas.vence.columna);
  switch (plazo.tipo) {
    case 'Vencidas':
      return sentencia`(${vence} < ${hoy})`;
    case '7dias':
      return sentencia`(${vence} >= ${hoy} AND ${vence} < ${sumaFecha(7, hoy)})`;
    case '30dias':
      return sentencia`(${vence} >= ${sesion.leer('fecha_sem_1')} AND ${vence} <= ${sumaFecha(30, hoy)})`;
    case 'fechas':
      return sentencia`(${vence} >= ${plazo.desde} AND ${vence} <= ${plazo.hasta})`;
    default:
      // What is due today is payable, but nobody has to be reminded of it yet.
      return lado === 'pagos' && plazo.tipo === 'sinvencer'
        ? sentencia`(${vence} >= ${hoy})`
        : sentencia`(${vence} > ${hoy})`;
  }
}

/**
 * Open instalments by due date, of one customer if one is given by his code with the company. Nothing after the user
 * has been told why.
 */
export function leerCuotas(
  lado: Lado,
  cliente: string,
  plazo: Plazo,
  hoy: string,
): Promise<Cuota[] | undefined> {
  const { columnas, lista, tablas } = lados[lado];
  const { tipo, desde, hasta } = { desde: '', hasta: '', ...plazo };
  const conFechas = tipo === 'fechas' || tipo === 'fechaSinVencer';
  const valores = {
    vTipo: tipo,
    vModulo: lista,
    ...(conFechas && { vFechaDesde: desde, vFechaHasta: hasta }),
    ...(cliente && { vCliente: cliente }),
  };
  const suyas = cliente
    ? sentencia`AND CLNT_Factura_Cuotas.CODIGO_CLIENTE_EMPRESA = ${cliente}`
    : new Sentencia('');
  const antiguo = () =>
    leerTabla(
      columnas,
      sentencia`${tablas} ${sesion.leer('id_emp_kiv')} AND ${condicion(lado, plazo, hoy)} ${suyas} ORDER BY 6`,
      { limite: 90_000 },
    );
  return pedirListado(servicioKiv('movil_AnalisisCobros', valores), antiguo, '', (respuesta) =>
    muchasFilasDe(respuesta, enOrden(columnas)),
  );
}

const total = { moneda: texto('CodigoMoneda'), total: real('total'), cuotas: real('TotalFact') };

/** What is open in one currency. */
export type Total = Fila<typeof total>;

/** The currencies stand as a list inside the answer's only row. */
const totales = (columna: string): Columna<Total[] | undefined> => ({
  columna,
  variable: 't',
  leer: (valor) => filasDe(JSON.stringify(valor ?? null), total),
});

const resumen = { cartera: totales('TotalCartera'), vencidas: totales('TotalVencidas') };

/** The whole portfolio and what is overdue of it. A part that can't be read is missing. */
export type Totales = Fila<typeof resumen>;

export async function leerTotales(lado: Lado, cliente: string): Promise<Totales | undefined> {
  const valores = { vModulo: lados[lado].totales, ...(cliente && { vCliente: cliente }) };
  return (await leerServicio('movil_AnalisisCobros', valores, resumen))?.[0];
}
