import { html, nothing } from 'lit-html';
import { interruptor } from './interruptor.ts';
import { ajustar, aparato } from './marco.ts';
import { codigo, leerMuestra, muestras, ponerCodigo } from './muestras.ts';

/** What a user does with the device. */
export const vistaUsar = () => html`
  <section>
    <h2>Red</h2>
    ${interruptor('Con conexión', aparato.estado.red, (red) => aparato.conectar(red))}
  </section>
  ${lectura()} ${avisos()}
  ${aparato.estado.hablado.length ? hablado() : nothing}
`;

function lectura() {
  const { forma } = aparato.opciones;
  const { lectorAbierto } = aparato.estado;
  const falta =
    forma === 'terminal'
      ? !lectorAbierto && 'La pantalla tiene el lector cerrado.'
      : 'Este aparato lee con la cámara, cuando la app la abre. El lector propio está en la terminal.';
  const puede = !falta || aparato.camara?.pide === 'codigo';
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

function avisos() {
  const registrada = aparato.pagina?.avisos !== undefined;
  const llega = () => {
    ajustar({ aviso: true });
    setTimeout(() => ajustar({ aviso: false }), 8000);
    aparato.avisar();
  };
  return html`
    <section>
      <h2>Avisos</h2>
      <div class="fila">
        <button ?disabled=${!registrada} @click=${llega}>Mensaje nuevo</button>
        <button class="suave" ?disabled=${!registrada} @click=${() => aparato.avisar({ esAviso: false })}>Solo datos</button>
      </div>
      <p class="nota">
        ${registrada ? 'El aviso aparece sobre la app; tócalo para abrirlo.' : 'Esta página no recibe avisos.'}
      </p>
    </section>
  `;
}

const hablado = () => html`
  <section>
    <h2>Dicho en voz alta</h2>
    <ul class="lista">${aparato.estado.hablado.slice(-5).map((texto) => html`<li>«${texto}»</li>`)}</ul>
  </section>
`;
