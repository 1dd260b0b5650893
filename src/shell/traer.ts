import { responde } from '../platform/red.ts';
import { borradoresAlDia } from './borrador.ts';
import { alerta, confirmar } from './dialogs/dialogos.ts';
import { sleep } from './dialogs/modmensajes.ts';
import { sinConexion } from './escritura.reglas.ts';
import { conEspera } from './espera.ts';

/** A network may carry nothing and never say so. */
const limite = 15_000;

const noLlego = 'No se pudo cargar una parte de la página.';

const intentar = <P>(importar: () => Promise<P>): Promise<P | undefined> =>
  Promise.race([
    importar().catch((error) => void console.warn('traer:', error)),
    sleep(limite).then(() => undefined),
  ]);

/**
 * Fetches a part of the app that the page began without: `traer(() => import('./parte.ts'))`. Nothing when it didn't come;
 * its user has been told, and the next tap tries again.
 */
export async function traer<P>(importar: () => Promise<P>, { velo = true } = {}): Promise<P | undefined> {
  const hacer = velo ? conEspera : <T>(trabajo: () => Promise<T>) => trabajo();
  for (const ultimo of [false, true]) {
    const parte = await hacer(() => intentar(importar));
    if (parte) return parte;
    if (!(await hacer(() => responde(location.href)))) break;
    if (ultimo) return void recargar();
  }
  alerta(`${noLlego} ${sinConexion}`);
  return undefined;
}

/**
 * Many browsers remember for as long as a page is open that a file didn't come, or wait for it on a dead line, and a new
 * version has other files.
 */
async function recargar(): Promise<void> {
  const remedio = 'Para verla hay que abrir la página de nuevo. Termina antes lo que tengas a medias.';
  if (!(await confirmar(`${noLlego} ${remedio}`, 'Abrir de nuevo', 'Ahora no'))) return;
  await borradoresAlDia();
  location.reload();
}
