import type { Vigente } from './apertura.ts';

/**
 * Works through a long list in parts so short that the page always answers. False when something newer has taken
 * its place before the end.
 */
export async function porTandas(
  total: number,
  hacer: (desde: number, hasta: number) => void,
  vigente: Vigente,
): Promise<boolean> {
  const tanda = 20;
  let pausa = performance.now();
  for (let desde = 0; desde < total; desde += tanda) {
    if (performance.now() - pausa > 12) {
      await new Promise((seguir) => setTimeout(seguir));
      if (!vigente()) return false;
      pausa = performance.now();
    }
    hacer(desde, Math.min(desde + tanda, total));
  }
  return true;
}
