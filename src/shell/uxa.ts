import { porId } from './fragmento.ts';

/** The voice assistant, as far as the shell needs it: other screens' modals close through it. */
export const uxa = {
  /** Hides the element, or the assistant's own modal, and puts the side menu's backdrop back in its place. */
  cerrar_modal(id = 'uxa_modal'): void {
    const modal = porId(id);
    if (modal) modal.hidden = true;
    porId('modmenu_modal')?.style.setProperty('z-index', '5');
  },
};
