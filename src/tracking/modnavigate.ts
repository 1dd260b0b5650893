import { direccionDeposito } from '../entorno.ts';
import { abrirNavegador } from '../platform/navegador.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { destinos, type Lugar, type Ubicada } from './ruta.reglas.ts';

/** Hands what is left of a route to the device's navigation app, from the depot on. */
export async function navigate(paradas: readonly Ubicada<Lugar>[]): Promise<void> {
  const lugares = destinos(paradas);
  if (!lugares) return alerta('Se debe especificar un destino');
  try {
    await abrirNavegador(direccionDeposito, lugares);
  } catch (error) {
    return alerta(`Error al iniciar el navegador: ${error instanceof Error ? error.message : error}`);
  }
  await alerta('Navegador lanzado con éxito');
}
