import { html, nothing, type TemplateResult } from 'lit-html';
import { LoaderCircle, Mic, X } from 'lucide';
import { oido } from '../../platform/voz.ts';
import { icono } from '../iconos.ts';

interface Pulsacion {
  press(): void;
  press_up(): void;
}

/** The button that one speaks to while it's held, with its name; nothing on a device that understands no speech. */
export function botonAsistente({ press, press_up }: Pulsacion): TemplateResult | typeof nothing {
  if (!oido) return nothing;
  const apretar = (toque: PointerEvent) => {
    (toque.currentTarget as Element).setPointerCapture(toque.pointerId);
    press();
  };
  const conTecla = (hacer: () => void) => (tecla: KeyboardEvent) => {
    if (tecla.repeat || (tecla.key !== ' ' && tecla.key !== 'Enter')) return;
    tecla.preventDefault();
    hacer();
  };
  return html`
    <div class="asistente">
      <button
        id="button_uxa"
        aria-label="Hablar con el asistente"
        aria-describedby="uxa_modo"
        aria-pressed="false"
        @pointerdown=${apretar}
        @pointerup=${press_up}
        @pointercancel=${press_up}
        @keydown=${conTecla(press)}
        @keyup=${conTecla(press_up)}
        @contextmenu=${(menu: Event) => menu.preventDefault()}
      >
        <span id="uxa_icon">${icono(Mic)}</span>
      </button>
      <div>
        <span id="uxa_input" role="status">Asistente Uxa</span>
        <small id="uxa_modo">Mantén pulsado para hablar</small>
      </div>
    </div>
  `;
}

export const esperando = (): TemplateResult =>
  html`<div class="uxa-espera" role="status" aria-label="Espera un momento">${icono(LoaderCircle, 'girando')}</div>`;

export const vistaModal = (cerrar: () => void, contenido: unknown = nothing): TemplateResult => html`
  <div id="uxa_modal" class="capa" role="dialog" aria-label="Asistente Uxa">
    <div class="caja">
      <header>
        <strong id="uxa_search"></strong>
        <button class="simple" aria-label="Cerrar asistente" @click=${cerrar}>${icono(X)}</button>
      </header>
      <div id="uxa_content" class="sigue">${contenido}</div>
    </div>
  </div>
`;
