import { almacen } from './almacen.ts';
import { abrirBase, type Fila, type Sentencia } from './sqlite.ts';

/** Begins the names of these copies in the key-value store. They belong to the device, not to its session. */
export const prefijoCopias = 'sin_enviar ';

/** So much of the store may be taken for a copy. The rest is for the session and its settings. */
const disponible = 4_000_000;

const claveDe = (archivo: string) => prefijoCopias + archivo;

/** Drops the copy of a file that is deleted on purpose. */
export const olvidarCopia = (archivo: string): void => almacen.borrar(claveDe(archivo));

/**
 * Has an empty file say that it was emptied on purpose: a browser that is killed soon after finds the copy in the key-value
 * store again.
 */
export const noReponer = (archivo: string): Promise<unknown> =>
  abrirBase(archivo).ejecutar('PRAGMA user_version = 1');

/** Writes a copy in place of the one before. Without room for it there is none, which is nothing to the user. */
function copiar(archivo: string, texto: string): void {
  const clave = claveDe(archivo);
  const ocupado = almacen
    .claves()
    .filter((otra) => otra !== clave)
    .reduce((suma, otra) => suma + otra.length + (almacen.leer(otra)?.length ?? 0), 0);
  if (ocupado + clave.length + texto.length > disponible) olvidarCopia(archivo);
  else almacen.escribir(clave, texto);
}

/**
 * A table of work that no server has. Its rows stand in the key-value store too: a browser short of disk space deletes
 * the databases without asking, and only them.
 */
export function tablaConCopia(archivo: string, tabla: string, base = abrirBase(archivo)) {
  /** Runs statements as one transaction, and copies what the table holds then. */
  async function escribir(sentencias: Sentencia[]): Promise<Fila[][]> {
    const filas = await base.transaccion([...sentencias, `SELECT * FROM ${tabla}`]);
    const quedan = filas.pop();
    if (quedan?.length) copiar(archivo, JSON.stringify(quedan));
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
      const [habia] = await base.ejecutar(
        `SELECT 1 FROM sqlite_master WHERE name = ?
        UNION SELECT 1 FROM pragma_user_version WHERE user_version = 1`,
        tabla,
      );
      await base.transaccion([...sentencias, ...(habia ? [] : reponer())]);
    },
  };
}
