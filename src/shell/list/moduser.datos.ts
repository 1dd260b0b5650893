import { bandera, entero, type Fila, texto } from '../filas.ts';
import { leerServicio, leerTabla } from '../peticiones.ts';
import { entero as codigoEntero, type Sentencia, sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';

/** A user in a list. Pages may draw rows of their own that hold more. */
export interface Usuario {
  codigo: number;
  nombre: string;
  apellido: string;
  /** Login name. */
  acceso?: string;
  /** Job title, or what a connected user does. */
  cargo: string;
  revocado?: boolean;
  /** Comes by itself, and nobody waits for it. */
  conexion?: Promise<Conexion | null | undefined>;
  /** A device that he uses; this one's row stands out. */
  dispositivo?: string;
}

/** Finds a user by the whole code, or by a part of his name. */
export function coincide({ codigo, nombre, apellido, acceso = '' }: Usuario, texto: string): boolean {
  const buscado = texto.toUpperCase();
  return (
    String(codigo) === buscado ||
    [`${nombre} ${apellido}`, acceso].some((valor) => valor.toUpperCase().includes(buscado))
  );
}

export interface Conexion {
  codigo: number;
  nombre: string;
  fecha: string;
  hora: string;
  proceso: string;
  /** Said below his name in the list of connected users. */
  detalle: string;
  /** Has the app. */
  movil: boolean;
  conectado: boolean;
}

const columnasConexion = {
  codigo: entero('c1'),
  nombre: texto('c2'),
  fecha: texto('c3'),
  hora: texto('c4'),
  proceso: texto('c5'),
  detalle: texto('c6'),
  /** A digit for the app, and one for the connection. */
  senales: texto('c7'),
};

async function conexiones(callada = true): Promise<Conexion[] | undefined> {
  const filas = await leerServicio('WS_Users_Conec', {}, columnasConexion, { callada });
  return filas?.map(({ senales, ...fila }) => ({
    ...fila,
    nombre: fila.nombre.trim(),
    movil: senales[0] === '1',
    conectado: senales[1] === '1',
  }));
}

export async function usuariosConectados(): Promise<Usuario[] | undefined> {
  return (await conexiones(false))?.map((conexion) => ({
    codigo: conexion.codigo,
    nombre: conexion.nombre,
    apellido: '',
    cargo: conexion.detalle,
    conexion: Promise.resolve(conexion),
  }));
}

/** When a user was connected last: `null` for one who never was, nothing while the server doesn't say. */
export async function conexionDe(codigo: number): Promise<Conexion | null | undefined> {
  const filas = await conexiones();
  return filas && (filas.find((una) => una.codigo === codigo) ?? null);
}

const columnasUsuario = {
  codigo: entero('CODIGO_USUARIO'),
  nombre: texto('FIRST_NAME'),
  apellido: texto('LAST_NAME'),
  acceso: texto('USER_NAME'),
  cargo: texto('FUNCTION'),
  revocado: bandera('[REVOKE ACCESS]'),
};

/** The condition of the users who may log in. */
export const activos = sentencia`WHERE [REVOKE ACCESS] = FALSE`;

/** The users that a condition selects. */
export async function usuarios(condicion: Sentencia): Promise<Usuario[] | undefined> {
  const conectados = conexiones().then((filas) => new Map(filas?.map((una) => [una.codigo, una])));
  const filas = await leerTabla(
    columnasUsuario,
    sentencia`FROM SIST_Usuario_Principal ${condicion} ORDER BY 1 ASC`,
  );
  return filas?.map((fila) => ({
    ...fila,
    nombre: fila.nombre.trim(),
    conexion: conectados.then((todos) => todos.get(fila.codigo)),
  }));
}

/** How many the server has, those without access too. */
export async function cuantosUsuarios(): Promise<number | undefined> {
  const filas = await leerTabla({ todos: entero('COUNT(*)') }, sentencia`FROM SIST_Usuario_Principal`);
  const todos = filas?.[0]?.todos;
  return Number.isNaN(todos) ? undefined : todos;
}

const columnasDetalle = {
  codigo: entero('SIST_Usuario_Principal.CODIGO_USUARIO'),
  acceso: texto('SIST_Usuario_Principal.USER_NAME'),
  nombre: texto('SIST_Usuario_Principal.FIRST_NAME'),
  apellido: texto('SIST_Usuario_Principal.LAST_NAME'),
  cargo: texto('SIST_Usuario_Principal.FUNCTION'),
  departamento: texto('RSRV_Departments.DEP_NAME_LANG2'),
  empresa: texto('SIST_Parametros_Empresa.[CORPORATION NAM]'),
  revocado: bandera('[REVOKE ACCESS]'),
};

export type DetalleUsuario = Fila<typeof columnasDetalle>;

/** A user of this branch, in a list of one; none for a user of another branch or without a department. */
export async function fichaUsuario(codigo: number | string): Promise<DetalleUsuario[] | undefined> {
  const usuario = codigoEntero(codigo);
  if (!usuario) return [];
  return leerTabla(
    columnasDetalle,
    sentencia`FROM SIST_Usuario_Principal, SIST_Parametros_Empresa, RSRV_Departments
      WHERE RSRV_Departments.DEP_CODE = SIST_Usuario_Principal.StartUpDept
      AND SIST_Usuario_Principal.CODIGO_USUARIO = ${usuario}
      AND SIST_Usuario_Principal.ORIGIN = ${sesion.leer('id_suc_kiv')}
      AND SIST_Parametros_Empresa.CORP = ${sesion.leer('id_emp_kiv')} LIMIT 1`,
  );
}
