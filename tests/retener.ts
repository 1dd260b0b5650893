import type { Page, Request, Route } from 'playwright-core';
import { rutaRed } from '../stand-ins/handheld/red.ts';

/** The server's address that a request is for, also where the device sends it itself. */
export const lugarDe = (solicitud: Request): string => solicitud.url().split(rutaRed).at(-1) ?? '';

/**
 * Holds back the page's next request to an address, as a slow server would, until the test lets it go. That ends when
 * the page has the answer.
 */
export async function retener(
  pagina: Page,
  lugar: RegExp,
  seguir = (ruta: Route) => ruta.continue(),
): Promise<() => Promise<void>> {
  let soltar = () => {};
  const suelta = new Promise<void>((listo) => {
    soltar = listo;
  });
  let llegar = (_solicitud: Request) => {};
  const solicitud = new Promise<Request>((listo) => {
    llegar = listo;
  });
  let detenida = false;
  // It stays in force: the browser lets go of what it holds when no route is left.
  await pagina.route(lugar, async (ruta) => {
    if (detenida) return ruta.fallback();
    detenida = true;
    llegar(ruta.request());
    await suelta;
    await seguir(ruta);
  });
  return async () => {
    soltar();
    await (await (await solicitud).response())?.finished();
    // What the page does with an answer is drawn a frame later.
    await pagina.evaluate(() => new Promise((listo) => requestAnimationFrame(() => setTimeout(listo))));
  };
}

/**
 * Breaks the line under the page's next requests to an address. The result has the server get to them, as late as the test
 * wants it.
 */
export async function cortar(pagina: Page, lugar: RegExp, cuantas = 1): Promise<() => Promise<unknown>> {
  const perdidas: string[] = [];
  await pagina.route(lugar, async (ruta) => {
    if (perdidas.length === cuantas) return ruta.fallback();
    perdidas.push(lugarDe(ruta.request()));
    await ruta.abort();
  });
  return () => Promise.all(perdidas.map((una) => fetch(una)));
}
