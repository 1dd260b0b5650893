import type { Lector } from './escritura.reglas.ts';
import { type Correccion, type Escritura, unoMas } from './escritura.ts';
import { asignacion, type Columnas, filasDe, insercion, mismoValor, type Textos, texto } from './filas.ts';
import { leerTabla, type OpcionesDatos, sentenciaKiv } from './peticiones.ts';
import { Sentencia, sentencia } from './sentencia.ts';

/** A server whose tables can be read and changed by statements. */
export interface Tablas {
  lugar(sentencia: Sentencia): string;
  leer: Lector;
  filas(columnas: Columnas, resto: Sentencia, opciones: OpcionesDatos): Promise<object[] | undefined>;
}

/** It says "OK" when it ran a statement. */
const leerOK: Lector = (respuesta) =>
  filasDe(respuesta, { c1: texto('c1') })?.[0]?.c1.startsWith('OK') || undefined;

export const kiv3: Tablas = { lugar: sentenciaKiv, leer: leerOK, filas: leerTabla };

/** Values as they were written, by the names of their columns. They outlive the page. */
export type Escritos = Record<string, string>;

const escritos = (valores: Textos<Columnas>): Escritos =>
  Object.fromEntries(
    Object.entries(valores).flatMap(([nombre, valor]) =>
      valor === undefined ? [] : [[nombre, valor instanceof Sentencia ? valor.sql : valor]],
    ),
  );

interface Cambio<C extends Columnas> {
  servidor?: Tablas;
  tabla: Sentencia;
  columnas: C;
  valores: Textos<C>;
  /** The rows that it changes; for a new one, those among which it will stand. */
  donde: Sentencia;
}

/** Tells the rows that hold these values. */
export const con =
  (columnas: Columnas, valores: Escritos) =>
  (fila: object): boolean =>
    Object.entries(columnas).every(
      ([nombre, { variable }]) =>
        !(nombre in valores) ||
        mismoValor(variable, valores[nombre] ?? '', (fila as Record<string, unknown>)[nombre]),
    );

/** Whether each of the rows that `donde` finds holds these values, and how many do. */
async function contar(
  { servidor = kiv3, tabla, columnas, donde }: Omit<Cambio<Columnas>, 'valores'>,
  valores: Escritos,
): Promise<{ iguales: number; todas: number } | undefined> {
  const pedidas = Object.fromEntries(Object.entries(columnas).filter(([nombre]) => nombre in valores));
  const resto = sentencia`FROM ${tabla} WHERE ${donde}`;
  const filas = await servidor.filas(pedidas, resto, { callada: true });
  return filas && { iguales: filas.filter(con(pedidas, valores)).length, todas: filas.length };
}

/** Changes columns of rows. `si` is what must hold besides, and may be over once that was done. */
export function cambio<C extends Columnas>({
  si,
  ...uno
}: Cambio<C> & { si?: Sentencia }): Escritura<Escritos> {
  const { servidor = kiv3, tabla, columnas, valores, donde } = uno;
  const orden = sentencia`UPDATE ${tabla} SET ${asignacion(columnas, valores)}
    WHERE ${donde}${si ? sentencia` AND ${si}` : sentencia``}`;
  return {
    lugar: servidor.lugar(orden),
    leer: servidor.leer,
    registro: `${tabla.sql} ${donde.sql}`,
    contenido: orden.sql,
    marcar: () => escritos(valores),
    async esta(marca) {
      const hay = await contar(uno, marca);
      return hay && hay.todas > 0 && hay.iguales === hay.todas;
    },
  };
}

interface Alta<C extends Columnas> extends Cambio<C> {
  /**
   * What tells the new row from all others: nothing else is where `donde` looks, so that it can also be corrected there,
   * or these of its values do, such as who made it and when. Texts don't: a server may write them in its own way. Without
   * either it is asked before how many are alike.
   */
  unica?: 'por lugar' | readonly (keyof C & string)[];
  /** Tells it from others that are added there by the same work. */
  cual?: string;
}

/** Adds a row, once. */
export function alta<C extends Columnas>({ unica, cual, ...uno }: Alta<C>): Escritura {
  const { servidor = kiv3, tabla, columnas, valores, donde } = uno;
  // Only the KIV3 server's own end so: a second one may be stricter.
  const final = servidor === kiv3 ? sentencia`;` : sentencia``;
  const orden = sentencia`INSERT INTO ${tabla} ${insercion(columnas, valores)}${final}`;
  const comun = {
    lugar: servidor.lugar(orden),
    leer: servidor.leer,
    registro: [tabla.sql, donde.sql, ...(cual ? [cual] : [])].join(' '),
    contenido: orden.sql,
    unaVez: true,
  };
  const todos = escritos(valores);
  if (!unica) return { ...comun, ...unoMas(todos, async (marca) => (await contar(uno, marca))?.iguales) };
  if (unica === 'por lugar')
    return {
      ...comun,
      // What others change there says nothing of how it was made.
      registro: `alta ${comun.registro}`,
      marcar: () => todos,
      async esta() {
        const hay = await contar(uno, todos);
        return hay && hay.todas > 0;
      },
      corregir: (antes) => correccion(uno, todos, antes as Escritos),
    };
  const propios = Object.fromEntries(unica.map((nombre) => [nombre, todos[nombre] ?? '']));
  return {
    ...comun,
    marcar: () => propios,
    async esta(marca) {
      const hay = await contar(uno, marca as Escritos);
      return hay && hay.iguales > 0;
    },
  };
}

/** Changes what its form has changed since the row was added: the rest may have been corrected elsewhere. */
function correccion<C extends Columnas>(
  uno: Cambio<C>,
  ahora: Escritos,
  antes: Escritos,
): Correccion<Escritos> {
  const cambiados = Object.keys(ahora).filter((nombre) => ahora[nombre] !== antes[nombre]);
  if (!cambiados.length) return { mientras: antes, despues: ahora };
  const de = <V>(valores: Record<string, V>, cuales: (nombre: string) => boolean) =>
    Object.fromEntries(Object.entries(valores).filter(([nombre]) => cuales(nombre)));
  return {
    cambio: cambio({ ...uno, valores: de(uno.valores, (nombre) => cambiados.includes(nombre)) as Textos<C> }),
    mientras: de(antes, (nombre) => !cambiados.includes(nombre)),
    despues: ahora,
  };
}

/** Takes rows away. */
export const baja = (tabla: Sentencia, columnas: Columnas, donde: Sentencia): Escritura => {
  const orden = sentencia`DELETE FROM ${tabla} WHERE ${donde}`;
  return {
    lugar: sentenciaKiv(orden),
    leer: leerOK,
    registro: `${tabla.sql} ${donde.sql}`,
    contenido: orden.sql,
    hace: 'eliminar',
    marcar: () => true,
    async esta() {
      const quedan = await leerTabla(columnas, sentencia`FROM ${tabla} WHERE ${donde}`, { callada: true });
      return quedan && !quedan.length;
    },
  };
};
