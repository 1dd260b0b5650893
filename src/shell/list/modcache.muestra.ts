import { html, render } from 'lit-html';
import { celdaMiniatura } from './modcache.ts';

/** A view that shows one user after the other in the same box. */
function ver(usuario: string): void {
  render(
    html`
      <main id="usuario">${celdaMiniatura('User_FP', usuario)} ${usuario}</main>
      ${['2', '4', '7'].map((otro) => html`<button @click=${() => ver(otro)}>Usuario ${otro}</button>`)}
    `,
    document.body,
  );
}

ver('2');
