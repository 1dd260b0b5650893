import { alDejar } from './dejada.ts';
import type { Encargo, Respuesta } from './sqlite.obrero.ts';

export type Valor = string | number | null;
export type Fila = Record<string, Valor>;
export type Sentencia = string | [sql: string, ...valores: Valor[]];

let obrero: Worker | undefined;
/** Why the worker can't be had at all; then nothing waits for it. */
let averia: string | undefined;
let ultimo = 0;
const pendientes = new Map<number, (respuesta: Respuesta) => void>();

/** Browsers put a page out of sight to sleep, where it doesn't hear that another one asks for the files. */
const cederOculta = (): void => {
  if (document.hidden) obrero?.postMessage('ceder');
};

function encargar(encargo: Encargo['encargo']): Promise<Fila[][]> {
  if (averia) return Promise.reject(new Error(averia));
  if (!obrero) {
    obrero = new Worker(new URL('./sqlite.obrero.ts', import.meta.url), { type: 'module', name: 'sqlite' });
    // A page that was left asks in vain: another worker would take the files again.
    alDejar(() => obrero?.terminate());
    document.addEventListener('visibilitychange', cederOculta);
    obrero.onmessage = ({ data }: MessageEvent<Respuesta>) => {
      pendientes.get(data.id)?.(data);
      pendientes.delete(data.id);
    };
    obrero.onerror = ({ message }) => {
      averia = message || 'The database worker did not load';
      for (const [id, terminar] of pendientes) terminar({ id, error: averia });
      pendientes.clear();
    };
  }
  const id = ++ultimo;
  const respuesta = new Promise<Respuesta>((listo) => pendientes.set(id, listo));
  obrero.postMessage({ id, encargo } satisfies Encargo);
  cederOculta();
  return respuesta.then((r) => {
    if ('error' in r) throw new Error(r.error);
    return r.filas;
  });
}

/**
 * A local database file, created when it is first used. What is asked of it runs in the order of asking, and
 * every call is one transaction: all of it is on disk when the promise settles, or none of it.
 */
export interface Base {
  ejecutar(sql: string, ...valores: Valor[]): Promise<Fila[]>;
  transaccion(sentencias: Sentencia[]): Promise<Fila[][]>;
}

export function abrirBase(nombre: string): Base {
  const transaccion = (sentencias: Sentencia[]) => encargar({ base: nombre, sentencias });
  return {
    transaccion,
    ejecutar: async (...sentencia) => (await transaccion([sentencia]))[0] ?? [],
  };
}

/** Whether there can be databases at all. A private window may have no files. */
export async function hayDisco(): Promise<boolean> {
  try {
    await navigator.storage.getDirectory();
    return true;
  } catch {
    return false;
  }
}

export async function borrarBase(nombre: string): Promise<void> {
  await encargar({ borrar: nombre });
}
