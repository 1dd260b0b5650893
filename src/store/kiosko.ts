import { html } from 'lit-html';
import { edicionActual, ediciones } from '../shell/ediciones.ts';
import { busqueda } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';

const deKiosko = busqueda === '_KIOSKO';
const edicion = edicionActual();

/** The kiosk's name, also where another edition shows its catalogue. */
const nombre = ediciones.find(
  (una) => una.edicion === 'kiosk' && una.segundaMarca === edicion.segundaMarca,
)?.nombre;

async function iniciar(): Promise<void> {
  document.body.classList.toggle('sin-menu', deKiosko);
  const { abrirTienda } = await import('./tienda.ts');
  await abrirTienda(deKiosko ? nombre : undefined);
}

pantalla(html``, iniciar, deKiosko ? 0 : undefined);
