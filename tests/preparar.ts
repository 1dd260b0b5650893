import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { buscarNavegador } from '../scripts/navegador.mjs';
import type { Pagina } from '../src/pages.ts';
import { compilar } from '../stand-ins/construir.ts';
import { servirApp } from '../stand-ins/estatico.ts';
import { iniciarMapas } from '../stand-ins/maps/servidor.ts';
import { documentos, paginasDePlantilla } from '../vite.config.ts';

/**
 * Pages that only the tests have, to try a piece that no screen shows yet or to bring it into every state:
 * `src/shell/dialogs/calendario.muestra.ts` starts the page `calendario.muestra`.
 */
async function muestras(): Promise<Record<string, Pagina>> {
  const modulos = await readdir('src', { recursive: true });
  return Object.fromEntries(
    modulos
      .filter((modulo) => modulo.endsWith('.muestra.ts'))
      .map((modulo) => [basename(modulo, '.ts'), { titulo: 'Muestra', seccion: 0, modulo }]),
  );
}

/**
 * Builds the app as users get it, and beside it the pages of the tests, into a folder of its own, and starts one
 * browser for all screens' tests.
 */
export default async function preparar(proyecto: TestProject) {
  const carpeta = await mkdtemp(join(tmpdir(), 'app-'));
  const paginas = await muestras();
  const mapas = await iniciarMapas();
  Object.assign(process.env, mapas.ajustes);
  await compilar({
    plugins: [paginasDePlantilla(paginas)],
    build: { outDir: carpeta, emptyOutDir: true, rolldownOptions: { input: documentos(paginas) } },
  });
  const app = await servirApp({ carpeta });
  const navegador = await chromium.launchServer({ executablePath: buscarNavegador() });
  proyecto.provide('app', app.direccion);
  proyecto.provide('navegador', navegador.wsEndpoint());
  return async () => {
    await navegador.close();
    await app.cerrar();
    await mapas.cerrar();
    await rm(carpeta, { recursive: true, force: true });
  };
}
