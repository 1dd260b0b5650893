import { hablar } from '../platform/voz.ts';
import { sesion } from './sesion.ts';

/** Says a short message aloud. A device that can't speak stays silent. */
export const text_voz = (texto: string): Promise<void> =>
  hablar(texto, 'es-ES', 1.4).catch((error) => console.warn('voz:', error));

/** Says how a scan went to people who look at the goods and not at the screen, unless they have switched that off. */
export const avisoVoz = (texto: string): void => {
  if (sesion.leer('msj_audio') === 'true') text_voz(texto);
};
