import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

test('suppliers are searched and listed in two looks, and the first look is back with the page', async () => {
  const pagina = await app.abrir('proveedores', { usuario: 'demo' });
  await pagina.fill('#busqueda_var', 'rancho');
  await pagina.press('#busqueda_var', 'Enter');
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
  app.kiv3.ejecutar(
    `UPDATE PROV_Ficha_Principal SET VENDOR_ID = '5', [VENDOR TYPE] = 'X9' WHERE VENDOR_ID = 'P002'`,
  );
  for (const [id, nombre] of [
    ['033000115', 'Cliente'],
    ['033000215', 'Quince'],
    ['03300025', 'Cinco'],
  ] as const)
    app.kiv3.ejecutar('INSERT INTO com_Contacts (ID, FIRSTNAME) VALUES (?, ?)', [id, nombre]);
  const pagina = await app.abrir('proveedores', { usuario: 'demo' });
  await pagina.fill('#busqueda_var', 'Pesquera');
  await pagina.press('#busqueda_var', 'Enter');
  await pagina.getByText('Pesquera Mar Adentro').click();
  await pagina.locator('#d_suc').getByText('Guadalajara Matriz').waitFor();
  expect(await pagina.textContent('#d_tipo')).toBe('X9');
  expect(await pagina.textContent('#detalles_titulo')).toBe('Pesquera Mar Adentro');
  await pagina.getByRole('tab', { name: 'Contactos' }).click();
  await pagina.locator('.contacto').getByText('Cinco').waitFor();
  expect(await pagina.locator('.contacto').count()).toBe(1);
});
