import type { FilaCliente } from '../customers/modcliente.datos.ts';
import type { Lugar } from '../platform/posicion.ts';
import type { Codigo } from '../shell/company/monedas.datos.ts';
import { divisas } from '../shell/numeros.ts';
import type { ConFaltas } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import type { Abierta } from '../shell/vista.ts';
import type { Factura } from './facturas.reglas.ts';
import { type CampoPago, type CodigoForma, camposPago } from './formas.ts';

/** A collection that is being written. Values go by the ids of their fields; lists hold the codes of what was chosen. */
export interface Formulario extends Record<CampoPago, string>, ConFaltas {
  /** The page in sight: the payment, the invoices, the summary. */
  pestana: number;
  pn_cliente: FilaCliente | undefined;
  cb_cobrador: string;
  /** With two decimals, or empty. */
  cb_valor: string;
  /** The day on which the form was opened, dd/mm/yyyy. */
  cb_fecha_cobro: string;
  pn_moneda: string;
  cb_form_pago: CodigoForma;
  cb_form_pago1: string;
  pn_observaciones: string;
  /** What the company offers. Missing until it has come. */
  cobradores?: Codigo[] | undefined;
  monedas?: Codigo[] | undefined;
  subtipos?: Codigo[] | undefined;
  /** What the customer owes; missing until the server has told it. */
  facturas?: Factura[] | undefined;
  /** Nobody waits for the invoices any more, nor has the server refused a payment of them since. */
  leidas: boolean;
  /** The invoice whose options are open, by its place. */
  elegida?: number | undefined;
  /** Where the form was opened. */
  geo_inicio?: Lugar | undefined;
  /** Where it waits on the device since it was first sent, and when it left without an answer. */
  id?: number | undefined;
  enviado: string;
  /** When it was last about to leave. */
  sale?: string;
  /** The collection as it waits there to be sent, as a text; empty when the form's own is the only one that counts. */
  puesto: string;
}

export type Abierto = Abierta<Formulario>;

const sinPago = Object.fromEntries(Object.keys(camposPago).map((campo) => [campo, ''])) as Record<
  CampoPago,
  string
>;

export const formularioVacio = (): Formulario => ({
  ...sinPago,
  pestana: 0,
  pn_cliente: undefined,
  cb_cobrador: '',
  cb_valor: '',
  cb_fecha_cobro: tiempo.fecha(new Date()),
  pn_moneda: '',
  cb_form_pago: 'CK',
  cb_form_pago1: '',
  pn_observaciones: '',
  leidas: false,
  enviado: '',
  puesto: '',
});

/** What the chosen customer owes, as the form shows it. A credit is negative. */
export const saldoDe = ({ pn_cliente }: Formulario): string => (pn_cliente ? divisas(pn_cliente.saldo) : '');
