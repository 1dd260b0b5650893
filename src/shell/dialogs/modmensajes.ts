import './modmensajes.css';
import { html } from 'lit-html';
import { elemento } from '../fragmento.ts';
import { dialogo } from './dialogos.ts';

/** A pause that leaves the page free to answer. */
export const sleep = (milisegundos: number): Promise<void> =>
  new Promise((seguir) => setTimeout(seguir, milisegundos));

const vars = {
  /** The answer to the last question; none until it is given. */
  respuesta: undefined as boolean | undefined,
};

const cerrar = (clase: string): void =>
  document.querySelector<HTMLDialogElement>(`.${clase}[open]`)?.close('');

async function desvanecer(aviso: Element): Promise<void> {
  await aviso.animate({ opacity: 0 }, { duration: 400, fill: 'forwards' }).finished;
  aviso.remove();
}

/** Messages inside the page. They leave by fading out. */
export const modmensajes = {
  vars,
  fn: {
    /** A text over the page, which a tap beside it closes, or the time when one is given. */
    async alerta(texto: string, milisegundos?: number): Promise<void> {
      await dialogo(html`<p>${texto}</p>`, 'modmensaje-alerta', { mensaje: true, dura: milisegundos });
    },

    finalerta: (): void => cerrar('modmensaje-alerta'),

    /** A short text in the corner; the page stays in use. */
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

    /** Asks what only a button answers; going back counts as "Cancelar". */
    async pregunta(texto: string): Promise<boolean> {
      vars.respuesta = undefined;
      const boton = await dialogo(
        html`<p>${texto}</p>
          <div class="botones"><button value="">Cancelar</button><button value="si">Aceptar</button></div>`,
        'modmensaje-pregunta',
        { firme: true, mensaje: true },
      );
      vars.respuesta = boton === 'si';
      return vars.respuesta;
    },

    finpregunta: (): void => cerrar('modmensaje-pregunta'),
  },
};
