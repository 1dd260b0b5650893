/*
 * Gathers what a user can do to the device by hand: cut the network, scan a code, speak a phrase
 * and send a notice. Each section looks at aparato to see whether the app is ready for the action,
 * and disables its buttons or explains what is needed. The last two sections show what the app did
 * in turn, and are left out while there is nothing to show.
 */
import { html, nothing } from 'lit-html';
import { interruptor } from './interruptor.ts';
import { aparato, llegaAviso } from './marco.ts';
import { codigo, leerMuestra, muestras, ponerCodigo } from './muestras.ts';

/** What a user does with the device. */
export const vistaUsar = () => html`
  <section>
    <h2>Red</h2>
    ${interruptor('Con conexión', aparato.estado.red, (red) => aparato.conectar(red))}
  </section>
  ${lectura()} ${voz()} ${avisos()}
  ${aparato.estado.hablado.length ? hablado() : nothing}
  ${aparato.estado.navegacion ? navegacion(aparato.estado.navegacion) : nothing}
`;

function lectura() {
  const { forma } = aparato.opciones;
  const { lectorAbierto } = aparato.estado;
  // Either the reason why the device's own reader can't be used or, on a terminal with the reader
  // open, `false`.
  const falta =
    forma === 'terminal'
      ? !lectorAbierto && 'La pantalla tiene el lector cerrado.'
      : 'Este aparato lee con la cámara, cuando la app la abre. El lector propio está en la terminal.';
  // A camera that waits for a code can take it on any device. So a phone can read while its camera
  // asks for `codigo`, but not while it asks for `foto`.
  const puede = !falta || aparato.camara?.pide === 'codigo';
  // The field stores each keystroke through ponerCodigo, so submitting needs no form data:
  // leerMuestra reads the stored code. The sample buttons only fill the field.
  return html`
    <section>
      <h2>Lector de códigos</h2>
      <form class="fila" @submit=${(evento: Event) => {
        evento.preventDefault();
        leerMuestra();
      }}>
        <input
          aria-label="Código"
          list="muestras"
          .value=${codigo}
          @input=${({ target }: Event) => ponerCodigo((target as HTMLInputElement).value)}
        />
        <button ?disabled=${!puede || !codigo}>Leer</button>
      </form>
      <div class="muestras">
        ${Object.entries(muestras).map(
          ([nombre, muestra]) =>
            html`<button class="suave" @click=${() => ponerCodigo(muestra)}>${nombre}</button>`,
        )}
      </div>
      ${puede ? nothing : html`<p class="nota">${falta}</p>`}
    </section>
  `;
}

/** The phrase waits for the app to listen: nobody can hold its button and type at once. */
function voz() {
  const decir = (envio: Event) => {
    envio.preventDefault();
    // Read before anything asynchronous, since currentTarget is cleared once the event has been
    // handled.
    const frase = new FormData(envio.currentTarget as HTMLFormElement).get('frase');
    // A phrase that fails is only logged; without the catch it would be an unhandled rejection.
    aparato.decir(String(frase)).catch((error) => console.warn(error.message));
  };
  return html`
    <section>
      <h2>Voz</h2>
      <form class="fila" @submit=${decir}>
        <input name="frase" aria-label="Frase" value="Existencias de arroz" />
        <button>Decir</button>
      </form>
      <p class="nota">
        ${
          aparato.escucha
            ? 'La app escucha.'
            : 'Después de «Decir» tienes 5 segundos para mantener pulsado el micrófono de la app, en su menú.'
        }
      </p>
    </section>
  `;
}

function avisos() {
  // The page gets its listener when the app calls `avisos.registrar` on the bridge. Until then
  // nobody could receive a notice, so both buttons are disabled.
  const registrada = aparato.pagina?.avisos !== undefined;
  return html`
    <section>
      <h2>Avisos</h2>
      <div class="fila">
        <button ?disabled=${!registrada} @click=${() => llegaAviso()}>Mensaje nuevo</button>
        <button class="suave" ?disabled=${!registrada} @click=${() => aparato.avisar({ esAviso: false })}>Solo datos</button>
      </div>
      <p class="nota">
        ${registrada ? 'El aviso aparece sobre la app; tócalo para abrirlo.' : 'Esta página no recibe avisos.'}
      </p>
    </section>
  `;
}

/**
 * The starting point comes first, then the destinations in the order of the route.
 */
const navegacion = ({ inicio, destinos }: { inicio: string; destinos: string[] }) => html`
  <section>
    <h2>Navegador</h2>
    <ol class="lista">${[inicio, ...destinos].map((lugar) => html`<li>${lugar}</li>`)}</ol>
  </section>
`;

/**
 * Only the last five texts are shown, the oldest of them on top.
 */
const hablado = () => html`
  <section>
    <h2>Dicho en voz alta</h2>
    <ul class="lista">${aparato.estado.hablado.slice(-5).map((texto) => html`<li>«${texto}»</li>`)}</ul>
  </section>
`;
