/** What was sent from the form of a stored record. */
export interface Enviado {
  /** Names of values that left without a clear answer: the server may have them, or what it had before. */
  inciertos: readonly string[];
  /** Something was sent, whatever came of it: what is shown below may be old. */
  enviado: boolean;
}

/** What such a form knows of its server, beside the values, which stand in its state by their names. */
export interface Editado<V extends object> extends Enviado {
  /** What the server has, as far as this form knows. */
  guardado: V;
}

/** How such a form begins. */
export const sinEnviar: Enviado = { inciertos: [], enviado: false };

/** The values as they stand in the form. */
export const valoresDe = <V extends object>(estado: V & Editado<V>): V =>
  Object.fromEntries(Object.keys(estado.guardado).map((nombre) => [nombre, estado[nombre as keyof V]])) as V;

/** The values that a save has to write: those that the server lacks, or may lack. */
export const cambiosDe = <V extends object>(estado: V & Editado<V>): Partial<V> =>
  Object.fromEntries(
    Object.entries(valoresDe(estado)).filter(
      ([nombre, valor]) => valor !== estado.guardado[nombre as keyof V] || estado.inciertos.includes(nombre),
    ),
  ) as Partial<V>;

/** The picture of a record in its form, in base64. */
export interface FotoEditada {
  /** The stored one: empty without one, missing while it's on its way. */
  imagen: string | undefined;
  /** A new one, which can still be dropped. */
  nueva: string;
  /** A new one left without a clear answer: the server may have it in place of the stored one. */
  fotoEnviada: boolean;
}

export const sinFotoNueva = { nueva: '', fotoEnviada: false };

/** The picture that the server is to have: a new one, or the old one again where a new one may have taken its place. */
export const fotoPorEnviar = ({ nueva, imagen, fotoEnviada }: FotoEditada): string =>
  nueva || (fotoEnviada && imagen) || '';

/** A picture that is still to be stored. */
export const cambioFoto = ({ nueva, fotoEnviada }: FotoEditada): Partial<FotoEditada> =>
  nueva ? { nueva, fotoEnviada } : {};
