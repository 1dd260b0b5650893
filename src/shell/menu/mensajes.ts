import { enDispositivo } from '../../platform/dispositivo.ts';
import { puente } from '../../platform/puente.ts';
import { pedir } from '../../platform/red.ts';
import { sesionPerdida } from '../caducidad.ts';
import { edicionActual } from '../ediciones.ts';
import { entero, filasDe } from '../filas.ts';
import { porId } from '../fragmento.ts';
import { servicioKiv } from '../peticiones.ts';
import { sesion } from '../sesion.ts';

/** How many messages of each sender aren't read yet; blank for the conversation that is open. */
const sinLeer = { remitente: entero('User'), cantidad: entero('Cant') };

const nadaSinLeer = '[{"User":-1,"Cant":-1}]';

/**
 * Counts the unread messages into the menu's badge and the app's icon, and finds out here, on every page, that
 * the server no longer knows the session. The callback may change the stored list before it is counted.
 */
export async function mensajes(alLeer?: () => void): Promise<void> {
  const { texto, estado } = await pedir(servicioKiv('cht_getsinleer')).desenlace;
  if (estado !== 200 || sesionPerdida(texto) || !filasDe(texto, sinLeer)) return;
  sesion.escribir('msj_sin_leer', texto === nadaSinLeer ? '[]' : texto);
  alLeer?.();
  const lista = filasDe(sesion.leer('msj_sin_leer'), sinLeer) ?? [];
  mostrarCuenta(lista.reduce((suma, { cantidad }) => suma + Math.max(cantidad || 0, 0), 0));
}

function mostrarCuenta(total: number): void {
  const cuenta = porId('modmenu_chat_num');
  if (cuenta) {
    cuenta.textContent = String(total);
    cuenta.hidden = total === 0;
  }
  if (enDispositivo && !edicionActual().sinInsignia) setTimeout(() => puente?.avisos?.insignia(total), 2000);
}
