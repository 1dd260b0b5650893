import { cajon } from '../platform/cajon.ts';
import { detenerRastreo } from './company/seguimiento.ts';
import { huella } from './escritura.reglas.ts';
import { cerrarSesion } from './servidores.ts';
import { haySesion, sesion } from './sesion.ts';

/**
 * The key-value store reaches the disk late, after a login by half a minute. A browser that is killed soon after would come
 * back with the session before: that of another user, or in a company that the server has left. So the session that runs is
 * noted where it's written at once.
 */
const notas = cajon('sesion');

/** Tells a session from others, without its token. */
const propia = (): string =>
  huella((['sesion_kiv', 'id_emp_kiv', 'id_suc_kiv'] as const).map(sesion.leer).join('/'));

const anotar = (cual: string): Promise<unknown> =>
  notas('readwrite', (valores) => valores.put(cual, 'corre'))
    // A full device refuses to write over a note, but still deletes it. Without one the session counts.
    .catch(() => notas('readwrite', (valores) => valores.delete('corre')))
    .catch((error) => console.warn('cierre:', error));

/** From now on this session runs, and no other. */
export const anotarSesion = (): Promise<unknown> => anotar(propia());

/** Until the next one is noted, no session runs. */
export const anotarSinSesion = (): Promise<unknown> => anotar('');

/** Logs out. When it ends, nothing brings the session back, and the device tells nobody where its user is. */
export async function salirDeSesion(): Promise<void> {
  cerrarSesion();
  await anotarSinSesion();
  await detenerRastreo();
}

const revisada = 'cierre';

/**
 * Ends a session that came back. Only the first page of a launch has to look for one; the result tells whether there
 * was any.
 */
export async function terminarCierre(): Promise<boolean> {
  if (sessionStorage.getItem(revisada)) return false;
  sessionStorage.setItem(revisada, 'si');
  // Another window may be logging in, or moving to another company.
  if (!haySesion()) return false;
  const corre = await notas<string | undefined>('readonly', (valores) => valores.get('corre')).catch(
    () => undefined,
  );
  if (corre === undefined || !haySesion() || corre === propia()) return false;
  cerrarSesion();
  await detenerRastreo();
  return true;
}
