import { cambio } from '../shell/cambios.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { grabar } from '../shell/escritura.ts';
import { bandera, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { redondear, sumar } from '../shell/numeros.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { contiene, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { type Gasto, gastosDe, leerGasto } from './gastos.datos.ts';
import { enInforme } from './gastos.reglas.ts';
import { propios, recientes, suyo } from './registro.datos.ts';

const columnas = {
  codigo: texto('Doc_id_Corp'),
  fecha: fecha('Fecha_Registro'),
  desde: fecha('fecha_desde'),
  hasta: fecha('fecha_hasta'),
  /** What a budget grants; the total of a report's expenses. */
  valor: real('Valor_Presupuesto'),
  comentario: texto('comentarios'),
  liquidado: bandera('Estatus_Liquidacion'),
};

/** A report or a trip budget: both gather expenses. */
export type Presupuesto = Fila<typeof columnas>;

const tabla = sentencia`Movil_presupuesto_Informe`;

const leer = async (condicion: Sentencia): Promise<Presupuesto[] | undefined> =>
  recientes(await leerTabla(columnas, sentencia`FROM ${tabla} WHERE ${propios()} ${condicion}`));

const deCodigo = (codigo: string) =>
  codigo ? sentencia`AND Doc_id_Corp LIKE ${contiene(codigo)}` : sentencia``;

/** The user's trip budgets, or those whose code holds a text. */
export const leerPresupuestos = (codigo = ''): Promise<Presupuesto[] | undefined> =>
  leer(sentencia`AND Tipo_Pres_Inf = 'PR' ${deCodigo(codigo)}`);

/** The same for reports, of which a server marks older ones otherwise. */
export const leerInformes = (codigo = ''): Promise<Presupuesto[] | undefined> =>
  leer(sentencia`AND Tipo_Pres_Inf IN ('INF', 'IN') ${deCodigo(codigo)}`);

/** The report or budget of a code, in a list of one. */
export const leerPresupuesto = (codigo: string): Promise<Presupuesto[] | undefined> =>
  leer(sentencia`AND Doc_id_Corp = ${codigo}`);

type Cambios = { valor?: string; comentario?: string };

const enRegistro = (codigo: string, valores: Cambios) =>
  cambio({ tabla, columnas, valores, donde: suyo(codigo) });

export const cambiarRegistro = (codigo: string, cambios: Cambios): Promise<boolean> =>
  grabar(enRegistro(codigo, cambios));

/** Has a report's amount follow its expenses. One that can't be read leaves it as it is, and the user is told. */
export async function cambiarTotal(codigo: string, gastos: readonly Gasto[]): Promise<boolean> {
  const ilegibles = gastos.filter(({ valor }) => Number.isNaN(valor)).map((uno) => uno.codigo);
  const valor = redondear(sumar(...gastos.map((uno) => uno.valor)), 2);
  // It's written whether or not it has changed.
  if (!ilegibles.length)
    return grabar({ ...enRegistro(codigo, { valor }), sinPrueba: true, nombre: 'el total del informe' });
  await alerta(`No se pudo leer el valor de ${ilegibles.join(', ')}. El total quedó como estaba.`);
  return true;
}

/**
 * Has the report that holds a changed expense by now follow it, if one does: who pays by a report goes by its total. It may
 * have taken the expense while that was being changed.
 */
export async function seguirGasto(codigo: string): Promise<boolean> {
  const leidos = await leerGasto(codigo);
  const [gasto] = leidos ?? [];
  if (!gasto || !enInforme(gasto)) return leidos !== undefined;
  const gastos = await gastosDe(gasto.enlace);
  return gastos !== undefined && cambiarTotal(gasto.enlace, gastos);
}
