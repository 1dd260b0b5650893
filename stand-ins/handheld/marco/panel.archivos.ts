/*
 * Lists the stored files, each with a button to view it and one to delete it. Drawing starts a
 * read of the disk but shows the paths that the last read left in `rutas`. If the read finds
 * another list, it reports a change, so the next drawing can show it.
 */
import { html } from 'lit-html';
import { Trash2 } from 'lucide';
import { icono } from '../../../src/shell/iconos.ts';
import { tipoDeArchivo } from '../tipos.ts';
import { aparato } from './marco.ts';

let rutas: string[] = [];

async function leerRutas() {
  const nuevas = await aparato.disco.todas();
  // Drawing itself calls this, so reporting an unchanged list could keep drawing and reading in a
  // circle.
  if (nuevas.join('\n') === rutas.join('\n')) return;
  rutas = nuevas;
  aparato.avisarCambio();
}

async function borrar(ruta: string) {
  await aparato.disco.borrar(ruta);
  leerRutas();
}

/** The files that the app left on the device. */
export function vistaArchivos() {
  leerRutas();
  if (!rutas.length) return html`<p class="nota">La app no ha guardado archivos.</p>`;
  return html`
    <ul class="lista archivos">
      ${rutas.map(
        (ruta) => html`
          <li>
            <button class="enlace" ?disabled=${!tipoDeArchivo(ruta)} @click=${() => aparato.cambiar({ visor: ruta })}>
              ${ruta.split('/').at(-1)}
              <small>${ruta.split('/').slice(0, -1).join('/')}</small>
            </button>
            <button class="enlace" aria-label="Borrar ${ruta}" @click=${() => borrar(ruta)}>${icono(Trash2)}</button>
          </li>
        `,
      )}
    </ul>
  `;
}
