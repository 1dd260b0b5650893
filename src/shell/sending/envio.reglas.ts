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
  ERR?: unknown;
}

/** What became of a document that was sent. */
export type Envio =
  /** `cola`: the server has yet to number it, and can be asked for it again under this. */
  | { fin: 'aceptado'; numero: string; cola?: string }
  | { fin: 'rechazado'; motivo: string }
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

/**
 * Reads the answer to a document. Only a number is an acceptance, whatever the answer's status was: an empty
 * answer, an error page or an unknown text never counts as one.
 */
export function leerEnvio(texto: string, numeroDe: LectorNumero): Envio {
  const filas = leerLista(texto);
  const textos = [0, 1].map((n) => String(filas[n]?.c2 ?? '')) as [string, string];
  const motivo = textos.find((uno) => uno.includes('Error'));
  if (motivo) return { fin: 'rechazado', motivo };
  const numero = numeroDe(textos);
  if (numero) return { fin: 'aceptado', numero };
  // The server didn't get as far as the document: it no longer knows the session, for example.
  const error = filas[0]?.ERR;
  return error
    ? { fin: 'sin respuesta', pudoLlegar: false, motivo: String(error) }
    : { fin: 'sin respuesta', pudoLlegar: true };
}

function leerLista(texto: string): (FilaEnvio | null)[] {
  try {
    const filas: unknown = JSON.parse(texto);
    return Array.isArray(filas) ? filas : [];
  } catch {
    return [];
  }
}
