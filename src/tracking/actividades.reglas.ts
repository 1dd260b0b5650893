import { tiempo } from '../shell/tiempo.ts';
import type { Punto } from './actividades.datos.ts';

/** The moment of a row in local time, from its day as month/day/year and its seconds after midnight. */
export function momentoDe({ dia, hora }: Pick<Punto, 'dia' | 'hora'>): Date {
  const [mes = Number.NaN, numero = Number.NaN, año = Number.NaN] = dia.split('/').map(Number);
  return new Date(año, mes - 1, numero, 0, 0, hora);
}

/** Metres a second as km/h, with up to two decimals. */
export const kmh = (velocidad: number): number => Math.round(velocidad * 3.6 * 100) / 100;

/** How fast a device was, in words. */
export function textoVelocidad(velocidad: number): string {
  const rapidez = kmh(velocidad);
  if (Number.isNaN(rapidez)) return '—';
  return rapidez > 0 ? `${rapidez} km/h` : 'Estático';
}

/** Quarters of a battery that are full. Nothing for a charge that no battery has. */
export function cuartosBateria(carga: number): number | undefined {
  if (carga === 100) return 4;
  if (!(carga < 100)) return undefined;
  return [5, 25, 50].filter((limite) => carga > limite).length;
}

export interface Posicion {
  lat: number;
  lng: number;
}

/** Whether a map can show it. Leaflet throws at a place without numbers. */
export const tienePosicion = ({ lat, lng }: Posicion): boolean => Math.abs(lat) <= 90 && Math.abs(lng) <= 180;

/** The shortest way between two places over the ground, in metres. */
export function metros(a: Posicion, b: Posicion): number {
  const radianes = Math.PI / 180;
  const [alto, ancho] = [(b.lat - a.lat) * radianes, (b.lng - a.lng) * radianes];
  const cuerda =
    Math.sin(alto / 2) ** 2 +
    Math.cos(a.lat * radianes) * Math.cos(b.lat * radianes) * Math.sin(ancho / 2) ** 2;
  return 2 * 6_371_000 * Math.asin(Math.min(1, Math.sqrt(cuerda)));
}

const salto = 300;

/** Cuts a track where two neighbours lie so far apart that nobody knows the way between them. */
export function tramos<P extends Posicion>(puntos: readonly P[]): P[][] {
  const cortados: P[][] = [];
  for (const [n, punto] of puntos.entries()) {
    const anterior = puntos[n - 1];
    if (anterior && metros(anterior, punto) <= salto) cortados.at(-1)?.push(punto);
    else cortados.push([punto]);
  }
  return cortados;
}

function hexToRgb(color: string): number[] {
  const corto = color.replace('#', '');
  const largo = corto.length === 3 ? corto.replace(/./g, '$&$&') : corto;
  return largo.length === 6
    ? [0, 2, 4].map((n) => Number.parseInt(largo.slice(n, n + 2), 16))
    : [255, 255, 255];
}

const rgbToHex = (canales: number[]): string =>
  `#${canales.map((uno) => Math.max(0, Math.min(255, uno)).toString(16).padStart(2, '0')).join('')}`;

/** Colours from one to another. Their steps are whole numbers, so long lists may pass the last colour before they end in it. */
export function generateGradient(colorA: string, colorB: string, cuenta: number): string[] {
  const [desde, hasta] = [hexToRgb(colorA), hexToRgb(colorB)];
  const pasos = cuenta - 1;
  const medio = (n: number) =>
    desde.map((canal, k) => {
      const distancia = (hasta[k] as number) - canal;
      return canal + Math.sign(distancia) * Math.round(Math.abs(distancia) / pasos) * n;
    });
  const medios = Array.from({ length: Math.max(0, pasos - 1) }, (_, n) => rgbToHex(medio(n + 1)));
  return [rgbToHex(desde), ...medios, rgbToHex(hasta)];
}

interface Componente {
  long_name: string;
  types: string[];
}

/**
 * Country, region and city of an address, as far as it names them. The postal code may stand behind the country, and the
 * first part is the street.
 */
export function nivelesLugar(partes: readonly Componente[]): string[] {
  let resto = partes;
  for (const clase of ['postal_code_suffix', 'postal_code'])
    if (resto.at(-1)?.types[0] === clase) resto = resto.slice(0, -1);
  return resto
    .slice(1)
    .reverse()
    .slice(0, 3)
    .map(({ long_name }) => long_name);
}

/** The places that may be chosen below a country, and below a region in it; the countries when none is. */
export function lugaresEn(dispositivos: readonly { lugar: string[] }[], ...padres: string[]): string[] {
  const dentro = dispositivos.filter(({ lugar }) => padres.every((padre, n) => lugar[n] === padre));
  return [...new Set(dentro.flatMap(({ lugar }) => lugar[padres.length] ?? []))];
}

type Ventana = 'hoy' | 'semana' | 'mes';

/** The first and the last day of a window that ends today, or of the running month. */
export function diasDe(ventana: Ventana, hoy: Date): { desde: string; hasta: string } {
  const { corta, fecha } = tiempo;
  const [año, mes, dia] = [hoy.getFullYear(), hoy.getMonth(), hoy.getDate()];
  if (ventana === 'mes') return { desde: `01/${mes + 1}/${año}`, hasta: corta(new Date(año, mes + 1, 0)) };
  if (ventana === 'semana') return { desde: corta(new Date(año, mes, dia - 7)), hasta: corta(hoy) };
  return { desde: fecha(hoy), hasta: fecha(hoy) };
}
