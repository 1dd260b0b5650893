import { direccion } from '../platform/red.ts';
import { callada } from '../shell/company/empresa.datos.ts';
import { enOrden, entero, type Fila, filasDe, seleccion, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { entero as numero, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { GET, GET_kiv_ver } from './peticiones.ts';

const deUsuario = {
  /** Users, passwords and addresses of the second servers. */
  acceso: texto('CRM_Acceso'),
  cargo: texto('FUNCTION'),
  controles: texto('ControlesAnulacion'),
};

export type Perfil = Fila<typeof deUsuario>;

export async function perfil(): Promise<Perfil | undefined> {
  const usuario = numero(sesion.leer('id_kiv'));
  if (!usuario) return undefined;
  const filas = await leerTabla(
    deUsuario,
    sentencia`FROM SIST_Usuario_Principal WHERE CODIGO_USUARIO = ${usuario}`,
    callada,
  );
  return filas?.[0];
}

/** A connection to a second server: its address and session. */
export interface Conexion {
  ip: string;
  sesion: string;
}

export type Ingreso =
  { fallo: 'conexión' | 'credenciales' } | { sesion: string; nombres: string; empresa: string };

/** Logs in to a second server with the user and password of the KIV3 profile. */
export async function ingresar(ip: string, usuario: string, clave: string): Promise<Ingreso> {
  const respuesta = await GET_kiv_ver(direccion(ip, 'portalv2/login', { v_user: usuario, v_pass: clave }));
  const filas = filasDe(respuesta ?? '', { id: texto('id'), desc: texto('desc') }, { porLugar: true });
  const [primera, , tercera] = filas ?? [];
  if (!primera?.id) return { fallo: 'conexión' };
  if (primera.id === 'Error') return { fallo: 'credenciales' };
  return { sesion: primera.id, nombres: primera.desc, empresa: tercera?.desc ?? '' };
}

const deYek = { id: entero('ID_USUARIO') };

/** The user's id on a second server; nothing when it doesn't know the login name. */
export async function idUsuario({ ip, sesion }: Conexion, usuario: string): Promise<string | undefined> {
  const { sql } = seleccion(deYek, sentencia`FROM YEK_SIS_USUARIOS WHERE login = ${usuario}`);
  const respuesta = await GET(direccion(ip, 'wsql/', { vSesion: sesion, vSQL: sql }));
  const id = filasDe(respuesta ?? '', enOrden(deYek), { conCierre: true })?.[0]?.id;
  return id ? String(id) : undefined;
}

/** The users whose records this one may see, as a list of ids; nothing when the server doesn't say. */
export async function supervisados({ ip, sesion }: Conexion, usuario: string): Promise<string | undefined> {
  const lugar = direccion(ip, 'PortalV2/fn_User_Supervisa', { vSesion: sesion, v_user: usuario });
  const filas = filasDe((await GET(lugar)) ?? '', { ids: texto('c1') });
  return filas && (filas[0]?.ids ?? '');
}

/** Companies and branches that the user may see there, as the server wrote them; empty when it doesn't say. */
export async function empresasPermitidas({ ip, sesion }: Conexion): Promise<string> {
  const respuesta = (await GET(direccion(ip, 'portalv2/lista_emp', { vSesion: sesion }))) ?? '';
  return filasDe(respuesta, { emp: texto('emp'), suc: texto('suc') }) ? respuesta : '';
}
