import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { escanear, tocar } from '../../tests/manos.ts';
import { teclear } from '../../tests/pedidos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const abrir = () =>
  app.abrir('conteo_fisico?_Conteo', {
    usuario: 'demo',
    ancho: 360,
    alto: 640,
    aparato: { forma: 'terminal' },
  });
const elegir = (pagina: Page, documento: string) =>
  pagina.locator('#modconteo_conteos .ficha', { hasText: documento }).tap();
const contar = (pagina: Page, producto: number) => pagina.locator('.cuentas button').nth(producto).tap();
const conteos = (pagina: Page) => pagina.locator('.cuentas button b').allTextContents();

/** Counts a product that has no pieces of its own. */
async function contarCantidad(pagina: Page, producto: number, cantidad: string): Promise<void> {
  await contar(pagina, producto);
  await teclear(pagina, cantidad);
}

test('serials that are read faster than their list comes are each found once', async () => {
  const pagina = await abrir();
  await elegir(pagina, '7101');
  await pagina.locator('.tarjeta-linea').first().waitFor();
  await escanear(pagina, 'LIM0001-001', 'LIM0001-002');
  await pagina.getByText(/Abre primero el producto[\s\S]*LIM0001-001[\s\S]*LIM0001-002/).waitFor();
  await tocar(pagina, 'Ok');
  const llegan = await retener(pagina, /CF_EnvioDetProducto/);
  await contar(pagina, 0);
  const seriales = Array.from({ length: 11 }, (_, n) => `LIM0001-${String(n + 1).padStart(3, '0')}`);
  await escanear(pagina, ...seriales, 'ajeno', ...seriales);
  await llegan();
  await pagina.getByText(/Serie y.o Caja no encontrada\s+ajeno/).waitFor();
  await tocar(pagina, 'Ok');
  expect(await pagina.locator('.totales').innerText()).toMatch(/Faltantes: 1\s+Total Contador: 11/);

  // What moves up leaves its place to another one, which a hasty second tap must not mark.
  const { x = 0, y = 0 } = (await pagina.getByRole('button', { name: 'Leída' }).last().boundingBox()) ?? {};
  // Both are on their way before the page has drawn anything, however busy it is.
  await Promise.all([1, 2].map(() => pagina.touchscreen.tap(x + 20, y + 20)));
  expect(await pagina.getByRole('button', { name: 'Marcada' }).count()).toBe(1);
  await pagina.locator('.entrada .codigo').first().tap();
  await tocar(pagina, 'Estatus');
  await pagina.selectOption('#modconteo_estatus', 'DA');
  await tocar(pagina, 'Aceptar');
  await pagina.getByRole('img', { name: 'Con estatus' }).waitFor();
});

test('boxes count by their weight, and a count can only be finished when nothing is missing', async () => {
  const pagina = await abrir();
  await elegir(pagina, '7101');
  await contar(pagina, 0);
  await tocar(pagina, 'Marcar LIM0001-012');
  await tocar(pagina, 'Volver');
  await pagina.tap('#modconteo_tab1');
  await pagina.getByText('Al producto Azúcar estándar La Ceiba 2 kg no se ha ingresado el conteo!').waitFor();
  await tocar(pagina, 'OK');
  await contar(pagina, 1);
  await tocar(pagina, 'Marcar 001 / 124');
  await tocar(pagina, 'Escanear código');
  expect(await pagina.evaluate(() => window.aparato.camara?.opciones?.conCambio)).toBe(true);
  await escanear(pagina, `3202002053210000123001`);
  await tocar(pagina, 'Volver');
  for (const producto of [2, 3]) await contarCantidad(pagina, producto, '0');
  await expect.poll(() => conteos(pagina)).toEqual(['1', '43.13', '0', '0']);
});

test('a finished count is kept once, as it was finished last, and follows its server to another address', async () => {
  let pagina = await abrir();
  for (const cantidad of ['8', '9']) {
    await elegir(pagina, '7103');
    if (cantidad === '9') await tocar(pagina, 'Contar');
    await contarCantidad(pagina, 0, cantidad);
    await pagina.tap('#modconteo_tab1');
    await pagina.getByText('No se envió al servidor').waitFor();
    await tocar(pagina, 'OK');
    await tocar(pagina, 'Volver');
  }
  await pagina.context().addInitScript(() => {
    if (location.protocol !== 'http:') return;
    localStorage.servidores = localStorage.servidores.replace('127.0.0.1', 'localhost');
  });
  pagina = await reabrir(pagina);
  await pagina.getByText(/un documento sin enviar.*¿Es el mismo servidor/s).waitFor();
  await tocar(pagina, 'Es el mismo');
  await pagina.getByText('Conteos sin enviar').tap();
  await pagina.locator('.guardado').tap();
  expect(await pagina.locator('.contado > b').allTextContents()).toEqual(['9']);
  await tocar(pagina, 'Eliminar');
  await pagina.getByRole('dialog').getByRole('button', { name: 'Eliminar' }).tap();
  await pagina.getByText('Sin registros').waitFor();
});

test('counts are searched, and one that could not be loaded can be asked for again', async () => {
  const pagina = await abrir();
  const lista = pagina.locator('#modconteo_conteos');
  await pagina.fill('#modconteo_bus', 'me');
  await tocar(pagina, 'Buscar');
  await pagina.getByText('Las búsquedas deben ser de más de 2 caracteres').waitFor();
  await pagina.fill('#modconteo_bus', 'mermas');
  await tocar(pagina, 'Buscar');
  await expect
    .poll(() => lista.locator('dd').allTextContents())
    .toEqual([
      '7103',
      '1',
      'B03-Mermas y devoluciones',
      expect.stringMatching(/\d\d\/\d\d\/\d{4}/),
      'Mermas del mes',
    ]);
  app.kiv3.averias.push({ en: 'CF_EnvioProductoDoc', respuesta: [null], veces: 1 });
  await elegir(pagina, '7103');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Reintentar');
  await pagina.locator('.tarjeta-linea').waitFor();
  // Nothing was counted that could be lost.
  await tocar(pagina, 'Volver');
  await lista.waitFor();
});

test('what was counted is neither left nor lost without a word', async () => {
  let pagina = await abrir();
  await elegir(pagina, '7103');
  await contarCantidad(pagina, 0, '8');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Cancelar');
  pagina = await reabrir(pagina);
  await pagina.getByText('Inventario # 7103').waitFor();
  expect(await conteos(pagina), 'the count outlives the app').toEqual(['8']);
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'OK');
  await pagina.locator('#modconteo_conteos').waitFor();
  await pagina.reload();
  await pagina.locator('#modconteo_conteos .ficha').first().waitFor();
  expect(await pagina.locator('#modconteodetal').count(), 'what was given up does not come back').toBe(0);
});
