import type { Vigente } from './apertura.ts';

/** Lets the page draw and answer its user in the middle of long work. */
export const respiro = (): Promise<void> => new Promise((seguir) => setTimeout(seguir));

/**
 * Works through a long list in parts so short that the page always answers; the first part shows before the second
 * is begun. False when something newer has taken its place before the end.
 */
export async function porTandas(
  total: number,
  hacer: (desde: number, hasta: number) => void,
  vigente: Vigente,
): Promise<boolean> {
  const tanda = 20;
  let pausa = Number.NEGATIVE_INFINITY;
  for (let desde = 0; desde < total; desde += tanda) {
    if (desde && performance.now() - pausa > 12) {
      await respiro();
      if (!vigente()) return false;
      pausa = performance.now();
    }
    hacer(desde, Math.min(desde + tanda, total));
  }
  return true;
}
