import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

const columna = (pagina: Page, n: number) =>
  pagina
    .locator(`.llena .fila > :nth-child(${n})`)
    .evaluateAll((celdas) => celdas.map((una) => una.textContent));

test('a table adds what it shows, sorts by its titles, and keeps whose figures these are in sight', async () => {
  const pagina = await app.abrir('rejilla.muestra?10');
  const totales = () => pagina.locator('.totales .celda').allTextContents();
  // One amount can't be read, so neither can its column's sum; no cent is lost in the other.
  expect(await totales()).toEqual(['10', '24', '', '-40,999.70']);
  const titulo = pagina.getByRole('button', { name: 'Vigente' });
  const recibida = await columna(pagina, 3);
  await titulo.click();
  expect((await columna(pagina, 3)).at(-1)).toBe('—');
  await titulo.click();
  expect((await columna(pagina, 3)).slice(0, 2)).toEqual(['—', '11,250.90']);
  await titulo.click();
  expect(await columna(pagina, 3)).toEqual(recibida);
  const nombre = pagina.locator('.llena .fila > :first-child').first();
  const antes = await nombre.boundingBox();
  await pagina.locator('.llena').evaluate((tabla) => tabla.scrollTo(300, 0));
  expect((await nombre.boundingBox())?.x).toBe(antes?.x);
});

test('a table says that columns follow until the last one is in sight', async () => {
  const pagina = await app.abrir('rejilla.muestra?10');
  const tabla = pagina.locator('.llena');
  const flecha = () => tabla.evaluate((una) => getComputedStyle(una, '::before').opacity);
  await expect.poll(flecha).toBe('1');
  await tabla.evaluate((una) => una.scrollTo(una.scrollWidth, 0));
  await expect.poll(flecha).toBe('0');
  await tabla.evaluate((una) => una.scrollTo(0, 0));
  await expect.poll(flecha).toBe('1');
  await pagina.setViewportSize({ width: 1440, height: 900 });
  await expect.poll(flecha).toBe('0');
});

test('a double tap opens a row once, one tap only on its icon, and rows without anything behind them stay', async () => {
  const pagina = await app.abrir('rejilla.muestra?10');
  const fila = (texto: string) => pagina.locator('.contenido .fila', { hasText: `${texto}Facturas` });
  expect(await pagina.locator('.grupo').allTextContents()).toEqual(['Norte (5)', 'Sur (5)']);
  await fila('Comedor escolar La Esperanza 2').tap();
  await fila('Ñandú 4').tap();
  await fila('Abarrotes Doña Lupita 1').dblclick();
  expect(await pagina.title()).toBe('Muestra');
  await fila('Ñandú 4').tap();
  await fila('Ñandú 4').tap();
  expect(await pagina.title()).toBe('1 Ñandú 4');
  await fila('Comedor escolar La Esperanza 2').getByText('Ver').tap();
  expect(await pagina.title()).toBe('2 Comedor escolar La Esperanza 2');
});

test('ten thousand rows open like a few, and the last one is there when the user gets to it', async () => {
  const pagina = await app.abrir('rejilla.muestra?10000');
  await pagina.locator('.contenido .fila').first().waitFor();
  expect(await pagina.locator('.fila').count()).toBeLessThan(300);
  await pagina.locator('.contenido').evaluate((caja) => caja.scrollTo(0, caja.scrollHeight));
  await pagina.locator('.contenido').getByText('Bar 2 10000').waitFor();
  const [medida] = await pagina.evaluate(() =>
    performance.getEntriesByName('rejillas').map((una) => una.duration),
  );
  expect(medida).toBeLessThan(1000);
});
