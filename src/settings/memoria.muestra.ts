import { abrirBase } from '../platform/sqlite.ts';

declare global {
  interface Window {
    /** Puts on the device what other screens would leave there. */
    abrirBase: typeof abrirBase;
  }
}

window.abrirBase = abrirBase;
