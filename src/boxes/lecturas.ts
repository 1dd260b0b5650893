import { avisosLeidos, cerrarAvisos } from '../shell/dialogs/dialogos.ts';

/**
 * Works off what a line reads, in the order of reading: a box is done with before the next one is begun, so that the
 * labels come out as the boxes pass. What is read twice while its box is waiting counts once. When something went wrong,
 * the next box waits until the user has read it, or has gone on by reading another code.
 */
export function enOrdenDeLectura<T extends { leido: string }>(
  atender: (lectura: T) => Promise<boolean>,
): (lectura: T) => Promise<void> {
  const pendientes: T[] = [];
  return async (lectura) => {
    cerrarAvisos();
    if (pendientes.some(({ leido }) => leido === lectura.leido)) return;
    pendientes.push(lectura);
    if (pendientes.length > 1) return;
    for (let una = pendientes[0]; una; una = pendientes[0]) {
      const bien = await atender(una).catch((error) => {
        reportError(error);
        return false;
      });
      pendientes.shift();
      if (!bien && pendientes.length) await avisosLeidos();
    }
  };
}
