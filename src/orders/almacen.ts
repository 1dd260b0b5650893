import { alerta } from '../shell/dialogs/dialogos.ts';
import { reclamar } from '../shell/sending/guardados.datos.ts';
import { guardados } from './guardados.datos.ts';

let abierto: Promise<void> | undefined;

async function abrir(): Promise<void> {
  try {
    await guardados.crear();
    await reclamar(guardados);
  } catch (error) {
    reportError(error);
    alerta(
      'No se pudo abrir la memoria de documentos de este dispositivo. Podrás enviar, pero no guardar para más tarde.',
    );
  }
  if (await guardados.purgar().catch(reportError))
    alerta('Los Pedidos Pendientes seran eliminados en tres semanas!');
}

/** Gets the device's store of documents ready, once for the page, and drops old ones from it. */
export function abrirAlmacen(): Promise<void> {
  abierto ??= abrir();
  return abierto;
}
