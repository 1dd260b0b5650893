import { expect, test } from 'vitest';
import { usuariosDemo } from '../../stand-ins/kiv3/datos/usuarios.ts';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

test('the users stand under their letters, with photos, and are found by name or by code', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo', alto: 500 });
  const filas = pagina.locator('#user_lista_usuarios .ficha');
  await filas.first().waitFor();
  const activos = usuariosDemo.filter(({ revocado }) => !revocado);
  expect(await pagina.textContent('#user_numbusca')).toBe(String(activos.length));
  await pagina.locator('.miniatura.con-foto').first().waitFor();
  await pagina.locator('#user_listado_indices').getByText('T', { exact: true }).click();
  const visible = (letra: string) => pagina.locator(`[data-indice=${letra}] + *`).boundingBox();
  await expect.poll(async () => (await visible('B'))?.y).toBeLessThan(0);
  await pagina.locator('#user_listado_indices').getByText('B', { exact: true }).click();
  await expect.poll(async () => (await visible('B'))?.y).toBeGreaterThan(100);

  await pagina.fill('#user_filtro', 'ceño');
  await pagina.getByText('Sin registros').waitFor();
  await pagina.fill('#user_filtro', 'PEÑA');
  expect(await filas.allTextContents()).toEqual([expect.stringContaining('Lucía Peña')]);
  await pagina.fill('#user_filtro', '2');
  expect(await filas.allTextContents()).toEqual([expect.stringContaining('Ricardo')]);
});

test('the detail tells who the user is and when he was last connected', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await pagina.locator('#moduser_4').click();
  await pagina.locator('#moduser_foto img').waitFor();
  expect(await pagina.textContent('#moduser_labelcliente')).toContain('Lucía Peña');
  expect(await pagina.textContent('#moduser_cargo')).toBe('Jefa de almacén');
  await pagina.getByRole('button', { name: 'Volver' }).last().click();
  // The next user's detail shows nothing of the last one, even while the server is slow.
  app.kiv3.averias.push({ en: 'WS_Users_Conec', espera: 600, veces: 1 });
  await pagina.locator('#moduser_7').click();
  expect(await pagina.locator('#moduser_cargo').count()).toBe(0);
  await pagina.getByText('Coordinador de sistemas').last().waitFor();
  await pagina.locator('#moduser_foto').waitFor({ state: 'hidden' });

  // A refusal is no photo either.
  await pagina.getByRole('button', { name: 'Volver' }).last().click();
  app.kiv3.averias.push({ en: 'user_Foto', falla: 'rechazo' });
  await pagina.locator('#moduser_4').click();
  await pagina.getByText('Jefa de almacén').last().waitFor();
  await pagina.locator('#moduser_foto').waitFor({ state: 'hidden' });

  await pagina.getByRole('button', { name: 'Volver' }).last().click();
  app.kiv3.averias.push({ en: 'WS_Users_Conec', falla: 'error 500' });
  await pagina.locator('#moduser_2').click();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByText('No se pudo cargar').waitFor();
});
