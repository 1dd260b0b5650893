import Sortable from 'sortablejs';
import { porId } from '../shell/fragmento.ts';
import { sesion } from '../shell/sesion.ts';
import { atenuarRanura } from './servidores.ts';

let preparada = false;

/** Lets the user drag a server's card into the quick-server slot, which holds one card, and out of it again. */
export function prepararRanura(): void {
  if (preparada) return;
  preparada = true;
  const lista = porId('servidores') as HTMLElement;
  const ranura = porId('server_fast') as HTMLElement;
  const comun = { group: 'fast', handle: '.my-handle', animation: 150 };
  Sortable.create(lista, comun);
  Sortable.create(ranura, {
    ...comun,
    onAdd({ item }) {
      sesion.escribir('server_fast', item.dataset.serial ?? '');
      for (const otra of [...ranura.children]) if (otra !== item) lista.append(otra);
      atenuarRanura();
    },
    onRemove() {
      if (!ranura.childElementCount) sesion.escribir('server_fast', '');
      atenuarRanura();
    },
  });
}
