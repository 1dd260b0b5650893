import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const pagina = 'documentos.muestra?de=ABA0001-01';
const abrir = () => app.abrir(pagina, { usuario: 'demo' });
/** The first of the product's documents, a PDF. */
const caja = (pagina: Page) => pagina.locator('#div501');
const boton = (pagina: Page, name: string) => caja(pagina).getByRole('button', { name });
const archivos = (pagina: Page) => pagina.evaluate(() => window.aparato.disco.todas());

test('a document is downloaded once, opened from the device and deleted there', async () => {
  const pagina = await abrir();
  await boton(pagina, 'Descargar').click();
  await boton(pagina, 'Abrir').waitFor();
  expect(await archivos(pagina)).toEqual(['inventario/demo/501.pdf']);
  const principio = await pagina.evaluate(async () => {
    const archivo = await window.aparato.disco.leer('inventario/demo/501.pdf');
    return archivo?.slice(0, 8).text();
  });
  expect(principio).toBe('%PDF-1.4');

  await pagina.reload();
  await boton(pagina, 'Abrir').click();
  await expect.poll(() => pagina.evaluate(() => window.aparato.estado.visor)).toBe('inventario/demo/501.pdf');
  await boton(pagina, 'Eliminar').click();
  await boton(pagina, 'Descargar').waitFor();
  expect(await archivos(pagina)).toEqual([]);
});

test('another server has its own document of the same number', async () => {
  const pagina = await abrir();
  await boton(pagina, 'Descargar').click();
  await boton(pagina, 'Abrir').waitFor();
  await pagina.evaluate(() => localStorage.setItem('serial', 'otro'));
  await pagina.reload();
  await boton(pagina, 'Descargar').waitFor();
});

test.each([
  ['the connection drops half way', { falla: 'a medias' }, 'No se pudo descargar'],
  ['the server refuses', { falla: 'rechazo' }, 'El servidor no entregó'],
  ['the server fails', { falla: 'error 500' }, 'El servidor no entregó'],
  ['the file is empty', { respuesta: '' }, 'El servidor no entregó'],
] as const)('when %s, the user is told and nothing stays on the device', async (_, averia, mensaje) => {
  const pagina = await abrir();
  app.kiv3.averias.push({ en: 'GAD_get', ...averia });
  await boton(pagina, 'Descargar').click();
  await pagina.getByText(`${mensaje} “Ficha técnica Arroz blanco súper extra.pdf”`).waitFor();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await boton(pagina, 'Descargar').waitFor();
  expect(await archivos(pagina)).toEqual([]);
});

test('a download goes on in a list that is drawn again, until the user stops it', async () => {
  const pagina = await abrir();
  app.kiv3.averias.push({ en: 'GAD_get', espera: 5000 });
  await boton(pagina, 'Descargar').click();
  await boton(pagina, 'Detener').waitFor();
  const anterior = await caja(pagina).elementHandle();
  await pagina.getByText('Archivos Digitales').click();
  await pagina.waitForFunction((caja) => !caja?.isConnected, anterior);
  await boton(pagina, 'Detener').click();
  await boton(pagina, 'Descargar').waitFor();
  expect(await pagina.getByRole('dialog').count()).toBe(0);
});

test('a name with any sign reaches the server whole, and capitals don’t hide the kind of file', async () => {
  const pagina = await app.abrir('documentos.muestra?de=C0002-01', { usuario: 'demo' });
  for (const nombre of ['Fachada & acceso #2.png', 'Contrato de crédito.PDF']) {
    const fila = pagina.getByRole('article').filter({ hasText: nombre });
    await fila.getByRole('button', { name: 'Descargar' }).click();
    await fila.getByRole('button', { name: 'Abrir' }).waitFor();
  }
  expect(await archivos(pagina)).toEqual(['inventario/demo/506.pdf', 'inventario/demo/507.png']);
});

test('the user is told when no app shows a kind of file', async () => {
  const pagina = await app.abrir('documentos.muestra?de=ABA0002-01', { usuario: 'demo' });
  const fila = pagina.getByRole('article').filter({ hasText: '.dwg' });
  await fila.getByRole('button', { name: 'Descargar' }).click();
  await fila.getByRole('button', { name: 'Abrir' }).click();
  await pagina.getByRole('dialog').getByText('No se encontró ningún controlador de archivos').waitFor();
});

test('a desktop browser shows a document in a tab of its own, or hands it over', async () => {
  const pagina = await abrir();
  await pagina.addInitScript(() => {
    delete window.puente;
  });
  await pagina.reload();
  const abrirDocumento = async (id: number) => {
    const botones = pagina.locator(`#div${id}`);
    await botones.getByRole('button', { name: 'Descargar' }).click();
    await botones.getByRole('button', { name: 'Abrir' }).click();
  };
  const [pestana] = await Promise.all([pagina.waitForEvent('popup'), abrirDocumento(502)]);
  expect(await pestana.evaluate(() => document.contentType)).toBe('image/png');
  const [descarga] = await Promise.all([pagina.waitForEvent('download'), abrirDocumento(503)]);
  expect(descarga.suggestedFilename()).toBe('503.xls');
});
