import { equipos } from './equipos.ts';
import { aclarar, color, Lienzo } from './lienzo.ts';
import { fabrica, logo, recibo, tienda } from './negocios.ts';
import { type Peinado, retrato } from './personas.ts';
import { comoPng } from './png.ts';
import { formas, type NombreForma } from './productos.ts';

/** Drawings use 100 units for their height, and for their width unless they are wide. */
function lienzo(alto: number, anchoEnUnidades = 100): Lienzo {
  return new Lienzo((alto * anchoEnUnidades) / 100, alto, color('#ffffff'), alto / 100);
}

/** Shades that tell products of one colour apart. */
const tonos = [0, 0.2, -0.2, 0.35, -0.35];

/** What can be drawn, by the first word of its order, with the words that follow. */
const dibujos = {
  producto: (hoja: Lienzo, forma: string, tinta: string, tono: string) =>
    formas[forma as NombreForma](hoja, aclarar(color(tinta), tonos[Number(tono) % tonos.length] ?? 0)),
  persona: (hoja: Lienzo, peinado: string, n: string) => retrato(hoja, peinado as Peinado, Number(n)),
  equipo: (hoja: Lienzo, clase: string, tinta: string) =>
    equipos[clase as keyof typeof equipos](hoja, color(tinta)),
  tienda: (hoja: Lienzo, tinta: string, iniciales: string) => tienda(hoja, color(tinta), iniciales),
  fabrica: (hoja: Lienzo, tinta: string, iniciales: string) => fabrica(hoja, color(tinta), iniciales),
  recibo: (hoja: Lienzo, total: string) => recibo(hoja, total),
  logo: (hoja: Lienzo, tinta: string, nombre: string, detalle: string) =>
    logo(hoja, color(tinta), nombre, detalle),
};

/** An order to draw, for a picture column of the demo data. */
export const dibujo = (nombre: keyof typeof dibujos, ...datos: (string | number)[]): string =>
  ['dibujo', nombre, ...datos].join(':');

const hechos = new Map<string, string>();

/**
 * A picture column in base64. The demo data holds orders to draw in place of pictures, so that a server starts
 * without drawing hundreds of them that nobody may look at.
 */
export function leerImagen(contenido: string): string {
  const [marca, nombre, ...datos] = contenido.split(':');
  if (marca !== 'dibujo') return contenido;
  const hecho = hechos.get(contenido);
  if (hecho) return hecho;
  const hoja = nombre === 'logo' ? lienzo(120, 400) : lienzo(200);
  const dibujar = dibujos[nombre as keyof typeof dibujos] as (hoja: Lienzo, ...datos: string[]) => void;
  dibujar(hoja, ...datos);
  const imagen = comoPng(hoja);
  hechos.set(contenido, imagen);
  return imagen;
}
