import { type Fin, sinConexion, sinServicio } from '../escritura.reglas.ts';

/** Keeps a text from ending or changing the address that it travels in. The rest of it is encoded on the way. */
export const enDireccion = (texto: string): string => texto.replace(/[&#%]/g, encodeURIComponent);

/**
 * The encoding in which names, notes and reasons travel: letters, digits and "@*_+-./" as they are, "%F1" for a
 * character of Latin-1 and "%u20AC" for any other. It goes into an address as it comes out of here.
 */
export const codificarCampo = (texto: string): string =>
  texto.replace(/[^\w@*+\-./]/g, (letra) => {
    const codigo = letra.charCodeAt(0).toString(16).toUpperCase();
    return codigo.length > 2 ? `%u${codigo.padStart(4, '0')}` : `%${codigo.padStart(2, '0')}`;
  });

/** A typed text as it stands between the quotes of a JSON text. */
export const enJson = (texto: string): string => JSON.stringify(texto).slice(1, -1);

/** A row of a server's answer to a document: the second column tells what became of it. */
interface FilaEnvio {
  c2?: unknown;
}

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
  const filas = leerLista(texto);
  const textos = [0, 1].map((n) => String(filas[n]?.c2 ?? '')) as [string, string];
  const motivo = textos.find((uno) => uno.includes('Error'));
  if (motivo) return { motivo };
  const numero = numeroDe(textos);
  return numero ? { numero } : undefined;
}

function leerLista(texto: string): (FilaEnvio | null)[] {
  try {
    const filas: unknown = JSON.parse(texto);
    return Array.isArray(filas) ? filas : [];
  } catch {
    return [];
  }
}

/** What the rule for all writes says of a document. `numero` is what the server called it. */
export function comoEnvio(fin: Fin, numero: string): Envio {
  if (fin.fin === 'guardado') return { fin: 'aceptado', numero };
  if (fin.fin === 'dudoso') return { fin: 'sin respuesta', pudoLlegar: true };
  if (!fin.sinVer) return { fin: 'rechazado', motivo: fin.motivo };
  // Those who can't reach the server are told so by themselves.
  const propio = [sinConexion, sinServicio].includes(fin.motivo);
  return { fin: 'sin respuesta', pudoLlegar: false, ...(!propio && { motivo: fin.motivo }) };
}
