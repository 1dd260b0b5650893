import { cambio } from '../shell/cambios.ts';
import { grabar } from '../shell/escritura.ts';
import { bandera, type Columnas, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import type { LugarFoto } from '../shell/record/fotos.datos.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { contiene, lista, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { propios, recientes, suyo } from './registro.datos.ts';

/** What a user writes of an expense. */
const escritas = {
  categoria: texto('Codigo_Categoria'),
  tipo: texto('Tipo_Gasto'),
  valor: real('Valor'),
  forma: texto('Forma_Pago'),
  comentario: texto('Comentario'),
  localizacion: texto('Localizacion'),
  /** The report or budget that holds it; empty while it is free. */
  enlace: texto('Codigo_Pres_Informe'),
  fecha: fecha('Fecha_Registro'),
};

const columnas = { codigo: texto('Doc_id_Corp'), ...escritas, liquidado: bandera('Estatus_Liquidacion') };

export type Gasto = Fila<typeof columnas>;

const tabla = sentencia`MOVIL_RegistroGastos`;

export const tablaGastos = { tabla, prefijo: 'GST', columnas: escritas } as const;

const leerGastos = async (condicion: Sentencia): Promise<Gasto[] | undefined> =>
  recientes(await leerTabla(columnas, sentencia`FROM ${tabla} WHERE ${propios()} ${condicion}`));

export const todosLosGastos = (): Promise<Gasto[] | undefined> => leerGastos(sentencia``);

export const buscarGastos = (codigo: string): Promise<Gasto[] | undefined> =>
  leerGastos(sentencia`AND Doc_id_Corp LIKE ${contiene(codigo)}`);

/** The expense of a code, in a list of one; an empty one when the user has none. */
export const leerGasto = (codigo: string): Promise<Gasto[] | undefined> =>
  leerGastos(sentencia`AND Doc_id_Corp = ${codigo}`);

/** The expenses from a day on, dd/mm/yyyy. */
export const gastosDesde = (dia: string): Promise<Gasto[] | undefined> =>
  leerGastos(sentencia`AND Fecha_Registro >= ${dia}`);

/** The expenses that a report or budget can still take. */
export const gastosLibres = (): Promise<Gasto[] | undefined> =>
  leerGastos(sentencia`AND Estatus_Liquidacion = false AND Codigo_Pres_Informe = ''`);

/** The expenses of a report or budget. */
export const gastosDe = (registro: string): Promise<Gasto[] | undefined> =>
  leerGastos(sentencia`AND Codigo_Pres_Informe = ${registro}`);

type CambiosGasto = { [N in keyof typeof escritas]?: string | undefined };

export const cambiarGasto = (codigo: string, valores: CambiosGasto): Promise<boolean> =>
  grabar(cambio<Columnas>({ tabla, columnas: escritas, valores, donde: suyo(codigo) }));

/** Moves expenses from one record to another, all at once; the empty text is none. Those of other records stay there. */
export const enlazar = (gastos: readonly string[], de: string, a: string): Promise<boolean> =>
  grabar({
    ...cambio({
      tabla,
      columnas: escritas,
      valores: { enlace: a },
      donde: sentencia`${propios()} AND Doc_id_Corp IN (${lista([...gastos])})`,
      si: sentencia`Codigo_Pres_Informe IN (${lista([de, a])})`,
    }),
    // Whichever they are, those of one record leave one after the other.
    registro: `gastos de ${de || a}`,
  });

/** Where the receipt of an expense stands on the server. */
export const lugarRecibo = (codigo: string): LugarFoto => ({
  referencia: referenciaDe(codigo),
  categoria: 'G',
  posicion: 1,
});
