import { recordarClave } from '../platform/credenciales.ts';
import { porId } from '../shell/fragmento.ts';
import { sesion } from '../shell/sesion.ts';

/** A row of the login's answer; what its columns mean depends on its place. */
export interface FilaLogin {
  c1: string | number;
  c2: string;
}

/** Removes the ordinary blanks of a text; servers compare codes and names without them. */
const blancos = (texto: string): string => texto.replaceAll(' ', '');

export const escrito = (id: string): string => blancos((porId(id) as HTMLInputElement).value);

/** While a login runs the next button takes the whole row and no further press. */
export function ocupado(si: boolean): void {
  porId('bsiguiente')?.classList.toggle('ocupado', si);
  (porId('batras') as HTMLElement).hidden = si;
}

export const estaOcupado = (): boolean => porId('bsiguiente')?.classList.contains('ocupado') === true;

/** Keeps who logged in, and the password when the user wants it remembered. */
export async function recordarUsuario(): Promise<void> {
  const recordar = (porId('recordarme') as HTMLInputElement).checked;
  sesion.escribir('recordarme', String(recordar));
  sesion.escribir('user_kiv', escrito('usuario'));
  // A device that can't keep it safely doesn't remember it; the login goes on.
  if (recordar) await recordarClave(sesion.leer('serial'), escrito('contra')).catch(() => {});
}

/** Shows a message in a line of the form for some seconds. */
export function mensajeBreve(id: string, texto: string, milisegundos: number): void {
  const linea = porId(id);
  if (!linea) return;
  linea.textContent = texto;
  setTimeout(() => {
    if (linea.textContent === texto) linea.textContent = '';
  }, milisegundos);
}
