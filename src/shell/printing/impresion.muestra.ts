import * as etiquetas from './etiquetas.ts';
import * as impresoras from './impresoras.ts';
import * as recibos from './recibos.ts';

const transporte = { ...etiquetas, ...impresoras, ...recibos };

declare global {
  interface Window {
    /** What the screens that print call. */
    transporte: typeof transporte;
  }
}

window.transporte = transporte;
