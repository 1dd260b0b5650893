import { sleep } from '../dialogs/modmensajes.ts';

export const sinRespuesta = 'sin conexión';

/** A printer that is switched off at the wrong moment never answers, and its user has to go on all the same. */
export const aTiempo = <T>(paso: Promise<T>): Promise<T | typeof sinRespuesta> =>
  Promise.race([paso, sleep(30_000).then(() => sinRespuesta as typeof sinRespuesta)]);
