import { html } from 'lit-html';
import { Map as DibujoMapa } from 'lucide';
import { apertura } from '../apertura.ts';
import { porId } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import { crearVista } from '../vista.ts';
import { cabecera } from '../vistas.ts';
import type { Mapa, Punto } from './mapa.ts';
import { geocodificar, type LugarHallado } from './modmapa.datos.ts';

const consulta = apertura();

let mapa: Mapa | undefined;

/** The position that `dir` was found for. */
let hallada: Punto | undefined;

interface Lugar {
  titulo: string;
  /** Whether the way there is offered too. */
  conRuta: boolean;
}

const vista = crearVista<Lugar>(
  'modmapa_vista',
  ({ estado: { titulo, conRuta } }) => html`
    <section id="modmapa_vista" class="vista" hidden>
      ${cabecera(titulo, {
        volver: () => modmapa.fn.atras(),
        id: 'modmapa_titulo',
        controles: html`<button id="ruta" class="simple" aria-label="Ruta" ?hidden=${!conRuta} @click=${() => modmapa.ruta?.()}>
          ${icono(DibujoMapa)}
        </button>`,
      })}
      <div id="modmapa_map" class="mapa"></div>
    </section>
  `,
);

/** The map without marks. Its kit loads when it's first needed. */
async function mapaLimpio(): Promise<Mapa> {
  const { Mapa } = await import('./mapa.ts');
  mapa ??= new Mapa(porId('modmapa_map') as HTMLElement);
  mapa.limpiar();
  return mapa;
}

/** The map that all details share: of an address, and of the place where something was recorded. */
export const modmapa = {
  /** The recorded position, when it was recorded, and the address found for it. */
  latlng: undefined as Punto | undefined,
  time: '',
  dir: undefined as LugarHallado | undefined,
  /** What the route icon does, on the page that shows it. */
  ruta: undefined as (() => void) | undefined,

  fn: {
    /** Shows an address on the map; `icon_ruta` "markers" offers the route too. */
    async geo_dir(direccion: string, titulo: string, icon_ruta?: string): Promise<void> {
      const uno = vista.abrir({ titulo, conRuta: icon_ruta === 'markers' });
      const [dibujo, lugar] = await uno.esperar(
        Promise.all([mapaLimpio(), geocodificar({ address: direccion })]),
      );
      if (!uno.visible()) return;
      if (lugar) {
        dibujo.marcar(lugar.geometry.location, lugar.formatted_address);
        dibujo.mover(lugar.geometry.location, 16);
      }
      await dibujo.verPropia();
    },

    /** Finds the address of a recorded position. `callback` then reads it from `dir`. */
    async geo_cords(
      lat: number | string,
      long: number | string,
      time: number | string,
      callback: () => void,
    ): Promise<void> {
      const latlng = { lat: Number(lat), lng: Number(long) };
      Object.assign(modmapa, { latlng, time: new Date(Number(time)).toLocaleString('es') });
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
      const uno = vista.abrir({ titulo: dir.formatted_address, conRuta: false });
      const dibujo = await mapaLimpio();
      if (!uno.visible()) return;
      dibujo.marcar(latlng, dir.formatted_address, time);
      dibujo.mover(latlng, 16);
    },

    /** The same, at a tap on a cell that may say that there is no position. */
    pruebas(div: string): void {
      if (porId(div)?.textContent !== 'Sin Geolocalización') modmapa.fn.mostrar();
    },

    atras: vista.cerrar,
  },
};
