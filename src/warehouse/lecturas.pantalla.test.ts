import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { escanear, tocar } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();

async function abrir(direccion: string, documento: string): Promise<Page> {
  const pagina = await app.abrir(direccion, {
    usuario: 'demo',
    ancho: 360,
    alto: 640,
    aparato: { forma: 'terminal' },
  });
  await pagina.locator('.ficha', { hasText: documento }).tap();
  return pagina;
}

const caja = (serie: string, unidades = 1) => `011750123400001421${serie}\x1d37${unidades}`;
const sinRed = (pagina: Page) => pagina.evaluate(() => dispatchEvent(new Event('offline')));

test('boxes that are read behind a question or without a network count, also when the app ends there', async () => {
  let pagina = await abrir('recep_merca', '5202');
  await pagina.tap('#modcont1');
  const recibidas = () => pagina.locator('.cuentas button b').first().textContent();
  await sinRed(pagina);
  await escanear(pagina, caja('A'), caja('B'));
  await pagina.getByText('Revisa tu conexión').waitFor();
  expect(await recibidas()).toBe('2');
  await tocar(pagina, 'Omitir');
  await tocar(pagina, 'Volver');
  await pagina.getByText('¿Está seguro?').waitFor();
  await escanear(pagina, caja('C'));
  await pagina.getByText('esperan tu respuesta: 1').waitFor();
  expect(await recibidas()).toBe('2');
  pagina = await reabrir(pagina);
  await expect.poll(recibidas).toBe('3');
  // Whoever leaves hears what he has read meanwhile.
  await tocar(pagina, 'Volver');
  await escanear(pagina, caja('D'));
  await tocar(pagina, 'OK');
  await pagina.getByText(/Códigos leídos que no se contaron:\s+011750123400001421D/).waitFor();
});

test('each box that does not count is told, with its reason, in one notice that takes in the next ones', async () => {
  const pagina = await abrir('recep_merca', '5202');
  await pagina.locator('#pn_almacen').waitFor();
  await escanear(pagina, '7501234000017', ...['A', 'B', 'C'].map((serie) => caja(serie, 9999)));
  await escanear(pagina, '7501234000024');
  await expect
    .poll(() => pagina.locator('.aviso p').allTextContents())
    .toEqual([
      'Este código no es de una caja:\n7501234000017\n7501234000024',
      expect.stringMatching(/^Debe digitar una cantidad menor .*\nArroz .* \(3 veces\)$/),
    ]);
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await pagina.locator('#modprep_pedidos').waitFor();
});

test('serials that are read before their list has come are found after the app was ended', async () => {
  let pagina = await abrir('conteo_fisico?_Conteo', '7101');
  await retener(pagina, /CF_EnvioDetProducto/);
  await pagina.locator('.cuentas button').first().tap();
  await escanear(pagina, 'LIM0001-001', 'LIM0001-002');
  pagina = await reabrir(pagina);
  await pagina.getByText('Total Contador: 2').waitFor();
});
