import { consultar } from '../shell/peticiones.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

/** An unpaid part of an invoice. */
export interface Cuota {
  /** Number of the invoice, and the day on which it was made out. */
  c1: string;
  c2: string;
  /** Due date. */
  c3: string;
  /** What is still owed. */
  c4: number;
  /** Code of the document, its kind and its currency. */
  c5: string;
  c6: string;
  c7: string;
}

/** What a customer still owes, by the code with the company. */
export const cuotasAbiertas = (cliente: string): Promise<Cuota[] | undefined> =>
  consultar<Cuota>(
    sentencia`SELECT CLNT_Factura_Cuotas.NumeroEnTextoFactura, CLNT_Factura_Cuotas.FECHA_FACTURA,
      CLNT_Factura_Cuotas.fecha_vence, CLNT_Factura_Cuotas.BALANCE, CLNT_Factura_Cuotas.CODIGO_DOCUMENTO,
      CLNT_Factura_Principal.TIPO_DOCUMENTO_FACT_DEV, CLNT_Factura_Principal.CODIGO_MONEDA
      FROM CLNT_Factura_Cuotas, CLNT_Factura_Principal
      WHERE CLNT_Factura_Cuotas.CODIGO_FACTURA = CLNT_Factura_Principal.CODIGO_FACTURA
      AND CLNT_Factura_Cuotas.BALANCE > 0 AND CLNT_Factura_Cuotas.CODIGO_CLIENTE_EMPRESA = ${cliente}
      AND CLNT_Factura_Cuotas.EMPRESA = ${sesion.leer('id_emp_kiv')}
      INTO :atGen1, :adGen2, :adGen3, :arGen4, :atGen5, :atGen6, :atGen7`,
  );
