import { codificar } from '../platform/red.ts';
import {
  codificarCampo,
  codificarEntreBarras,
  enJson,
  type LectorNumero,
  trasRotulo,
} from '../shell/sending/envio.reglas.ts';
import type { Factura } from './facturas.reglas.ts';
import type { CodigoForma } from './formas.ts';

/** A collection as it is sent. In place of what was chosen from a list stands its code. */
export interface Cobro {
  cliente: string;
  /** dd/mm/yyyy */
  fecha: string;
  moneda: string;
  forma: CodigoForma;
  subtipo: string;
  nombre: string;
  cedula: string;
  telefono: string;
  observaciones: string;
  /** With two decimals. */
  valor: string;
  cobrador: string;
  facturas: Pick<Factura, 'referencia' | 'clasePagada' | 'cantidad'>[];
  /** What the form of payment tells, under the server's names and in its order. */
  detalle: Record<string, string>;
}

/** A bar inside a field would shift every field after it. */
const sinBarra = (texto: string) => codificar(texto.replaceAll('|', ''));

const conCobrador = (codigo: string) =>
  codigo.trim() && codigo !== 'ninguno' ? `${sinBarra(codigo)}|` : ' ';

export const receipt_header = (uno: Cobro, dispositivo: string, sucursal: string): string =>
  [
    sinBarra(uno.cliente),
    uno.fecha,
    sinBarra(uno.moneda),
    uno.forma,
    sinBarra(uno.subtipo),
    codificarEntreBarras(uno.nombre),
    sinBarra(uno.cedula),
    sinBarra(uno.telefono),
    dispositivo,
    codificarEntreBarras(uno.observaciones),
    uno.valor,
    sinBarra(sucursal),
    conCobrador(uno.cobrador),
  ].join('|');

const texto = (valor: string) => `"${codificar(enJson(valor))}"`;

/** An instalment that is paid. */
export const receipt_application = (
  { referencia, clasePagada, cantidad }: Cobro['facturas'][number],
  sucursal: string,
): string =>
  `{"ref": ${texto(referencia)}, "cant":  ${cantidad}, "cuota":1,"tipo_doc": ${texto(clasePagada)},"suc": ${texto(sucursal)}}`;

/** The bank has the encoding of the notes; its quotes must still be quotes after the server decoded it. */
export const payment_detail = ({ detalle }: Pick<Cobro, 'detalle'>): string =>
  `{${Object.entries(detalle).map(([nombre, valor]) => `"${nombre}":${nombre === 'banco' ? `"${codificarCampo(enJson(valor))}"` : texto(valor)}`)}}`;

/** What stands in place of a receipt's number that never came, though the server has the collection. */
export const sinNumero = 'Sin conexion';

const trasNumero = trasRotulo('Numero de Cobro : ', 28);

/** The number of a collection that the server has done, with what may follow it. */
export const numeroEn = (texto: string): string | undefined => trasNumero(['', texto]);

/**
 * What the answer to a collection says of it: its place in the server's queue, or, from a server that has none, the
 * text with its number.
 */
export const leerRegistro: LectorNumero = ([primero, segundo]) =>
  numeroEn(segundo) || primero === 'OK: creado registro en SIST_API'
    ? segundo.trim() || undefined
    : undefined;

/** A receipt's number in the lists of this device. Without a place in the server's queue none will come any more. */
export function numeroVisible({ id_cobro, cola }: { id_cobro: string; cola: string }): string {
  if (id_cobro !== sinNumero) return id_cobro;
  return cola ? 'Todavía sin número' : 'Sin número';
}

/** The number as people read it, without what follows it. */
export const numeroCorto = (texto: string): string => {
  const numero = Number.parseInt(texto, 10);
  return Number.isNaN(numero) ? texto.trim() : String(numero);
};
