import { mkdtemp, readdir, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { buscarNavegador } from '../scripts/navegador.mjs';
import type { Pagina } from '../src/pages.ts';
import { compilar } from '../stand-ins/construir.ts';
import { servirApp } from '../stand-ins/estatico.ts';
import { guionAparato, programaAparato } from '../stand-ins/handheld/guion.ts';
import { iniciarKiv3 } from '../stand-ins/kiv3/servidor.ts';
import { iniciarMapas } from '../stand-ins/maps/servidor.ts';
import { documentos, paginasDePlantilla } from '../vite.config.ts';
import { entrar } from './entrar.ts';
import { reloj } from './reloj.ts';

/**
 * Pages that only the tests have, to try a piece that no screen shows yet or to bring it into every state:
 * `src/shell/dialogs/dialogos.muestra.ts` starts the page `dialogos.muestra`.
 */
async function muestras(): Promise<Record<string, Pagina>> {
  const modulos = await readdir('src', { recursive: true });
  return Object.fromEntries(
    modulos
      .filter((modulo) => modulo.endsWith('.muestra.ts'))
      .map((modulo) => [basename(modulo, '.ts'), { titulo: 'Muestra', seccion: 0, modulo }]),
  );
}

/** Logs the demo's first user in, as he does it himself, so that not every file of tests has to. */
async function ingresar(navegador: string, app: string) {
  const [kiv3, cliente] = await Promise.all([iniciarKiv3(), chromium.connect(navegador)]);
  const { direccion, sesiones } = kiv3;
  const contexto = await cliente.newContext({ locale: 'es-EC' });
  const servidor = { nombre_server: 'Demo', serial: 'demo', ip_kiv: direccion };
  await contexto.addInitScript({ content: reloj + (await guionAparato({}, servidor)) });
  const pagina = await contexto.newPage();
  await pagina.goto(`${app}/index.html`);
  await entrar(pagina);
  const ingreso = {
    direccion,
    estado: await pagina.evaluate(() => ({ ...localStorage })),
    sesiones: [...sesiones],
  };
  await cliente.close();
  await kiv3.cerrar();
  return ingreso;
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
  const navegador = await chromium.launchServer({
    executablePath: buscarNavegador(),
    // Browsers with a window do so: frames that belong to no page have connections of their own.
    args: ['--enable-features=PartitionConnectionsByNetworkIsolationKey'],
  });
  proyecto.provide('app', app.direccion);
  proyecto.provide('navegador', navegador.wsEndpoint());
  proyecto.provide('ingreso', await ingresar(navegador.wsEndpoint(), app.direccion));
  proyecto.provide('aparato', await programaAparato());
  return async () => {
    await navegador.close();
    await app.cerrar();
    await mapas.cerrar();
    await rm(carpeta, { recursive: true, force: true });
  };
}
