import { almacen } from './almacen.ts';
import { abrirBase, type Fila, type Sentencia } from './sqlite.ts';

/** Begins the names of these copies in the key-value store. They belong to the device, not to its session. */
export const prefijoCopias = 'sin_enviar ';

const claveDe = (archivo: string) => prefijoCopias + archivo;

/** Drops the copy of a file that is deleted on purpose. */
export const olvidarCopia = (archivo: string): void => almacen.borrar(claveDe(archivo));

/**
 * A table of work that no server has. Its rows stand in the key-value store too: a browser short of disk space deletes
 * the databases without asking, and only them.
 */
export function tablaConCopia(archivo: string, tabla: string, base = abrirBase(archivo)) {
  /** Runs statements as one transaction, and copies what the table holds then. */
  async function escribir(sentencias: Sentencia[]): Promise<Fila[][]> {
    const filas = await base.transaccion([...sentencias, `SELECT * FROM ${tabla}`]);
    const quedan = filas.pop();
    if (quedan?.length) almacen.escribir(claveDe(archivo), JSON.stringify(quedan));
    else olvidarCopia(archivo);
    return filas;
  }

  function reponer(): Sentencia[] {
    const copia: Fila[] = JSON.parse(almacen.leer(claveDe(archivo)) ?? '[]');
    return copia.map((fila) => [
      `INSERT INTO ${tabla} (${Object.keys(fila)}) VALUES (${Object.keys(fila).map(() => '?')})`,
      ...Object.values(fila),
    ]);
  }

  return {
    escribir,

    /** Makes the file's tables where they are missing, and puts back what a deleted one held. */
    async crear(sentencias: Sentencia[]): Promise<void> {
      const [habia] = await base.ejecutar('SELECT 1 FROM sqlite_master WHERE name = ?', tabla);
      await base.transaccion([...sentencias, ...(habia ? [] : reponer())]);
    },
  };
}
