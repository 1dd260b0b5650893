import { direccion } from '../platform/red.ts';
import { leerFilas } from '../shell/peticiones.ts';
import { sentencia } from '../shell/sentencia.ts';
import { GET, GET_kiv_ver } from './peticiones.ts';

/** A connection to a second server: its address and session. */
export interface Conexion {
  ip: string;
  sesion: string;
}

export type Ingreso =
  { fallo: 'conexión' | 'credenciales' } | { sesion: string; nombres: string; empresa: string };

/** Logs in to a second server with the user and password of the KIV3 profile. */
export async function ingresar(ip: string, usuario: string, clave: string): Promise<Ingreso> {
  const texto = await GET_kiv_ver(direccion(ip, 'portalv2/login', { v_user: usuario, v_pass: clave }));
  const filas = texto === undefined ? undefined : leerFilas<{ id: string; desc: string }>(texto);
  const [primera, , tercera] = filas ?? [];
  if (!primera?.id) return { fallo: 'conexión' };
  if (primera.id === 'Error') return { fallo: 'credenciales' };
  return { sesion: primera.id, nombres: primera.desc ?? '', empresa: tercera?.desc ?? '' };
}

/** The user's id on a second server; nothing when it doesn't know the login name. */
export async function idUsuario({ ip, sesion }: Conexion, usuario: string): Promise<string | undefined> {
  const consulta = sentencia`SELECT ID_USUARIO FROM YEK_SIS_USUARIOS WHERE login = ${usuario} INTO :alGen1`;
  const texto = await GET(direccion(ip, 'wsql/', { vSesion: sesion, vSQL: consulta.sql }));
  const id = leerFilas<{ c1?: number }>(texto ?? '')?.[0]?.c1;
  return id === undefined ? undefined : String(id);
}

/** The users whose records this one may see, as a list of ids; nothing when the server doesn't say. */
export async function supervisados({ ip, sesion }: Conexion, usuario: string): Promise<string | undefined> {
  const texto = await GET(direccion(ip, 'PortalV2/fn_User_Supervisa', { vSesion: sesion, v_user: usuario }));
  const filas = leerFilas<{ c1?: string }>(texto ?? '');
  return filas && String(filas[0]?.c1 ?? '');
}

/** Companies and branches that the user may see there, as the server wrote them; empty when it doesn't say. */
export async function empresasPermitidas({ ip, sesion }: Conexion): Promise<string> {
  const texto = await GET(direccion(ip, 'portalv2/lista_emp', { vSesion: sesion }));
  return texto !== undefined && leerFilas(texto) ? texto : '';
}
