import { consultar } from '../shell/peticiones.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';

export interface Columna {
  columna: string;
  /** Letter of the variable that the server reads it into; a text when it's left out. */
  variable?: 'l' | 'b' | 'd';
}

/** Reads the columns of a record by names of our own. `origen` is the rest of the statement from FROM on. */
export async function leerRegistro<N extends string>(
  columnas: Record<N, Columna>,
  origen: Sentencia,
): Promise<Record<N, string | number>[] | undefined> {
  const tabla = Object.entries<Columna>(columnas);
  const pedidas = tabla.map(([, { columna }]) => columna).join(', ');
  const variables = tabla.map(([, { variable = 't' }], n) => `:a${variable}Gen${n + 1}`).join(', ');
  const filas = await consultar(
    sentencia`SELECT ${new Sentencia(pedidas)} ${origen} INTO ${new Sentencia(variables)}`,
  );
  return filas?.map(
    (fila) =>
      Object.fromEntries(tabla.map(([nombre], n) => [nombre, fila[`c${n + 1}`] ?? ''])) as Record<
        N,
        string | number
      >,
  );
}
