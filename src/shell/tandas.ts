import type { Vigente } from './apertura.ts';

/** Lets the page draw and answer its user in the middle of long work. */
const respiro = (): Promise<void> => new Promise((seguir) => setTimeout(seguir));

/** Waits until what was just drawn is to be seen. */
export const pintado = (): Promise<void> =>
  new Promise((seguir) => requestAnimationFrame(() => setTimeout(seguir)));

const siguientes = 24;

/**
 * Works through a long list in parts so short that the page always answers. `primera` is how much fills the screen; it
 * shows before the rest is begun. False when something newer has taken its place before the end.
 */
export async function porTandas(
  total: number,
  hacer: (desde: number, hasta: number) => void,
  vigente: Vigente,
  primera = 6,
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
