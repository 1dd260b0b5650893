import { html } from 'lit-html';
import { Map as DibujoMapa } from 'lucide';
import { posicionActual } from '../platform/posicion.ts';
import { apertura } from '../shell/apertura.ts';
import { conEspera } from '../shell/espera.ts';
import { elemento, escribir, mostrar, porId } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { cabecera } from '../shell/vistas.ts';
import type { Mapa, Punto } from './mapa.ts';
import { geocodificar, type LugarHallado } from './modmapa.datos.ts';

const consulta = apertura();
const busqueda = apertura();

let mapa: Mapa | undefined;

/** The position that `dir` was found for. */
let hallada: Punto | undefined;

const vista = () => html`
  <section id="modmapa_vista" class="vista" hidden>
    ${cabecera('', {
      volver: () => modmapa.fn.atras(),
      id: 'modmapa_titulo',
      controles: html`<button id="ruta" class="simple" aria-label="Ruta" hidden @click=${() => modmapa.ruta?.()}>
        ${icono(DibujoMapa)}
      </button>`,
    })}
    <div id="modmapa_map" class="mapa"></div>
  </section>
`;

/** Shows the map, without marks, in place of the caller's view. Its kit loads when it's first needed. */
async function abrir(titulo: string): Promise<Mapa> {
  if (!porId('modmapa_vista')) document.body.append(elemento(vista()));
  escribir('modmapa_titulo', titulo);
  verVista('modmapa_vista');
  const { Mapa } = await import('./mapa.ts');
  mapa ??= new Mapa(porId('modmapa_map') as HTMLElement);
  mapa.limpiar();
  return mapa;
}

/** The map that all details share: of an address, and of the place where something was recorded. */
export const modmapa = {
  /** Id of the view that the map stands in for. */
  div: '',
  direccion: '',
  /** The recorded position, when it was recorded, and the address found for it. */
  latlng: undefined as Punto | undefined,
  time: '',
  dir: undefined as LugarHallado | undefined,
  /** What the route icon does, on the page that shows it. */
  ruta: undefined as (() => void) | undefined,

  fn: {
    /** Shows an address on the map; `icon_ruta` "markers" offers the route too. */
    async geo_dir(div: string, direccion: string, titulo: string, icon_ruta?: string): Promise<void> {
      Object.assign(modmapa, { div, direccion });
      const vigente = busqueda.abrir();
      const abierto = abrir(titulo);
      mostrar('ruta', icon_ruta === 'markers');
      const [dibujo, lugar] = await conEspera(() =>
        Promise.all([abierto, geocodificar({ address: direccion })]),
      );
      if (!vigente()) return;
      if (lugar) {
        dibujo.marcar(lugar.geometry.location, lugar.formatted_address);
        dibujo.mover(lugar.geometry.location, 16);
      }
      const propia = await posicionActual(10_000);
      if (propia && vigente()) dibujo.marcarPropia({ lat: propia.lat, lng: propia.long });
    },

    /** Finds the address of a recorded position. `callback` then reads it from `dir`. */
    async geo_cords(
      div: string,
      lat: number | string,
      long: number | string,
      time: number | string,
      callback: () => void,
    ): Promise<void> {
      const latlng = { lat: Number(lat), lng: Number(long) };
      Object.assign(modmapa, { div, latlng, time: new Date(Number(time)).toLocaleString('es') });
      const vigente = consulta.abrir();
      const dir = await geocodificar({ latlng: `${lat},${long}` });
      if (!dir || !vigente()) return;
      modmapa.dir = dir;
      hallada = latlng;
      callback();
    },

    /** Shows the recorded position under its address. */
    async mostrar(): Promise<void> {
      const { dir, latlng, time } = modmapa;
      if (!dir || !latlng || latlng !== hallada) return;
      const vigente = busqueda.abrir();
      const dibujo = await abrir(dir.formatted_address);
      if (!vigente()) return;
      dibujo.marcar(latlng, dir.formatted_address, time);
      dibujo.mover(latlng, 16);
    },

    /** The same, at a tap on a cell that may say that there is no position. */
    pruebas(div: string): void {
      if (porId(div)?.textContent !== 'Sin Geolocalización') modmapa.fn.mostrar();
    },

    atras(): void {
      busqueda.cerrar();
      cerrarVista('modmapa_vista');
    },

    /** Closes the map of a whole route, which the page with the routes has. */
    atras_markers(): void {
      cerrarVista('modmapa_vista_markers');
    },
  },
};
