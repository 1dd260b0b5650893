import { bandera, entero, type Fila, fecha, real, texto } from '../shell/filas.ts';
import { leerServicio, leerTabla } from '../shell/peticiones.ts';
import { entero as enteroSql, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

/** Month, day and year of a row. The server writes them without leading zeros. */
const dia = ['MONTH(FECHA)', "'/'", 'DAY(FECHA)', "'/'", 'YEAR(FECHA)'].reduce(
  (una, otra) => `CONCAT(${una}, ${otra})`,
);

/** What the server keeps of a device's position. */
const columnasPunto = {
  dispositivo: texto('Codigo_Dispositivo'),
  usuario: entero('Codigo_Usuario'),
  clase: texto('Codigo_Primario'),
  dia: texto(dia),
  /** Seconds after midnight. */
  hora: entero('Hora'),
  notas: texto('Observaciones'),
  relacionado: texto('Codigo_Entidad_Relacionado'),
  /** Metres a second; 0 or less is a device that stands still. */
  velocidad: real('Velocidad'),
  /** Percent, or -100 for one that is plugged in. */
  bateria: entero('Bateria'),
  orientacion: real('Orientacion'),
  cargando: bandera('EnCarga'),
  lat: real('Latitud'),
  lng: real('Longitud'),
};

export type Punto = Fila<typeof columnasPunto>;

const columnasUltimo = { ...columnasPunto, nombre: texto('Codigo_Secundario') };
const columnasUltimoEntre = {
  ...columnasPunto,
  registro: fecha('DB_NumReg'),
  nombre: texto('Codigo_Secundario'),
};

/** Where a device was last, with the name that its owner gave it. */
export type Ultimo = Fila<typeof columnasUltimo>;

/** One day, or the days from the first to the last. */
export interface Periodo {
  desde: string;
  hasta?: string;
}

const enPeriodo = ({ desde, hasta }: Periodo): Sentencia =>
  hasta === undefined ? sentencia`FECHA = ${desde}` : sentencia`FECHA >= ${desde} AND FECHA <= ${hasta}`;

const deEmpresa = (periodo: Periodo) =>
  sentencia`FROM MOVIL_Actividades WHERE Empresa = ${sesion.leer('id_emp_kiv')} AND ${enPeriodo(periodo)}`;

/** The devices that reported something. Visits are noted by hand and belong to none. */
export async function leerDispositivos(periodo: Periodo): Promise<string[] | undefined> {
  const filas = await leerTabla({ codigo: texto('DISTINCT Codigo_Dispositivo') }, deEmpresa(periodo));
  return filas?.map(({ codigo }) => codigo).filter(Boolean);
}

/** Where a device was last; an empty list when its rows are gone meanwhile. */
export function leerUltimo(dispositivo: string, periodo: Periodo): Promise<Ultimo[] | undefined> {
  const suyas = sentencia`${deEmpresa(periodo)} AND Codigo_Dispositivo = ${dispositivo}`;
  return periodo.hasta === undefined
    ? leerTabla(columnasUltimo, sentencia`${suyas} ORDER BY Hora DESC LIMIT 1`)
    : leerTabla(columnasUltimoEntre, sentencia`${suyas} ORDER BY FECHA DESC, Hora DESC LIMIT 1`);
}

/** Every position of a device's day, in no order. */
export const leerPuntos = (dispositivo: string, desde: string): Promise<Punto[] | undefined> =>
  leerTabla(columnasPunto, sentencia`${deEmpresa({ desde })} AND Codigo_Dispositivo = ${dispositivo}`);

const columnasPersona = {
  nombre: texto('FIRST_NAME'),
  apellido: texto('LAST_NAME'),
  acceso: texto('USER_NAME'),
  cargo: texto('FUNCTION'),
};

export type Persona = Fila<typeof columnasPersona>;

/** A user, in a list of one; none for a code that isn't a number or that nobody has. */
export async function leerPersona(usuario: number): Promise<Persona[] | undefined> {
  const codigo = enteroSql(usuario);
  if (!codigo) return [];
  return leerTabla(columnasPersona, sentencia`FROM SIST_Usuario_Principal WHERE CODIGO_USUARIO = ${codigo}`);
}

const columnasEquipo = { dispositivo: texto('uuid'), fabricante: texto('fabr'), modelo: texto('mode') };

export type Equipo = Fila<typeof columnasEquipo>;

/** The devices that a user has registered. */
export async function leerEquipos(usuario: number): Promise<Equipo[] | undefined> {
  return enteroSql(usuario) ? leerServicio('user_equi', { vUsr: usuario }, columnasEquipo) : [];
}
