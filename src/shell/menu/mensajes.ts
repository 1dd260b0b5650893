import { enDispositivo } from '../../platform/dispositivo.ts';
import { puente } from '../../platform/puente.ts';
import { sesionPerdida } from '../caducidad.ts';
import { edicionActual } from '../ediciones.ts';
import { entero, filasDe } from '../filas.ts';
import { porId } from '../fragmento.ts';
import { servicioKiv } from '../peticiones.ts';
import { sesion } from '../sesion.ts';
import { pedirConSesion } from '../solicitud.ts';

/** How many messages of each sender aren't read yet; blank for the conversation that is open. */
const sinLeer = { remitente: entero('User'), cantidad: entero('Cant') };

const nadaSinLeer = '[{"User":-1,"Cant":-1}]';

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
  if (estado !== 200 || sesionPerdida(texto) || !filasDe(texto, sinLeer)) return;
  if (esta < contada) return;
  contada = esta;
  sesion.escribir('msj_sin_leer', texto === nadaSinLeer ? '[]' : texto);
  revisar();
  mostrarCuenta([...cuentasSinLeer().values()].reduce((suma, cantidad) => suma + cantidad, 0));
}

/** The unread messages of each sender, as the last check found them. */
export function cuentasSinLeer(): Map<number, number> {
  const lista = filasDe(sesion.leer('msj_sin_leer'), sinLeer) ?? [];
  return new Map(lista.map(({ remitente, cantidad }) => [remitente, Math.max(cantidad || 0, 0)]));
}

/** The user has this sender's messages before his eyes. */
export function marcarLeidos(codigo: number): void {
  const lista = [...cuentasSinLeer()].map(([User, Cant]) => ({ User, Cant: User === codigo ? '' : Cant }));
  sesion.escribir('msj_sin_leer', JSON.stringify(lista));
}

function mostrarCuenta(total: number): void {
  const cuenta = porId('modmenu_chat_num');
  if (cuenta) {
    cuenta.textContent = String(total);
    cuenta.hidden = total === 0;
  }
  if (enDispositivo && !edicionActual().sinInsignia) setTimeout(() => puente?.avisos?.insignia(total), 2000);
}
