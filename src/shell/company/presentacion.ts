import './presentacion.css';
import { html, nothing } from 'lit-html';
import { LoaderCircle } from 'lucide';
import { edicionActual } from '../ediciones.ts';
import { icono } from '../iconos.ts';
import { logo } from '../marca.ts';
import { crearVista } from '../vista.ts';

interface Presentacion {
  estado: string;
  servidor: string;
  /** Lets the user go on without what is being loaded. */
  cancelar?(): void;
}

const splash_icon = () => logo(edicionActual().segundaMarca === true);

/** The screen that is shown while the data of a company are loaded. */
export const splash = crearVista<Presentacion>(
  'splash',
  ({ estado: { estado, servidor, cancelar } }) => html`
    <section id="splash" class="vista presentacion" hidden>
      <div id="logo_app">${splash_icon()}</div>
      ${icono(LoaderCircle, 'girando')}
      <p id="splash_estado" aria-live="polite">${estado}</p>
      <p id="splash_server" class="suave">Servidor "${servidor}"</p>
      ${cancelar ? html`<button aria-label="Volver sin sincronizar" @click=${cancelar}>Cancelar</button>` : nothing}
    </section>
  `,
);
