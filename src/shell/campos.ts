import { html } from 'lit-html';

/** A number to call and an address to write to, at a tap. */
export const telefono = (numero: string) =>
  numero && html`<a class="refe" href="tel:${numero}">${numero}</a>`;
export const email = (direccion: string) =>
  direccion && html`<a class="refe" href="mailto:${direccion}">${direccion}</a>`;
