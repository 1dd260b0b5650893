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

/** Values of the state without what else it holds. */
export const valoresDe = <V extends object>(estado: V, nombres: readonly (keyof V)[]): V =>
  Object.fromEntries(nombres.map((nombre) => [nombre, estado[nombre]])) as V;

/** The values that a save has to write: those that the server lacks, or may lack. */
export const cambiosDe = <V extends object>(
  estado: V & Editado<V>,
  nombres: readonly (keyof V & string)[],
): Partial<V> =>
  valoresDe<Partial<V>>(
    estado,
    nombres.filter(
      (nombre) => estado[nombre] !== estado.guardado[nombre] || estado.inciertos.includes(nombre),
    ),
  );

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
