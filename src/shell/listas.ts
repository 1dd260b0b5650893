/** Sorts a list in place by one of its values, and gives it back. Equal ones keep their order. */
export function sortJSON<T>(lista: T[], clave: keyof T, orden: string): T[] {
  const sentido = { ASC: 1, DESC: -1 }[orden];
  if (!sentido) return lista;
  return lista.sort((a, b) => {
    const [x, y] = [a[clave], b[clave]];
    return x < y ? -sentido : x > y ? sentido : 0;
  });
}

/** The first element that holds exactly this value; 5 and "5" differ. */
export const searchJSON = <T>(lista: T[], clave: keyof T, valor: unknown): T | null =>
  lista.find((elemento) => elemento[clave] === valor) ?? null;

/** The elements under what they have in common. Groups stand in the order of their first elements. */
export function agrupar<T, K>(lista: T[], clave: (uno: T) => K): Map<K, T[]> {
  const grupos = new Map<K, T[]>();
  for (const uno of lista) {
    const suya = clave(uno);
    const grupo = grupos.get(suya);
    if (grupo) grupo.push(uno);
    else grupos.set(suya, [uno]);
  }
  return grupos;
}

const letras = 'abcdefghijklmnñopqrstuvwxyz';

/** 1 when the text, normally one character, is a letter of the A-Z bar. Accented vowels aren't. */
export const tiene_letras = (texto?: string | null): number =>
  letras.includes((texto ?? '').toLowerCase()) ? 1 : 0;

/** Place of a letter in the A-Z bar; "OTROS" has the last one. */
export const letra_posicion = (letra: string): number => `${letras}otros`.indexOf(letra.toLowerCase());

/** The letter that a name is filed under. */
export function indiceDe(nombre: string): string {
  const inicial = nombre.charAt(0);
  return inicial && tiene_letras(inicial) ? inicial.toUpperCase() : 'OTROS';
}

/**
 * What a search box asks for. Phones put a blank after a word that they propose; blanks alone are a text. iPhones write the
 * quotes of their keyboard as “ ” and ‘ ’.
 */
export const buscado = (escrito: string): string =>
  (escrito.trim() || escrito).replace(/[“”]/g, '"').replace(/[‘’]/g, "'");

/** Servers send flags as texts, numbers or booleans. */
export const bolean = (valor: unknown): boolean => [true, 'true', 1, '1'].includes(valor as string);

export const boleanos = (valor: unknown): string => (bolean(valor) ? 'Sí' : 'No');

export function isJson(texto: string): boolean {
  try {
    JSON.parse(texto);
    return true;
  } catch {
    return false;
  }
}

/** Signs that turn round what follows them. Nobody sees them in a name that was pasted. */
const giro = /[\u202a-\u202e\u2066-\u2069]/;

/** Names in one line, as a person's. One that is turned round leaves the next one alone. */
export const enLinea = (...nombres: string[]): string =>
  nombres
    .map((nombre) => (giro.test(nombre) ? `\u2068${nombre}\u2069` : nombre))
    .join(' ')
    .trim();
