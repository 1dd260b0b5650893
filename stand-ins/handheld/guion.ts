import { fileURLToPath } from 'node:url';
import { build, type Rolldown } from 'vite';
import type { Opciones } from './aparato.ts';
import type { ServidorConocido } from './instalar.ts';

let programa: Promise<string> | undefined;

async function compilar(): Promise<string> {
  const resultado = (await build({
    configFile: false,
    logLevel: 'warn',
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

/** The device as one script, to run in every page before the page's own code. */
export async function guionAparato(
  opciones: Partial<Opciones> = {},
  servidor?: ServidorConocido,
): Promise<string> {
  programa ??= compilar();
  return `(() => {${await programa}\nhandheld.instalar(${JSON.stringify(opciones)}, ${JSON.stringify(servidor)})})()`;
}
