import { esIOS } from '../platform/dispositivo.ts';
import { receipt_bt_print } from '../shell/printing/recibos.ts';
import { sesion } from '../shell/sesion.ts';
import { type Recibo, type ResumenDinero, receipt_print, summary_print } from './recibo.reglas.ts';

/** The company's logo as the printer takes it; empty when it has none. */
const logo = () => sesion.leer('foto_emp_kiv').split(',')[1] ?? '';

const usuario = () => sesion.leer('nombres_kiv');

export const imprimirRecibo = (
  uno: Omit<Recibo, 'usuario'>,
  variante: Parameters<typeof receipt_bt_print>[2],
): Promise<void> => receipt_bt_print(receipt_print({ ...uno, usuario: usuario() }, esIOS), logo(), variante);

export const imprimirResumen = (uno: Omit<ResumenDinero, 'usuario'>): Promise<void> =>
  receipt_bt_print(summary_print({ ...uno, usuario: usuario() }, esIOS), logo(), 'stored');
