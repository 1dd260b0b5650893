import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { build } from 'vite';
import type { TestProject } from 'vitest/node';
import { buscarNavegador } from '../scripts/navegador.mjs';
import { servirApp } from '../stand-ins/estatico.ts';

/** Builds the app as users get it, into a folder of its own, and starts one browser for all screens' tests. */
export default async function preparar(proyecto: TestProject) {
  const carpeta = await mkdtemp(join(tmpdir(), 'app-'));
  await build({ logLevel: 'warn', build: { outDir: carpeta, emptyOutDir: true } });
  const app = await servirApp({ carpeta });
  const navegador = await chromium.launchServer({ executablePath: buscarNavegador() });
  proyecto.provide('app', app.direccion);
  proyecto.provide('navegador', navegador.wsEndpoint());
  return async () => {
    await navegador.close();
    await app.cerrar();
    await rm(carpeta, { recursive: true, force: true });
  };
}
