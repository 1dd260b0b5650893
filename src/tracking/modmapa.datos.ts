import { direccion } from '../platform/red.ts';
import { claveMapas, servicioMapas } from '../settings.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { pedirDatos } from '../shell/peticiones.ts';
import type { Punto } from './mapa.ts';

/** A place that the map vendor found. */
export interface LugarHallado {
  formatted_address: string;
  geometry: { location: Punto };
  address_components: { long_name: string; types: string[] }[];
}

interface Respuesta {
  results: LugarHallado[];
  status: string;
}

function leer(texto: string): Respuesta | undefined {
  try {
    const respuesta = JSON.parse(texto);
    return Array.isArray(respuesta?.results) ? respuesta : undefined;
  } catch {
    return undefined;
  }
}

/** The place of an address (`address`) or at a position (`latlng`). Without one the user is told. */
export async function geocodificar(
  busqueda: { address: string } | { latlng: string },
): Promise<LugarHallado | undefined> {
  if (!servicioMapas) {
    alerta('Esta aplicación se instaló sin un servicio de mapas.');
    return undefined;
  }
  const lugar = direccion(servicioMapas, 'maps/api/geocode/json', { ...busqueda, key: claveMapas });
  const respuesta = await pedirDatos(lugar, leer);
  const [hallado] = respuesta?.results ?? [];
  if (respuesta && !hallado) alerta(`No ha sido posible geolocalizar la dirección: ${respuesta.status}`);
  return hallado;
}
