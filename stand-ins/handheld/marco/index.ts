import { html, render } from 'lit-html';
import { recogerAvisos } from './avisos.ts';
import { cuerpo } from './cuerpo.ts';
import { aparato, elegir, opcionesDeLaDireccion } from './marco.ts';
import { panel } from './panel.ts';

let pendiente = 0;

/** Draws once for all that changes in the same moment. */
function dibujar(): void {
  cancelAnimationFrame(pendiente);
  pendiente = requestAnimationFrame(() => render(html`${cuerpo()} ${panel()}`, document.body));
}

aparato.addEventListener('cambio', dibujar);
window.addEventListener('resize', dibujar);
elegir(opcionesDeLaDireccion());
recogerAvisos();
