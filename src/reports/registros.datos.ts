import { enlazar, type Gasto, gastosDe, gastosLibres } from '../expenses/gastos.datos.ts';
import { cambiar, suyo } from '../expenses/registro.datos.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { asignacion, type Fila, fecha, insercion, real, texto } from '../shell/filas.ts';
import { leerTabla, type OpcionesDatos } from '../shell/peticiones.ts';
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

const nombre = 'Movil_presupuesto_Informe';
export const tablaInformes = { nombre, prefijo: 'INF', columnas } as const;
export const tablaPresupuestos = { nombre, prefijo: 'PRE', columnas } as const;

/** Changes a report or budget. */
export const cambiarRegistro = (
  codigo: string,
  cambios: { valor?: string; comentario?: string },
): Promise<boolean> =>
  cambiar(
    sentencia`UPDATE Movil_presupuesto_Informe SET ${asignacion(columnas, cambios)} WHERE ${suyo(codigo)}`,
  );

const columnasLinea = {
  categoria: texto('Codigo_Categoria'),
  tipo: texto('Tipo_Gasto'),
  comentario: texto('comentario'),
  valor: real('Valor'),
};

/** Something that a trip budget plans to spend. */
export type Linea = Fila<typeof columnasLinea>;

export const leerLineas = (
  presupuesto: string,
  opciones?: Pick<OpcionesDatos, 'callada'>,
): Promise<Linea[] | undefined> =>
  leerTabla(
    columnasLinea,
    sentencia`FROM MOVIL_Detalle_Pres_Informe WHERE Doc_id_corp = ${presupuesto}`,
    opciones,
  );

export const crearLinea = (presupuesto: string, { valor, ...linea }: Linea): Promise<boolean> =>
  cambiar(
    sentencia`INSERT INTO MOVIL_Detalle_Pres_Informe ${insercion(
      { presupuesto: texto('Doc_id_corp'), ...columnasLinea },
      { presupuesto, ...linea, valor: String(valor) },
    )}`,
  );

export const codigos = (gastos: readonly Gasto[]): string[] => gastos.map(({ codigo }) => codigo);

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
  const salen = codigos(reunidos).filter((codigo) => quitar.includes(codigo));
  const entran = codigos(libres).filter((codigo) => codigos(agregar).includes(codigo));
  if (salen.length && !(await enlazar(salen, registro, ''))) return undefined;
  if (entran.length && !(await enlazar(entran, '', registro))) return undefined;
  const quedan = await gastosDe(registro);
  if (!quedan) return undefined;
  const perdidos = codigos(agregar).filter((codigo) => !codigos(quedan).includes(codigo));
  if (perdidos.length) await alerta(`Ya no estaban libres, y no se agregaron: ${perdidos.join(', ')}.`);
  return quedan;
}
