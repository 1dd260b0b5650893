import { bandera, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { contiene, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { propios, recientes } from './registro.datos.ts';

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

const leer = async (condicion: Sentencia): Promise<Presupuesto[] | undefined> =>
  recientes(
    await leerTabla(columnas, sentencia`FROM Movil_presupuesto_Informe WHERE ${propios()} ${condicion}`),
  );

const deCodigo = (codigo: string) =>
  codigo ? sentencia`AND Doc_id_Corp LIKE ${contiene(codigo)}` : sentencia``;

/** The user's trip budgets, or those whose code holds a text. */
export const leerPresupuestos = (codigo = ''): Promise<Presupuesto[] | undefined> =>
  leer(sentencia`AND Tipo_Pres_Inf = 'PR' ${deCodigo(codigo)}`);

/** The same for reports, which older ones of the server's own are marked otherwise. */
export const leerInformes = (codigo = ''): Promise<Presupuesto[] | undefined> =>
  leer(sentencia`AND Tipo_Pres_Inf IN ('INF', 'IN') ${deCodigo(codigo)}`);

/** The report or budget of a code, in a list of one. */
export const leerPresupuesto = (codigo: string): Promise<Presupuesto[] | undefined> =>
  leer(sentencia`AND Doc_id_Corp = ${codigo}`);
