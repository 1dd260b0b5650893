import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { tocar } from '../../../tests/manos.ts';
import { retener } from '../../../tests/retener.ts';

const app = usarApp();
const abrir = () => app.abrir('modmapa.muestra', { usuario: 'demo' });
const globo = (pagina: Page) => pagina.locator('.leaflet-popup');

test('an address reaches the service whole and is marked, with the place of the device', async () => {
  const pagina = await abrir();
  await tocar(pagina, 'Dirección');
  await globo(pagina).getByText('Calle Mina #5 & 7, León, Guanajuato, México').waitFor();
  expect(await pagina.textContent('#modmapa_titulo')).toBe('Cliente');
  expect(await pagina.locator('#ruta').isVisible()).toBe(true);
  await pagina.getByRole('img', { name: 'Tu posición' }).waitFor({ state: 'attached' });
  const calles = pagina.locator('.leaflet-tile[src*="/16/"]');
  await calles.first().waitFor({ state: 'attached' });
  await tocar(pagina, 'Cerrar');
  await globo(pagina).waitFor({ state: 'detached' });
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Desconocida');
  await pagina.getByText('No ha sido posible geolocalizar la dirección: ZERO_RESULTS').waitFor();
  await tocar(pagina, 'Ok');
  // The streets of the place before would pass for those of this one.
  expect(await calles.count()).toBe(0);
  expect(await pagina.locator('#ruta').isVisible()).toBe(false);
});

test('a recorded position shows under its own address, or alone where the map knows none', async () => {
  const pagina = await abrir();
  const celda = pagina.locator('#pd_geo');
  expect(await celda.textContent()).toBe('Sin Geolocalización');

  // The first answer comes last, when another document is already open.
  const soltar = await retener(pagina, /latlng=20/);
  await tocar(pagina, 'Guadalajara');
  await tocar(pagina, 'León');
  await expect.poll(() => celda.textContent()).toMatch(/[a-z] \d+\s*$/);
  const calle = (await celda.innerText()).trim();
  await soltar();
  expect((await celda.innerText()).trim()).toBe(calle);
  await celda.getByRole('button').click();
  await globo(pagina).getByText(`${calle}, León`).waitFor();
  await globo(pagina).getByText('17/05/2024').waitFor();
  await tocar(pagina, 'Volver');

  await tocar(pagina, 'Océano');
  await tocar(pagina, '0, 0');
  await globo(pagina).getByText('0,0').waitFor();
});
