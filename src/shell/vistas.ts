import { html, nothing, type TemplateResult } from 'lit-html';
import { ArrowLeft, Menu } from 'lucide';
import { alEvento } from '../platform/dispositivo.ts';
import { cerrar_modal } from './assistant/modal.ts';
import { esperaVisible } from './espera.ts';
import { porId } from './fragmento.ts';
import { icono } from './iconos.ts';
import { volverPreguntando } from './menu/accesos.ts';
import { modmenu } from './menu/modmenu.ts';

/** The bar on top of a view: the side menu or a way back, the title, and the view's own controls. */
export const cabecera = (
  titulo: string,
  opciones: { volver?: () => void; controles?: unknown; id?: string } = {},
) => html`
  <header class="cabecera">
    ${
      opciones.volver
        ? html`<button class="simple" aria-label="Volver" @click=${opciones.volver}>${icono(ArrowLeft)}</button>`
        : html`<button class="simple" aria-label="Menú" @click=${modmenu.fn.menu}>${icono(Menu)}</button>`
    }
    <h1 id=${opciones.id ?? nothing}>${titulo}</h1>
    ${opciones.controles ?? nothing}
  </header>
`;

/** Some servers write a date that was never set as 00/00/0000, or with a time as empty. */
const sinFecha = /^00\/00\/0+( 00:00:00)?$/;

/** A value as it's shown. Without one there is a dash, so that the eye keeps its line. */
export const valorVisible = (valor: unknown): unknown =>
  typeof valor === 'string' && sinFecha.test(valor) ? '—' : valor === 0 ? valor : valor || '—';

/** A named value of a record. */
export const dato = (etiqueta: unknown, valor: unknown, id?: string) => html`
  <div class="dato">
    <dt>${etiqueta}</dt>
    <dd id=${id ?? nothing}>${valorVisible(valor)}</dd>
  </div>
`;

/**
 * An amount that can be read to its last digit, with its currency, however little room it has: its letters get smaller
 * until it fits into the nearest box with a `container-type`.
 */
export const cabe = (importe: string): TemplateResult =>
  html`<span class="cabe" .style=${`--signos: ${importe.length}`}>${importe}</span>`;

/** What a list shows in place of its rows. */
export const vacia = (texto: string): TemplateResult => html`<p class="vacia">${texto}</p>`;

/**
 * Makes the device's back button do what the view's own way back does, because leaving the page would lose what was
 * typed. An open dialog or keypad closes first. Where nothing is open, the button leaves the page, after the question
 * that the page may have.
 */
export function atenderVolver(): void {
  alEvento('atras', (pulsacion) => {
    const volver = caminoDeVuelta();
    if (!volver) return;
    pulsacion.preventDefault();
    volver();
  });
}

function caminoDeVuelta(): (() => void) | undefined {
  if (esperaVisible()) return () => {};
  const dialogo = [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')].at(-1);
  if (dialogo) return () => dialogo.close('');
  if (porId('uxa_modal')?.hidden === false) return cerrar_modal;
  if (porId('modmenu')?.classList.contains('abierto')) return modmenu.fn.menu;
  const caminos = document.querySelectorAll<HTMLElement>(
    '[aria-label^="Volver"], .capa [aria-label^="Cerrar"]',
  );
  const visible = [...caminos].reverse().find((uno) => uno.checkVisibility());
  return visible ? () => visible.click() : volverPreguntando();
}

/** Stands where rows would be, with a way to go on. */
export const mensajeLista = (
  texto: string,
  seguir?: () => void,
  nombre = 'Reintentar',
): TemplateResult => html`
  <div class="mensaje">
    <p>${texto}</p>
    ${seguir ? html`<button class="secundario" @click=${seguir}>${nombre}</button>` : nothing}
  </div>
`;
