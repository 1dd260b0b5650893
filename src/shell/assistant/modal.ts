import { porId } from '../fragmento.ts';

/** Hides a modal, the voice assistant's own unless another is named, and puts the side menu's backdrop back in its place. */
export function cerrar_modal(id = 'uxa_modal'): void {
  const modal = porId(id);
  if (modal) modal.hidden = true;
  porId('modmenu_modal')?.style.setProperty('z-index', '5');
}
