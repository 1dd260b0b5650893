import Sortable from 'sortablejs';
import { porId } from '../shell/fragmento.ts';

let preparada = false;

/**
 * Lets the user drag a server's card into the quick-server slot and out of it. `alElegir` gets the key of the server
 * that belongs there now, or the empty text.
 */
export function prepararRanura(alElegir: (serial: string) => void): void {
  if (preparada) return;
  preparada = true;
  let siguiente: Node | null = null;
  for (const id of ['servidores', 'server_fast'])
    Sortable.create(porId(id) as HTMLElement, {
      group: 'fast',
      handle: '.my-handle',
      animation: 150,
      onStart({ item }) {
        siguiente = item.nextSibling;
      },
      onEnd({ item, from, to }) {
        // The card goes back to its place, and the view is drawn with it where it belongs.
        from.insertBefore(item, siguiente);
        if (from !== to) alElegir(to.id === 'server_fast' ? (item.dataset.serial ?? '') : '');
      },
    });
}
