import { bandera, entero, type Fila, fecha, texto } from '../filas.ts';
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
  /** Has the app. */
  movil?: boolean;
  conectado?: boolean;
  /** A device that he uses; this one's row stands out. */
  dispositivo?: string;
}

/** Finds a user by the whole code, or by a part of a name. */
export function coincide({ codigo, nombre, apellido, acceso = '' }: Usuario, texto: string): boolean {
  const buscado = texto.toUpperCase();
  return (
    String(codigo) === buscado ||
    [nombre, apellido, acceso].some((valor) => valor.toUpperCase().includes(buscado))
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
  movil: boolean;
  conectado: boolean;
}

const columnasConexion = {
  codigo: entero('c1'),
  nombre: texto('c2'),
  fecha: fecha('c3'),
  hora: texto('c4'),
  proceso: texto('c5'),
  detalle: texto('c6'),
  /** A digit for the app, and one for the connection. */
  senales: texto('c7'),
};

async function conexiones(): Promise<Conexion[] | undefined> {
  const filas = await leerServicio('WS_Users_Conec', {}, columnasConexion);
  return filas?.map(({ senales, ...fila }) => ({
    ...fila,
    nombre: fila.nombre.trim(),
    movil: senales[0] === '1',
    conectado: senales[1] === '1',
  }));
}

export async function usuariosConectados(): Promise<Usuario[] | undefined> {
  return (await conexiones())?.map(({ codigo, nombre, detalle, movil, conectado }) => ({
    codigo,
    nombre,
    apellido: '',
    cargo: detalle,
    movil,
    conectado,
  }));
}

const columnasUsuario = {
  codigo: entero('CODIGO_USUARIO'),
  nombre: texto('FIRST_NAME'),
  apellido: texto('LAST_NAME'),
  acceso: texto('USER_NAME'),
  cargo: texto('FUNCTION'),
  revocado: bandera('[REVOKE ACCESS]'),
};

const sinBlancos = <U extends Usuario>(fila: U): U => ({ ...fila, nombre: fila.nombre.trim() });

/** The condition of the users who may log in. */
export const activos = sentencia`WHERE [REVOKE ACCESS] = FALSE`;

/** The users that a condition selects, with the signs of those who are connected. */
export async function usuarios(condicion: Sentencia): Promise<Usuario[] | undefined> {
  const filas = await leerTabla(
    columnasUsuario,
    sentencia`FROM SIST_Usuario_Principal ${condicion} ORDER BY 1 ASC`,
  );
  const conectados = filas && (await conexiones());
  if (!conectados) return undefined;
  const porCodigo = new Map(conectados.map((conexion) => [conexion.codigo, conexion]));
  return filas.map((fila) => {
    const { movil, conectado } = porCodigo.get(fila.codigo) ?? {};
    return sinBlancos({ ...fila, movil, conectado });
  });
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

export interface Detalle {
  /** Missing for a user of another branch or without a department. */
  usuario: DetalleUsuario | undefined;
  conexion: Conexion | undefined;
}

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

export async function detalleUsuario(codigo: number): Promise<Detalle | undefined> {
  const conectados = await conexiones();
  const filas = conectados && (await fichaUsuario(codigo));
  return filas && { usuario: filas[0], conexion: conectados.find((una) => una.codigo === codigo) };
}
