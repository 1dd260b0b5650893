import { html } from 'lit-html';
import { leerJson } from '../sending/guardados.reglas.ts';
import { traer } from '../traer.ts';
import { buscarLugares } from './modmapa.datos.ts';

/** A position as documents keep it; those without one hold the word "undefined". */
const sinPosicion: Record<'lat' | 'long' | 'time', number | ''> = { lat: '', long: '', time: '' };
const leerPosicion = (geo: string) => leerJson(geo, sinPosicion);

/** Where a kept document was written: its coordinates, or what the map calls the place. A tap shows it on the map. */
export function lugarDocumento(geo: string, nombre?: string): unknown {
  const { lat, long, time } = leerPosicion(geo);
  if (lat === '') return 'Sin Geolocalización';
  const verMapa = async () => {
    const mapa = await traer(() => import('./modmapa.ts'));
    mapa?.modmapa.fn.geo_cords(lat, long, time);
  };
  return html`<button class="enlace" @click=${verMapa}>
    ${nombre ?? `${lat}, ${long}`}
  </button>`;
}

/** Asks the map what it calls the place. Documents are looked at without a connection too, so nobody is told of a failure. */
export async function buscarLugar(geo: string, alHallar: (nombre: string) => void): Promise<void> {
  const { lat, long } = leerPosicion(geo);
  const [lugar] = await buscarLugares([lat === '' ? undefined : { latlng: `${lat},${long}` }]);
  const nombre = lugar?.address_components[0]?.long_name;
  if (nombre) alHallar(nombre);
}
