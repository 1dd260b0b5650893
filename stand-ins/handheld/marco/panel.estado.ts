/*
 * Shows the state that the app's calls left in aparato, next to the device's own data and the
 * installed package. It holds nothing itself: each drawing reads aparato anew, and the switches
 * and the form write back through aparato.cambiar, elegir and reinstalar.
 */
import { html } from 'lit-html';
import { interruptor } from './interruptor.ts';
import { aparato, elegir, reinstalar } from './marco.ts';

/** What the app asked of the device, and how it is installed. */
export function vistaEstado() {
  // permisos is also used by the notices switch below, which copies it before setting avisos, so
  // that the permission for the location keeps its value.
  const { barra, insignia, lectorAbierto, microfono, orientacion, permisos, teclado, token } = aparato.estado;
  const { nombre, modelo, fabricante } = aparato.dispositivo;
  const { paquete, version } = aparato.aplicacion;
  return html`
    <section>
      <h2>Lo que pidió la app</h2>
      <dl>
        <dt>Barra de estado</dt>
        <dd><span class="color" style="background: ${barra}"></span> ${barra}</dd>
        <dt>Insignia</dt>
        <dd>${insignia}</dd>
        <dt>Orientación</dt>
        <dd>${orientacion === 'libre' ? 'gira con el aparato' : 'siempre vertical'}</dd>
        <dt>Teclado</dt>
        <dd>${teclado === 'encima' ? 'cubre la página' : 'encoge la página'}</dd>
        <dt>Lector</dt>
        <dd>${lectorAbierto ? 'abierto' : 'cerrado'}</dd>
      </dl>
    </section>
    <section>
      <h2>Aparato</h2>
      <dl>
        <dt>Nombre</dt>
        <dd>${nombre}</dd>
        <dt>Modelo</dt>
        <dd>${fabricante} ${modelo}</dd>
        <dt>Dirección de avisos</dt>
        <dd>${token}</dd>
      </dl>
      ${interruptor('El usuario permite los avisos', permisos.avisos, (avisos) =>
        aparato.cambiar({ permisos: { ...permisos, avisos } }),
      )}
      ${interruptor('El usuario permite el micrófono', microfono, (permite) => aparato.cambiar({ microfono: permite }))}
    </section>
    <section>
      <h2>Instalación</h2>
      <dl>
        <dt>Paquete</dt>
        <dd>${paquete}</dd>
      </dl>
      <form class="fila" @submit=${actualizar}>
        <label>Versión <input name="version" required .value=${version} /></label>
        <button class="suave">Actualizar</button>
      </form>
      <button class="suave peligro" @click=${reinstalar}>Borrar los datos e instalar de nuevo</button>
    </section>
  `;
}

function actualizar(evento: SubmitEvent) {
  // Without this the browser would submit the form itself and load the page again.
  evento.preventDefault();
  // FormData finds the field by its name, so the input has to stay named `version`. Its `required`
  // keeps an empty one from being submitted.
  const datos = new FormData(evento.target as HTMLFormElement);
  elegir({ version: String(datos.get('version')) });
}
