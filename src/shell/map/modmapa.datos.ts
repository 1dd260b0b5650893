import { claveMapas, servicioMapas } from '../../entorno.ts';
import { direccion } from '../../platform/red.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { enFila } from '../enfila.ts';
import { pedirDatos } from '../peticiones.ts';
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

type Incierto<T> = { [N in keyof T]?: Incierto<T[N]> } | null | undefined;

/** A place as the rest of the app may rely on it; one without a position is none. */
function lugarDe(hallado: Incierto<LugarHallado>): LugarHallado[] {
  const { lat, lng } = hallado?.geometry?.location ?? {};
  if (typeof lat !== 'number' || typeof lng !== 'number') return [];
  const partes = Array.isArray(hallado?.address_components) ? hallado.address_components : [];
  return [
    {
      formatted_address: String(hallado?.formatted_address ?? ''),
      geometry: { location: { lat, lng } },
      address_components: partes.map((parte) => ({
        long_name: String(parte?.long_name ?? ''),
        types: Array.isArray(parte?.types) ? parte.types.map(String) : [],
      })),
    },
  ];
}

function leer(texto: string): Respuesta | undefined {
  try {
    const respuesta = JSON.parse(texto);
    if (!Array.isArray(respuesta?.results)) return undefined;
    return { results: respuesta.results.flatMap(lugarDe), status: String(respuesta.status ?? '') };
  } catch {
    return undefined;
  }
}

type Busqueda = { address: string } | { latlng: string };

const preguntar = (busqueda: Busqueda, callada = false): Promise<Respuesta | undefined> =>
  pedirDatos(direccion(servicioMapas, 'maps/api/geocode/json', { ...busqueda, key: claveMapas }), leer, {
    callada,
  });

/** The place of an address (`address`) or at a position (`latlng`). Without one the user is told. */
export async function geocodificar(busqueda: Busqueda): Promise<LugarHallado | undefined> {
  if (!servicioMapas) {
    alerta('Esta aplicación se instaló sin un servicio de mapas.');
    return undefined;
  }
  const respuesta = await preguntar(busqueda);
  const [hallado] = respuesta?.results ?? [];
  if (respuesta && !hallado) alerta(`No ha sido posible geolocalizar la dirección: ${respuesta.status}`);
  return hallado;
}

/** What the vendor said outlives the page: he charges for each question, and the same places are shown all day long. */
async function buscarLugar(busqueda: Busqueda): Promise<LugarHallado | null | undefined> {
  const clave = `lugar ${JSON.stringify(busqueda)}`;
  const conocido = sessionStorage.getItem(clave);
  if (conocido) return JSON.parse(conocido);
  const { results: [hallado] = [], status = '' } = (await preguntar(busqueda, true)) ?? {};
  // A refusal says nothing of the place.
  const lugar = hallado ?? (status === 'ZERO_RESULTS' ? null : undefined);
  try {
    if (lugar !== undefined) sessionStorage.setItem(clave, JSON.stringify(lugar));
  } catch {
    // Without room he is asked again, and what the pages note there needs some.
    for (const otra of Object.keys(sessionStorage))
      if (otra.startsWith('lugar ')) sessionStorage.removeItem(otra);
  }
  return lugar;
}

/** After so many failures in a row the vendor isn't asked for the rest. */
const paciencia = 3;

/**
 * The same for many records, in their order, each place asked for once. `null` is a place that the vendor doesn't know, and
 * nothing stands where he refused or didn't answer. The user isn't told: what only adds a place must not stop him.
 */
export async function buscarLugares(
  busquedas: (Busqueda | undefined)[],
  lineas?: number,
): Promise<(LugarHallado | null | undefined)[]> {
  let fallos = 0;
  const buscar = async (busqueda?: Busqueda) => {
    if (!servicioMapas || !busqueda) return { lugar: null };
    if (fallos >= paciencia) return {};
    const lugar = await buscarLugar(busqueda);
    fallos = lugar === undefined ? fallos + 1 : 0;
    return { lugar };
  };
  const hallados = await enFila(busquedas, buscar, lineas);
  return (hallados ?? []).map(({ lugar }) => lugar);
}
