import { leerJson } from '../shell/sending/guardados.reglas.ts';
import { secondsToTime, tiempo } from '../shell/tiempo.ts';
import { metros, type Posicion } from './actividades.reglas.ts';

/** "entregar" is on the route and "suspendido" off it and counted; with any other status a stop is off the route. */
export type Estado = string;

/** A run may end after midnight; at four in the morning the next one begins. */
export const jornada = (ahora: Date): string => tiempo.fecha(new Date(ahora.getTime() - 4 * 60 * 60 * 1000));

/** What was said of the orders of a run, by their numbers, as a text that only this run reads again. */
export const escribirEstados = (estados: Record<string, Estado>, ahora: Date): string =>
  JSON.stringify({ dia: jornada(ahora), estados });

export function leerEstados(texto: string, ahora: Date): Record<string, Estado> {
  const { dia, estados } = leerJson(texto, { dia: '', estados: {} });
  return dia === jornada(ahora) ? estados : {};
}

/** What the route needs to know of a delivery. */
export interface Lugar {
  status: Estado;
  /** Missing while nobody knows where the address is. */
  location?: Posicion;
  /** The whole address, as the map vendor writes it. */
  direccion: string;
  /** The customer's own part of it; without one the rest names a whole city. */
  linea: string;
}

/** A drive from one place to the next, as the map vendor tells it. */
export interface Tramo {
  start_address: string;
  start_location?: Posicion;
  distance: string;
  duration: string;
  /** The stop that it leaves, as it was asked for. The first drive leaves the depot. */
  parada?: Posicion | undefined;
}

/** A stop with its place in the route, from 1 on; 0 without one. */
export type Ubicada<P extends Lugar> = P & { pos: number };

/** A delivery in its order, with what the user is told of it. Times and distances are missing where no drive leaves it. */
export type Programada<P extends Lugar> = Ubicada<P> & {
  orden: number;
  duration: string;
  /** Kilometres of its drive, and up to this delivery. */
  distance?: number;
  recorrido?: number;
  /** Estimated time, in seconds after the midnight before now. */
  llegada?: number;
};

/** "1 h 5 min" in minutes. */
export function minutosDe(duracion: string): number {
  const parte = (unidad: RegExp) => Number(unidad.exec(duracion)?.[1] ?? 0);
  return parte(/(\d+)\s*d/) * 1440 + parte(/(\d+)\s*h/) * 60 + parte(/(\d+)\s*m/);
}

/** "12,5 km" or "850 m" in kilometres. A dot before three digits parts thousands. */
export function kilometrosDe(distancia: string): number {
  const [, numero = '', unidad] = /([\d.,]+)\s*(k?m)/.exec(distancia) ?? [];
  const cifra = Number.parseFloat(numero.replace(/\.(?=\d{3}(\D|$))/g, '').replace(',', '.'));
  return unidad === 'm' ? cifra / 1000 : cifra;
}

const clave = ({ lat, lng }: Posicion) => `${lat},${lng}`;

/** A place of the route. */
export type Destino = Required<Pick<Lugar, 'location' | 'direccion'>>;

/** The places that are still to be reached, each once, however many orders go there. */
export function destinosDe(paradas: readonly Lugar[]): Destino[] {
  const lugares = paradas.flatMap(({ status, location, direccion }) =>
    status === 'entregar' && location ? [{ location, direccion }] : [],
  );
  return [...new Map(lugares.map((uno) => [clave(uno.location), uno])).values()];
}

/** What the vendor is asked for at once. */
export interface Pieza {
  origen: Destino;
  paradas: Destino[];
  destino: Destino;
}

/** As many stops he takes between a beginning and an end. */
const juntas = 25;

/** Parts a way that begins and ends at the depot. Each piece begins where the one before ended. */
export function enPiezas(deposito: Destino, destinos: Destino[]): Pieza[] {
  // He finds the best order of a single piece himself.
  const camino = destinos.length > juntas ? sinCruces([deposito, ...destinos]).slice(1) : destinos;
  const piezas: Pieza[] = [];
  for (let origen = deposito, n = 0; n <= camino.length; n += juntas + 1) {
    const destino = camino[n + juntas] ?? deposito;
    piezas.push({ origen, paradas: camino.slice(n, n + juntas), destino });
    origen = destino;
  }
  return piezas;
}

/**
 * A round trip through all places that a driver would accept: on to the nearest each time, and then every stretch that is
 * shorter the other way round is turned, which leaves no crossings.
 */
function sinCruces(lugares: Destino[]): Destino[] {
  const [inicio, ...faltan] = lugares;
  const camino = inicio ? [inicio] : [];
  const entre = (a?: Destino, b?: Destino) => (a && b ? metros(a.location, b.location) : 0);
  while (faltan.length) {
    const lejania = faltan.map((uno) => entre(camino.at(-1), uno));
    camino.push(...faltan.splice(lejania.indexOf(Math.min(...lejania)), 1));
  }
  const total = camino.length;
  for (let mejoro = true; mejoro; ) {
    mejoro = false;
    for (let desde = 1; desde < total - 1; desde++)
      for (let hasta = desde + 1; hasta < total; hasta++) {
        const [antes, primera, ultima, despues] = [desde - 1, desde, hasta, (hasta + 1) % total].map(
          (n) => camino[n],
        );
        if (
          entre(antes, ultima) + entre(primera, despues) >=
          entre(antes, primera) + entre(ultima, despues) - 1
        )
          continue;
        camino.splice(desde, hasta - desde + 1, ...camino.slice(desde, hasta + 1).reverse());
        mejoro = true;
      }
  }
  return camino;
}

/**
 * Says of each drive of a piece which stop it leaves. The vendor chooses their order, may write an address in two ways and
 * begins on the nearest street, so the surest pairs are made first, and each stop has one drive.
 */
export function repartir(tramos: readonly Tramo[], { origen, paradas }: Pieza): Tramo[] {
  const [primero, ...otros] = tramos;
  const lejania = ({ start_address, start_location }: Tramo, { direccion, location }: Destino) =>
    start_address === direccion ? 0 : start_location ? metros(location, start_location) : Number.MAX_VALUE;
  const pares = otros
    .flatMap((tramo) => paradas.map((parada) => ({ tramo, parada, lejos: lejania(tramo, parada) })))
    .sort((a, b) => a.lejos - b.lejos);
  const reparto = new Map<Tramo, Destino>();
  const tomadas = new Set<Destino>();
  for (const { tramo, parada } of pares) {
    if (reparto.has(tramo) || tomadas.has(parada)) continue;
    reparto.set(tramo, parada);
    tomadas.add(parada);
  }
  return tramos.map((tramo) => ({
    ...tramo,
    parada: (tramo === primero ? origen : reparto.get(tramo))?.location,
  }));
}

/** The drive that leaves a stop. */
const tramoDe = ({ location }: Lugar, tramos: readonly Tramo[]): number =>
  location
    ? Math.max(
        0,
        tramos.findIndex(({ parada }, n) => n > 0 && parada && clave(parada) === clave(location)),
      )
    : 0;

export const ubicar = <P extends Lugar>(paradas: readonly P[], tramos: readonly Tramo[]): Ubicada<P>[] =>
  paradas.map((una) => ({ ...una, pos: una.status === 'entregar' ? tramoDe(una, tramos) : 0 }));

/** The stops that are still to be delivered in the order of the route; those that it doesn't name come last. */
const enOrdenDeRuta = <P extends Lugar>(paradas: readonly Ubicada<P>[]): Ubicada<P>[] =>
  paradas
    .filter(({ status }) => status === 'entregar')
    .sort((a, b) => (a.pos || Number.MAX_SAFE_INTEGER) - (b.pos || Number.MAX_SAFE_INTEGER));

/**
 * The deliveries with their estimated times. To reach one takes the drive that leaves it and the minutes that a stop
 * takes, on top of all before it. Whoever gets two orders is left once.
 */
export function programar<P extends Lugar>(
  paradas: readonly P[],
  tramos: readonly Tramo[],
  minutos: number,
  desde: Date,
): Programada<P>[] {
  let llegada = desde.getHours() * 3600 + desde.getMinutes() * 60 + desde.getSeconds();
  let recorrido = 0;
  return enOrdenDeRuta(ubicar(paradas, tramos)).map((una, n, todas) => {
    const tramo = una.pos ? tramos[una.pos] : undefined;
    if (!tramo) return { ...una, orden: n + 1, duration: '' };
    const { duration, distance } =
      una.pos === todas[n - 1]?.pos ? { duration: '0 min', distance: '0 km' } : tramo;
    llegada += (minutosDe(duration) + minutos) * 60;
    recorrido += kilometrosDe(distance);
    return { ...una, orden: n + 1, duration, distance: kilometrosDe(distance), llegada, recorrido };
  });
}

/** A time of day, and how many midnights lie before it. */
export function horaVisible(llegada: number): { hora: string; dias: number } {
  const [horas = '', minutos = ''] = secondsToTime(llegada).split(':');
  const dias = Math.floor(Number(horas) / 24);
  return { hora: `${dias ? Number(horas) - 24 * dias : horas}:${minutos}`, dias };
}

/**
 * Where the navigation app is to lead, in the form that it takes; empty when nothing is left to deliver. A city alone is no
 * place to deliver to.
 */
export const destinos = (paradas: readonly Ubicada<Lugar>[]): string =>
  enOrdenDeRuta(paradas)
    .flatMap(({ location, direccion, linea }) =>
      location ? [clave(location)] : linea.trim() ? [direccion] : [],
    )
    .join('+to:');

/** A script has all the rights of this page, so only the vendor's own may come, and nobody may change it on its way. */
export function deConfianza(lugar: string): boolean {
  if (!lugar) return false;
  const { protocol, hostname } = new URL(lugar, 'http://sin.servidor');
  return protocol === 'https:' || (protocol === 'http:' && hostname === '127.0.0.1');
}
