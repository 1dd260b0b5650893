import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { listo, tocar } from '../../tests/manos.ts';

const app = usarApp();
const abrir = () => app.abrir('catalogo?_DIGITAL', { usuario: 'demo', aparato: { forma: 'terminal' } });
const enVista = (pagina: Page, codigo: string) =>
  pagina.locator('#modinv_b_items .producto').getByText(codigo).waitFor();
const deslizar = (pagina: Page, lugares: number) =>
  pagina.locator('.pasarela:visible').evaluate((tira, lugares) => tira.scrollBy(150 * lugares, 0), lugares);

test('the product in front is on show, goes into the cart, and stays when a search fails', async () => {
  const pagina = await abrir();
  await enVista(pagina, 'CUI0007');
  await deslizar(pagina, 3);
  await enVista(pagina, 'BEB0001');
  expect(await pagina.locator('.producto').count()).toBe(1);
  await tocar(pagina, 'Ver producto');
  await listo(pagina);
  await tocar(pagina, 'Volver');
  for (const en of ['v17_busq_prod', 'Produc_precio_Ped2']) {
    app.kiv3.averias.push({ en, falla: 'error 500', veces: 1 });
    await pagina.fill('#modinv_b_var', 'leche');
    await pagina.press('#modinv_b_var', 'Enter');
    await tocar(pagina, 'Ok');
    await enVista(pagina, 'BEB0001');
  }
  await tocar(pagina, 'Agregar al carrito');
  expect(await pagina.textContent('#carrito_productos')).toMatch(/BEB0001.*9\.90/s);
});

test('a search has a strip of its own, and the catalogue is where it was', async () => {
  const pagina = await abrir();
  await enVista(pagina, 'CUI0007');
  await deslizar(pagina, 2);
  await enVista(pagina, 'BEB0002');
  await tocar(pagina, 'Agregar al carrito');
  for (const [texto, codigo] of [
    ['leche', 'LAC0001'],
    ['arroz', 'ABA0001'],
  ] as const) {
    await pagina.fill('#modinv_b_var', texto);
    await pagina.press('#modinv_b_var', 'Enter');
    await enVista(pagina, codigo);
  }
  expect(await pagina.textContent('#modinv_b_num')).toBe('2');
  await listo(pagina);
  await pagina.evaluate(() => window.aparato.atras());
  await enVista(pagina, 'BEB0002');
  expect(await pagina.locator('#modinv_b_items .burbuja_item').allTextContents()).toEqual(['1']);
  await deslizar(pagina, 1);
  await enVista(pagina, 'BEB0001');
});

test('who searches before the catalogue comes keeps what he finds, and can go on to the catalogue', async () => {
  const pagina = await abrir();
  await pagina.context().addInitScript(() => {
    const { setTimeout } = window;
    const tras = (hacer: () => void, espera = 0) =>
      espera === 1000 ? addEventListener('segundo', hacer, { once: true }) : setTimeout(hacer, espera);
    Object.assign(window, { setTimeout: tras });
  });
  await pagina.reload();
  // Products without their prices are no catalogue.
  for (const en of ['Produc_precio_Ped2', 'movil_invt'])
    app.kiv3.averias.push({ en, falla: 'error 500', veces: 1 });
  await pagina.fill('#modinv_b_var', 'leche');
  await pagina.press('#modinv_b_var', 'Enter');
  for (const _ of [1, 2]) await tocar(pagina, 'Ok');
  await pagina.getByText('Reintentar').waitFor();
  await pagina.fill('#modinv_b_var', 'leche');
  await pagina.press('#modinv_b_var', 'Enter');
  await enVista(pagina, 'LAC0001');
  await pagina.evaluate(() => dispatchEvent(new Event('segundo')));
  await listo(pagina);
  await enVista(pagina, 'LAC0001');
  expect(await pagina.inputValue('#modinv_b_var')).toBe('leche');
  await tocar(pagina, 'Volver al catálogo');
  await enVista(pagina, 'CUI0007');
});

test('a scanned code shows its products in a plain list, with the tabs of the page', async () => {
  const pagina = await abrir();
  await enVista(pagina, 'CUI0007');
  await pagina.evaluate(() => window.aparato.escanear('LAC000'));
  await pagina.locator('#modinv_b_items .tanda').getByText('LAC0001').waitFor();
  expect(await pagina.isVisible('.pasarela')).toBe(false);
  expect(await pagina.getByRole('tab', { name: 'Carrito' }).isVisible()).toBe(true);
});

test('a user who cannot sell in the store is told all that is missing and sent home', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  await pagina.evaluate(() => {
    for (const clave of ['pedidos_vendedor', 'QS_BOG']) localStorage.setItem(clave, '');
  });
  await pagina.goto(pagina.url().replace('inicio.html', 'catalogo.html?_DIGITAL'));
  await pagina.getByText('No tiene permisos de vendedor').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByText('Bodega predeterminada no asignada').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/inicio/);
});

test('the store loads what a login could not, and says so when it cannot either', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  const cliente = await pagina.evaluate(() => localStorage.QS_CLI);
  await pagina.evaluate(() => {
    for (const clave of ['QS_CLI', 'QS_BOG', 'QS_LISTP']) localStorage.removeItem(clave);
  });
  const catalogo = pagina.url().replace('inicio.html', 'catalogo.html?_DIGITAL');
  app.kiv3.averias.push({ en: /CodigoCliente/, falla: 'error 500', veces: 1 });
  await pagina.goto(catalogo);
  await pagina.getByText('No se pudieron cargar los datos de tu sucursal').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/inicio/);
  await pagina.goto(catalogo);
  await enVista(pagina, 'CUI0007');
  expect(await pagina.evaluate(() => localStorage.QS_CLI)).toBe(cliente);

  // That the server has none is an answer too.
  app.kiv3.averias.push({ en: /PRICELIST/, respuesta: [], veces: 1 });
  await pagina.evaluate(() => localStorage.removeItem('QS_LISTP'));
  await pagina.reload();
  await pagina.getByText('Lista de precios de cliente predeterminado no asignada').waitFor();
});
