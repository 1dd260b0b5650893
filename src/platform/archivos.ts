import { cajon } from './cajon.ts';
import { type Archivos, puente } from './puente.ts';

/** Keeps files in a database of the browser, which writes them whole or not at all. */
export function archivosEnBase(base: string): Omit<Archivos, 'abrir'> {
  const usar = cajon(base, 'archivos');
  return {
    escribir: async (ruta, contenido) => {
      await usar('readwrite', (archivos) => archivos.put(contenido, ruta));
    },
    leer: (ruta) => usar<Blob | undefined>('readonly', (archivos) => archivos.get(ruta)),
    listar: async (carpeta) => {
      const dentro = IDBKeyRange.bound(`${carpeta}/`, `${carpeta}/\uffff`);
      const rutas = await usar('readonly', (archivos) => archivos.getAllKeys(dentro));
      return rutas
        .map((ruta) => String(ruta).slice(carpeta.length + 1))
        .filter((resto) => !resto.includes('/'));
    },
    borrar: (ruta) => usar('readwrite', (archivos) => archivos.delete(ruta)),
  };
}

/** Kinds that a browser shows by itself. Pages and drawings aren't among them: their scripts would run as ours. */
const tiposVisibles: Record<string, string> = {
  pdf: 'application/pdf',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  gif: 'image/gif',
  webp: 'image/webp',
  txt: 'text/plain;charset=utf-8',
};

/** Shows the file in a tab of its own, or hands it over as a download when the browser can't or may not. */
function mostrar(archivo: Blob, nombre: string): void {
  const tipo = tiposVisibles[nombre.split('.').at(-1)?.toLowerCase() ?? ''];
  const direccion = URL.createObjectURL(new Blob([archivo], { type: tipo ?? 'application/octet-stream' }));
  if (!tipo || !window.open(direccion)) {
    const enlace = document.createElement('a');
    enlace.href = direccion;
    enlace.download = nombre;
    enlace.click();
  }
  setTimeout(() => URL.revokeObjectURL(direccion), 60_000);
}

function delNavegador(): Archivos {
  const archivos = archivosEnBase('archivos');
  return {
    ...archivos,
    async abrir(ruta) {
      const archivo = await archivos.leer(ruta);
      if (!archivo) throw new Error(`There is no file ${ruta}`);
      mostrar(archivo, ruta.slice(ruta.lastIndexOf('/') + 1));
      return 'abierto';
    },
  };
}

const archivos = puente?.archivos ?? delNavegador();

/**
 * Makes a file name of any text. What comes from a server or a user may hold signs that lead out of the folder or
 * that some device refuses.
 */
export function nombreSeguro(texto: string): string {
  const nombre = texto
    .replace(/[\\/:*?"<>|\p{Cc}\p{Cf}\p{Surrogate}]/gu, '-')
    .replace(/\.{2,}/g, '.')
    .replace(/^[. ]+|[. ]+$/g, '');
  return nombre || '-';
}

/** Writer and opener name a file by the same text; the folder makes it safe for both. */
export interface Carpeta {
  /** Where a file of it lies among all files of the app. */
  ruta(nombre: string): string;
  /** Writes the whole file or leaves things as they were: a reader sees the old one or the new one, never half. */
  escribir(nombre: string, contenido: Blob): Promise<void>;
  leer(nombre: string): Promise<Blob | undefined>;
  existe(nombre: string): Promise<boolean>;
  listar(): Promise<string[]>;
  borrar(nombre: string): Promise<void>;
  /** Deletes its files. Whoever asks for one meanwhile waits, so that he finds none that is about to go. */
  vaciar(): Promise<void>;
  /** Opens the file in the device's viewer, and tells when no app shows its kind. */
  abrir(nombre: string): Promise<'abierto' | 'sin-aplicacion'>;
}

/** Pages look into their folders as soon as they begin. */
async function listar(carpeta: string): Promise<string[]> {
  await puente?.listo;
  return archivos.listar(carpeta);
}

const vaciando = new Map<string, Promise<void>>();

/** A folder of the app on this device, or one inside it; it is there as soon as it holds a file. */
export function carpeta(...nombres: string[]): Carpeta {
  const raiz = nombres.map(nombreSeguro).join('/');
  const ruta = (nombre: string) => `${raiz}/${nombreSeguro(nombre)}`;
  return {
    ruta,
    escribir: async (nombre, contenido) => {
      await vaciando.get(raiz);
      await archivos.escribir(ruta(nombre), contenido);
    },
    leer: (nombre) => archivos.leer(ruta(nombre)),
    existe: async (nombre) => {
      await vaciando.get(raiz);
      return (await listar(raiz)).includes(nombreSeguro(nombre));
    },
    listar: () => listar(raiz),
    borrar: (nombre) => archivos.borrar(ruta(nombre)),
    vaciar: () => {
      const trabajo = listar(raiz)
        .then((nombres) => Promise.all(nombres.map((nombre) => archivos.borrar(ruta(nombre)))))
        .then(() => {})
        .catch((error) => console.warn('archivos:', error));
      vaciando.set(raiz, trabajo);
      return trabajo;
    },
    abrir: (nombre) => archivos.abrir(ruta(nombre)),
  };
}
