import { deCuotasAbiertas } from '../customers/cuotas.datos.ts';
import type { Codigo } from '../shell/company/monedas.datos.ts';
import { entero, fecha, real, texto } from '../shell/filas.ts';
import { leerTabla, type OpcionesDatos } from '../shell/peticiones.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { type CodigoForma, formas } from './formas.ts';

const empresa = () => sesion.leer('id_emp_kiv');

const entrada = { id: texto('CODE'), nombre: texto('DESCRIPTION_SPN') };

/** Those who collect money for the company. */
export const leerCobradores = (): Promise<Codigo[] | undefined> =>
  leerTabla(
    entrada,
    sentencia`FROM SIST_Lista_1 WHERE GROUP_CATEGORY = 'SELLm' AND BOL2 = TRUE AND CORP = ${empresa()} ORDER BY 1`,
  );

/** What the company takes of a form of payment. */
export async function leerSubtipos(forma: CodigoForma): Promise<Codigo[] | undefined> {
  const filas = await leerTabla(
    { numero: entero('Int_1'), nombre: texto('DESCRIPTION_SPN'), id: texto('CODE') },
    sentencia`FROM SIST_Lista_6 WHERE Int_1 = ${new Sentencia(String(formas[forma].lista))} AND Int_2 >= 0
      AND GROUP_CATEGORY = 'TIPAG' AND CORP = ${empresa()}`,
  );
  return filas?.filter(({ id }) => id).map(({ id, nombre }) => ({ id, nombre: nombre || id }));
}

/** An open instalment. Kept collections hold its values by their places, so these stay in their order. */
export const columnasCuota = {
  /** Number of the invoice. */
  referencia: texto('CLNT_Factura_Cuotas.NumeroEnTextoFactura'),
  emitida: fecha('CLNT_Factura_Cuotas.FECHA_FACTURA'),
  vence: fecha('CLNT_Factura_Cuotas.fecha_vence'),
  /** What is still owed. */
  deuda: real('CLNT_Factura_Cuotas.BALANCE'),
  documento: texto('CLNT_Factura_Cuotas.CODIGO_DOCUMENTO'),
  clase: texto('CLNT_Factura_Principal.TIPO_DOCUMENTO_FACT_DEV'),
  codigoMoneda: texto('CLNT_Factura_Principal.CODIGO_MONEDA'),
  tipo: texto('CLNT_Factura_Principal.Tipo_documento'),
  origen: texto('CLNT_Factura_Principal.ORIGEN'),
  /** Invoice or return, as a payment of it must say. */
  clasePagada: texto('CLNT_Factura_Principal.TIPO_DOCUMENTO_FACT_DEV'),
};

/** What a customer can pay, by the code with the company. */
export const leerCuotas = (cliente: string, opciones?: OpcionesDatos) =>
  leerTabla(columnasCuota, deCuotasAbiertas(cliente), opciones);

/** The balance of a customer, by the same code; `NaN` without a word where the server doesn't say it. */
export const leerSaldo = async (cliente: string): Promise<number> => {
  const filas = await leerTabla(
    { saldo: real('balance') },
    sentencia`FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE_EMPRESA = ${cliente}`,
    { callada: true },
  );
  return filas?.[0]?.saldo ?? Number.NaN;
};
