import { texto } from '../filas.ts';
import { leerTabla, type OpcionesDatos } from '../peticiones.ts';
import { sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';

/** An entry of a coded list: what the server knows it by and what the user reads. */
export interface Codigo {
  id: string;
  nombre: string;
}

/** The company's currencies. Many have no second one, or only its code. */
export async function monedasEmpresa(opciones?: OpcionesDatos): Promise<Codigo[] | undefined> {
  const filas = await leerTabla(
    {
      id: texto('[CURRENCY CODE 1]'),
      nombre: texto('[CURRENCY NAME1]'),
      id2: texto('[CURRENCY CODE 2]'),
      nombre2: texto('[CURRENCY NAME2]'),
    },
    sentencia`FROM SIST_Parametros_1 WHERE CORP = ${sesion.leer('id_emp_kiv')}`,
    opciones,
  );
  return filas?.flatMap(({ id, nombre, id2, nombre2 }) => [
    { id, nombre },
    ...(id2 && nombre2 ? [{ id: id2, nombre: nombre2 }] : []),
  ]);
}

/** A currency's code, unless it's the company's first one: its amounts need no name where space is short. */
export const otraMoneda = (id: string): string => (id === sesion.leer('QS_MON') ? '' : id);

/** What a currency is called: another one than the company's first is never called by that one's name. */
export const nombreMoneda = (id: string, monedas?: Codigo[]): string =>
  otraMoneda(id)
    ? monedas?.find((una) => una.id === id)?.nombre.toLowerCase() || id
    : sesion.leer('nombre_moneda1');

/** The entries of a list. The server writes their names in capitals; without its code none can be chosen. */
export const entradas = (filas?: Codigo[]): Codigo[] | undefined =>
  filas?.filter(({ id }) => id).map(({ id, nombre }) => ({ id, nombre: nombre.toLowerCase() || id }));

export const leerMonedas = async (): Promise<Codigo[] | undefined> => entradas(await monedasEmpresa());
