import './modmensajes.css';
import { html } from 'lit-html';
import { elemento } from '../fragmento.ts';

/** A pause that leaves the page free to answer. */
export const sleep = (milisegundos: number): Promise<void> =>
  new Promise((seguir) => setTimeout(seguir, milisegundos));

async function desvanecer(aviso: Element): Promise<void> {
  await aviso.animate({ opacity: 0 }, { duration: 400, fill: 'forwards' }).finished;
  aviso.remove();
}

/** Short texts in the corner, which leave the page in use. */
export const modmensajes = {
  fn: {
    mensaje(texto: string, color: string, milisegundos = 0): void {
      const aviso = elemento(
        html`<div class="modmensaje-breve" popover="manual" role="status" style="background: ${color}">${texto}</div>`,
      );
      document.body.append(aviso);
      // Where the device can, it stands over dialogs too.
      aviso.showPopover?.();
      setTimeout(() => desvanecer(aviso), milisegundos);
    },

    finmensaje(): void {
      for (const aviso of document.querySelectorAll('.modmensaje-breve')) desvanecer(aviso);
    },
  },
};
