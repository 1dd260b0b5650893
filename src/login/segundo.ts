import { alerta } from '../shell/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { sesion } from '../shell/sesion.ts';
import type { Perfil } from './empresa.datos.ts';
import { type Conexion, empresasPermitidas, idUsuario, ingresar, supervisados } from './segundo.datos.ts';

/** Tells the login that so many of the requests it waits for have ended. */
type Informar = (cuantos?: number) => void;

interface Ranura {
  usuario: string;
  clave: string;
  ip: string;
}

/** The two slots written in the user's profile; a slot without user, password or address isn't there. */
export function leerRanuras(acceso: string): [Ranura | undefined, Ranura | undefined] {
  const campos = acceso.split(';');
  const ranura = (desde: number): Ranura | undefined => {
    const [usuario = '', clave = '', ip = ''] = campos.slice(desde, desde + 3);
    return usuario && clave && ip !== 'http://' ? { usuario, clave, ip } : undefined;
  };
  return [ranura(0), ranura(3)];
}

/**
 * Fills the two second-server slots while the user chooses a company. KIV3 servers of version 19 and later can
 * hold the CRM themselves; then both slots are the KIV3 server.
 */
export function conectarSegundoServidor({ c1, c2, c3 }: Perfil, informar: Informar): void {
  sesion.escribir('ControlesAnulacion', c3.charAt(38));
  sesion.escribir('funcion_kiv', c2);
  if (!edicionActual().segundoServidor || !(Number(sesion.leer('KIV_comp') || 0) >= 19)) {
    sesion.escribir('yek1', 'false');
    sesion.escribir('yek2', 'false');
    return informar(2);
  }
  if (['', ';;;;;;', ';;http://;;;http://;'].includes(c1)) {
    usarServidorPropio(informar);
    return;
  }
  sesion.escribir('YEK_interno', 'false');
  const [primera, segunda] = leerRanuras(c1);
  sesion.escribir('yek2', 'false');
  if (primera) conectarPrimera(primera, segunda !== undefined, informar);
  else {
    sesion.escribir('yek1', 'false');
    informar();
  }
  if (segunda) conectar(2, segunda).then(() => informar());
  else informar();
}

function usarServidorPropio(informar: Informar): void {
  const conexion = { ip: sesion.leer('ip_kiv'), sesion: sesion.leer('sesion_kiv') };
  const usuario = sesion.leer('id_kiv');
  sesion.escribir('YEK_interno', 'true');
  escribirRanura(1, conexion, usuario);
  escribirRanura(2, conexion, usuario);
  leerAlcance(conexion, usuario, informar);
}

function escribirRanura(ranura: 1 | 2, conexion: Conexion, usuario: string): void {
  sesion.escribir(`ip_yek${ranura}`, conexion.ip);
  sesion.escribir(`sesion_yek${ranura}`, conexion.sesion);
  sesion.escribir(`id_user_yek${ranura}`, usuario);
}

/** Whose records and which companies the user may see. */
function leerAlcance(conexion: Conexion, usuario: string, informar: Informar): void {
  empresasPermitidas(conexion).then((texto) => {
    sesion.escribir('lista_emp_suc_yek', texto);
    informar();
  });
  supervisados(conexion, usuario).then((ids) => {
    // Screens put the list into statements, so it holds nothing but ids and is never empty.
    if (ids !== undefined) sesion.escribir('registros_todos', /^\d+(,\d+)*$/.test(ids) ? ids : usuario);
    informar();
  });
}

async function conectarPrimera(ranura: Ranura, hayOtra: boolean, informar: Informar): Promise<void> {
  const conectada = await conectar(1, ranura);
  if (!conectada) return informar();
  if (!hayOtra) {
    sesion.escribir('yek2', 'true');
    escribirRanura(2, conectada.conexion, conectada.usuario);
  }
  leerAlcance(conectada.conexion, conectada.usuario, informar);
}

/** Logs in to one slot; the result is missing unless the user's id there is known as well. */
async function conectar(
  n: 1 | 2,
  { usuario, clave, ip }: Ranura,
): Promise<{ conexion: Conexion; usuario: string } | undefined> {
  sesion.escribir(`ip_yek${n}`, ip);
  const ingreso = await ingresar(ip, usuario, clave);
  if ('fallo' in ingreso) {
    sesion.escribir(`yek${n}`, 'false');
    alerta(
      ingreso.fallo === 'conexión'
        ? `Error al conectar con el servidor YEK${n}`
        : `Error en sincronización con el servidor YEK${n}, revise sus credenciales en su perfil de usuario de KIV3.`,
      'Aceptar',
    );
    return undefined;
  }
  sesion.escribir(`yek${n}`, 'true');
  sesion.escribir(`sesion_yek${n}`, ingreso.sesion);
  if (n === 1) {
    sesion.escribir('nombres_yek1', ingreso.nombres);
    sesion.escribir('id_emp_yek1', ingreso.empresa);
  }
  const conexion = { ip, sesion: ingreso.sesion };
  const id = await idUsuario(conexion, usuario);
  if (id === undefined) return undefined;
  sesion.escribir(`id_user_yek${n}`, id);
  return { conexion, usuario: id };
}
