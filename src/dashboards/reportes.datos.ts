import {
  type Columnas,
  enOrden,
  entero,
  type Fila,
  fecha,
  filasDe,
  real,
  seleccion,
  texto,
} from '../shell/filas.ts';
import { pedirDatos, servicioKiv } from '../shell/peticiones.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';

/**
 * Reports that the KIV3 server prepares and keeps as JSON. Each function gives what it has for the session's company, an
 * empty list when it has none, and nothing when it couldn't be read: the screen says so where the figures would stand.
 */
function pedirReporte<T>(
  consulta: Sentencia,
  leer: (texto: string) => T | undefined,
): Promise<T | undefined> {
  const lugar = servicioKiv('pages/clientes/', { vSQL: consulta.sql });
  return pedirDatos(lugar, leer, { callada: true, limite: 30_000 });
}

const masReciente = new Sentencia('ORDER BY Fecha_Creacion DESC LIMIT 1');

const delCodigo = (codigo: string, cual: Sentencia): Sentencia =>
  sentencia`FROM RSRV_Reportes_Impresion WHERE codigo = ${codigo} AND CORP = ${sesion.leer('id_emp_kiv')} ${cual}`;

/** The answer is the stored text itself, and an empty one where nothing is stored. */
const leerGuardado = <C extends Columnas>(
  guardado: 'Json_Datos' | 'Json_Chart' | 'Json_Etiquetas',
  codigo: string,
  columnas: C,
  cual = masReciente,
): Promise<Fila<C>[] | undefined> =>
  pedirReporte(
    sentencia`SELECT ${new Sentencia(guardado)} ${delCodigo(codigo, cual)} INTO :atGen1`,
    (respuesta) => (respuesta.trim() ? filasDe(respuesta, columnas) : []),
  );

export const reporte_datos = <C extends Columnas>(
  codigo: string,
  columnas: C,
): Promise<Fila<C>[] | undefined> => leerGuardado('Json_Datos', codigo, columnas);

const punto = { etiqueta: texto('c1'), valor: real('c3') };
export type Punto = Fila<typeof punto>;

export const reporte_grafico = (codigo: string): Promise<Punto[] | undefined> =>
  leerGuardado('Json_Chart', codigo, punto);

/** The titles of the columns, in their order. */
export const reporte_etiquetas = async (codigo: string): Promise<string[] | undefined> =>
  (await leerGuardado('Json_Etiquetas', codigo, { titulo: texto('c1') }))?.map(({ titulo }) => titulo);

const entrada = { codigo: texto('cod_rep'), titulo: texto('titu1') };
export type Entrada = Fila<typeof entrada>;

/** The reports that the company wants on its executive panel. */
export const reportesDelPanel = (): Promise<Entrada[] | undefined> =>
  leerGuardado('Json_Datos', 'CFG_PANEL_EJEC', entrada, new Sentencia(''));

// Texts come after the date: a first one that begins with "Error:" would be taken for a refusal.
const sello = { fecha: fecha('Fecha_Creacion'), error: texto('Error_Desc'), hora: entero('Hora_Creacion') };
export type Sello = Fila<typeof sello>;

/** When the report was prepared, and whether something went wrong in it. */
export const reporte_estado = (codigo: string): Promise<Sello[] | undefined> =>
  pedirReporte(seleccion(sello, delCodigo(codigo, masReciente)), (respuesta) =>
    filasDe(respuesta, enOrden(sello)),
  );

export const fechaActualizacion = ({ fecha, hora }: Sello): string =>
  `Fecha actualización: ${fecha} ${Number.isNaN(hora) ? '' : tiempo.hora(hora)}`;

/** What is said of a report: its age, or the server's own words when it couldn't prepare it well. */
export const texto_actualizacion = (uno: Sello): string =>
  uno.error === 'OK' ? fechaActualizacion(uno) : uno.error;
