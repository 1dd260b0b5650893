import { enlazar, type Gasto, gastosDe, gastosLibres } from '../expenses/gastos.datos.ts';
import { suyo } from '../expenses/registro.datos.ts';
import { alta, cambio } from '../shell/cambios.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { type Escritura, grabar } from '../shell/escritura.ts';
import { type Columnas, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { redondear } from '../shell/numeros.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { total } from './totales.reglas.ts';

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
  grabar(cambio({ tabla: new Sentencia(nombre), columnas, valores: cambios, donde: suyo(codigo) }));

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

/** Has a report's amount follow its expenses. One that can't be read leaves it as it is, and the user is told. */
export async function cambiarTotal(codigo: string, gastos: readonly Gasto[]): Promise<boolean> {
  const ilegibles = gastos.filter(({ valor }) => Number.isNaN(valor));
  if (!ilegibles.length) return cambiarRegistro(codigo, { valor: redondear(total(gastos), 2) });
  await alerta(`No se pudo leer el valor de ${codigos(ilegibles).join(', ')}. El total quedó como estaba.`);
  return true;
}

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
  if (perdidos.length) await alerta(`Ya no estaban libres, y no se agregaron: ${perdidos.join(', ')}.`);
  return quedan;
}
