import { vistaEnFrente } from '../pila.ts';
import { traer } from '../traer.ts';

/** Shows an address of a record on the map, from the country down, in place of the view `div`. */
export async function verDireccion(div: string, titulo: string, ...partes: string[]): Promise<void> {
  const mapa = await traer(() => import('./modmapa.ts'));
  // The record may have been left while the map was loading.
  if (vistaEnFrente() === div) mapa?.modmapa.fn.geo_dir(`'${partes.join(',')}'`, titulo);
}
