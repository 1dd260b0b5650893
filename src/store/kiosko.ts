import { html } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { edicionActual, ediciones } from '../shell/ediciones.ts';
import { modoPagina } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { traer } from '../shell/traer.ts';

const deKiosko = modoPagina === '_KIOSKO';
const { edicion, segundaMarca } = edicionActual();
const paraClientes = deKiosko && edicion === 'kiosk';

// It would lead to the login, where the next shopper can do nothing.
if (paraClientes) alEvento('atras', (pulsacion) => pulsacion.preventDefault());

/** The kiosk's name, also where another edition shows its catalogue. */
const nombre = ediciones.find((una) => una.edicion === 'kiosk' && una.segundaMarca === segundaMarca)?.nombre;

/** The kiosk editions show a tablet's screen for customers, the others their store in the kiosk's name. */
async function iniciar(): Promise<void> {
  if (paraClientes) return (await traer(() => import('./navegador.ts')))?.modmenuButtons.fn.iniciar();
  document.body.classList.toggle('sin-menu', deKiosko);
  await (await traer(() => import('./tienda.ts')))?.abrirTienda(deKiosko ? nombre : undefined);
}

pantalla(html``, iniciar, deKiosko ? 0 : undefined);
