import type { Vigente } from '../shell/apertura.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { sesion, type ValoresSesion } from '../shell/sesion.ts';
import { type Acceso, ingresar, leerRanuras, type Perfil } from '../shell/yek.ingreso.ts';
import { type Conexion, empresasPermitidas, idUsuario, supervisados } from './segundo.datos.ts';

/** The login that asked. The user can go back and another one log in while answers are still on their way. */
interface Ingresando {
  vigente: Vigente;
  /** Writes into the session, unless it belongs to another user by now. */
  escribir(valores: ValoresSesion): void;
}

interface Login extends Ingresando {
  /** Tells that a request that the user waits for has ended. */
  informar(): void;
}

/**
 * Fills the two second-server slots while the user chooses a company. KIV3 servers of version 19 and later can hold
 * the CRM themselves; then both slots are the KIV3 server. `bastante` settles when two requests have ended, for which
 * the choice waits, and `todo` when all have.
 */
export function conectarSegundoServidor(
  perfil: Perfil,
  login: Ingresando,
): { bastante: Promise<void>; todo: Promise<void> } {
  let informes = 0;
  let seguir = () => {};
  const dos = new Promise<void>((listo) => {
    seguir = listo;
  });
  const todo = conectarRanuras(perfil, {
    ...login,
    informar: () => ++informes === 2 && seguir(),
  });
  return { bastante: Promise.race([dos, todo]), todo };
}

async function conectarRanuras({ acceso, cargo, controles }: Perfil, login: Login): Promise<void> {
  login.escribir({ ControlesAnulacion: controles.charAt(38), funcion_kiv: cargo });
  if (!edicionActual().segundoServidor || !(Number(sesion.leer('KIV_comp')) >= 19))
    return login.escribir({ yek1: 'false', yek2: 'false' });
  if (['', ';;;;;;', ';;http://;;;http://;'].includes(acceso)) return usarServidorPropio(login);
  const [primera, segunda] = leerRanuras(acceso);
  login.escribir({ YEK_interno: 'false', yek2: 'false', yek1: primera ? undefined : 'false' });
  await Promise.all([
    primera ? conectarPrimera(primera, segunda !== undefined, login) : login.informar(),
    segunda ? conectar(login, 2, segunda).then(login.informar) : login.informar(),
  ]);
}

function usarServidorPropio(login: Login): Promise<void> {
  const conexion = { ip: sesion.leer('ip_kiv'), sesion: sesion.leer('sesion_kiv') };
  const usuario = sesion.leer('id_kiv');
  login.escribir({ YEK_interno: 'true', ...ranura(1, conexion, usuario), ...ranura(2, conexion, usuario) });
  return leerAlcance(conexion, usuario, login);
}

const ranura = (n: 1 | 2, conexion: Conexion, usuario: string): ValoresSesion => ({
  [`ip_yek${n}`]: conexion.ip,
  [`sesion_yek${n}`]: conexion.sesion,
  [`id_user_yek${n}`]: usuario,
});

/**
 * Whose records and which companies the user may see. Screens put the list of users into statements, so it holds
 * nothing but ids, and at least the user's own.
 */
async function leerAlcance(conexion: Conexion, usuario: string, login: Login): Promise<void> {
  if (!sesion.leer('registros_todos')) login.escribir({ registros_todos: usuario });
  const empresas = empresasPermitidas(conexion).then((texto) => {
    login.escribir({ lista_emp_suc_yek: texto });
    login.informar();
  });
  const usuarios = supervisados(conexion, usuario).then((ids) => {
    const esLista = /^\s*\d+(\s*,\s*\d+)*\s*$/.test(ids ?? '');
    if (ids !== undefined) login.escribir({ registros_todos: esLista ? ids.replace(/\s/g, '') : usuario });
    login.informar();
  });
  await Promise.all([empresas, usuarios]);
}

async function conectarPrimera(una: Acceso, hayOtra: boolean, login: Login): Promise<void> {
  const conectada = await conectar(login, 1, una);
  if (!conectada) return login.informar();
  const { conexion, usuario } = conectada;
  if (!hayOtra) login.escribir({ yek2: 'true', ...ranura(2, conexion, usuario) });
  await leerAlcance(conexion, usuario, login);
}

/** Logs in to one slot; the result is missing unless the user's id there is known as well. */
async function conectar(
  login: Login,
  n: 1 | 2,
  acceso: Acceso,
): Promise<{ conexion: Conexion; usuario: string } | undefined> {
  const { usuario, ip } = acceso;
  login.escribir({ [`ip_yek${n}`]: ip });
  const ingreso = await ingresar(acceso);
  if ('fallo' in ingreso) {
    login.escribir({ [`yek${n}`]: 'false' });
    if (!login.vigente()) return undefined;
    alerta(
      ingreso.fallo === 'conexión'
        ? `Error al conectar con el servidor YEK${n}`
        : `Error en sincronización con el servidor YEK${n}, revise sus credenciales en su perfil de usuario de KIV3.`,
      'Aceptar',
    );
    return undefined;
  }
  login.escribir({ [`yek${n}`]: 'true', [`sesion_yek${n}`]: ingreso.sesion });
  if (n === 1) login.escribir({ nombres_yek1: ingreso.nombres, id_emp_yek1: ingreso.empresa });
  const conexion = { ip, sesion: ingreso.sesion };
  const id = await idUsuario(conexion, usuario);
  if (id === undefined) return undefined;
  login.escribir({ [`id_user_yek${n}`]: id });
  return { conexion, usuario: id };
}
