import type { Archivos } from '../../src/platform/puente.ts';

const nombreBase = 'aparato';
const cajon = 'archivos';

function abrirBase(): Promise<IDBDatabase> {
  return new Promise((listo, fallo) => {
    const peticion = indexedDB.open(nombreBase, 1);
    peticion.onupgradeneeded = () => peticion.result.createObjectStore(cajon);
    peticion.onsuccess = () => listo(peticion.result);
    peticion.onerror = () => fallo(peticion.error);
  });
}

/** Runs one step on the stored files; what it wrote is on disk when the promise settles. */
async function usar<T>(
  modo: IDBTransactionMode,
  paso: (archivos: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const base = await abrirBase();
  try {
    return await new Promise((listo, fallo) => {
      const transaccion = base.transaction(cajon, modo);
      const peticion = paso(transaccion.objectStore(cajon));
      transaccion.oncomplete = () => listo(peticion.result);
      transaccion.onabort = () => fallo(transaccion.error);
    });
  } finally {
    base.close();
  }
}

const dentroDe = (carpeta: string) => IDBKeyRange.bound(`${carpeta}/`, `${carpeta}/\uffff`);

/** The device's disk, apart from the stores that the app uses and clears. */
export const disco = {
  escribir: async (ruta, contenido) => {
    await usar('readwrite', (archivos) => archivos.put(contenido, ruta));
  },
  leer: (ruta) => usar<Blob | undefined>('readonly', (archivos) => archivos.get(ruta)),
  listar: async (carpeta) => {
    const rutas = await usar('readonly', (archivos) => archivos.getAllKeys(dentroDe(carpeta)));
    return rutas.map((ruta) => String(ruta).slice(carpeta.length + 1));
  },
  borrar: (ruta) => usar('readwrite', (archivos) => archivos.delete(ruta)),
  todas: async () => (await usar('readonly', (archivos) => archivos.getAllKeys())).map(String),
  vaciar: () => usar('readwrite', (archivos) => archivos.clear()),
} satisfies Omit<Archivos, 'abrir'> & { todas(): Promise<string[]>; vaciar(): Promise<void> };
