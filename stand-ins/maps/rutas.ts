/*
 * Imitates a directions service, both the script that a page loads and the calculation behind it.
 * The script sends origin, destination and stops as 'lat,lng' texts; `trazarRuta` puts the stops
 * in order, measures each leg and answers with JSON, whose positions the script turns into objects
 * with lat() and lng() before it calls the page back. Distances add the way north or south to the
 * way east or west, as if streets formed a grid.
 */
import { nombrar } from './lugares.ts';

interface Lugar {
  lat: number;
  lng: number;
}

const leer = (texto: string): Lugar => {
  // An empty text gives 0,0, since Number('') is 0 and the missing second piece takes its default.
  const [lat = 0, lng = 0] = texto.split(',').map(Number);
  return { lat, lng };
};

/** Kilometres of street between two places. */
const kilometros = (a: Lugar, b: Lugar) =>
  (Math.abs(a.lat - b.lat) + Math.abs(a.lng - b.lng) * Math.cos((a.lat * Math.PI) / 180)) * 111.2;

/**
 * 0.45 gives '450 m', 12.34 gives '12,3 km' and 250.4 gives '250 km'.
 */
const textoDistancia = (km: number) =>
  km < 1 ? `${Math.round(km * 1000)} m` : `${km.toFixed(km < 100 ? 1 : 0).replace('.', ',')} km`;

function textoDuracion(km: number): string {
  // Counts 80 km/h for legs over 30 km and 30 km/h for the others, with at least one minute. 120
  // km take 90 minutes, '1 h 30 min'; 160 km give '2 h', because a part that is zero is filtered
  // out.
  const minutos = Math.max(1, Math.round((km / (km > 30 ? 80 : 30)) * 60));
  const [horas, resto] = [Math.floor(minutos / 60), minutos % 60];
  return [horas && `${horas} h`, resto && `${resto} min`].filter(Boolean).join(' ');
}

/** From the origin to the nearest stop, and on to the next one, until the destination. */
function ordenar(origen: Lugar, paradas: Lugar[]): Lugar[] {
  // A copy, because sorting and shifting would change the caller's list.
  const faltan = [...paradas];
  const orden: Lugar[] = [];
  for (let aqui = origen; faltan.length; aqui = orden.at(-1) as Lugar) {
    // Sorted anew at every step, as the distances count from the stop reached last. This picks the
    // nearest each time and doesn't compare whole routes.
    faltan.sort((a, b) => kilometros(aqui, a) - kilometros(aqui, b));
    orden.push(faltan.shift() as Lugar);
  }
  return orden;
}

/**
 * Counts the stops alone, without origin and destination: 25 pass, 26 are refused.
 */
const maximo = 25;

/** The best way through all stops, along the streets of the demo map. */
export function trazarRuta(valores: URLSearchParams) {
  const [origen, destino] = ['origin', 'destination'].map((uno) => leer(valores.get(uno) ?? '')) as [
    Lugar,
    Lugar,
  ];
  // Splitting an empty text gives one empty piece, which without the filter would become a stop at
  // 0,0.
  const paradas = (valores.get('waypoints') ?? '').split('|').filter(Boolean).map(leer);
  if (paradas.length > maximo) return { status: 'MAX_WAYPOINTS_EXCEEDED', routes: [] };
  const lugares = [origen, ...ordenar(origen, paradas), destino];
  // Since the first place is cut off, index n in `lugares` is the place before `hasta`. Three
  // places make two legs.
  const legs = lugares.slice(1).map((hasta, n) => {
    const desde = lugares[n] as Lugar;
    const km = kilometros(desde, hasta);
    return {
      start_address: nombrar(desde.lat, desde.lng),
      end_address: nombrar(hasta.lat, hasta.lng),
      start_location: desde,
      end_location: hasta,
      distance: { text: textoDistancia(km), value: Math.round(km * 1000) },
      duration: { text: textoDuracion(km) },
    };
  });
  // Adds a corner between two places, at the old latitude and the new longitude: from 20,-103 to
  // 21,-104 the line turns at 20,-104. The drawn path thus follows the same grid that the
  // distances are measured on.
  const overview_path = lugares.flatMap((uno, n) => {
    const anterior = lugares[n - 1];
    return anterior ? [{ lat: anterior.lat, lng: uno.lng }, uno] : [uno];
  });
  return { status: 'OK', routes: [{ legs, overview_path }] };
}

/** The script that the vendor's customers load into their pages. It only fetches the true one. */
export const cargador = (direccion: string, consulta: string): string => `
  const guion = document.createElement('script');
  guion.src = ${JSON.stringify(`${direccion}/maps/api/js/rutas?${consulta}`)};
  document.head.append(guion);
`;

/** Calls the page once it is ready. */
export const guionRutas = (direccion: string, valores: URLSearchParams): string => `
  const lugar = ({ lat, lng }) => ({ lat: () => lat, lng: () => lng });
  const conLugares = (ruta) => ({
    ...ruta,
    legs: ruta.legs.map((leg) => ({ ...leg, start_location: lugar(leg.start_location), end_location: lugar(leg.end_location) })),
    overview_path: ruta.overview_path.map(lugar),
  });
  const escrito = (punto) => typeof punto === 'string' ? punto : punto.lat + ',' + punto.lng;
  window.google = { maps: { DirectionsService: class {
    async route({ origin, destination, waypoints }, responder) {
      const consulta = new URLSearchParams({
        origin: escrito(origin),
        destination: escrito(destination),
        waypoints: waypoints.map(({ location }) => escrito(location)).join('|'),
        key: ${JSON.stringify(valores.get('key') ?? '')},
      });
      const respuesta = await fetch(${JSON.stringify(`${direccion}/maps/api/directions/json?`)} + consulta);
      const { status, routes = [] } = await respuesta.json();
      responder({ routes: routes.map(conLugares) }, status);
    }
  } } };
  window[${JSON.stringify(valores.get('callback') ?? '')}]?.();
`;
