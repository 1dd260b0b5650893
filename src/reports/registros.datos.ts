import { enlazar, type Gasto, gastosDe, gastosLibres } from '../expenses/gastos.datos.ts';
import { alta } from '../shell/cambios.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import type { Escritura } from '../shell/escritura.ts';
import { type Columnas, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { sentencia } from '../shell/sentencia.ts';

const columnas = {
  destino: texto('Codigo_Destino_Presupuesto'),
  fecha: fecha('Fecha_Registro'),
  desde: fecha('fecha_desde'),
  hasta: fecha('fecha_hasta'),
  valor: real('Valor_Presupuesto'),
  comentario: texto('comentarios'),
  tipo: texto('Tipo_Pres_Inf'),
};

const tabla = sentencia`Movil_presupuesto_Informe`;
export const tablaInformes = { tabla, prefijo: 'INF', columnas } as const;
export const tablaPresupuestos = { tabla, prefijo: 'PRE', columnas } as const;

const columnasLinea = {
  categoria: texto('Codigo_Categoria'),
  tipo: texto('Tipo_Gasto'),
  comentario: texto('comentario'),
  valor: real('Valor'),
};

/** Something that a trip budget plans to spend. */
export type Linea = Fila<typeof columnasLinea>;

export const leerLineas = (presupuesto: string): Promise<Linea[] | undefined> =>
  leerTabla(columnasLinea, sentencia`FROM MOVIL_Detalle_Pres_Informe WHERE Doc_id_corp = ${presupuesto}`);

/** A new line of a budget; `lugar` tells it from the others. */
export const lineaNueva = (presupuesto: string, { valor, ...linea }: Linea, lugar: number): Escritura => ({
  ...alta<Columnas>({
    tabla: sentencia`MOVIL_Detalle_Pres_Informe`,
    columnas: { presupuesto: texto('Doc_id_corp'), ...columnasLinea },
    valores: { presupuesto, ...linea, valor: String(valor) },
    donde: sentencia`Doc_id_corp = ${presupuesto}`,
    cual: String(lugar),
  }),
  nombre: `el detalle “${linea.comentario}”`,
});

export const codigos = (gastos: readonly Gasto[]): string[] => gastos.map(({ codigo }) => codigo);

export const sinGasto = (gastos: readonly Gasto[], { codigo }: Gasto): Gasto[] =>
  gastos.filter((otro) => otro.codigo !== codigo);

/**
 * Puts expenses into a report or budget and takes others out. It may be repeated. What another record has taken
 * meanwhile stays there, and the user is told. The result is what the record holds by then; nothing after a failure.
 */
export async function reunir(
  registro: string,
  agregar: readonly Gasto[],
  quitar: readonly string[],
): Promise<Gasto[] | undefined> {
  if (!agregar.length && !quitar.length) return gastosDe(registro);
  const [reunidos, libres] = await Promise.all([gastosDe(registro), gastosLibres()]);
  if (!reunidos || !libres) return undefined;
  const entran = codigos(libres).filter((codigo) => codigos(agregar).includes(codigo));
  // Also those that aren't there: an earlier attempt to add them may still be on its way.
  if (quitar.length && !(await enlazar(quitar, registro, ''))) return undefined;
  if (entran.length && !(await enlazar(entran, '', registro))) return undefined;
  const quedan = await gastosDe(registro);
  if (!quedan) return undefined;
  const perdidos = codigos(agregar).filter((codigo) => !codigos(quedan).includes(codigo));
  if (perdidos.length) await alerta(`No se agregó lo que ya no estaba libre: ${perdidos.join(', ')}`);
  return quedan;
}
