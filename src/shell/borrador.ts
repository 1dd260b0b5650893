import { cajon } from '../platform/cajon.ts';
import { conEspera } from './espera.ts';
import { direccionServidor } from './servidores.ts';
import { type ClaveSesion, sesion } from './sesion.ts';
import type { Vista } from './vista.ts';

/**
 * What a user was at when he was interrupted, kept for the next time that he opens the page. `claves` name what else of
 * the session it belongs to.
 */
export function borrador<T extends object>(nombre: string, ...claves: ClaveSesion[]) {
  const valores = cajon(nombre);
  /** Servers number their users alike. */
  const dueno = () => [direccionServidor(), ...['id_kiv' as const, ...claves].map(sesion.leer)].join('/');

  const leer = (clave: string): Promise<T | undefined> =>
    valores<T | undefined>('readonly', (lugar) => lugar.get(clave)).catch(() => undefined);

  async function escribir(clave: string, valor?: T): Promise<void> {
    await valores(
      'readwrite',
      (lugar): IDBRequest => (valor ? lugar.put(valor, clave) : lugar.delete(clave)),
    ).catch((error) => console.warn('borrador:', error));
  }

  return {
    guardar: (valor: T): Promise<void> => escribir(dueno(), valor),

    /** Takes it out again, if there is any. */
    async tomar(): Promise<T | undefined> {
      const clave = dueno();
      const valor = await leer(clave);
      if (valor) await escribir(clave);
      return valor;
    },

    /**
     * Keeps what a view is open with, change by change, until the view is closed: a device ends the app without a word,
     * above all while its camera is open.
     */
    mantener(vista: Vista<T>) {
      let cambiado = false;
      let escritura: Promise<void> | undefined;

      async function seguir(clave: string): Promise<void> {
        while (cambiado) {
          // All that one tap changes goes together.
          await Promise.resolve();
          cambiado = false;
          await escribir(clave, vista.actual()?.estado);
        }
        escritura = undefined;
      }

      /** Waits until the last change is on disk. */
      const alDia = async (): Promise<void> => escritura;

      return {
        alDia,

        /**
         * Begins to keep it. The result is what was open when the app or the session ended. While another window of the
         * same user keeps his work, there is none, and this one keeps nothing.
         */
        retomar: (): Promise<T | undefined> =>
          // What the user opened meanwhile would take its place.
          conEspera(async () => {
            const clave = dueno();
            if (!(await reservar(`${nombre}/${clave}`))) return undefined;
            const antes = await leer(clave);
            vista.alCambiar(() => {
              cambiado = true;
              escritura ??= seguir(clave);
            });
            return antes;
          }),

        /** Closes the view for good: its user gave it up, or the server has what was in it. */
        async soltar(): Promise<true> {
          vista.cerrar();
          await alDia();
          return true;
        },
      };
    },
  };
}

/** Takes a name for this page until it's left. False when another page has it for longer than some moments. */
const tomarNombre = (nombre: string): Promise<boolean> =>
  new Promise((listo) => {
    const tener = () => {
      listo(true);
      return new Promise(() => {});
    };
    navigator.locks.request(nombre, { signal: AbortSignal.timeout(400) }, tener).catch(() => listo(false));
  });

/**
 * The same for a page that has just begun. The one before it may hold the name a little longer, and one that is busy
 * hears that it has the name only when the time is over.
 */
async function reservar(nombre: string): Promise<boolean> {
  // An address without https has no locks. There each window takes itself for the only one.
  if (!('locks' in navigator)) return true;
  for (let intento = 0; intento < 3; intento++) if (await tomarNombre(nombre)) return true;
  return false;
}
