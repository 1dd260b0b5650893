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
  await pagina.locator('#moduser_4:focus').waitFor();
  // The next user's detail shows nothing of the last one, even while the server is slow.
  app.kiv3.averias.push({ en: /RSRV_Departments/, espera: 600, veces: 1 });
  await pagina.locator('#moduser_7').click();
  expect(await pagina.locator('#moduser_cargo').count()).toBe(0);
  await pagina.getByText('Coordinador de sistemas').last().waitFor();
  await pagina.locator('#moduser_foto').waitFor({ state: 'hidden' });

  // A refusal is no photo either.
  await pagina.getByRole('button', { name: 'Volver' }).last().click();
  app.kiv3.averias.push({ en: 'user_Foto', falla: 'rechazo', veces: 1 });
  await pagina.locator('#moduser_4').click();
  await pagina.getByText('Jefa de almacén').last().waitFor();
  await pagina.locator('#moduser_foto').waitFor({ state: 'hidden' });

  await pagina.getByRole('button', { name: 'Volver' }).last().click();
  app.kiv3.averias.push({ en: /RSRV_Departments/, falla: 'error 500', veces: 1 });
  await pagina.locator('#moduser_2').click();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByText('No se pudo cargar').waitFor();
});

test('revoking an access shows what the server has, whatever became of the change', async () => {
  const guardado = () =>
    app.kiv3.filas(
      `SELECT [REVOKE ACCESS] revocado, UsuarioInactivo inactivo, Tipo_Acceso tipo
       FROM SIST_Usuario_Principal WHERE CODIGO_USUARIO = 4`,
    )[0];
  const pagina = await app.abrir('usuarios_accesos', { usuario: 'demo' });
  const cruces = pagina.getByRole('img', { name: 'Acceso revocado' });
  const interruptor = pagina.getByRole('switch', { name: 'Revocar acceso' });
  const aviso = pagina.locator('dialog');
  await pagina.locator('#moduser_8', { has: cruces }).waitFor();
  expect(await cruces.count()).toBe(1);

  await pagina.locator('#moduser_4').click();
  await interruptor.check();
  await expect.poll(guardado).toEqual({ revocado: 'true', inactivo: 'true', tipo: 'NDE' });
  await pagina.locator('#moduser_inactivo', { hasText: 'Sí' }).waitFor();
  await pagina.getByRole('button', { name: 'Volver' }).click();
  await pagina.locator('#moduser_4', { has: cruces }).click();

  // The answer is lost, and the user still sees that it was done.
  app.kiv3.averias.push({ en: /UPDATE/, falla: 'a medias', veces: 1 });
  await interruptor.uncheck();
  await pagina.locator('#moduser_inactivo', { hasText: 'No' }).waitFor();
  expect(await interruptor.isChecked()).toBe(false);
  expect(guardado()).toEqual({ revocado: 'false', inactivo: 'false', tipo: 'NDE' });

  // The user belongs to another company by now, where nothing may be changed from here.
  app.kiv3.ejecutar(`UPDATE SIST_Usuario_Principal SET CORP = '02' WHERE CODIGO_USUARIO = 4`);
  const antes = guardado();
  await interruptor.click();
  await aviso.getByRole('button', { name: 'Ok' }).click();
  await pagina.locator('#moduser_inactivo').waitFor();
  await expect.poll(() => interruptor.isChecked()).toBe(antes?.revocado === 'true');
  expect(guardado()).toEqual(antes);

  // Rights that the user loses while the page is open.
  await pagina.evaluate(() => localStorage.setItem('lista_accesos', '{"ADRevAcc":0}'));
  await interruptor.click();
  await aviso.getByText('Usted no tiene acceso a esta función.').waitFor();
  expect(await interruptor.isChecked()).toBe(antes?.revocado === 'true');
  expect(guardado()).toEqual(antes);
});

test('of a user without a department the row tells what was stored, and nothing is of one of another branch', async () => {
  app.kiv3.ejecutar(
    `UPDATE SIST_Usuario_Principal SET ORIGIN = '001', StartUpDept = '' WHERE CODIGO_USUARIO = 6`,
  );
  app.kiv3.ejecutar(`UPDATE SIST_Usuario_Principal SET ORIGIN = '002' WHERE CODIGO_USUARIO = 3`);
  const pagina = await app.abrir('usuarios_accesos', { usuario: 'demo' });
  const interruptor = pagina.getByRole('switch', { name: 'Revocar acceso' });
  await pagina.locator('#moduser_6').click();
  await interruptor.evaluate((antes: HTMLInputElement) => {
    antes.dataset.antes = '';
    antes.click();
  });
  // The detail is read again.
  await pagina.locator('#revocar:not([data-antes])').waitFor();
  expect(await interruptor.isChecked()).toBe(true);
  await pagina.getByRole('button', { name: 'Volver' }).click();
  await pagina.locator('#moduser_6').getByRole('img', { name: 'Acceso revocado' }).waitFor();

  await pagina.locator('#moduser_3').click();
  await interruptor.click();
  await pagina.getByText('El servidor no guardó el cambio').waitFor();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByText('no pertenece a tu sucursal').waitFor();
  await expect.poll(() => interruptor.isChecked()).toBe(false);
});

test('a stolen phone loses its access also while nobody knows who is connected', async () => {
  app.kiv3.averias.push({ en: 'WS_Users_Conec', falla: 'silencio' });
  const pagina = await app.abrir('usuarios_accesos', { usuario: 'demo' });
  await pagina.locator('#moduser_7').click();
  await pagina.getByRole('switch', { name: 'Revocar acceso' }).check();
  await pagina.locator('#moduser_inactivo', { hasText: 'Sí' }).waitFor();
  expect(await pagina.locator('dialog[open]').count()).toBe(0);
  app.kiv3.averias.length = 0;
});

test('a new password is asked for by name, and the answer is shown as it comes', async () => {
  const clave = () => app.kiv3.filas('SELECT CLAVE FROM SRV_Accesos WHERE CODIGO_USUARIO = 3')[0]?.CLAVE;
  const pagina = await app.abrir('usuarios_claves', { usuario: 'demo' });
  const aviso = pagina.locator('dialog');
  const resetear = async (respuesta: string) => {
    await pagina.getByRole('button', { name: 'Resetear clave' }).click();
    await aviso.getByText('¿Está seguro de resetear la clave del Usuario Joaquín Salcedo Ruiz?').waitFor();
    await aviso.getByRole('button', { name: respuesta }).click();
  };
  // He belongs to another branch.
  app.kiv3.ejecutar(`UPDATE SIST_Usuario_Principal SET ORIGIN = '002' WHERE CODIGO_USUARIO = 3`);
  await pagina.locator('#moduser_3').click();
  await resetear('Cancelar');
  expect(clave()).toBe('cobros');
  await resetear('OK');
  await aviso.locator('.warning').waitFor();
  expect(await aviso.locator('h2').textContent()).toContain(clave());
  await aviso.getByRole('button', { name: 'OK' }).click();

  app.kiv3.ejecutar(`UPDATE SIST_Usuario_Principal SET [REVOKE ACCESS] = 'true' WHERE CODIGO_USUARIO = 3`);
  await resetear('OK');
  await aviso.getByText('ERR: El usuario tiene el acceso revocado.').waitFor();
  await aviso.getByRole('button', { name: 'OK' }).click();

  // Nothing may be done with a user who didn't come, least of all with the one before.
  await pagina.getByRole('button', { name: 'Volver' }).click();
  app.kiv3.averias.push({ en: /RSRV_Departments/, falla: 'error 500', veces: 1 });
  await pagina.locator('#moduser_4').click();
  await aviso.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByText('No se pudo cargar').waitFor();
  expect(await pagina.locator('#resetear').count()).toBe(0);
});
