import { enDispositivo } from '../../platform/dispositivo.ts';
import { puente } from '../../platform/puente.ts';
import { pedir } from '../../platform/red.ts';
import { sesionPerdida } from '../caducidad.ts';
import { edicionActual } from '../ediciones.ts';
import { porId } from '../fragmento.ts';
import { servicioKiv } from '../peticiones.ts';
import { sesion } from '../sesion.ts';

export interface SinLeer {
  /** Code of the sender. */
  User: number;
  /** Messages not read yet; blank for the conversation that is open. */
  Cant: number | '';
}

const nadaSinLeer = '[{"User":-1,"Cant":-1}]';

/**
 * Counts the unread messages into the menu's badge and the app's icon, and finds out here, on every page, that
 * the server no longer knows the session. The callback may change the stored list before it is counted.
 */
export async function mensajes(alLeer?: () => void): Promise<void> {
  const { texto, estado } = await pedir(servicioKiv('cht_getsinleer')).desenlace;
  if (estado !== 200) return;
  if (sesionPerdida(texto)) return;
  sesion.escribir('msj_sin_leer', texto === nadaSinLeer ? '[]' : texto);
  alLeer?.();
  const total = contar(sesion.leer('msj_sin_leer'));
  if (total !== undefined) mostrarCuenta(Math.max(total, 0));
}

function contar(texto: string): number | undefined {
  try {
    return (JSON.parse(texto) as SinLeer[]).reduce((suma, { Cant }) => suma + Number(Cant), 0);
  } catch {
    return undefined;
  }
}

function mostrarCuenta(total: number): void {
  const cuenta = porId('modmenu_chat_num');
  if (cuenta) {
    cuenta.textContent = String(total);
    cuenta.hidden = total === 0;
  }
  if (enDispositivo && !edicionActual().sinInsignia) setTimeout(() => puente?.avisos?.insignia(total), 2000);
}
