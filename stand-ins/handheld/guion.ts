import { fileURLToPath } from 'node:url';
import type { Rolldown } from 'vite';
import type { Opciones } from './aparato.ts';
import type { ServidorConocido } from './instalar.ts';

/** Loaded where it is needed: it takes longer than most of what uses the device. */
const construccion = () => import('../construir.ts');

async function empaquetar(): Promise<string> {
  const { compilar } = await construccion();
  const resultado = (await compilar({
    configFile: false,
    build: {
      write: false,
      lib: {
        entry: fileURLToPath(new URL('./instalar.ts', import.meta.url)),
        formats: ['iife'],
        name: 'handheld',
      },
      // The edition table comes without the device layer that stands beside it.
      rolldownOptions: { treeshake: { moduleSideEffects: false } },
    },
  })) as Rolldown.RolldownOutput[];
  return resultado[0]?.output[0].code ?? '';
}

let empaquetado: Promise<string> | undefined;

/** The code of the device, which is the same whatever it begins with. */
export function programaAparato(): Promise<string> {
  empaquetado ??= empaquetar();
  return empaquetado;
}

/** The device as one script, to run in every page before the page's own code. */
export async function guionAparato(
  opciones: Partial<Opciones> = {},
  servidor?: ServidorConocido,
  programa: string | Promise<string> = programaAparato(),
): Promise<string> {
  return `(() => {${await programa}\nhandheld.instalar(${JSON.stringify(opciones)}, ${JSON.stringify(servidor)})})()`;
}

/**
 * The page that shows the device, with the app in the folder `app` beside it. `ajustes` are addresses of outside services,
 * by the names of their settings.
 */
export async function construirMarco(carpeta: string, ajustes: Record<string, string> = {}): Promise<void> {
  Object.assign(process.env, ajustes);
  const { compilar } = await construccion();
  await compilar({
    configFile: false,
    root: fileURLToPath(new URL('./marco', import.meta.url)),
    base: './',
    // What draws labels is large, and loaded with the first one.
    build: { outDir: carpeta, emptyOutDir: true, chunkSizeWarningLimit: 10_000 },
  });
}
