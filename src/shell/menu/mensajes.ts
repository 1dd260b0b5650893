import { puente } from '../../platform/puente.ts';
import { sesionPerdida } from '../caducidad.ts';
import { confirmar } from '../dialogs/dialogos.ts';
import { edicionActual } from '../ediciones.ts';
import { entero, filasDe } from '../filas.ts';
import { porId } from '../fragmento.ts';
import { paginaActual } from '../pagina.ts';
import { leerTabla, servicioKiv } from '../peticiones.ts';
import { enteros, sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';
import { pedirConSesion } from '../solicitud.ts';
import { link } from './accesos.ts';

/** How many messages of each sender aren't read yet; blank for the conversation that is open. */
const sinLeer = { remitente: entero('User'), cantidad: entero('Cant') };

let revisar = (): void => {};

/** Names what looks at the stored list after each check, whoever began it. It may change the list before it's counted. */
export function alContar(operacion: () => void): void {
  revisar = operacion;
}

/** Checks are numbered, so that a late answer never takes the place of a newer one. */
let ultima = 0;
let contada = 0;

/**
 * Counts the unread messages into the menu's badge and the app's icon, and finds out here, on every page, that
 * the server no longer knows the session.
 */
export async function mensajes(): Promise<void> {
  const esta = ++ultima;
  const { texto, estado } = await pedirConSesion(servicioKiv('cht_getsinleer'), { limite: 15_000 }).desenlace;
  const leidas = estado === 200 && !sesionPerdida(texto) && filasDe(texto, sinLeer);
  if (!leidas) return;
  const abribles = await conAcceso(leidas.flatMap(({ remitente }) => (remitente > 0 ? [remitente] : [])));
  if (esta < contada) return;
  contada = esta;
  const lista = leidas
    .filter(({ remitente }) => abribles.has(remitente))
    .map(({ remitente: User, cantidad: Cant }) => ({ User, Cant }));
  sesion.escribir('msj_sin_leer', JSON.stringify(lista));
  revisar();
  mostrarCuenta([...cuentasSinLeer().values()].reduce((suma, cantidad) => suma + cantidad, 0));
}

/** Whether each sender may still log in, as far as this page has asked. */
const accesos = new Map<number, boolean>();

/**
 * Those of the senders who may still log in. The others are in no list, and nobody could ever read away what they wrote.
 * Where the server doesn't tell, all of them count.
 */
async function conAcceso(codigos: number[]): Promise<Set<number>> {
  const nuevos = codigos.filter((uno) => !accesos.has(uno));
  const lista = enteros(nuevos.join());
  const hallados =
    lista &&
    (await leerTabla(
      { codigo: entero('CODIGO_USUARIO') },
      sentencia`FROM SIST_Usuario_Principal WHERE [REVOKE ACCESS] = FALSE AND CODIGO_USUARIO IN (${lista})`,
      { callada: true },
    ));
  if (hallados)
    for (const nuevo of nuevos)
      accesos.set(
        nuevo,
        hallados.some(({ codigo }) => codigo === nuevo),
      );
  return new Set(codigos.filter((uno) => accesos.get(uno) ?? true));
}

/** The unread messages of each sender, as the last check found them, or those that have yet to come to the device. */
export function cuentasSinLeer(
  clave: 'msj_sin_leer' | 'msj_por_traer' = 'msj_sin_leer',
): Map<number, number> {
  const lista = filasDe(sesion.leer(clave), sinLeer) ?? [];
  return new Map(lista.map(({ remitente, cantidad }) => [remitente, Math.max(cantidad || 0, 0)]));
}

/** The user has this sender's messages before his eyes. */
export function marcarLeidos(codigo: number): void {
  const lista = [...cuentasSinLeer()].map(([User, Cant]) => ({ User, Cant: User === codigo ? '' : Cant }));
  sesion.escribir('msj_sin_leer', JSON.stringify(lista));
}

const preguntarEnvio = () => confirmar('Quedaron mensajes sin enviar.', 'Enviarlos', 'Ahora no');

/**
 * Whether texts that an earlier page left are to leave now, if there are any. Their user is asked once; later each waits for
 * his word.
 */
export async function envioPedido(hay: boolean): Promise<boolean> {
  const dicho = sesion.leer('msj_por_enviar');
  sesion.escribir('msj_por_enviar', '');
  return hay && (dicho === 'enviar' || (dicho !== '' && preguntarEnvio()));
}

/** The same on every other page. They leave only from the page of the messages. */
export async function ofrecerEnvio(): Promise<void> {
  if (paginaActual === 'mensajes' || !sesion.leer('msj_por_enviar')) return;
  sesion.escribir('msj_por_enviar', '');
  if (!(await preguntarEnvio())) return;
  sesion.escribir('msj_por_enviar', 'enviar');
  link('mensajes');
}

function mostrarCuenta(total: number): void {
  const cuenta = porId('modmenu_chat_num');
  if (cuenta) {
    cuenta.textContent = String(total);
    cuenta.hidden = total === 0;
  }
  if (!edicionActual().sinInsignia) setTimeout(() => puente?.avisos?.insignia(total), 2000);
}
