import { html } from 'lit-html';
import { WifiOff } from 'lucide';
import { hayPaso } from '../platform/red.ts';
import { alerta, dialogo } from './dialogs/dialogos.ts';
import { escribir } from './fragmento.ts';
import { icono } from './iconos.ts';
import { sesion } from './sesion.ts';

function refrescar(): void {
  if (navigator.onLine) location.reload();
  else escribir('offline_estado', 'Sigues sin conexión. Revisa el wifi o los datos del dispositivo.');
}

const aviso = html`
  <div id="offline" class="sin-conexion">
    ${icono(WifiOff)}
    <p>Revisa tu conexión a internet y vuelve a intentar</p>
    <p id="offline_estado" role="status"></p>
    <button type="button" id="offline_reintentar" @click=${refrescar}>Refrescar</button>
    <button id="offline_omitir">Omitir</button>
    <p>Con “Omitir” sigues sin el servidor.</p>
  </div>
`;

let deVuelta: AbortController | undefined;

async function cubrir(): Promise<void> {
  if (deVuelta) return;
  deVuelta = new AbortController();
  await dialogo(aviso, 'pantalla-entera sin-red', { firme: true, mensaje: true, hasta: deVuelta.signal });
  deVuelta = undefined;
}

/**
 * Covers the page while the device has no network; the user may go on without it. `servidor`: one that answers all the same
 * lets him work.
 */
export function vigilarConexion(servidor = sesion.leer('ip_kiv')): void {
  window.addEventListener('offline', cubrir);
  window.addEventListener('online', () => deVuelta?.abort());
  // Browsers tell only a page that loses the network, not one that opens without it.
  hayPaso(servidor).then((hay) => {
    if (!hay && !navigator.onLine) cubrir();
  });
}

/** Has the browser keep what is on the device, and tells the user when its key-value store is full. */
export function vigilarAlmacen(): void {
  // A device short of space deletes first what nobody asked it to keep.
  navigator.storage?.persist?.().catch(() => {});
  window.addEventListener('almacenlleno', () =>
    alerta(
      'La memoria de la aplicación está llena y el último dato no se guardó. Libera espacio en Ajustes, o elimina servidores que ya no uses.',
    ),
  );
}
