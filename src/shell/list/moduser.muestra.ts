import { html } from 'lit-html';
import { campoFecha } from '../dialogs/calendario.ts';
import { fragmento, porId } from '../fragmento.ts';
import { activos, usuariosConActividad } from './moduser.datos.ts';
import { moduser } from './moduser.ts';

/** The users whose devices reported something between two days, with what a page adds to list, rows and detail. */
const dia = (id: string) => porId<HTMLInputElement>(id)?.value ?? '';

document.body.append(
  fragmento(html`
    <main id="usuarios" class="vista">
      <div style="display: flex; gap: 8px; padding: 8px">
        ${campoFecha('fecha_1', '01/03/2024')} ${campoFecha('fecha_2', '02/03/2024')}
        <button @click=${() => moduser.listar()}>Consultar</button>
      </div>
    </main>
  `),
);
moduser.init(porId('usuarios') as HTMLElement, {
  fuente: () => usuariosConActividad(activos, dia('fecha_1'), dia('fecha_2')),
  render: ({ nombre, dispositivo }) => html`<strong>${nombre}</strong><span>${dispositivo}</span>`,
  pre_render: (usuarios) => html`<button>Todos los usuarios(${usuarios.length})</button>`,
  detalles_render: ({ acceso, revocado }) =>
    html`<button>${revocado ? 'Restaurar' : 'Revocar'} a ${acceso}</button>`,
});
