import type { Vigente } from '../shell/apertura.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { type ClaveSesion, sesion } from '../shell/sesion.ts';
import type { Perfil } from './empresa.datos.ts';
import { leerRanuras, type Ranura } from './login.reglas.ts';
import { type Conexion, empresasPermitidas, idUsuario, ingresar, supervisados } from './segundo.datos.ts';

/** The login that asked. The user can go back and another one log in while answers are still on their way. */
export interface Ingresando {
  vigente: Vigente;
  /** Writes a key of the session, unless it belongs to another user by now. */
  escribir(clave: ClaveSesion, texto: string): void;
  /** Tells that so many of the requests that the login waits for have ended. */
  informar(cuantos?: number): void;
}

/**
 * Fills the two second-server slots while the user chooses a company. KIV3 servers of version 19 and later can
 * hold the CRM themselves; then both slots are the KIV3 server.
 */
export function conectarSegundoServidor({ c1, c2, c3 }: Perfil, login: Ingresando): void {
  login.escribir('ControlesAnulacion', c3.charAt(38));
  login.escribir('funcion_kiv', c2);
  if (!edicionActual().segundoServidor || !(Number(sesion.leer('KIV_comp') || 0) >= 19)) {
    login.escribir('yek1', 'false');
    login.escribir('yek2', 'false');
    return login.informar(2);
  }
  if (['', ';;;;;;', ';;http://;;;http://;'].includes(c1)) {
    usarServidorPropio(login);
    return;
  }
  login.escribir('YEK_interno', 'false');
  const [primera, segunda] = leerRanuras(c1);
  login.escribir('yek2', 'false');
  if (primera) conectarPrimera(primera, segunda !== undefined, login);
  else {
    login.escribir('yek1', 'false');
    login.informar();
  }
  if (segunda) conectar(login, 2, segunda).then(() => login.informar());
  else login.informar();
}

function usarServidorPropio(login: Ingresando): void {
  const conexion = { ip: sesion.leer('ip_kiv'), sesion: sesion.leer('sesion_kiv') };
  const usuario = sesion.leer('id_kiv');
  login.escribir('YEK_interno', 'true');
  escribirRanura(login, 1, conexion, usuario);
  escribirRanura(login, 2, conexion, usuario);
  leerAlcance(conexion, usuario, login);
}

function escribirRanura(login: Ingresando, ranura: 1 | 2, conexion: Conexion, usuario: string): void {
  login.escribir(`ip_yek${ranura}`, conexion.ip);
  login.escribir(`sesion_yek${ranura}`, conexion.sesion);
  login.escribir(`id_user_yek${ranura}`, usuario);
}

/** Whose records and which companies the user may see. */
function leerAlcance(conexion: Conexion, usuario: string, login: Ingresando): void {
  empresasPermitidas(conexion).then((texto) => {
    login.escribir('lista_emp_suc_yek', texto);
    login.informar();
  });
  supervisados(conexion, usuario).then((ids) => {
    // Screens put the list into statements, so it holds nothing but ids and is never empty.
    if (ids !== undefined) login.escribir('registros_todos', /^\d+(,\d+)*$/.test(ids) ? ids : usuario);
    login.informar();
  });
}

async function conectarPrimera(ranura: Ranura, hayOtra: boolean, login: Ingresando): Promise<void> {
  const conectada = await conectar(login, 1, ranura);
  if (!conectada) return login.informar();
  if (!hayOtra) {
    login.escribir('yek2', 'true');
    escribirRanura(login, 2, conectada.conexion, conectada.usuario);
  }
  leerAlcance(conectada.conexion, conectada.usuario, login);
}

/** Logs in to one slot; the result is missing unless the user's id there is known as well. */
async function conectar(
  login: Ingresando,
  n: 1 | 2,
  { usuario, clave, ip }: Ranura,
): Promise<{ conexion: Conexion; usuario: string } | undefined> {
  login.escribir(`ip_yek${n}`, ip);
  const ingreso = await ingresar(ip, usuario, clave);
  if ('fallo' in ingreso) {
    login.escribir(`yek${n}`, 'false');
    if (!login.vigente()) return undefined;
    alerta(
      ingreso.fallo === 'conexión'
        ? `Error al conectar con el servidor YEK${n}`
        : `Error en sincronización con el servidor YEK${n}, revise sus credenciales en su perfil de usuario de KIV3.`,
      'Aceptar',
    );
    return undefined;
  }
  login.escribir(`yek${n}`, 'true');
  login.escribir(`sesion_yek${n}`, ingreso.sesion);
  if (n === 1) {
    login.escribir('nombres_yek1', ingreso.nombres);
    login.escribir('id_emp_yek1', ingreso.empresa);
  }
  const conexion = { ip, sesion: ingreso.sesion };
  const id = await idUsuario(conexion, usuario);
  if (id === undefined) return undefined;
  login.escribir(`id_user_yek${n}`, id);
  return { conexion, usuario: id };
}
