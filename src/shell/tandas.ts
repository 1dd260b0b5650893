import type { Vigente } from './apertura.ts';

/** Lets the page draw and answer its user in the middle of long work. */
export const respiro = (): Promise<void> => new Promise((seguir) => setTimeout(seguir));

/** About as many rows as a phone shows at once. */
const primera = 8;
const siguientes = 20;

/**
 * Works through a long list in parts so short that the page always answers; the first part shows before the second
 * is begun. False when something newer has taken its place before the end.
 */
export async function porTandas(
  total: number,
  hacer: (desde: number, hasta: number) => void,
  vigente: Vigente,
): Promise<boolean> {
  hacer(0, Math.min(primera, total));
  let pausa = Number.NEGATIVE_INFINITY;
  for (let desde = primera; desde < total; desde += siguientes) {
    if (performance.now() - pausa > 12) {
      await respiro();
      if (!vigente()) return false;
      pausa = performance.now();
    }
    hacer(desde, Math.min(desde + siguientes, total));
  }
  return true;
}
