/*
 * Moves the simulated device and shows what the tracking service does with its positions. The
 * arrows and the automatic drive go through mover, which adds a step to the last position in
 * aparato; the named places set the position outright. The drive's timer and heading live in this
 * module, so they outlast each drawing. The lower half only reads the service's state: its batches
 * and its configuration.
 */
import { html, nothing } from 'lit-html';
import { ArrowDown, ArrowLeft, ArrowRight, ArrowUp } from 'lucide';
import type { ConfiguracionUbicacion } from '../../../src/platform/puente.ts';
import { icono } from '../../../src/shell/iconos.ts';
import type { Lote } from '../ubicacion.ts';
import { interruptor } from './interruptor.ts';
import { aparato } from './marco.ts';

const lugares = {
  Guadalajara: { latitud: 20.67668, longitud: -103.34769 },
  Zapopan: { latitud: 20.7215, longitud: -103.3884 },
  León: { latitud: 21.12199, longitud: -101.67965 },
};

/**
 * In degrees: about 33 metres to the north or south, and a little less to the east or west at
 * these latitudes.
 */
const paso = 0.0003;
/**
 * Undefined while the device isn't driving; the switch takes its position from that.
 */
let recorrido: ReturnType<typeof setInterval> | undefined;
/**
 * Heading in degrees, clockwise from north: 0 is north and 90 is east.
 */
let rumbo = 60;

const mover = (norte: number, este: number) => {
  const { latitud, longitud } = aparato.estado.medida;
  aparato.mover({
    latitud: latitud + norte * paso,
    longitud: longitud + este * paso,
    velocidad: 9,
    altitud: 1560,
  });
};

/** Drives around on its own, so that a day's track has something to show. */
function recorrer(encendido: boolean) {
  // Stops the earlier timer first, so two of them never run at once.
  clearInterval(recorrido);
  recorrido = encendido ? setInterval(avanzar, 3000) : undefined;
  // The timer isn't part of aparato's state, so the change has to be reported by hand for the
  // switch to be drawn right.
  aparato.avisarCambio();
}

function avanzar() {
  // Turns by up to 30 degrees to either side: a random 0.75 gives 45 - 30, so 15 to the right. The
  // heading may leave the range from 0 to 360, which sine and cosine don't mind.
  rumbo += Math.random() * 60 - 30;
  // Cosine is the part to the north and sine the part to the east. At 60 degrees that is 0.5 and
  // 0.87 of a step, so a move is one `paso` long in whatever direction, measured in degrees.
  mover(Math.cos((rumbo * Math.PI) / 180), Math.sin((rumbo * Math.PI) / 180));
}

export function vistaUbicacion() {
  const { medida, permisos, ubicacion } = aparato.estado;
  return html`
    <section>
      <h2>Posición</h2>
      <div class="rosa">
        <output>${medida.latitud.toFixed(5)}, ${medida.longitud.toFixed(5)}</output>
        <button class="suave" aria-label="Al norte" @click=${() => mover(1, 0)}>${icono(ArrowUp)}</button>
        <button class="suave" aria-label="Al oeste" @click=${() => mover(0, -1)}>${icono(ArrowLeft)}</button>
        <button class="suave" aria-label="Al sur" @click=${() => mover(-1, 0)}>${icono(ArrowDown)}</button>
        <button class="suave" aria-label="Al este" @click=${() => mover(0, 1)}>${icono(ArrowRight)}</button>
      </div>
      <div class="muestras">
        ${Object.entries(lugares).map(
          ([nombre, lugar]) =>
            html`<button class="suave" @click=${() => aparato.mover(lugar)}>${nombre}</button>`,
        )}
      </div>
      ${interruptor('Recorrer la ciudad', recorrido !== undefined, recorrer)}
      ${interruptor('El usuario permite la ubicación', permisos.ubicacion, (ubicacion) =>
        aparato.cambiar({ permisos: { ...permisos, ubicacion } }),
      )}
    </section>
    <section>
      <h2>Servicio de rastreo <span class="marca ${ubicacion.activo ? 'bien' : ''}">${ubicacion.activo ? 'activo' : 'detenido'}</span></h2>
      ${ubicacion.pendientes.length ? html`<p class="nota">Por enviar: ${ubicacion.pendientes.length}</p>` : nothing}
      <ul class="lista">${ubicacion.lotes.slice(0, 6).map(lote)}</ul>
      ${ubicacion.configuracion ? configuracion(ubicacion.configuracion) : html`<p class="nota">Ninguna sesión lo ha configurado.</p>`}
    </section>
  `;
}

/**
 * The address is shown without its protocol and its query, which leaves the host and the path.
 */
const configuracion = ({
  direccion,
  distancia,
  diasGuardados,
  registrosGuardados,
  extras,
}: ConfiguracionUbicacion) => html`
  <dl>
    <dt>Envía a</dt>
    <dd>${direccion.replace(/^.*\/\/|\?.*/g, '')}</dd>
    <dt>Cada</dt>
    <dd>${distancia} m</dd>
    <dt>Guarda</dt>
    <dd>${diasGuardados} días, ${registrosGuardados} posiciones</dd>
    ${Object.entries(extras).map(([nombre, valor]) => html`<dt>${nombre}</dt><dd>${valor}</dd>`)}
  </dl>
`;

/**
 * A status of 0 is shown as no connection. Only 200 is marked as good; other statuses appear as
 * their number, marked as bad.
 */
const lote = ({ fecha, cantidad, estado }: Lote) => html`
  <li>
    <time>${new Date(fecha).toLocaleTimeString('es')}</time>
    ${cantidad === 1 ? '1 posición' : `${cantidad} posiciones`}
    <span class="marca ${estado === 200 ? 'bien' : 'mal'}">${estado || 'sin conexión'}</span>
  </li>
`;
