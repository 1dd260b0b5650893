import { decimal, Sentencia, sentencia } from './sentencia.ts';
import { porTandas } from './tandas.ts';

/** How the server types the variable that it reads a column into. */
type Variable = 't' | 'l' | 'r' | 'd' | 'b' | 'p';

/** One value of a row: where it stands in the answer or in the table, and how it becomes a sound value. */
export interface Columna<T = unknown> {
  columna: string;
  variable: Variable;
  leer(valor: unknown): T;
}

/** The columns of a row by names of our own. For a statement their order is that of the answer. */
export type Columnas = Record<string, Columna>;

/** A row whose values are what their columns promise, whatever the server sent. */
export type Fila<C extends Columnas> = { [N in keyof C]: C[N] extends Columna<infer T> ? T : never };

const enTexto = (valor: unknown): string =>
  typeof valor === 'string'
    ? valor
    : typeof valor === 'number' || typeof valor === 'boolean'
      ? `${valor}`
      : '';

const enNumero = (valor: unknown): number =>
  typeof valor === 'number' || (typeof valor === 'string' && valor.trim()) ? Number(valor) : Number.NaN;

const esCierto = (valor: unknown): boolean => ['true', '1'].includes(enTexto(valor).toLowerCase());

const columna =
  <T>(variable: Variable, leer: (valor: unknown) => T) =>
  (nombre: string): Columna<T> => ({ columna: nombre, variable, leer });

/** Text or a code. What is missing is the empty text. */
export const texto = columna('t', enTexto);
/**
 * A day as dd/mm/yyyy. Some servers write it with "-", or short, with the month first and two digits for the year.
 */
export const leerDia = (valor: unknown): string =>
  enTexto(valor)
    .replace(/^(\d\d)-(\d\d)-(\d{4})/, '$1/$2/$3')
    .replace(
      /^(0[1-9]|1[0-2])[/-](\d\d)[/-](\d\d)$/,
      (_, mes, dia, año) => `${dia}/${mes}/${año < '70' ? 20 : 19}${año}`,
    );
export const fecha = columna('d', leerDia);
/** A picture in base64, which some servers break into lines. */
export const imagen = columna('p', (valor) => enTexto(valor).replace(/\s+/g, ''));
/**
 * A number. One that is missing or can't be read is `NaN`: it's shown as a dash, every sum that it enters can't be read
 * either, and it is never mistaken for 0.
 */
export const entero = columna('l', enNumero);
export const real = columna('r', enNumero);
/**
 * A moment in local time, written as a day, a blank and the time, whose hour may have one digit. One that is missing or can't
 * be read is a date whose number is `NaN`.
 */
export const momento = columna('t', (valor) => {
  const escrito = enTexto(valor).replace(
    /^(\d{4}-\d\d-\d\d) +(\d?)(?=\d:)/,
    (_, dia, decena) => `${dia}T${decena || 0}`,
  );
  return new Date(escrito || Number.NaN);
});
export const bandera = columna('b', esCierto);

export const esObjeto = (valor: unknown): valor is Record<string, unknown> =>
  typeof valor === 'object' && valor !== null && !Array.isArray(valor);

/**
 * An answer with the control signs that some servers write into their texts as they are. Notes need their lines. Other signs,
 * and what ends a text, become a blank: a tab in a name would hide it from who types one. It walks from quote to quote, as an
 * expression for whole texts gives up at large ones.
 */
function escapar(respuesta: string): string {
  let enTexto = false;
  let leido = 0;
  return respuesta.replace(/[^ -\uffff]+/g, (signos, lugar: number) => {
    for (; leido < lugar; leido++) {
      if (respuesta[leido] === '"') enTexto = !enTexto;
      else if (respuesta[leido] === '\\') leido++;
    }
    // After a "\" they belong to what nobody can read.
    const sigue = enTexto && leido === lugar && respuesta[lugar + signos.length] !== '"';
    return sigue ? JSON.stringify(signos.replace(/[^\n\r]+/g, ' ')).slice(1, -1) : ' ';
  });
}

/** The entries of an answer that is a list. */
export const leerLista = (respuesta: string): unknown[] | undefined => {
  try {
    const entradas: unknown = JSON.parse(respuesta);
    return Array.isArray(entradas) ? entradas : undefined;
  } catch {
    const escapada = escapar(respuesta);
    return escapada === respuesta ? undefined : leerLista(escapada);
  }
};

/** A server that refuses says so in the first row, under a name or in its first value. */
function motivo(entrada: unknown): string | undefined {
  if (!esObjeto(entrada)) return undefined;
  if ('ERR' in entrada) return enTexto(entrada.ERR) || 'ERR';
  const primero = enTexto(entrada.c1);
  return /^ERR(OR)?:/i.test(primero) ? primero : undefined;
}

/** The words of a server that refuses; nothing when it doesn't. */
export const rechazo = (respuesta: string): string | undefined => motivo(leerLista(respuesta)?.[0]);

/**
 * Whether the answer to a change refuses it: with an error row, in bare words, or with a page of a broken server. Some say
 * that there was no error.
 */
export const esNegativa = (respuesta: string): boolean =>
  rechazo(respuesta) !== undefined ||
  /^[\s[{]*(<|"?err(or)?\b(?!"\s*:\s*(false|0|null|"")\s*[,}]))/i.test(respuesta);

interface Forma {
  /** The answer ends with a row that carries no data, as the second server's do. */
  conCierre?: boolean;
  /** What a row means depends on its place, so none is left out; one that can't be read is an empty row. */
  porLugar?: boolean;
}

/** What the rows are made of. */
function entradasDe(
  respuesta: string,
  columnas: Columnas,
  { conCierre, porLugar }: Forma,
): unknown[] | undefined {
  const entradas = leerLista(respuesta);
  if (!entradas || motivo(entradas[0]) !== undefined) return undefined;
  if (conCierre) entradas.pop();
  const nombres = Object.values(columnas).map(({ columna }) => columna);
  const esFila = (entrada: unknown) => esObjeto(entrada) && nombres.some((nombre) => nombre in entrada);
  const buenas = porLugar ? entradas : entradas.filter(esFila);
  return buenas.length || !entradas.length ? buenas : undefined;
}

function lectorDe<C extends Columnas>(columnas: C): (entrada: unknown) => Fila<C> {
  const lectores = Object.entries(columnas);
  return (entrada) => {
    const valores = esObjeto(entrada) ? entrada : {};
    const fila: Record<string, unknown> = {};
    for (const [nombre, { columna, leer }] of lectores) fila[nombre] = leer(valores[columna]);
    return fila as Fila<C>;
  };
}

/**
 * The rows in an answer's text. Entries that have none of the columns are no rows and are left out. Nothing comes back
 * when the server refused, when the text is no list, or when all its entries are of that kind.
 */
export const filasDe = <C extends Columnas>(
  respuesta: string,
  columnas: C,
  forma: Forma = {},
): Fila<C>[] | undefined => entradasDe(respuesta, columnas, forma)?.map(lectorDe(columnas));

/** The same for thousands of rows, read in parts so short that the page always answers. */
export async function muchasFilasDe<C extends Columnas>(
  respuesta: string,
  columnas: C,
): Promise<Fila<C>[] | undefined> {
  const entradas = entradasDe(respuesta, columnas, {});
  if (!entradas) return undefined;
  const filas: Fila<C>[] = [];
  const leer = lectorDe(columnas);
  const agregar = (desde: number, hasta: number) => filas.push(...entradas.slice(desde, hasta).map(leer));
  await porTandas(entradas.length, agregar, () => true);
  return filas;
}

/**
 * The statement that reads these columns of a table. `resto` is what follows them, from FROM on. `distintas`: rows that
 * are alike come once.
 */
export function seleccion(columnas: Columnas, resto: Sentencia, distintas = false): Sentencia {
  const tabla = Object.values(columnas);
  const pedidas = new Sentencia(tabla.map(({ columna }) => columna).join(', '));
  const variables = new Sentencia(tabla.map(({ variable }, n) => `:a${variable}Gen${n + 1}`).join(', '));
  return sentencia`SELECT ${new Sentencia(distintas ? 'DISTINCT ' : '')}${pedidas} ${resto} INTO ${variables}`;
}

const palabras = (texto: string) => texto.trim().replace(/\s+/g, ' ');

/** Whether two texts say the same: a server may write line breaks in its own way. */
export const dicenIgual = (uno: string, otro: string): boolean => palabras(uno) === palabras(otro);

/** A time of day counts in seconds, as the servers give it back. */
const comoNumero = (texto: string): number => {
  const [hora = 0, minuto, segundo = 0] = texto.split(':').map(Number);
  return minuto === undefined ? hora : hora * 3600 + minuto * 60 + segundo;
};

/** A day as dd/mm/yyyy. Second servers write the year first, and a time after it. */
export const alDerecho = (dia: string): string => dia.replace(/^(\d{4})-(\d\d)-(\d\d).*/, '$3/$2/$1');

/** A day without the zeros that servers put before its numbers; without a day they write zeros alone. */
const sinCeros = (dia: string): string =>
  /[1-9]/.test(dia) ? alDerecho(dia.trim()).replace(/\b0(?=\d)/g, '') : '';

/** Whether what a server gives back is what it was given. Some columns of numbers are read as texts. */
export function mismoValor(variable: Variable, escrito: string, leido: unknown): boolean {
  if (variable === 'b') return esCierto(leido) === esCierto(escrito);
  if (variable === 'd') return sinCeros(escrito) === sinCeros(enTexto(leido));
  if (variable !== 'l' && variable !== 'r') return dicenIgual(escrito, enTexto(leido));
  const numero = enNumero(leido);
  // What can't be read stands for a value that was left empty.
  if (Number.isNaN(numero)) return !escrito.trim();
  // Some columns keep an amount in four bytes, and give back 50.3499984741 for 50.35.
  const dado = comoNumero(escrito);
  return Math.abs(dado - numero) < 0.005 && Math.fround(dado) === Math.fround(numero);
}

/** Amounts and flags stand without quotes. */
function escrito({ variable }: Columna, valor: string | Sentencia): string | Sentencia {
  if (valor instanceof Sentencia) return valor;
  if (variable === 'b') return new Sentencia(String(valor === 'true'));
  return (variable === 'r' && decimal(valor)) || valor;
}

/** Values for some of the columns. */
export type Textos<C extends Columnas> = { [N in keyof C]?: string | Sentencia | undefined };

/** The columns that get a value, in their order, each with what a statement says for it. */
const llenas = <C extends Columnas>(columnas: C, valores: Textos<C>) =>
  Object.entries(columnas).flatMap(([nombre, una]) => {
    const valor = valores[nombre];
    return valor === undefined ? [] : [[una.columna, sentencia`${escrito(una, valor)}`.sql] as const];
  });

/** New values as `UPDATE ... SET` takes them. */
export const asignacion = <C extends Columnas>(columnas: C, valores: Textos<C>): Sentencia =>
  new Sentencia(
    llenas(columnas, valores)
      .map((par) => par.join('='))
      .join(','),
  );

/** A new row as `INSERT INTO` takes it after the table. */
export function insercion<C extends Columnas>(columnas: C, valores: Textos<C>): Sentencia {
  const pares = llenas(columnas, valores);
  return new Sentencia(
    `(${pares.map(([columna]) => columna).join(', ')}) VALUES (${pares.map(([, valor]) => valor).join(', ')})`,
  );
}

/**
 * A row as it's kept on the device, under the names of its columns: there they are called by their places, `c1`, `c2` ...
 * Earlier versions kept days as the server wrote them. What else it holds stays as it is.
 */
export function conNombres<T extends object>(columnas: Columnas, guardada: T): T {
  const nombres = Object.keys(columnas);
  const nombreDe = (clave: string) => nombres[Number(/^c(\d+)$/.exec(clave)?.[1]) - 1] ?? clave;
  return Object.fromEntries(
    Object.entries(guardada).map(([clave, valor]) => {
      const nombre = nombreDe(clave);
      return [nombre, columnas[nombre]?.variable === 'd' ? leerDia(valor) : valor];
    }),
  ) as T;
}

/** The other way round: the row as it's kept. */
export function conLugares(columnas: Columnas, fila: object): object {
  const lugares = new Map(Object.keys(columnas).map((nombre, n) => [nombre, `c${n + 1}`]));
  return Object.fromEntries(
    Object.entries(fila).map(([nombre, valor]) => [lugares.get(nombre) ?? nombre, valor]),
  );
}

/** The same columns as the answer to a statement names them: `c1`, `c2` ... in their order. */
export const enOrden = <C extends Columnas>(columnas: C): C =>
  Object.fromEntries(
    Object.entries(columnas).map(([nombre, una], n) => [nombre, { ...una, columna: `c${n + 1}` }]),
  ) as C;
