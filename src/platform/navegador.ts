import { puente } from './puente.ts';

/** Opens the device's navigation app for a drive from an address through all destinations. Fails with its reason. */
export async function abrirNavegador(inicio: string, destinos: string): Promise<void> {
  if (!puente?.navegar) throw new Error('este dispositivo no tiene uno');
  await puente.navegar(inicio, destinos);
}
