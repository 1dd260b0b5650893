import sqlite3InitModule, { type Database, type SAHPoolUtil } from '@sqlite.org/sqlite-wasm';
import type { Fila, Sentencia } from './sqlite.ts';

export interface Encargo {
  id: number;
  encargo: { base: string; sentencias: Sentencia[] } | { borrar: string };
}
export type Respuesta = { id: number; filas: Fila[][] } | { id: number; error: string };

/**
 * Only one page at a time can hold the files. This worker takes them when it has work and keeps them until
 * another page asks, because giving them up after every statement would cost each one some 50 ms.
 */
const turno = 'bases-locales';
const canal = new BroadcastChannel(turno);
const bases = new Map<string, Database>();
let archivos: SAHPoolUtil | undefined;
let soltarTurno: (() => void) | undefined;
let otraEspera = false;
let cola: Promise<unknown> = Promise.resolve();

self.onmessage = ({ data }: MessageEvent<Encargo | 'ceder'>) =>
  data === 'ceder' ? cederPronto() : enCola(() => atender(data));
canal.onmessage = cederPronto;

function cederPronto() {
  otraEspera = true;
  enCola(() => {});
}

/** Everything runs one after the other, and between two steps the files go to a page that waits for them. */
function enCola(paso: () => Promise<void> | void) {
  cola = cola.then(paso).then(ceder);
}

async function atender({ id, encargo }: Encargo) {
  let respuesta: Respuesta;
  try {
    const poseidos = await tomar();
    respuesta = {
      id,
      filas: 'borrar' in encargo ? borrar(poseidos, encargo.borrar) : correr(poseidos, encargo),
    };
  } catch (error) {
    respuesta = { id, error: String(error) };
  }
  self.postMessage(respuesta);
}

async function tomar(): Promise<SAHPoolUtil> {
  if (!soltarTurno) {
    canal.postMessage('ceder');
    await new Promise<void>((tomado) => {
      navigator.locks.request(turno, () => {
        tomado();
        return new Promise<void>((soltar) => {
          soltarTurno = soltar;
        });
      });
    });
  }
  // A page that was just left can hold its files some milliseconds longer than its lock.
  for (let intento = 1; ; intento++) {
    try {
      archivos = archivos ? await archivos.unpauseVfs() : await instalar();
      return archivos;
    } catch (error) {
      if (intento === 40) throw error;
      await new Promise((seguir) => setTimeout(seguir, 25));
    }
  }
}

let motor: ReturnType<typeof sqlite3InitModule> | undefined;

/** Databases and their journals, all together. */
const capacidad = 24;

async function instalar() {
  motor ??= sqlite3InitModule();
  const opciones = {
    initialCapacity: capacidad,
    // Without this a failed start would wipe the files that another page still holds.
    preserveOnInitFailure: true,
    forceReinitIfPreviouslyFailed: true,
  };
  const poseidos = await (await motor).installOpfsSAHPoolVfs(opciones);
  // A page that was left while it made the first files made only some, and the last databases would never open.
  await poseidos.reserveMinimumCapacity(capacidad);
  return poseidos;
}

function ceder() {
  if (!otraEspera || !soltarTurno) return;
  for (const base of bases.values()) base.close();
  bases.clear();
  archivos?.pauseVfs();
  otraEspera = false;
  soltarTurno();
  soltarTurno = undefined;
}

function correr(
  poseidos: SAHPoolUtil,
  { base: nombre, sentencias }: { base: string; sentencias: Sentencia[] },
) {
  const abierta = bases.get(nombre);
  const base = abierta ?? new poseidos.OpfsSAHPoolDb(`/${nombre}`);
  bases.set(nombre, base);
  // The number of a card would stay in the file otherwise, long after its row.
  if (!abierta) base.exec('PRAGMA secure_delete = ON');
  return base.transaction(() =>
    sentencias.map((sentencia) => {
      const [sql, ...valores] = typeof sentencia === 'string' ? [sentencia] : sentencia;
      return base.exec({
        sql,
        ...(valores.length && { bind: valores }),
        rowMode: 'object',
        returnValue: 'resultRows',
      }) as Fila[];
    }),
  );
}

function borrar(poseidos: SAHPoolUtil, nombre: string): Fila[][] {
  bases.get(nombre)?.close();
  bases.delete(nombre);
  poseidos.unlink(`/${nombre}`);
  return [];
}
