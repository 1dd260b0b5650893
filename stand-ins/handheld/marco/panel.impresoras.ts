/*
 * Draws the simulated printers with their switches and the paper they printed. The Bluetooth ones
 * live in aparato's state and are changed there directly. Those of the label server are copied
 * into `red`, which mirar refreshes each second while this panel is chosen, and also after a
 * switch is used. Labels in ZPL are rendered to images asynchronously and kept by their text, so
 * drawing again costs little.
 */
import { html, nothing } from 'lit-html';
import { until } from 'lit-html/directives/until.js';
import { servidorImpresion } from '../../../src/entorno.ts';
import { comoSeLee, type Impresora, rolloNuevo } from '../../impresora.ts';
import type { Hoja, Trozo } from '../impresoras.ts';
import { interruptor } from './interruptor.ts';
import { aparato, marco } from './marco.ts';

/** The company's label server, as far as it was asked. */
const red: { impresoras: Impresora[]; hojas: Hoja[]; vistas: number } = {
  impresoras: [],
  hojas: [],
  vistas: 0,
};

/** Looks at the printers in the other room, and works their switches. */
async function mirar(cambio?: { impresora: number; cambios: Partial<Impresora> }): Promise<void> {
  // `desde` is the total from the last answer, so the server can send just the labels that came
  // after it; they are appended below.
  const lugar = `${servidorImpresion}/mesa?desde=${red.vistas}&impresora=${cambio?.impresora}`;
  // Without a change there are no options and fetch makes a GET; with one, its fields are posted
  // as JSON.
  const respuesta = await fetch(lugar, cambio && { method: 'POST', body: JSON.stringify(cambio.cambios) });
  const { impresoras, etiquetas, total } = await respuesta.json();
  // Has to be worked out before `red` is overwritten, or the printers would be compared with
  // themselves.
  const igual = !etiquetas.length && JSON.stringify(impresoras) === JSON.stringify(red.impresoras);
  red.impresoras = impresoras;
  red.hojas.push(...etiquetas);
  red.vistas = total;
  if (!igual) aparato.avisarCambio();
}

// With no label server configured nothing is polled, `red` stays empty and its section isn't
// drawn.
if (servidorImpresion)
  setInterval(() => {
    // A failed poll is dropped, since the next one comes a second later.
    if (marco.panel === 'impresoras') mirar().catch(() => {});
  }, 1000);

/** The printers around the device and in its network, with the paper that came out of them. */
export function vistaImpresoras() {
  const { bluetooth } = aparato.estado;
  // Changes the object in place: crearPuente gave this same one to crearBluetooth, which would not
  // see a replacement.
  const cambiar = (cambios: Partial<typeof bluetooth>) =>
    aparato.cambiar({ bluetooth: Object.assign(bluetooth, cambios) });
  return html`
    <section>
      <h2>Bluetooth</h2>
      ${interruptor('Encendido en el aparato', bluetooth.encendido, (encendido) => cambiar({ encendido }))}
      ${bluetooth.cercanos.map((uno) =>
        mandos(uno, (cambios) => {
          Object.assign(uno, cambios);
          cambiar({});
        }),
      )}
      ${papel(bluetooth.hojas)}
    </section>
    ${
      red.impresoras.length
        ? html`<section>
            <h2>En la red de la empresa</h2>
            ${red.impresoras.map((una, impresora) => mandos(una, (cambios) => mirar({ impresora, cambios })))}
            ${papel(red.hojas)}
          </section>`
        : nothing
    }
  `;
}

/** How late a printer is when it's slow: more than the app waits for one label. */
const muyTarde = 10_000;

/**
 * The switches turn a yes or no into numbers: slow sets demora to 10000 and off sets it to 0;
 * little paper sets papel to 2 and off sets a new roll. A roll counts as short below half, so the
 * mark and the switch also turn on by themselves as paper is used up.
 */
const mandos = (una: Impresora, cambiar: (cambios: Partial<Impresora>) => void) => html`
  <details class="impresora">
    <summary>
      ${una.nombre || 'Sin nombre'}
      <small>${una.direccion}</small>
      ${una.encendida ? nothing : html`<span class="marca mal">apagada</span>`}
      ${una.demora ? html`<span class="marca">lenta</span>` : nothing}
      ${una.papel < rolloNuevo / 2 ? html`<span class="marca">quedan ${una.papel}</span>` : nothing}
    </summary>
    ${interruptor('Encendida', una.encendida, (encendida) => cambiar({ encendida }))}
    ${interruptor('Tarda diez segundos', una.demora > 0, (lenta) => cambiar({ demora: lenta ? muyTarde : 0 }))}
    ${interruptor('El papel se acaba tras dos hojas', una.papel < rolloNuevo / 2, (poco) => cambiar({ papel: poco ? 2 : rolloNuevo }))}
  </details>
`;

/**
 * Copies the list before reversing it, because reverse works in place and the state must keep its
 * order of printing. The newest sheet comes first, and `reversed` gives it the highest number.
 */
const papel = (hojas: Hoja[]) => html`
  <ol class="papel" reversed>
    ${[...hojas].reverse().map(
      (hoja) => html`
        <li>
          <small>${hoja.impresora}</small>
          ${'zpl' in hoja ? until(dibujar(hoja.zpl), 'Dibujando…') : recibo(hoja.trozos)}
        </li>
      `,
    )}
  </ol>
`;

const recibo = (trozos: Trozo[]) => html`
  <div class="recibo">${trozos.map((trozo) =>
    'imagen' in trozo
      ? html`<p class="a${trozo.alineacion}"><img src="data:image/png;base64,${trozo.imagen}" alt="" /></p>`
      : html`<pre class="a${trozo.alineacion} t${trozo.tamano}">${trozo.texto}</pre>`,
  )}</div>
`;

/**
 * Keeps the promises rather than their results, so a second drawing during the first rendering
 * waits for the same one.
 */
const dibujos = new Map<string, Promise<unknown>>();

/** Drawn once: the library is large and slow. */
function dibujar(zpl: string): Promise<unknown> {
  const hecho = dibujos.get(zpl) ?? pintar(zpl);
  dibujos.set(zpl, hecho);
  return hecho;
}

async function pintar(zpl: string) {
  try {
    // Loaded when the first label has to be drawn, not with the page.
    const { ready } = await import('zpl-renderer-js');
    const { api } = await ready;
    // 100 by 150 mm, at 8 dots for each. They are printed lying on their side.
    const imagen = await api.zplToBase64Async(comoSeLee(zpl), 100, 150, 8);
    const dibujo = html`<img src="data:image/png;base64,${imagen}" alt="Etiqueta" />`;
    // The dialog has to follow the button directly, since the click finds it as the next sibling.
    return html`
      <button class="etiqueta" title="Ver de cerca" @click=${({ currentTarget }: Event) =>
        ((currentTarget as Element).nextElementSibling as HTMLDialogElement).showModal()}>${dibujo}</button>
      <dialog class="etiqueta" @click=${({ currentTarget }: Event) => (currentTarget as HTMLDialogElement).close()}>${dibujo}</dialog>
    `;
  } catch (error) {
    // Returned instead of thrown, so the error takes the place of the label. It's kept in
    // `dibujos` like any other result.
    return html`<pre class="mal">${String(error)}</pre>`;
  }
}
