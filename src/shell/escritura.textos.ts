import { sinPalabras } from './escritura.reglas.ts';
import type { Escritura } from './escritura.ts';

/** What its user calls a write; a removal goes without a name. */
type Dicha = Pick<Escritura, 'nombre' | 'hace' | 'unaVez'>;

const nombreDe = ({ nombre = 'el cambio' }: Dicha) => nombre;
const hecho = (una: Dicha) => (una.hace === 'eliminar' ? 'lo eliminó' : `guardó ${nombreDe(una)}`);

export const noGuardo = (una: Dicha): string =>
  `El servidor no ${hecho(una)}. Inténtalo de nuevo en un momento.`;

/** The same with the server's own words, where it has any. */
export const conNombre = (una: Dicha, motivo: string): string =>
  noGuardo(una) + (motivo === sinPalabras ? '' : `\n${motivo}`);

export const sinSaber = (una: Dicha): string => `No se pudo comprobar si el servidor ${hecho(una)}.
Vuelve a intentarlo cuando haya conexión: antes se comprobará si ya está.`;

export const aunNo = (una: Dicha): string =>
  una.hace === 'eliminar'
    ? `No llegó respuesta del servidor, y hasta ahora no lo eliminó.
Puedes eliminarlo otra vez.`
    : `No llegó respuesta del servidor, y hasta ahora no tiene ${nombreDe(una)}.
Puedes intentarlo otra vez: antes se comprobará si ya está.`;

/** Nobody can look for it but its user; a second time may change nothing more. */
export const sinBuscar = (una: Dicha): string =>
  una.unaVez
    ? `No llegó respuesta del servidor y puede que ya tenga ${nombreDe(una)}. Búscalo en el KIV3 antes de repetirlo.`
    : `No llegó respuesta del servidor. Guarda otra vez para que tenga ${nombreDe(una)}.`;

export const enDuda = ({ nombre }: Dicha): string =>
  `La última vez no llegó respuesta, y puede que el servidor ya ${nombre ? `tenga ${nombre}` : 'lo tenga'}. Búscalo en el KIV3 antes de enviarlo otra vez.`;

export const sinLoUltimo = `El servidor sí guardó lo que enviaste antes, como estaba entonces. Lo que cambiaste después no está.
Si lo guardas ahora, será otro registro.`;

export const yaHayUno = 'El servidor ya tiene uno igual, que enviaste antes. ¿Quieres guardar otro?';
