/** A statement for a server, with every value quoted. Only `sentencia` and its helpers make one. */
export class Sentencia {
  constructor(readonly sql: string) {}
}

/**
 * Writes a statement. A text put into it becomes a quoted literal that ends where it should, whatever the user
 * typed; another `Sentencia` goes in as it is, so that conditions can be put together. It's one line, however it is
 * written here.
 */
export function sentencia(partes: TemplateStringsArray, ...valores: (string | Sentencia)[]): Sentencia {
  return new Sentencia(
    partes
      .map((parte) => parte.replace(/\s+/g, ' '))
      .reduce((sql, parte, n) => {
        const valor = valores[n - 1] as string | Sentencia;
        return sql + (valor instanceof Sentencia ? valor.sql : literal(valor)) + parte;
      }),
  );
}

const literal = (texto: string) => `'${texto.replaceAll("'", "''")}'`;

/** A whole number for a place where the servers take no quotes; nothing when the value isn't one. */
export function entero(valor: string | number): Sentencia | undefined {
  return /^-?\d+$/.test(String(valor)) ? new Sentencia(String(valor)) : undefined;
}

/** An amount for such a place, with "." before its decimals; nothing when the whole text isn't one. */
export function decimal(valor: string | number): Sentencia | undefined {
  return /^-?(\d+(\.\d*)?|\.\d+)$/.test(String(valor)) ? new Sentencia(String(valor)) : undefined;
}

/** Several values for an `IN (...)`. */
export const lista = (valores: string[]): Sentencia => new Sentencia(valores.map(literal).join(','));

/** Whole numbers for an `IN (...)`, from a text that separates them by commas; nothing when it holds anything else. */
export const enteros = (texto: string): Sentencia | undefined =>
  /^\d+(,\d+)*$/.test(texto) ? new Sentencia(texto) : undefined;

/**
 * A text that may stand anywhere in the column, for `LIKE`. A typed "%" or "_" keeps its meaning there. Any quote finds any
 * other: phones write “ ” ’ where the server's texts have straight ones, or the other way round.
 */
export const contiene = (texto: string): Sentencia => sentencia`${`%${texto.replace(/['"‘’“”]/g, '_')}%`}`;
