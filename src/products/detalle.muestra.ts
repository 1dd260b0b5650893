import { html } from 'lit-html';
import { parametro } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modinv } from './modinv.ts';

/** A document that only looks products up, as the physical count and the reception of goods do. */
const vista = parametro('vista') ?? 'documento';

pantalla(
  html`<main id=${vista} class="vista">
    ${['ABA0001', 'ABA0002', 'ENL0001', "L'ABA"].map(
      (codigo) => html`<button @click=${() => modinv.fn.detalles(codigo, vista)}>${codigo}</button>`,
    )}
    <button @click=${() => modinv.fn.busqueda('2', vista)}>Buscar</button>
  </main>`,
  () => {},
);
