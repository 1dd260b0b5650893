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

/**
 * A tap goes through a notice, so it lies above the button that a view leads to, wherever its user goes on while it shows.
 * In a short form that button isn't at the lower edge.
 */
function apartar(aviso: HTMLElement): void {
  if (!aviso.isConnected) return;
  aviso.style.bottom = '';
  const { top, bottom, right } = aviso.getBoundingClientRect();
  for (const y of [top + 1, (top + bottom) / 2, bottom - 1]) {
    // So far from the edge lies the middle of the narrowest one.
    const boton = document.elementFromPoint(right - 41, y)?.closest('.barra-enviar, .botones-caja, .crear');
    if (boton) aviso.style.bottom = `${innerHeight - boton.getBoundingClientRect().top + 8}px`;
  }
  requestAnimationFrame(() => apartar(aviso));
}

/** Short texts in the corner, which leave the page in use. */
export const modmensajes = {
  fn: {
    mensaje(texto: string, color: string, milisegundos = 0): void {
      modmensajes.fn.finmensaje();
      const aviso = elemento(
        html`<div class="modmensaje-breve" popover="manual" role="status" style="background: ${color}">${texto}</div>`,
      );
      document.body.append(aviso);
      // Where the device can, it stands over dialogs too.
      aviso.showPopover?.();
      apartar(aviso);
      setTimeout(() => desvanecer(aviso), milisegundos);
    },

    finmensaje(): void {
      for (const aviso of document.querySelectorAll('.modmensaje-breve')) desvanecer(aviso);
    },
  },
};
