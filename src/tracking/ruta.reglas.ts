import { leerRegistro } from '../shell/sending/guardados.reglas.ts';
import { secondsToTime, tiempo } from '../shell/tiempo.ts';
import { metros, type Posicion } from './actividades.reglas.ts';

/** "entregar" is on the route and "suspendido" off it and counted; with any other status a stop is off the route. */
export type Estado = string;

/** A run may end after midnight; at four in the morning the next one begins. */
const jornada = (ahora: Date): string => tiempo.fecha(new Date(ahora.getTime() - 4 * 60 * 60 * 1000));

/** What was said of the orders of a run, by their numbers, as a text that only this run reads again. */
export const escribirEstados = (estados: Record<string, Estado>, ahora: Date): string =>
  JSON.stringify({ dia: jornada(ahora), estados });

export function leerEstados(texto: string, ahora: Date): Record<string, Estado> {
  const { dia, estados } = leerRegistro(texto, { dia: '', estados: {} });
  return dia === jornada(ahora) ? estados : {};
}

/** What the route needs to know of a delivery. */
export interface Lugar {
  status: Estado;
  /** Missing for an address that the map vendor doesn't know. */
  location?: Posicion;
  /** The whole address, as the vendor writes it. */
  direccion: string;
}

/** A drive from one place to the next, as the map vendor tells it. The first one leaves the depot. */
export interface Tramo {
  start_address: string;
  start_location?: Posicion;
  distance: string;
  duration: string;
}

/** A stop with its place in the route, from 1 on; 0 without one. */
export type Ubicada<P extends Lugar> = P & { pos: number };

/** A delivery in its order, with what the user is told of it. Times and distances are missing where no drive leaves it. */
export type Entrega<P extends Lugar> = Ubicada<P> & {
  orden: number;
  duration: string;
  distance: string;
  /** Estimated time, in seconds after the midnight before now. */
  llegada?: number;
  /** Kilometres up to this delivery. */
  recorrido?: number;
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

const cerca = 500;

/**
 * The drive that leaves a stop. The vendor may write an address in two ways, so a stop that none names belongs to the
 * drive that begins nearest to it.
 */
function tramoDe({ direccion, location }: Lugar, tramos: readonly Tramo[]): number {
  const porNombre = tramos.map(({ start_address }) => start_address).lastIndexOf(direccion);
  if (porNombre > 0 || !location) return Math.max(0, porNombre);
  const lejania = tramos.map(({ start_location }, n) =>
    n && start_location ? metros(location, start_location) : Number.POSITIVE_INFINITY,
  );
  const menor = Math.min(...lejania);
  return menor <= cerca ? lejania.indexOf(menor) : 0;
}

export const ubicar = <P extends Lugar>(paradas: readonly P[], tramos: readonly Tramo[]): Ubicada<P>[] =>
  paradas.map((una) => ({ ...una, pos: una.status === 'entregar' ? tramoDe(una, tramos) : 0 }));

/** The stops that are still to be delivered in the order of the route; those that it doesn't name come last. */
const enOrdenDeRuta = <P extends Lugar>(paradas: readonly Ubicada<P>[]): Ubicada<P>[] =>
  paradas
    .filter(({ status }) => status === 'entregar')
    .sort((a, b) => (a.pos || Number.MAX_SAFE_INTEGER) - (b.pos || Number.MAX_SAFE_INTEGER));

/**
 * The deliveries with their estimated times. To reach one takes the drive that leaves it and the minutes that a stop
 * takes, on top of all before it.
 */
export function programar<P extends Lugar>(
  paradas: readonly P[],
  tramos: readonly Tramo[],
  minutos: number,
  desde: Date,
): Entrega<P>[] {
  let llegada = desde.getHours() * 3600 + desde.getMinutes() * 60 + desde.getSeconds();
  let recorrido = 0;
  return enOrdenDeRuta(ubicar(paradas, tramos)).map((una, n) => {
    const tramo = una.pos ? tramos[una.pos] : undefined;
    if (!tramo) return { ...una, orden: n + 1, duration: '', distance: '' };
    const { duration, distance } = tramo;
    llegada += (minutosDe(duration) + minutos) * 60;
    recorrido += kilometrosDe(distance);
    return { ...una, orden: n + 1, duration, distance, llegada, recorrido };
  });
}

/** A time of day, and how many midnights lie before it. */
export function horaVisible(llegada: number): { hora: string; dias: number } {
  const [horas = '', minutos = ''] = secondsToTime(llegada).split(':');
  const dias = Math.floor(Number(horas) / 24);
  return { hora: `${dias ? Number(horas) - 24 * dias : horas}:${minutos}`, dias };
}

const escrita = ({ lat, lng }: Posicion) => `${lat},${lng}`;

/** Where the navigation app is to lead, in the form that it takes; empty when nothing is left to deliver. */
export const destinos = (paradas: readonly Ubicada<Lugar>[]): string =>
  enOrdenDeRuta(paradas)
    .map(({ location, direccion }) => (location ? escrita(location) : direccion))
    .join('+to:');

/** A script has all the rights of this page, so only the vendor's own may come, and nobody may change it on its way. */
export function deConfianza(lugar: string): boolean {
  if (!lugar) return false;
  const { protocol, hostname } = new URL(lugar, 'http://sin.servidor');
  return protocol === 'https:' || (protocol === 'http:' && hostname === '127.0.0.1');
}
