import type { Desenlace } from '../platform/red.ts';
import { filasDe, rechazo, texto } from './filas.ts';

/**
 * What a service says of a write: `true` when it did it, why it didn't in its own words, and nothing when it says
 * neither.
 */
export type Lector = (respuesta: string) => true | string | undefined;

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
  // Whatever stands below the status of a failure, only the record itself tells.
  const dicho = entera ? leer(respuesta) : undefined;
  if (dicho === true) return { fin: 'guardado', texto: respuesta };
  if (dicho) return { fin: 'rechazado', motivo: dicho };
  // A page comes from something on the way, which knows nothing of the server's work.
  return dudoso(estado === 500 || (entera && !/^\s*</.test(respuesta)));
}

/** What a server says that speaks in words, but neither as one that refuses nor as one that agrees. */
function enPalabras(respuesta: string): string {
  const dicho = filasDe(respuesta, { c1: texto('c1') })?.[0]?.c1 ?? '';
  return /\p{L}{3}/u.test(dicho) && !dicho.startsWith('OK') ? dicho : '';
}

/** What a write does to its record, where that isn't writing values into it: it can't be found there as those can. */
type Accion = 'anular' | 'eliminar';

/** What tells one write of a record from another. */
interface Rasgos {
  huella: string;
  hace?: Accion | undefined;
  /** When its form was begun. What another form sent is another record, whatever it says. */
  formulario?: number | undefined;
}

/** What is known of a write that left, until its fate is. */
export interface Salida extends Rasgos {
  /** Finds it on the server. Without one nobody can look for it. */
  marca: unknown;
  /** Until then the server may still be at it. */
  hasta: number;
  /** That it is there doesn't say that it has arrived: it left more than once, or wrote what was there before. */
  sinPrueba?: boolean | undefined;
  /** The server has the record, and its form may go on. */
  hecha?: true;
}

/** A write that is to leave. */
export interface Nueva extends Rasgos {
  /** A second one would make a second record. Others may be repeated, and the last one counts. */
  unaVez: boolean;
  /** Somebody can look for it. */
  buscable: boolean;
  /** It can be written over an earlier attempt that did arrive. */
  corregible: boolean;
}

/** Whether the earlier one is on the server, once somebody has looked. */
export type Visto = 'está' | 'no está' | 'sin respuesta';

/** What comes next for a write of a record that was written before. */
export type Paso =
  /** It leaves; after waiting, once nothing before it can be under way any more. */
  | 'enviar'
  | 'esperar'
  /** Somebody looks for the earlier one: once, or until it's there or can't come any more. */
  | 'mirar'
  | 'vigilar'
  /** Its user looks, or says whether he wants a second one that says the same. */
  | 'preguntar'
  | 'preguntar por otra'
  /** The server has it, or has the record as it was before and gets what differs. */
  | 'hecha'
  | 'corregir'
  /** It stays: the server has the earlier one, beside which it would be another record, or doesn't say. */
  | 'sería otra'
  | 'sin saber';

/** The one rule of how a write follows another one of its record. `antes` is the last one of which something is known. */
export function siguiente(antes: Salida | undefined, una: Nueva, visto?: Visto): Paso {
  if (!antes) return 'enviar';
  const igual = antes.huella === una.huella;
  const mismoFormulario = antes.formulario === una.formulario;
  const buscable = una.buscable && Boolean(antes.marca);
  if (antes.hace !== una.hace) return 'esperar';
  if (!una.unaVez) {
    // The same again changes nothing more; another one must come after it.
    if (!buscable || (antes.sinPrueba && !igual)) return igual ? 'enviar' : 'esperar';
    if (!visto) return igual ? 'mirar' : 'vigilar';
    if (visto === 'sin respuesta') return 'sin saber';
    return igual && visto === 'está' ? 'hecha' : 'enviar';
  }
  if (!mismoFormulario && (!igual || antes.hecha)) return 'esperar';
  if (antes.hecha) return igual ? 'hecha' : 'corregir';
  if (!visto) return buscable ? 'vigilar' : 'preguntar';
  if (visto === 'sin respuesta') return 'sin saber';
  if (visto !== 'está') return 'enviar';
  if (!mismoFormulario && buscable) return 'preguntar por otra';
  if (igual) return 'hecha';
  return una.corregible && buscable ? 'corregir' : 'sería otra';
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

/**
 * Until when a request may be done that got no answer of the server's own. One that took so long may need longer still,
 * whether the app gave it up or a proxy on the way did.
 */
export const puedeLlegarHasta = (hasta: number, { fin }: Desenlace): number =>
  Math.max(hasta, Date.now() + (fin === 'tiempo agotado' || Date.now() >= hasta ? 2 * enMarcha : 0));
