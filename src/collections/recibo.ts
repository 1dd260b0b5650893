import { esIOS } from '../platform/dispositivo.ts';
import { otraMoneda } from '../shell/company/monedas.datos.ts';
import { receipt_bt_print } from '../shell/printing/recibos.ts';
import { sesion } from '../shell/sesion.ts';
import { sinNumero } from './envio.reglas.ts';
import { type CobroGuardado, type ColumnasCobro, leerCobro } from './guardados.datos.ts';
import { type ResumenDinero, receipt_print, summary_print } from './recibo.reglas.ts';

/** The company's logo as the printer takes it; empty when it has none. */
const logo = () => sesion.leer('foto_emp_kiv').split(',')[1] ?? '';

const usuario = () => sesion.leer('nombres_kiv');

/** What a receipt shows of a kept collection. */
export type ReciboGuardado = ColumnasCobro &
  Pick<CobroGuardado, 'id_cobro' | 'fecha_cobro' | 'hora' | 'valor' | 'observaciones'>;

/** Prints the receipt of a collection that the device keeps. One that waits has no number yet. */
export function imprimirRecibo(
  fila: ReciboGuardado,
  variante: Parameters<typeof receipt_bt_print>[2],
): Promise<void> {
  const { cliente, form_pago, moneda, facturas } = leerCobro(fila);
  const recibo = {
    numero: fila.id_cobro === sinNumero ? 'Sin número' : (fila.id_cobro ?? ''),
    fecha: fila.fecha_cobro,
    hora: fila.hora,
    forma: form_pago.nombre,
    moneda: otraMoneda(moneda.id) && moneda.nombre,
    usuario: usuario(),
    cliente: cliente.nombre,
    total: fila.valor,
    facturas,
    notas: fila.observaciones,
  };
  return receipt_bt_print(receipt_print(recibo, esIOS), logo(), variante);
}

/** Prints the money of each currency, one below the other. */
export const imprimirResumen = (monedas: Omit<ResumenDinero, 'usuario'>[]): Promise<void> =>
  receipt_bt_print(
    monedas.flatMap((una) => summary_print({ ...una, usuario: usuario() }, esIOS)),
    logo(),
    'stored',
  );
