import { cajon } from '../platform/cajon.ts';
import { direccionServidor } from './servidores.ts';
import { type ClaveSesion, sesion } from './sesion.ts';

/**
 * What a user was at when his session ended, kept for the next time that he opens the page. `claves` name what else of
 * the session it belongs to.
 */
export function borrador<T>(nombre: string, ...claves: ClaveSesion[]) {
  const valores = cajon(nombre);
  /** Servers number their users alike. */
  const dueno = () => [direccionServidor(), ...['id_kiv' as const, ...claves].map(sesion.leer)].join('/');
  return {
    async guardar(valor: T): Promise<void> {
      const clave = dueno();
      await valores('readwrite', (lugar) => lugar.put(valor, clave)).catch((error) =>
        console.warn('borrador:', error),
      );
    },

    /** Takes it out again, if there is any. */
    async tomar(): Promise<T | undefined> {
      const clave = dueno();
      try {
        const valor = await valores<T | undefined>('readonly', (lugar) => lugar.get(clave));
        if (valor) await valores('readwrite', (lugar) => lugar.delete(clave));
        return valor;
      } catch {
        return undefined;
      }
    },
  };
}
