import { porId } from '../shell/fragmento.ts';
import type { Mapa } from '../shell/map/mapa.ts';
import { traer } from '../shell/traer.ts';
import type { Abierta } from '../shell/vista.ts';

const numero = 1;

/**
 * The map on the second tab of a page. Its kit loads when the tab first shows; `dibujar` runs there whenever something has
 * changed since.
 */
export function crearPestanaMapa<E extends { pestana: number }>(dibujar: (mapa: Mapa, estado: E) => void) {
  let mapa: Mapa | undefined;
  let cambiado = true;

  async function mostrar(una: Abierta<E>): Promise<Mapa | undefined> {
    una.poner({ pestana: numero } as Partial<E>);
    const kit = await traer(() => import('../shell/map/mapa.ts'), { velo: false });
    if (!kit) return undefined;
    if (!mapa) {
      mapa = new kit.Mapa(porId('mapa_div') as HTMLElement);
      mapa.verPropia();
    }
    // Where it isn't seen it has no size, and nothing on it would find its place.
    if (cambiado && una.estado.pestana === numero) {
      cambiado = false;
      dibujar(mapa, una.estado);
    }
    return mapa;
  }

  return {
    mostrar,

    /** Shows a tab of the page, whichever it is. */
    async tabs(una: Abierta<E>, pestana: number): Promise<void> {
      if (pestana === numero) await mostrar(una);
      else una.poner({ pestana } as Partial<E>);
    },

    /** What it shows isn't so any more. */
    cambiar(una: Abierta<E>): void {
      cambiado = true;
      if (una.estado.pestana === numero) mostrar(una);
    },
  };
}
