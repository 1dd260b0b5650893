/**
 * A drawer of the browser's own database: values of any kind by their key. A step that changes it is on disk when
 * its promise settles, or it changed nothing.
 */
export function cajon(base: string, nombre = base) {
  const abrir = (): Promise<IDBDatabase> =>
    new Promise((listo, fallo) => {
      const peticion = indexedDB.open(base, 1);
      peticion.onupgradeneeded = () => peticion.result.createObjectStore(nombre);
      peticion.onsuccess = () => listo(peticion.result);
      peticion.onerror = () => fallo(peticion.error);
    });

  return async <T>(
    modo: 'readonly' | 'readwrite',
    paso: (valores: IDBObjectStore) => IDBRequest<T>,
  ): Promise<T> => {
    const abierta = await abrir();
    try {
      return await new Promise((listo, fallo) => {
        const transaccion = abierta.transaction(nombre, modo, { durability: 'strict' });
        const peticion = paso(transaccion.objectStore(nombre));
        transaccion.oncomplete = () => listo(peticion.result);
        transaccion.onabort = () => fallo(transaccion.error);
      });
    } finally {
      abierta.close();
    }
  };
}
