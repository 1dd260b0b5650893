import { direccion } from '../platform/red.ts';
import { enOrden, entero, filasDe, seleccion, texto } from '../shell/filas.ts';
import { sentencia } from '../shell/sentencia.ts';
import { GET } from './peticiones.ts';

/** A connection to a second server: its address and session. */
export interface Conexion {
  ip: string;
  sesion: string;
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
