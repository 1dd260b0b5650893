import type { Desenlace } from '../platform/red.ts';
import { filasDe, rechazo, texto } from './filas.ts';

/**
 * What a service says of a write: `true` when it did it, why it didn't in its own words, and nothing when it says
 * neither. `entera`: its status doesn't speak against it.
 */
export type Lector = (respuesta: string, entera?: boolean) => true | string | undefined;

/** What became of a write, as far as anybody knows. */
export type Fin =
  | { fin: 'guardado'; texto: string }
  /**
   * The server surely doesn't have it. An empty `motivo`: the user has been told why. `sinVer`: it has nothing against
   * the write itself, which may be tried again as it is.
   */
  | { fin: 'rechazado'; motivo: string; sinVer?: boolean }
  /** `respondio`: the server has ended its work, and said this or nothing. */
  | { fin: 'dudoso'; motivo: string; respondio?: boolean };

export const sinConexion = '¡Verifica tu conexión a internet y vuelve a intentarlo!';
export const sinServicio = 'El servidor KIV3 no está actualizado.';
/** Said where the server's own words are for programmers, or where it has none. */
export const sinPalabras = 'El servidor no guardó el cambio. Inténtalo de nuevo en un momento.';
const muyGrande = 'Es demasiado grande para este servidor.';

/**
 * The one rule of what an answer to a write means. Without a clear word nobody knows: neither an empty answer nor the
 * page of something on the way says that it wasn't done.
 */
export function juzgar({ fin, estado, texto: respuesta }: Desenlace, leer: Lector): Fin {
  const dudoso = (respondio = false) =>
    ({ fin: 'dudoso', motivo: respondio ? enPalabras(respuesta) : '', respondio }) as const;
  const sinVer = (motivo: string) => ({ fin: 'rechazado', motivo, sinVer: true }) as const;
  if (fin !== 'respuesta') return dudoso();
  if (estado === 404) return sinVer(sinServicio);
  if (estado === 413 || estado === 414) return sinVer(muyGrande);
  const entera = estado >= 200 && estado < 300;
  const negativa = rechazo(respuesta);
  if (negativa !== undefined)
    return { fin: 'rechazado', motivo: negativa, sinVer: respuesta.includes('"ERR"') };
  const dicho = leer(respuesta, entera);
  if (dicho === true) return { fin: 'guardado', texto: respuesta };
  if (dicho && entera) return { fin: 'rechazado', motivo: dicho };
  // A page comes from something on the way, which knows nothing of the server's work.
  return dudoso(estado === 500 || (entera && !/^\s*</.test(respuesta)));
}

/** What a server says that speaks in words, but neither as one that refuses nor as one that agrees. */
function enPalabras(respuesta: string): string {
  const dicho = filasDe(respuesta, { c1: texto('c1') })?.[0]?.c1 ?? '';
  return /\p{L}{3}/u.test(dicho) ? dicho : '';
}

/** Tells texts apart without keeping them. */
export function huella(texto: string): string {
  let [una, otra] = [0xdeadbeef, 0x41c6ce57];
  for (let n = 0; n < texto.length; n++) {
    const letra = texto.charCodeAt(n);
    una = Math.imul(una ^ letra, 2654435761);
    otra = Math.imul(otra ^ letra, 1597334677);
  }
  return `${texto.length}-${(una >>> 0).toString(36)}-${(otra >>> 0).toString(36)}`;
}

/** What left may be done so much later, also after its connection broke or its page was closed. */
export const enMarcha = 20_000;

/** Until when a request without an answer may be done. A server that let the app wait for a minute may need another one. */
export const puedeLlegarHasta = (hasta: number, { fin }: Desenlace): number =>
  Math.max(hasta, Date.now() + (fin === 'tiempo agotado' ? 2 * enMarcha : 0));
