import { type Fila, fecha, real, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

const columnas = {
  documento: texto('CLNT_Factura_Cuotas.CODIGO_DOCUMENTO'),
  /** Number of the invoice. */
  referencia: texto('CLNT_Factura_Cuotas.NumeroEnTextoFactura'),
  vence: fecha('CLNT_Factura_Cuotas.fecha_vence'),
  /** What is still owed. */
  saldo: real('CLNT_Factura_Cuotas.BALANCE'),
  moneda: texto('CLNT_Factura_Principal.CODIGO_MONEDA'),
};

/** An unpaid part of an invoice. */
export type Cuota = Fila<typeof columnas>;

/** Where the open instalments of a customer stand, by the code with the company. */
export const deCuotasAbiertas = (cliente: string): Sentencia =>
  sentencia`FROM CLNT_Factura_Cuotas, CLNT_Factura_Principal
    WHERE CLNT_Factura_Cuotas.CODIGO_FACTURA = CLNT_Factura_Principal.CODIGO_FACTURA
    AND CLNT_Factura_Cuotas.BALANCE > 0 AND CLNT_Factura_Cuotas.CODIGO_CLIENTE_EMPRESA = ${cliente}
    AND CLNT_Factura_Cuotas.EMPRESA = ${sesion.leer('id_emp_kiv')}`;

/** What a customer still owes. */
export const cuotasAbiertas = (cliente: string): Promise<Cuota[] | undefined> =>
  leerTabla(columnas, deCuotasAbiertas(cliente));
