import { execFile } from 'node:child_process';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { expect, inject, onTestFinished, test } from 'vitest';
import { buscarNavegador } from '../../scripts/navegador.mjs';
import { guionAparato } from '../../stand-ins/handheld/guion.ts';
import { usarApp } from '../../tests/app.ts';
import { elegirEmpresa, identificar } from '../../tests/entrar.ts';
import { reloj } from '../../tests/reloj.ts';

const app = usarApp();

/** Opens a page in a browser that keeps its files, as on a phone. */
async function abrirEn(perfil: string, pagina: string): Promise<Page> {
  const contexto = await chromium.launchPersistentContext(perfil, { executablePath: buscarNavegador() });
  onTestFinished(() => contexto.close());
  contexto.setDefaultTimeout(10_000);
  const servidor = { nombre_server: 'Demo', serial: 'demo', ip_kiv: app.kiv3.direccion };
  await contexto.addInitScript({ content: reloj + (await guionAparato({ edicion: 'advanced' }, servidor)) });
  const abierta = await contexto.newPage();
  await abierta.goto(`${inject('app')}/${pagina}.html`);
  return abierta;
}

/** The files of a folder that hold one of these texts. */
const archivosCon = (carpeta: string, textos: string[]): Promise<string> =>
  new Promise((listo) => {
    const patrones = textos.flatMap((texto) => ['-e', texto]);
    execFile('grep', ['-rlaiF', ...patrones, carpeta], (_, nombres, queja) => listo(nombres + queja));
  });

async function cerrarSesion(pagina: Page): Promise<void> {
  await pagina.getByRole('button', { name: 'Menú' }).click();
  await pagina.getByText('Cerrar sesión').click();
  await pagina.waitForURL(/index\.html/);
}

/** The servers whose password the device remembers. */
const recordadas = (pagina: Page) =>
  pagina.evaluate(
    () =>
      new Promise<string[]>((listo) => {
        indexedDB.open('credenciales').onsuccess = ({ target }) => {
          const { result } = target as IDBOpenDBRequest;
          const claves = result.transaction('credenciales').objectStore('credenciales').getAllKeys();
          claves.onsuccess = () => listo(claves.result.map(String).filter((una) => una !== 'llave'));
        };
      }),
  );

/** Ends the browser as a device does that needs its memory: nothing more is written. */
async function matar(pagina: Page): Promise<void> {
  const muerto = new Promise((listo) => pagina.context().once('close', listo));
  const navegador = await pagina.context().newCDPSession(pagina);
  navegador.send('Browser.crash').catch(() => {});
  await muerto;
}

test('no password or token stays on the device, and a logout holds though the app is killed at once', async () => {
  const { direccion } = app.kiv3;
  app.kiv3.ejecutar("UPDATE SRV_Accesos SET CLAVE = 'MIPROPIACLAVE' WHERE CODIGO_USUARIO = 5");
  app.kiv3.ejecutar('UPDATE SIST_Usuario_Principal SET CRM_Acceso = ? WHERE CODIGO_USUARIO = 5', [
    `tomas;laotraclave;${direccion};;;http://;`,
  ]);
  const perfil = await mkdtemp(join(tmpdir(), 'perfil-'));
  onTestFinished(() => rm(perfil, { recursive: true, force: true, maxRetries: 5 }));

  const primera = await abrirEn(perfil, 'index');
  await identificar(primera, '5', 'tomas', 'mipropiaclave', true);
  await primera.getByRole('button', { name: 'Aceptar' }).click();
  await elegirEmpresa(primera);
  await primera.context().close();

  const segunda = await abrirEn(perfil, 'inicio');
  expect(await recordadas(segunda)).toEqual(['clave:demo']);
  await cerrarSesion(segunda);
  expect(await recordadas(segunda)).toEqual([]);
  await matar(segunda);
  const tercera = await abrirEn(perfil, 'inicio');
  await tercera.waitForURL(/index\.html/);
  await tercera.context().close();
  expect(await archivosCon(perfil, ['mipropiaclave', 'laotraclave'])).toBe('');
  const cache = join(perfil, 'Default', 'Cache');
  expect(await archivosCon(cache, [...app.kiv3.sesiones.keys()])).toBe('');
});
