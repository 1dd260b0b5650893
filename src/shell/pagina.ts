import type { TemplateResult } from 'lit-html';
import { fragmento } from './fragmento.ts';

/** The page's mode: the text of its address after the first "?"; absent without one. */
export const busqueda: string | undefined = location.href.replace(/#.*/, '').split('?')[1];

/** The word that the mode begins with, such as `_NORMAL`; other values may follow it. */
export const modoPagina: string = busqueda?.split('&')[0] ?? '';

/** One value of a mode that is written as a query, such as `menu=4`. */
export const parametro = (nombre: string): string | null => new URLSearchParams(busqueda).get(nombre);

/** The name of the page that is open, as the page table has it. Its address may be written in many ways. */
export const paginaActual = globalThis.document?.documentElement.dataset.pagina ?? '';

/** Its address as the menu writes it, with the mode. */
export const direccionActual = busqueda === undefined ? paginaActual : `${paginaActual}?${busqueda}`;

export const nombreDe = (direccion: string): string => direccion.split('?')[0] ?? '';

const documento = (direccion: string) => {
  const nombre = nombreDe(direccion);
  return `${nombre}.html${direccion.slice(nombre.length)}`;
};

/** Opens a page of the app, with its mode after "?". What this page was doing ends with it. */
export const irA = (direccion: string): void => location.assign(documento(direccion));

/** Opens a page in place of this one, to which no way leads back. */
export const cambiarA = (direccion: string): void => location.replace(documento(direccion));

/** Adds the top elements of a view after what the element already holds. */
export function appendHTML(padre: Element, vista: TemplateResult): void {
  padre.append(...fragmento(vista).children);
}
