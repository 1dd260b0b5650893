import { cajon } from '../platform/cajon.ts';
import { detenerRastreo } from './company/seguimiento.ts';
import { cerrarSesion } from './servidores.ts';
import { haySesion } from './sesion.ts';

/**
 * The key-value store reaches the disk late, after a login by half a minute. An app that is killed soon after a logout
 * would come back with the session. So the logout is noted where it's written at once.
 */
const notas = cajon('sesion');

const anotar = (cerrada: boolean): Promise<unknown> =>
  // A full device refuses to write over a note, but still deletes it.
  notas(
    'readwrite',
    (valores): IDBRequest => (cerrada ? valores.put(true, 'cerrada') : valores.delete('cerrada')),
  ).catch((error) => console.warn('cierre:', error));

/** Logs out. When it ends, nothing brings the session back, and the device tells nobody where its user is. */
export async function salirDeSesion(): Promise<void> {
  cerrarSesion();
  await anotar(true);
  await detenerRastreo();
}

/** A session begins. */
export const anotarSesion = (): Promise<unknown> => anotar(false);

const revisada = 'cierre';

/**
 * Ends a session that came back. Only the first page of a launch has to look for one; the result tells whether there
 * was any.
 */
export async function terminarCierre(): Promise<boolean> {
  if (sessionStorage.getItem(revisada)) return false;
  sessionStorage.setItem(revisada, 'si');
  const cerrada = await notas<boolean>('readonly', (valores) => valores.get('cerrada')).catch(() => false);
  if (!cerrada || !haySesion()) return false;
  cerrarSesion();
  await detenerRastreo();
  return true;
}
