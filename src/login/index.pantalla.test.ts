import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { entrar } from '../../tests/entrar.ts';

const app = usarApp();

const clave = (pagina: Page, nombre: string) => pagina.evaluate((n) => localStorage.getItem(n), nombre);

async function identificar(
  pagina: Page,
  codigo: string,
  usuario: string,
  contra: string,
  recordar = false,
): Promise<void> {
  await pagina.locator('#b_server[style*="opacity: 1"]').click();
  if (recordar) await pagina.check('#recordarme');
  await pagina.fill('#userid', codigo);
  await pagina.fill('#usuario', usuario);
  await pagina.fill('#contra', contra);
  await pagina.click('#bsiguiente');
}

test('a user comes from the server list to the home screen, with everything the screens need', async () => {
  const pagina = await app.abrir('index');
  await entrar(pagina);
  expect(await pagina.textContent('#nombre_empresa')).toBe('Distribuidora La Ceiba, S.A. de C.V.');
  const guardado = await pagina.evaluate(() => ({ ...localStorage }));
  expect(JSON.parse(guardado.kiv_zonas ?? '').MX.nombre).toBe('México');
  expect(guardado).toMatchObject({ id_kiv: '1', id_emp_kiv: '01', id_suc_kiv: '001', YEK_interno: 'true' });
  for (const llave of [
    'lista_accesos',
    'foto_kiv',
    'foto_emp_kiv',
    'QS_CLI',
    'QS_BOG',
    'QS_LISTP',
    'empresa_GS1',
  ])
    expect(guardado[llave], llave).toBeTruthy();
  const [servidor] = JSON.parse(guardado.servidores ?? '');
  expect(servidor).toMatchObject({ ip_kiv: app.kiv3.direccion, sesion: { id_kiv: '1' } });
  expect(servidor.sesion).not.toHaveProperty('foto_kiv');
});

test('the server refuses, or does not answer, and the user can try again', async () => {
  const pagina = await app.abrir('index');
  await identificar(pagina, '8', 'elena', 'revocada');
  await pagina.waitForFunction(() => document.querySelector('#error4')?.textContent !== '');
  app.kiv3.averias.push({ en: 'login', falla: 'error 500', veces: 1 });
  await pagina.click('#bsiguiente');
  await pagina.getByText('El servidor no respondió').waitFor();
  await pagina.fill('#userid', '1');
  await pagina.fill('#usuario', 'de mo');
  await pagina.fill('#contra', ' de mo');
  await pagina.click('#bsiguiente');
  await pagina.getByText('¿Dónde trabajas hoy?').waitFor();
});

test.each(['Val_Login', 'get_access'])('the start page stays closed while %s fails', async (servicio) => {
  const pagina = await app.abrir('index');
  await identificar(pagina, '1', 'demo', 'demo');
  await pagina.locator('#suc option').first().waitFor({ state: 'attached' });
  app.kiv3.averias.push({ en: servicio, falla: 'error 500', veces: 1 });
  await pagina.click('#b_empresa');
  await pagina.getByText('No se pudo abrir la sesión').waitFor();
  await pagina.getByRole('button', { name: 'Aceptar' }).click();
  await pagina.click('#b_empresa');
  await pagina.waitForURL(/inicio\.html/);
});

test('logging out keeps the session for the next time, but not the password', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  await pagina.getByRole('button', { name: 'Menú' }).click();
  await pagina.getByText('Cerrar sesión').click();
  await pagina.waitForURL(/index\.html\?test/);
  const claves = await pagina.evaluate(() =>
    Object.keys(localStorage).filter((llave) => llave !== 'fabricante'),
  );
  expect(claves.sort()).toEqual(
    [
      'app',
      'app_Slice',
      'serial',
      'server',
      'server_fast',
      'servidores',
      'token',
      'uuid',
      'version_app',
    ].sort(),
  );
  await pagina.locator('#b_server[style*="opacity: 1"]').click();
  expect(await pagina.inputValue('#usuario')).toBe('demo');
  expect(await pagina.inputValue('#contra')).toBe('');
});

test('a remembered password comes back, and is stored nowhere in the clear', async () => {
  const pagina = await app.abrir('index');
  await identificar(pagina, '3', 'joaquin', 'cobros', true);
  await pagina.locator('#suc option').first().waitFor({ state: 'attached' });
  await pagina.click('#b_empresa');
  await pagina.waitForURL(/inicio\.html/);
  expect(await pagina.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }))).not.toMatch(
    /"?cobros/i,
  );
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  await pagina.locator('#b_server[style*="opacity: 1"]').click();
  await pagina.waitForFunction(
    () => (document.querySelector('#contra') as HTMLInputElement).value === 'cobros',
  );
});

test('what the second server says late of one user never reaches the next', async () => {
  const { direccion } = app.kiv3;
  app.kiv3.ejecutar('UPDATE SIST_Usuario_Principal SET CRM_Acceso = ? WHERE CODIGO_USUARIO = 5', [
    `tomas;x;${direccion};tomas;x;${direccion};`,
  ]);
  app.kiv3.averias.push(
    { en: 'portalv2/login', respuesta: [{ id: 'S1', desc: 'Tomás' }, {}, { desc: '1' }], veces: 2 },
    { en: /YEK_SIS_USUARIOS/, respuesta: [{ c1: 77 }, {}], veces: 2 },
    { en: 'portalv2/lista_emp', respuesta: [], veces: 1 },
    { en: 'PortalV2/fn_User_Supervisa', espera: 2500, respuesta: [{ c1: '901,902' }], veces: 1 },
  );
  const pagina = await app.abrir('index');
  await identificar(pagina, '5', 'tomas', 'externo');
  await pagina.locator('#v_empresa').getByText('Atrás').click();
  await pagina.click('#batras');
  await identificar(pagina, '3', 'joaquin', 'cobros');
  await pagina.locator('#suc option').first().waitFor({ state: 'attached' });
  await pagina.waitForTimeout(2600);
  expect(await clave(pagina, 'registros_todos')).not.toBe('901,902');
  app.kiv3.averias.length = 0;
});

test('nothing of the last user, company or branch is left for the next', async () => {
  const pagina = await app.abrir('index');
  await entrar(pagina);
  await pagina.evaluate(() => {
    for (const llave of ['registros_todos', 'empresa_GS1', 'QS_BOG']) localStorage.setItem(llave, 'de otro');
    const [servidor] = JSON.parse(localStorage.servidores);
    localStorage.setItem(
      'servidores',
      JSON.stringify([
        { ...servidor.sesion, ...servidor, sesion: undefined, empresa_GS1: 'de otro', QS_BOG: 'de otro' },
      ]),
    );
  });
  app.kiv3.averias.push({ en: /GS1_Empresa|CodigosBodegasDefault/, falla: 'error 500', veces: 2 });
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  await identificar(pagina, '1', 'demo', 'demo');
  await pagina.locator('#suc option').first().waitFor({ state: 'attached' });
  await pagina.selectOption('#emp', '02');
  await pagina.waitForFunction(() => document.querySelector('#suc option') !== null);
  await pagina.selectOption('#suc', { index: 0 });
  await pagina.click('#b_empresa');
  await pagina.waitForURL(/inicio\.html/);
  expect(await clave(pagina, 'empresa_GS1')).toBeNull();
  expect(await clave(pagina, 'QS_BOG')).toBeNull();
});

test('servers are added, renamed, made the quick one and removed', async () => {
  const pagina = await app.abrir('index');
  await pagina.click('#b_anadir_servidor');
  await pagina.click('#b_aceptar_anadir_servidor');
  await pagina.getByText('Rellene todos los campos').waitFor();
  await pagina.fill('#servidor_alias', 'Pruebas "B"');
  await pagina.fill('#servidor_ip', ' servidor.invalid:81/ ');
  await pagina.click('#b_aceptar_anadir_servidor');
  await pagina.click('#admin_servidores');
  const nueva = pagina.locator('#servidores .server_card');
  await nueva.getByText('Servidor de KIV3 ERP fuera de linea.').waitFor();
  await nueva.getByLabel('Editar servidor').click();
  await nueva.getByLabel('Nombre del servidor').fill('Pruebas');
  await nueva.getByLabel('Guardar nombre').click();
  await pagina.locator('#servidores .my-handle').dragTo(pagina.locator('#server_fast'));
  await pagina.waitForFunction(() => document.querySelector('#server_fast .alias') !== null);
  const servidores = JSON.parse((await clave(pagina, 'servidores')) ?? '');
  expect(servidores[1]).toMatchObject({ nombre_server: 'Pruebas', ip_kiv: 'http://servidor.invalid:81/' });
  expect(await clave(pagina, 'server_fast')).toBe(servidores[1].serial);
  await pagina.getByLabel('Volver').click();
  await pagina.locator('#status_server', { hasText: 'fuera de linea' }).waitFor();
  expect(await pagina.textContent('#server_select')).toBe('Servidor: Pruebas');
  await pagina.click('#admin_servidores');
  await pagina.locator('#server_fast').getByLabel('Editar servidor').click();
  await pagina.locator('#server_fast').getByLabel('Eliminar servidor').click();
  await pagina.getByRole('button', { name: 'Eliminar', exact: true }).click();
  await pagina.waitForFunction(() => JSON.parse(localStorage.servidores).length === 1);
  expect(await clave(pagina, 'server_fast')).toBe('');
});

test('a new version shows what the app can do, once, and forgets the caches of the old one', async () => {
  const pagina = await app.abrir('index');
  await entrar(pagina);
  await pagina.evaluate(() => localStorage.removeItem('version_app'));
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  expect(await pagina.locator('#b_publi').isVisible()).toBe(false);
  await pagina.getByRole('button', { name: 'Siguiente' }).click();
  await pagina.click('#b_publi');
  app.kiv3.peticiones.length = 0;
  await entrar(pagina);
  expect(app.kiv3.peticiones.some(({ valores }) => valores.get('vSQL')?.includes('SIST_LISTA_5'))).toBe(true);
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  await pagina.locator('#b_server').waitFor();
  expect(await pagina.locator('#v_tutorial').count()).toBe(0);
});
