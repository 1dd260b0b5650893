import { html } from 'lit-html';
import { Map as DibujoMapa } from 'lucide';
import { porId } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import { tiempo } from '../tiempo.ts';
import { traer } from '../traer.ts';
import { crearVista } from '../vista.ts';
import { cabecera } from '../vistas.ts';
import type { Mapa } from './mapa.ts';
import { buscarLugares, geocodificar } from './modmapa.datos.ts';

let mapa: Mapa | undefined;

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
async function mapaLimpio(): Promise<Mapa | undefined> {
  const kit = await traer(() => import('./mapa.ts'), { velo: false });
  if (kit) mapa ??= new kit.Mapa(porId('modmapa_map') as HTMLElement);
  mapa?.limpiar();
  return mapa;
}

/** The map that all details share: of an address, and of the place where something was recorded. */
export const modmapa = {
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
      if (!dibujo) return vista.cerrar();
      if (lugar) {
        dibujo.marcar(lugar.geometry.location, lugar.formatted_address);
        dibujo.mover(lugar.geometry.location, 16);
      }
      await dibujo.verPropia();
    },

    /** Shows a recorded position, under its address where the map has one. */
    async geo_cords(lat: number | string, long: number | string, time: number | string): Promise<void> {
      const posicion = `${lat},${long}`;
      const uno = vista.abrir({ titulo: posicion, conRuta: false });
      const [dibujo, [lugar]] = await uno.esperar(
        Promise.all([mapaLimpio(), buscarLugares([{ latlng: posicion }])]),
      );
      if (!uno.visible()) return;
      if (!dibujo) return vista.cerrar();
      const titulo = lugar?.formatted_address ?? posicion;
      const latlng = { lat: Number(lat), lng: Number(long) };
      uno.poner({ titulo });
      dibujo.marcar(latlng, titulo, tiempo.momento(new Date(Number(time))));
      dibujo.mover(latlng, 16);
    },

    atras: vista.cerrar,
  },
};
