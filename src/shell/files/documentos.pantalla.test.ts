import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { boton, tocar } from '../../../tests/manos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const recibo = 'Recibo de luz marzo.pdf';
const archivos = (pagina: Page) => pagina.evaluate(() => window.aparato.disco.todas());
const visor = (pagina: Page) => pagina.evaluate(() => window.aparato.estado.visor);

async function ver(pagina: Page, nombre = recibo): Promise<void> {
  await tocar(pagina, 'Listar todos');
  await pagina.locator('.ficha', { hasText: nombre }).tap();
}

async function abrir(nombre?: string): Promise<Page> {
  const pagina = await app.abrir('List_Documentos?MIS_ARCHIVOS', { usuario: 'demo' });
  await ver(pagina, nombre);
  return pagina;
}

test('a document is downloaded once, opened from the device and deleted there', async () => {
  // Neither capitals nor signs that turn the name hide the kind of file, and no app on the device shows this one.
  app.kiv3.ejecutar(`UPDATE SRV_Documentos SET NOMBRE = 'Pla\u202eno.DWG' WHERE NOMBRE = 'credencial.png'`);
  const pagina = await abrir('Plano.DWG');
  await tocar(pagina, 'Descargar');
  await tocar(pagina, 'Abrir');
  await pagina.getByRole('dialog').getByText('No se encontró ningún controlador de archivos').waitFor();
  await tocar(pagina, 'OK');
  await tocar(pagina, 'Eliminar');
  await tocar(pagina, 'Volver');

  await ver(pagina);
  await tocar(pagina, 'Descargar');
  await boton(pagina, 'Abrir').waitFor();
  const [ruta = '', otra] = await archivos(pagina);
  expect(otra).toBeUndefined();
  expect(ruta).toMatch(/^digitales\/demo\/\d+\.pdf$/);
  expect(
    await pagina.evaluate(async (una) => (await window.aparato.disco.leer(una))?.slice(0, 8).text(), ruta),
  ).toBe('%PDF-1.4');

  // Another server has its own document of the same number.
  for (const [servidor, hay] of [
    ['otro', 'Descargar'],
    ['demo', 'Abrir'],
  ] as const) {
    await pagina.evaluate((serial) => localStorage.setItem('serial', serial), servidor);
    await pagina.reload();
    await ver(pagina);
    await boton(pagina, hay).waitFor();
  }
  await tocar(pagina, 'Abrir');
  await expect.poll(() => visor(pagina)).toBe(ruta);
  await tocar(pagina, 'Eliminar');
  await boton(pagina, 'Descargar').waitFor();
  expect(await archivos(pagina)).toEqual([]);
});

test('when a download fails, the user is told and nothing stays on the device', async () => {
  const pagina = await abrir();
  for (const [averia, mensaje] of [
    [{ falla: 'a medias' }, 'No se pudo descargar'],
    [{ falla: 'rechazo' }, 'El servidor no entregó'],
    [{ falla: 'error 500' }, 'El servidor no entregó'],
    [{ respuesta: '' }, 'El servidor no entregó'],
  ] as const) {
    app.kiv3.averias.push({ en: 'GAD_get', ...averia, veces: 1 });
    await tocar(pagina, 'Descargar');
    await pagina.getByText(`${mensaje} “${recibo}”`).waitFor();
    await tocar(pagina, 'Ok');
    await boton(pagina, 'Descargar').waitFor();
    expect(await archivos(pagina)).toEqual([]);
  }
});

test('a download goes on while the user looks elsewhere, until he stops it', async () => {
  const pagina = await abrir();
  app.kiv3.averias.push({ en: 'GAD_get', falla: 'silencio' });
  await tocar(pagina, 'Descargar');
  await boton(pagina, 'Detener').waitFor();
  await tocar(pagina, 'Volver');
  await pagina.locator('.ficha', { hasText: recibo }).tap();
  await tocar(pagina, 'Detener');
  await boton(pagina, 'Descargar').waitFor();
  expect(await pagina.getByRole('dialog').count()).toBe(0);
});

test('a desktop browser shows a document in a tab of its own, or hands it over', async () => {
  app.kiv3.ejecutar(`UPDATE SRV_Documentos SET NOMBRE = 'credencial.png' WHERE NOMBRE LIKE 'Pla%.DWG'`);
  app.kiv3.ejecutar(`UPDATE SRV_Documentos SET NOMBRE = 'Gastos.xls' WHERE NOMBRE = '${recibo}'`);
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  await pagina.addInitScript(() => {
    delete window.puente;
  });
  await pagina.goto(pagina.url().replace('inicio.html', 'List_Documentos.html?MIS_ARCHIVOS'));
  await ver(pagina, 'credencial.png');
  await tocar(pagina, 'Descargar');
  const [pestana] = await Promise.all([pagina.waitForEvent('popup'), tocar(pagina, 'Abrir')]);
  expect(await pestana.evaluate(() => document.contentType)).toBe('image/png');
  await tocar(pagina, 'Volver');
  await ver(pagina, 'Gastos.xls');
  await tocar(pagina, 'Descargar');
  const [descarga] = await Promise.all([pagina.waitForEvent('download'), tocar(pagina, 'Abrir')]);
  expect(descarga.suggestedFilename()).toMatch(/^\d+\.xls$/);
});
