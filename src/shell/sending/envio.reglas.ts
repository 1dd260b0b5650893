import type { Desenlace } from '../../platform/red.ts';
import {
  enMarcha,
  type Fin,
  type Lector,
  puedeLlegarHasta,
  sinConexion,
  sinServicio,
} from '../escritura.reglas.ts';
import { leerLista } from '../filas.ts';
import { tiempo } from '../tiempo.ts';

/**
 * Keeps a text from ending or changing the address that it travels in, where a bare "+" is a blank. The rest of it is
 * encoded on the way.
 */
export const enDireccion = (texto: string): string => texto.replace(/[&#%+]/g, encodeURIComponent);

/**
 * The encoding in which names, notes and reasons travel: letters, digits and "@*_-./" as they are, "%F1" for a
 * character of Latin-1 and "%u20AC" for any other. It goes into an address as it comes out of here.
 */
export const codificarCampo = (texto: string): string =>
  texto.replace(/[^\w@*\-./]/g, (letra) => {
    const codigo = letra.charCodeAt(0).toString(16).toUpperCase();
    return codigo.length > 2 ? `%u${codigo.padStart(4, '0')}` : `%${codigo.padStart(2, '0')}`;
  });

/** The same for one of several fields with "|" between them: the server decodes them first and parts them then. */
export const codificarEntreBarras = (texto: string): string => codificarCampo(texto.replaceAll('|', '/'));

/** A typed text as it stands between the quotes of a JSON text. */
export const enJson = (texto: string): string => JSON.stringify(texto).slice(1, -1);

/** What became of a document that was sent. */
export type Envio =
  /** `cola`: the server has yet to number it, and can be asked for it again under this. */
  | { fin: 'aceptado'; numero: string; cola?: string }
  /** `incierto`: the server may say so only because it has done it already. */
  | { fin: 'rechazado'; motivo: string; incierto?: boolean }
  /** Nobody can tell. `pudoLlegar`: the server may have it all the same; `motivo`: what it said instead. */
  | { fin: 'sin respuesta'; pudoLlegar: boolean; motivo?: string };

/** Finds the document's number in the texts of the first two rows. */
export type LectorNumero = (textos: [string, string]) => string | undefined;

/** The number stands in the second row after a label and so many further characters. */
export const trasRotulo =
  (rotulo: string, saltar = 0): LectorNumero =>
  ([, texto]) => {
    const inicio = texto.indexOf(rotulo);
    const numero = inicio < 0 ? '' : texto.slice(inicio + rotulo.length + saltar);
    return numero.trim() ? numero : undefined;
  };

/** The number that the answer to a document gives it, or why the server refuses it; nothing when it says neither. */
export function leerEnvio(
  texto: string,
  numeroDe: LectorNumero,
): { numero: string } | { motivo: string } | undefined {
  const textos = textosDe(texto);
  const motivo = textos.find((uno) => uno.includes('Error'));
  if (motivo) return { motivo };
  const numero = numeroDe(textos);
  return numero ? { numero } : undefined;
}

/** What the first two rows of an answer say, in their second column. */
export function textosDe(respuesta: string): [string, string] {
  const [una, otra] = (leerLista(respuesta) ?? []) as ({ c2?: unknown } | null)[];
  return [String(una?.c2 ?? ''), String(otra?.c2 ?? '')];
}

/** What became of a document: what its own reader found in the answer counts before the rule for all writes. */
export function comoEnvio(fin: Fin, dicho: ReturnType<Lector>): Envio {
  if (dicho === true) return { fin: 'aceptado', numero: '' };
  if (typeof dicho === 'string') return { fin: 'rechazado', motivo: dicho };
  if (fin.fin !== 'rechazado') return { fin: 'sin respuesta', pudoLlegar: true };
  if (!fin.sinVer) return { fin: 'rechazado', motivo: fin.motivo };
  // `explicarFallo` has words of its own for a server that can't be reached.
  const propio = [sinConexion, sinServicio].includes(fin.motivo);
  return { fin: 'sin respuesta', pudoLlegar: false, ...(!propio && { motivo: fin.motivo }) };
}

/** A document that leaves, as it notes that: day and time for its user, and until when the server may be at it. */
export const salidaEn = (cuando: Date): string =>
  `${tiempo.fecha(cuando)} ${tiempo.horas(cuando, 2)} ${cuando.getTime() + enMarcha}`;

/** The same, of a document whose request has ended and left that open. `respondio`: the server is done with it. */
export const sinSaber = (salida: string, solicitud: Desenlace, respondio = false): string =>
  respondio ? momentoDe(salida) : `${momentoDe(salida)} ${puedeLlegarHasta(limiteDe(salida), solicitud)}`;

/** Day and time of such a note. */
export const momentoDe = (salida: string): string => salida.split(' ', 2).join(' ');

/** Until when the server may be at the document. Earlier versions didn't note it. */
export const limiteDe = (salida: string): number => Number(salida.split(' ')[2] ?? 0);
