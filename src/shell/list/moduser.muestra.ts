import { html } from 'lit-html';
import { campoFecha } from '../dialogs/calendario.ts';
import { fragmento, porId } from '../fragmento.ts';
import { sentencia } from '../sentencia.ts';
import { moduser } from './moduser.ts';

/** The users whose devices reported something between two days, with what a page adds to list, rows and detail. */
const { vars } = moduser;
vars.post_append = () =>
  document.querySelector('.buscador')?.after(
    fragmento(html`
      <div style="display: flex; gap: 8px; padding: 8px">
        ${campoFecha('fecha_1', '01/03/2024')} ${campoFecha('fecha_2', '02/03/2024')}
        <button @click=${moduser.listar}>Consultar</button>
      </div>
    `),
  );
vars.render = ({ c2, c7 }) => html`<strong>${c2}</strong><span>${c7}</span>`;
vars.detalles_add = () => porId('moduser_add')?.append(fragmento(html`<button>Ver recorrido</button>`));

document.body.append(fragmento(html`<main id="usuarios" class="vista"></main>`));
moduser.init(porId('usuarios') as HTMLElement, false, sentencia`WHERE [REVOKE ACCESS] = FALSE`);
