import { conEspera } from '../espera.ts';
import { vistaEnFrente } from '../pila.ts';

/** Shows an address of a record on the map, from the country down, in place of the view `div`. */
export async function verDireccion(div: string, titulo: string, ...partes: string[]): Promise<void> {
  const { modmapa } = await conEspera(() => import('./modmapa.ts'));
  // The record may have been left while the map was loading.
  if (vistaEnFrente() === div) modmapa.fn.geo_dir(`'${partes.join(',')}'`, titulo);
}
