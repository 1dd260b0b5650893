import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium, type FrameLocator, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, inject, test } from 'vitest';
import { cerrar } from '../../tests/app.ts';
import { type ServidorLocal, servirApp } from '../estatico.ts';
import { iniciarKiv3 } from '../kiv3/servidor.ts';
import { construirMarco, guionAparato } from './guion.ts';

let carpeta: string;
let servidor: ServidorLocal;
let navegador: Browser;
let contexto: BrowserContext;
let pagina: Page;
let app: FrameLocator;

/** An app of two pages that writes down what the device tells it. */
const documento = (titulo: string) => `<!doctype html>
<h1>${titulo}</h1><a href="dos.html">Seguir</a><output></output>
<script>
  const anotar = (texto) => document.querySelector('output').append(texto + '. ');
  puente.ventana.ocultarPresentacion();
  puente.eventos.addEventListener('reanudar', () => anotar('De vuelta'));
  puente.avisos.registrar({ token() {}, error() {}, mensaje: ({ tocado }) => anotar(tocado ? 'Tocado' : 'Llegó') });
  anotar(puente.aplicacion.paquete + (puente.dispositivo.tableta ? ' en tableta' : ''));
</script>`;

beforeAll(async () => {
  carpeta = await mkdtemp(join(tmpdir(), 'marco-'));
  await construirMarco(carpeta);
  await mkdir(join(carpeta, 'app'));
  await writeFile(join(carpeta, 'app', 'index.html'), documento('Uno'));
  await writeFile(join(carpeta, 'app', 'dos.html'), documento('Dos'));
  servidor = await servirApp({ carpeta, inyectar: await guionAparato() });
  navegador = await chromium.connect(inject('navegador'));
});

afterAll(async () => {
  await navegador.close();
  await servidor.cerrar();
  await rm(carpeta, { recursive: true });
});

beforeEach(async () => {
  contexto = await navegador.newContext();
  pagina = await contexto.newPage();
  pagina.setDefaultTimeout(20_000);
  await pagina.goto(servidor.direccion);
  app = pagina.frameLocator('iframe[title=Aplicación]');
});

afterEach(() => cerrar(contexto));

const boton = (name: string | RegExp) =>
  pagina.getByRole('button', { name, exact: typeof name === 'string' });

test('the back button leads through the app and then out of it, and its icon brings it back', async () => {
  await app.getByRole('link', { name: 'Seguir' }).click();
  await app.getByRole('heading', { name: 'Dos' }).waitFor();
  await boton('Atrás').click();
  await app.getByRole('heading', { name: 'Uno' }).waitFor();
  await pagina.evaluate(() => window.aparato.cambiar({ insignia: 3 }));
  await boton('Atrás').click();
  await boton(/^3 KIV3 Móvil/).click();
  await app.getByText('De vuelta').waitFor();
});

test('a notice arrives over the app, and a tap on it reaches the page', async () => {
  await boton('Mensaje nuevo').click();
  await app.getByText('Llegó').waitFor();
  await boton(/Tienes un mensaje nuevo/).click();
  await app.getByText('Tocado').waitFor();
});

test('the chosen device is the one that the app finds itself on, also after the page is opened again', async () => {
  await pagina.getByLabel('Edición').selectOption('store2');
  await boton('Tableta').click();
  await app.getByText('com.kiv3.aliado.store en tableta').waitFor();
  await pagina.reload();
  await app.getByText('com.kiv3.aliado.store en tableta').waitFor();
  expect(await pagina.getByLabel('Edición').inputValue()).toBe('store2');
});

test('what another user writes reaches the app as a push message', async () => {
  const kiv3 = await iniciarKiv3();
  try {
    kiv3.sesiones.set('s1', { usuario: 1, empresa: '01', sucursal: '001' });
    await pagina.evaluate((direccion) => {
      localStorage.setItem('ip_kiv', direccion);
      localStorage.setItem('sesion_kiv', 's1');
    }, kiv3.direccion);
    await expect.poll(() => kiv3.peticiones.length).toBeGreaterThan(0);
    kiv3.ejecutar(`INSERT INTO SRV_Mensajes (DE, PARA, TEXTO) VALUES (4, 2, 'Para otro'), (4, 1, 'Hola')`);
    await boton(/mensaje nuevo/).waitFor();
    expect(await app.locator('output').textContent()).toMatch(/Llegó\. $/);
  } finally {
    await kiv3.cerrar();
  }
});
