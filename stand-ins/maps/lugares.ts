import { ciudades } from '../kiv3/datos/zonas.ts';

interface Ciudad {
  nombre: string;
  estado: string;
  pais: string;
  lat: number;
  lng: number;
}

/** Middles of the demo company's cities, by their codes. */
const centros: Record<string, [lat: number, lng: number]> = {
  GDL: [20.6767, -103.3475],
  ZAP: [20.7211, -103.3915],
  TLQ: [20.6409, -103.3115],
  PVR: [20.6534, -105.2253],
  LEO: [21.1221, -101.6803],
  IRA: [20.6767, -101.3563],
  MOR: [19.706, -101.195],
  TEP: [21.5042, -104.8945],
};

const conocidas: Ciudad[] = [
  ...ciudades.map(({ codigo, nombre, nombreEstado }) => {
    const [lat, lng] = centros[codigo] ?? [0, 0];
    return { nombre, estado: nombreEstado, pais: 'México', lat, lng };
  }),
  { nombre: 'Laredo', estado: 'Texas', pais: 'Estados Unidos', lat: 27.5306, lng: -99.4803 },
];

const calles = ['Av. Juárez', 'Calle Morelos', 'Av. Hidalgo', 'Calle Reforma', 'Calzada Independencia'];

/** A number that a text always gives again, from 0 up to a limit. */
const cifra = (texto: string, limite: number) =>
  [...texto].reduce((suma, una) => (suma * 31 + una.charCodeAt(0)) % 1_000_003, 7) % limite;

const lugar = (calle: string, { nombre, estado, pais }: Ciudad, lat: number, lng: number) => ({
  formatted_address: [calle, nombre, estado, pais].filter(Boolean).join(', '),
  geometry: { location: { lat, lng } },
  address_components: [
    { long_name: calle || nombre, types: ['route'] },
    { long_name: nombre, types: ['locality', 'political'] },
    { long_name: estado, types: ['administrative_area_level_1', 'political'] },
    { long_name: pais, types: ['country', 'political'] },
  ],
});

/** What positions were found for: the vendor writes the same address in all his services. */
const halladas = new Map<string, string>();

/** The address at a position, as directions name it. */
export const nombrar = (lat: number, lng: number): string =>
  halladas.get(`${lat},${lng}`) ?? buscarPosicion(lat, lng)?.formatted_address ?? `${lat}, ${lng}`;

/**
 * Finds an address by the city in it, whether it's written from the country down or as the vendor himself writes it. The
 * street lies somewhere in that city, always at the same place.
 */
export function buscarDireccion(direccion: string) {
  const partes = direccion
    .replace(/^'|'$/g, '')
    .split(',')
    .map((parte) => parte.trim());
  const ciudad = conocidas.find(({ nombre }) => partes.includes(nombre));
  if (!ciudad) return undefined;
  const { nombre, estado, pais } = ciudad;
  const calle = partes.filter((parte) => parte && ![nombre, estado, pais].includes(parte)).join(', ');
  const desvio = (eje: string) => (cifra(eje + calle, 400) - 200) / 10_000;
  const hallada = lugar(calle, ciudad, ciudad.lat + desvio('lat'), ciudad.lng + desvio('lng'));
  const { lat, lng } = hallada.geometry.location;
  halladas.set(`${lat},${lng}`, hallada.formatted_address);
  return hallada;
}

/** The address at a position: a street of the nearest city, when there is one within some 50 km. */
export function buscarPosicion(lat: number, lng: number) {
  const distancia = (una: Ciudad) => Math.hypot(una.lat - lat, una.lng - lng);
  const [cercana] = [...conocidas].sort((a, b) => distancia(a) - distancia(b));
  if (!cercana || !(distancia(cercana) < 0.5)) return undefined;
  const manzana = `${lat.toFixed(3)} ${lng.toFixed(3)}`;
  const calle = `${calles[cifra(manzana, calles.length)]} ${cifra(manzana, 900) + 100}`;
  return lugar(calle, cercana, lat, lng);
}
