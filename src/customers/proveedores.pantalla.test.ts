import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

async function buscar(pagina: Page, texto: string) {
  await pagina.fill('#busqueda_var', texto);
  await pagina.press('#busqueda_var', 'Enter');
}

test('suppliers are searched and listed in two looks, and the first look is back with the page', async () => {
  const pagina = await app.abrir('proveedores', { usuario: 'demo' });
  await buscar(pagina, 'rancho');
  await pagina.getByText('Ganadera Rancho Alto').waitFor();
  expect(await pagina.textContent('#busqueda_num')).toBe('1');
  await pagina.getByRole('button', { name: 'Listar todos' }).click();
  await pagina.getByText('Molinos del Bajío').waitFor();
  expect(await pagina.inputValue('#busqueda_var')).toBe('rancho');
  const listas = () => app.kiv3.peticiones.filter(({ valores }) => /PROV_/.test(valores.get('vSQL') ?? ''));
  const antes = listas().length;
  await pagina.getByRole('button', { name: 'Vistas' }).click();
  await pagina.locator('[data-indice=M]').waitFor();
  expect(listas().length).toBe(antes);
  await pagina.reload();
  await pagina.getByRole('button', { name: 'Listar todos' }).click();
  await pagina.getByText('Fiscal').first().waitFor();
});

test('the record shows what its codes stand for, and contacts of its own only', async () => {
  app.kiv3.ejecutar(`UPDATE PROV_Ficha_Principal SET VENDOR_ID = '15' WHERE VENDOR_ID = 'P001'`);
  app.kiv3.ejecutar(`UPDATE PROV_Ficha_Principal SET VENDOR_ID = '6' WHERE VENDOR_ID = 'P003'`);
  app.kiv3.ejecutar(
    `UPDATE PROV_Ficha_Principal SET VENDOR_ID = '5', [VENDOR TYPE] = 'X9' WHERE VENDOR_ID = 'P002'`,
  );
  for (const [id, nombre] of [
    ['033000115', 'Cliente'],
    ['033000215', 'Quince'],
    ['03300025', 'Cinco'],
    ['033000216', 'Dieciséis'],
  ] as const)
    app.kiv3.ejecutar('INSERT INTO com_Contacts (ID, FIRSTNAME) VALUES (?, ?)', [id, nombre]);
  const pagina = await app.abrir('proveedores', { usuario: 'demo' });
  await buscar(pagina, 'Pesquera');
  await pagina.getByText('Pesquera Mar Adentro').click();
  await pagina.locator('#d_suc').getByText('Guadalajara Matriz').waitFor();
  expect(await pagina.textContent('#d_tipo')).toBe('X9');
  expect(await pagina.textContent('#detalles_titulo')).toBe('Pesquera Mar Adentro');
  await pagina.getByRole('tab', { name: 'Contactos' }).click();
  await pagina.locator('.contacto').getByText('Cinco').waitFor();
  expect(await pagina.locator('.contacto').count()).toBe(1);
  await pagina.locator('#detalles [aria-label=Volver]').click();
  await buscar(pagina, 'Embotelladora');
  await pagina.getByText('Embotelladora Manantial').click();
  await pagina.getByRole('tab', { name: 'Contactos' }).click();
  await pagina.getByText('Sin registros').waitFor();
});

test('only the newest search fills the list', async () => {
  const pagina = await app.abrir('proveedores', { usuario: 'demo' });
  expect(await pagina.textContent('#busqueda_num')).toBe('');
  const responder = await retener(pagina, /rancho/);
  await buscar(pagina, 'rancho');
  await buscar(pagina, 'molinos');
  await pagina.getByText('Molinos del Bajío').waitFor();
  await responder();
  expect(await pagina.locator('#proveedores_lista').textContent()).not.toContain('Rancho');
});

test('an address goes to the map without the dashes of what is unknown', async () => {
  app.kiv3.ejecutar(`UPDATE PROV_Ficha_Principal SET CODIGO_PAIS = '' WHERE VENDOR_ID = 'P004'`);
  const pagina = await app.abrir('proveedores', { usuario: 'demo' });
  await buscar(pagina, 'P004');
  await pagina.getByText('Lácteos Pradera').click();
  await pagina.getByRole('tab', { name: 'Dirección' }).click();
  const busqueda = pagina.waitForRequest(/geocode/);
  await pagina.locator('#d_dir1').getByRole('button').click();
  expect(new URL((await busqueda).url()).searchParams.get('address')).toMatch(/^',\w+,Av\. Industria'$/);
});
