import { direccion, pedir } from '../platform/red.ts';
import { enOrden, type Fila, filasDe, seleccion, texto } from './filas.ts';
import { entero, sentencia } from './sentencia.ts';
import { sesion } from './sesion.ts';

const deUsuario = {
  /** Users, passwords and addresses of the second servers. */
  acceso: texto('CRM_Acceso'),
  cargo: texto('FUNCTION'),
  controles: texto('ControlesAnulacion'),
};

export type Perfil = Fila<typeof deUsuario>;

/** Asked without the ways of other requests, which lead here themselves. */
export async function perfil(): Promise<Perfil | undefined> {
  const usuario = entero(sesion.leer('id_kiv'));
  if (!usuario) return undefined;
  const { sql } = seleccion(
    deUsuario,
    sentencia`FROM SIST_Usuario_Principal WHERE CODIGO_USUARIO = ${usuario}`,
  );
  const valores = { vSesion: sesion.leer('sesion_kiv'), vSQL: sql };
  const lugar = direccion(sesion.leer('ip_kiv'), 'kivmovil/', valores);
  const { estado, texto: respuesta } = await pedir(lugar, { limite: 30_000 }).desenlace;
  return estado === 200 ? filasDe(respuesta, enOrden(deUsuario))?.[0] : undefined;
}

/** What the user's profile says of a second server. */
export interface Acceso {
  usuario: string;
  clave: string;
  ip: string;
}

/** The two slots written in the user's profile; a slot without user, password or address isn't there. */
export function leerRanuras(acceso: string): [Acceso | undefined, Acceso | undefined] {
  const campos = acceso.split(';');
  const ranura = (desde: number): Acceso | undefined => {
    const [usuario = '', clave = '', ip = ''] = campos.slice(desde, desde + 3);
    return usuario && clave && ip && ip !== 'http://' ? { usuario, clave, ip } : undefined;
  };
  return [ranura(0), ranura(3)];
}

export type Ingreso =
  { fallo: 'conexión' | 'credenciales' } | { sesion: string; nombres: string; empresa: string };

/** Logs in to a second server with the user and password of the KIV3 profile. */
export async function ingresar({ ip, usuario, clave }: Acceso): Promise<Ingreso> {
  const lugar = direccion(ip, 'portalv2/login', { v_user: usuario, v_pass: clave });
  const respuesta = await pedir(lugar, { limite: 6000 }).desenlace;
  const filas =
    respuesta.estado === 200
      ? filasDe(respuesta.texto, { id: texto('id'), desc: texto('desc') }, { porLugar: true })
      : undefined;
  const [primera, , tercera] = filas ?? [];
  if (!primera?.id) return { fallo: 'conexión' };
  if (primera.id === 'Error') return { fallo: 'credenciales' };
  return { sesion: primera.id, nombres: primera.desc, empresa: tercera?.desc ?? '' };
}

/** Takes a new session in place of one that its server forgot. Nothing when that server doesn't let the user in. */
export async function reingresar(vieja: string): Promise<string | undefined> {
  const ranuras = ([1, 2] as const).filter((n) => sesion.leer(`sesion_yek${n}`) === vieja);
  const [primera] = ranuras;
  const acceso = primera && leerRanuras((await perfil())?.acceso ?? '')[primera - 1];
  if (!acceso || acceso.ip !== sesion.leer(`ip_yek${primera}`)) return undefined;
  const ingreso = await ingresar(acceso);
  if ('fallo' in ingreso) return undefined;
  // Who has one account there works with it in both slots. He may have logged out meanwhile.
  for (const n of ranuras)
    if (sesion.leer(`sesion_yek${n}`) === vieja) sesion.escribir(`sesion_yek${n}`, ingreso.sesion);
  return ingreso.sesion;
}
