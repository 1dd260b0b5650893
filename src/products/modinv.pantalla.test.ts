import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const abrir = (pagina: string) => app.abrir(pagina, { usuario: 'demo' });

async function buscar(pagina: Page, texto: string): Promise<void> {
  await pagina.fill('#modinv_b_var', texto);
  await pagina.press('#modinv_b_var', 'Enter');
}

const filas = (pagina: Page) => pagina.locator('#modinv_b_items .producto');

test('a search shows the products with their prices, sorted by name', async () => {
  const pagina = await abrir('inventario');
  await buscar(pagina, 'leche');
  await filas(pagina).first().waitFor();
  expect(await pagina.textContent('#modinv_b_num')).toBe('5');
  expect(await filas(pagina).first().innerText()).toMatch(
    /^LAC0002\s+Leche deslactosada.*PZA\s+29.50 Pesos$/s,
  );
});

test('a picker shows prices of its own and hands over the tapped product', async () => {
  const pagina = await abrir('modinv.muestra');
  await pagina.getByRole('button', { name: 'Agregar producto' }).click();
  await pagina.getByRole('button', { name: 'Listar todos' }).click();
  await pagina.getByText('ABA0001').click();
  expect(await pagina.locator('#lineas li').allInnerTexts()).toEqual(['ABA0001 27.3 pesos a distribuidor']);
  expect(await pagina.isVisible('#documento')).toBe(true);
  expect(await pagina.isVisible('#modinv_busqueda')).toBe(false);
});
