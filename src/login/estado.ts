import type { Abierta } from '../shell/vista.ts';

/** What the steps of the login share; it ends with the page. */
export const estado = {
  /** Nothing is kept on the device for this login, so its long loads run. */
  sincronizar: false,
  /** First launch of this version. */
  install_new: false,
};

/** Shows a message in a view for some seconds. */
export function avisar(una: Abierta<{ aviso: string }>, aviso: string, milisegundos: number): void {
  una.poner({ aviso });
  setTimeout(() => una.estado.aviso === aviso && una.poner({ aviso: '' }), milisegundos);
}
