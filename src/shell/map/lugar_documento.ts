import { html } from 'lit-html';
import { servicioMapas } from '../../settings.ts';
import { leerRegistro } from '../sending/guardados.reglas.ts';
import { modmapa } from './modmapa.ts';

/** A position as documents keep it; those without one hold the word "undefined". */
const sinPosicion: Record<'lat' | 'long' | 'time', number | ''> = { lat: '', long: '', time: '' };
const leerPosicion = (geo: string) => leerRegistro(geo, sinPosicion);

/** Where a kept document was written: its coordinates, or what the map calls the place. A tap shows it on the map. */
export function lugarDocumento(geo: string, nombre?: string): unknown {
  const { lat, long } = leerPosicion(geo);
  if (lat === '') return 'Sin Geolocalización';
  return html`<button class="enlace" @click=${() => modmapa.fn.pruebas('pd_geo')}>
    ${nombre ?? `${lat}, ${long}`}
  </button>`;
}

/** Asks the map what it calls the place; it says so only while no other document is asked for. */
export function buscarLugar(geo: string, alHallar: (nombre: string) => void): void {
  const { lat, long, time } = leerPosicion(geo);
  if (lat === '' || !servicioMapas) return;
  modmapa.fn.geo_cords(lat, long, time, () => {
    const nombre = modmapa.dir?.address_components[0]?.long_name;
    if (nombre) alHallar(nombre);
  });
}
