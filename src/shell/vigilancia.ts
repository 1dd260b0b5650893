import { html } from 'lit-html';
import { WifiOff } from 'lucide';
import { puente } from '../platform/puente.ts';
import { alerta } from './dialogs/dialogos.ts';
import { elemento, porId } from './fragmento.ts';
import { icono } from './iconos.ts';

const aviso = () => html`
  <div id="offline" class="capa sin-conexion" role="alertdialog" aria-label="Sin conexión">
    ${icono(WifiOff)}
    <p>Revisa tu conexión a internet y vuelve a intentar</p>
    <button id="offline_reintentar" @click=${() => navigator.onLine && location.reload()}>Refrescar</button>
    <button id="offline_omitir" @click=${ocultar}>Omitir</button>
  </div>
`;

function mostrar(): void {
  const existente = porId('offline');
  if (existente) existente.hidden = false;
  else document.body.append(elemento(aviso()));
  puente?.ventana?.ocultarPresentacion();
}

function ocultar(): void {
  const existente = porId('offline');
  if (existente) existente.hidden = true;
}

/** Covers the page while the device has no network; the user may go on without it. */
export function vigilarConexion(): void {
  window.addEventListener('offline', mostrar);
  window.addEventListener('online', ocultar);
}

/** Tells the user when the key-value store is full; what it held is still there. */
export function vigilarAlmacen(): void {
  window.addEventListener('almacenlleno', () =>
    alerta(
      'La memoria de la aplicación está llena y el último dato no se guardó. Libera espacio en Ajustes, o elimina servidores que ya no uses.',
    ),
  );
}
