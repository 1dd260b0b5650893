import { html } from 'lit-html';
import { porId } from '../fragmento.ts';

/**
 * Points at what is missing: each place flashes for two seconds with the field in it, and the first comes into view. It
 * isn't animated: Chromium may end the page when a form changes under an animation of its fields' colours.
 */
export function avisarFaltas(...lugares: HTMLElement[]): void {
  lugares[0]?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  for (const lugar of lugares) {
    lugar.toggleAttribute('data-destella', true);
    setTimeout(() => lugar.toggleAttribute('data-destella', false), 2000);
  }
}

/** Makes a field ready for the next code of a scanner that types like a keyboard. */
export function handheld_universal(id: string): void {
  const campo = porId<HTMLInputElement>(id);
  if (!campo) return;
  campo.value = '';
  campo.focus();
}

/** A number to call and an address to write to, at a tap. */
export const telefono = (numero: string) =>
  numero && html`<a class="refe" href="tel:${numero}">${numero}</a>`;
export const email = (direccion: string) =>
  // What follows a "?" would be another receiver, or the letter itself.
  direccion &&
  html`<a class="refe" href="mailto:${direccion.replace(/[%?&]/g, encodeURIComponent)}">${direccion}</a>`;
