import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Averia } from '../../stand-ins/kiv3/motor/http.ts';
import { estadoDe, matar, reabrir, usarApp } from '../../tests/app.ts';
import { entrar, identificar } from '../../tests/entrar.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();

const abierta = { 'Access-Control-Allow-Origin': '*' };
const clave = (pagina: Page, nombre: string) => pagina.evaluate((n) => localStorage.getItem(n), nombre);

test('a user comes from the server list to the home screen, with everything the screens need', async () => {
  const pagina = await app.abrir('index');
  // A company may have a price list with that number.
  app.kiv3.ejecutar('UPDATE CLNT_Ficha_Principal SET PRICELIST = 0');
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
  await pagina.getByText('Su acceso fue revocado').waitFor();
  app.kiv3.averias.push({ en: 'login', falla: 'error 500', veces: 1 });
  await pagina.click('#bsiguiente');
  await pagina.getByText('El servidor no respondió').waitFor();
  await pagina.fill('#userid', '1');
  await pagina.fill('#usuario', 'de mo');
  await pagina.fill('#contra', ' de mo');
  await pagina.click('#bsiguiente');
  await pagina.getByText('¿Dónde trabajas hoy?').waitFor();
});

test('who starts the app without a signal gets in once it is back', async () => {
  const pagina = await app.abrir('index');
  await pagina.evaluate(() => window.aparato.conectar(false));
  await pagina.reload();
  await pagina.getByText('Revisa tu conexión').waitFor();
  await pagina.getByText('Servidor de KIV3 ERP fuera de línea').waitFor();
  await pagina.evaluate(() => window.aparato.conectar(true));
  await pagina.getByText('Revisa tu conexión').waitFor({ state: 'hidden' });
  // The first tap asks the server again.
  await pagina.tap('#b_server');
  await pagina.locator('#status_server').waitFor({ state: 'hidden' });
  await pagina.tap('#b_server');
  await pagina.locator('#v_usuario').waitFor();
});

test.each<Averia>([
  { en: 'Val_Login', respuesta: [{ ERR: 'No' }] },
  { en: 'get_access', falla: 'error 500' },
])('a session that the server refuses stays closed, and the user hears of it at once: %j', async (averia) => {
  const pagina = await app.abrir('index');
  await identificar(pagina, '3', 'joaquin', 'cobros');
  await pagina.locator('#suc option').first().waitFor({ state: 'attached' });
  app.kiv3.averias.push({ ...averia, veces: 1 }, { en: /SIST_LISTA_5/, espera: 15_000, veces: 1 });
  await pagina.click('#b_empresa');
  await pagina.getByText('No se pudo abrir la sesión').waitFor();
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url().replace('index', 'pedidos'));
  await otra.waitForURL(/index\.html/);
  app.kiv3.averias.length = 0;
  await pagina.getByRole('button', { name: 'Aceptar' }).click();
  await pagina.click('#b_empresa');
  await pagina.waitForURL(/inicio\.html/);
  await pagina.goto(pagina.url().replace('inicio', 'pedidos'));
  await pagina.getByText('Usted no tiene acceso a esta función.').waitFor();
});

test('answers that nobody can read hold nobody up', async () => {
  const rotas: [RegExp | string, object][] = [
    [/CRM_Acceso/, [{ c1: null, c2: null, c3: 7 }]],
    [/CodigosBodegasDefault/, [{ Error: 'Sin permiso' }]],
    [/SIST_LISTA_5/, [null]],
    [/GS1_Empresa/, [[]]],
    ['miniaturas', [{ c1: 1, c2: {} }]],
    ['user_Foto', { foto: null }],
    ['Lista_Sucur', [null, { c1: 1, c2: 'Única' }]],
    ['PortalV2/fn_User_Supervisa', [{ c1: null }]],
    ['portalv2/lista_emp', [7]],
  ];
  app.kiv3.averias.push(...rotas.map(([en, respuesta]) => ({ en, respuesta })));
  const pagina = await app.abrir('index');
  await identificar(pagina, '1', 'demo', 'demo');
  await pagina.locator('#suc option', { hasText: 'Única' }).waitFor({ state: 'attached' });
  await pagina.selectOption('#suc', 'Única');
  await pagina.click('#b_empresa');
  await pagina.waitForURL(/inicio\.html/);
  app.kiv3.averias.length = 0;
  expect(await clave(pagina, 'registros_todos')).toBe('1');
  expect(await clave(pagina, 'QS_BOG')).toBeNull();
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
  // Nobody comes back in without typing it.
  await pagina.goBack();
  await pagina.waitForURL(/index\.html$/);
});

test('whoever logged in last goes on, or nobody, though the browser is killed at once', async () => {
  const antes = await app.abrir('inicio', { usuario: 'demo' });
  const deDemo = await estadoDe(antes);
  await antes.getByRole('button', { name: 'Menú' }).click();
  await antes.getByText('Cerrar sesión').click();
  await antes.waitForURL(/index\.html\?test/);
  await entrar(antes, 'ricardo');
  const suya = await reabrir(antes);
  await suya.locator('#modmenu').waitFor({ state: 'attached' });
  const pagina = await matar(suya, deDemo);
  await pagina.waitForURL(/index\.html/);
  expect(await clave(pagina, 'sesion_kiv')).toBeNull();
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
  // The server is restarted, and another window still asks it for something when this one is back at the login.
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url().replace('inicio', 'clientes'));
  await otra.getByRole('searchbox').fill('taq');
  app.kiv3.sesiones.clear();
  await pagina.reload();
  await pagina.locator('dialog', { hasText: 'reiniciado' }).getByRole('button').click();
  const servidor = '#b_server[style*="opacity: 1"]';
  await pagina.locator(servidor).waitFor();
  await otra.getByRole('searchbox').press('Enter');
  await otra.locator(servidor).waitFor();
  await pagina.click(servidor);
  await expect.poll(() => pagina.inputValue('#contra')).toBe('cobros');
});

test('a password goes to no server that another window has chosen since', async () => {
  const pagina = await app.abrir('index');
  await pagina.locator('#b_server[style*="opacity: 1"]').click();
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url());
  await otra.evaluate(
    (ip_kiv) => {
      const otro = { nombre_server: 'Otro', serial: 'otro', ip_kiv };
      localStorage.servidores = JSON.stringify([...JSON.parse(localStorage.servidores), otro]);
      localStorage.server_fast = 'otro';
    },
    app.kiv3.direccion.replace('127.0.0.1', 'localhost'),
  );
  await otra.reload();
  await otra.locator('#b_server[style*="opacity: 1"]').click();
  app.kiv3.peticiones.length = 0;
  await pagina.fill('#userid', '1');
  await pagina.fill('#usuario', 'demo');
  await pagina.fill('#contra', 'demo');
  await pagina.click('#bsiguiente');
  // It begins anew, at the server that is chosen now.
  await pagina.locator('#server_select', { hasText: 'Otro' }).waitFor();
  expect(app.kiv3.peticiones.map(({ servicio }) => servicio)).not.toContain('login');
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
  );
  const pagina = await app.abrir('index');
  const contestar = await retener(pagina, /fn_User_Supervisa/, (ruta) =>
    ruta.fulfill({ json: [{ c1: '901,902' }], headers: abierta }),
  );
  await identificar(pagina, '5', 'tomas', 'externo');
  await pagina.locator('#v_empresa').getByText('Atrás').click();
  await pagina.click('#batras');
  await identificar(pagina, '3', 'joaquin', 'cobros');
  await pagina.locator('#suc option').first().waitFor({ state: 'attached' });
  await contestar();
  expect(await clave(pagina, 'registros_todos')).not.toBe('901,902');
  app.kiv3.averias.length = 0;
});

test('who goes back from the choice of company types on, whatever is still answered there', async () => {
  const pagina = await app.abrir('index');
  // An old server, which has to be asked in another way.
  const contestar = await retener(pagina, /Lista_Sucur/, (ruta) =>
    ruta.fulfill({ json: [{ c1: -1 }], headers: abierta }),
  );
  await identificar(pagina, '1', 'demo', 'demo');
  await pagina.locator('#v_empresa').getByText('Atrás').click();
  await pagina.fill('#contra', 'otra');
  await contestar();
  expect(await pagina.getByRole('dialog').count()).toBe(0);
  expect(await pagina.inputValue('#contra')).toBe('otra');
});

test('the session begins with all that the second servers say of the user, and nothing else', async () => {
  const { direccion } = app.kiv3;
  app.kiv3.ejecutar('UPDATE SIST_Usuario_Principal SET CRM_Acceso = ? WHERE CODIGO_USUARIO = 5', [
    `tomas;x;${direccion};nadie;x;${direccion};`,
  ]);
  app.kiv3.averias.push(
    { en: 'portalv2/login', respuesta: [{ id: 'S1', desc: 'Tomás' }, null, { desc: 4 }] },
    { en: /login = 'tomas'/, respuesta: [{ c1: 77 }, {}] },
    { en: /login = 'nadie'/, respuesta: [{ c1: 'FIN' }] },
    { en: 'PortalV2/fn_User_Supervisa', espera: 800, respuesta: [{ c1: '77, 78' }] },
  );
  const pagina = await app.abrir('index');
  await entrar(pagina, 'tomas');
  app.kiv3.averias.length = 0;
  expect(await pagina.evaluate(() => ({ ...localStorage }))).toMatchObject({
    yek1: 'true',
    id_user_yek1: '77',
    id_emp_yek1: '4',
    registros_todos: '77,78',
    yek2: 'true',
  });
  expect(await clave(pagina, 'id_user_yek2')).toBeNull();

  // Nor does any of it stay for his colleague, who takes the device after him.
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  await entrar(pagina, 'joaquin');
  expect(await clave(pagina, 'nombres_yek1')).toBeNull();
});

test('nothing of one company reaches another, however often the user comes back', async () => {
  app.kiv3.averias.push({ en: /GS1_Empresa.* FROM .* CORP = '02'/s, respuesta: [] });
  const pagina = await app.abrir('index', { aparato: { edicion: 'advanced' } });
  for (const [empresa, prefijo] of [
    ['01', '7501234'],
    ['02', ''],
    ['02', ''],
  ] as const) {
    await entrar(pagina, 'demo', empresa);
    expect(await clave(pagina, 'empresa_GS1')).toBe(prefijo);
    await pagina.getByRole('button', { name: 'Menú' }).click();
    await pagina.getByText('Cerrar sesión').click();
    await pagina.waitForURL(/index\.html/);
  }
  app.kiv3.averias.length = 0;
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
  await nueva.getByText('Servidor de KIV3 ERP fuera de línea.').waitFor();
  // Only a name that is typed needs the place of the keyboard.
  const marca = pagina.locator('.marca');
  await nueva.getByLabel('Nombre del servidor').tap();
  expect(await marca.isVisible()).toBe(true);
  await nueva.getByLabel('Editar servidor').click();
  await nueva.getByLabel('Nombre del servidor').tap();
  expect(await marca.isVisible()).toBe(false);
  await nueva.getByLabel('Nombre del servidor').fill('Pruebas');
  await nueva.getByLabel('Guardar nombre').click();
  await pagina.locator('#servidores .my-handle').dragTo(pagina.locator('#server_fast'));
  await pagina.waitForFunction(() => document.querySelector('#server_fast .alias') !== null);
  const servidores = JSON.parse((await clave(pagina, 'servidores')) ?? '');
  expect(servidores[1]).toMatchObject({ nombre_server: 'Pruebas', ip_kiv: 'http://servidor.invalid:81/' });
  expect(await clave(pagina, 'server_fast')).toBe(servidores[1].serial);
  await pagina.getByLabel('Volver').click();
  await pagina.locator('#status_server', { hasText: 'fuera de línea' }).waitFor();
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

test('the newest check decides whether a server can be entered, and each server only for itself', async () => {
  const pagina = await app.abrir('index');
  const contestar = await retener(pagina, /kiv_ver/, (ruta) =>
    ruta.fulfill({ status: 500, headers: abierta }),
  );
  await pagina.reload();
  await pagina.click('#admin_servidores');
  await pagina.getByText('En línea').waitFor();
  await contestar();
  expect(await pagina.getByText('En línea').count()).toBe(1);

  await pagina.getByLabel('Volver').click();
  await pagina.click('#b_anadir_servidor');
  await pagina.fill('#servidor_alias', 'Viejo');
  await pagina.fill('#servidor_ip', `${app.kiv3.direccion}/viejo`);
  await pagina.click('#b_aceptar_anadir_servidor');
  await pagina.route(/viejo/, (ruta) =>
    ruta.fulfill({ body: 'OK', headers: { 'Access-Control-Allow-Origin': '*' } }),
  );
  await pagina.click('#admin_servidores');
  await pagina.locator('#servidores').getByText('Actualice el servidor KIV3').waitFor();
  await pagina.locator('#servidores .my-handle').dragTo(pagina.locator('#server_fast'));
  await pagina.getByLabel('Volver').click();
  await pagina.locator('#status_server', { hasText: 'Actualice' }).waitFor();
  await pagina.click('#b_server', { force: true });
  expect(await pagina.locator('#v_usuario:visible').count()).toBe(0);
});

test('the home page opens also for whom the menu denies it', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  await pagina.evaluate(() => localStorage.setItem('lista_accesos', '{"INInicio":0}'));
  await pagina.reload();
  await pagina.getByRole('button', { name: 'Menú' }).click();
  await pagina.locator('#INInicio').click();
  await pagina.getByText('Usted no tiene acceso a esta función.').waitFor();
});

test('the labels edition logs in without code, company or rights', async () => {
  const pagina = await app.abrir('index', { aparato: { edicion: 'labels' } });
  // Its server is a setting that this build lacks, so the requests come to the app's own address.
  await pagina.route(/kivmovil/, (ruta) =>
    ruta.fulfill({ json: ruta.request().url().includes('/login') ? [{ c1: 'T1', c2: 'Eva Ruiz' }] : [] }),
  );
  await pagina.locator('#b_server[style*="opacity: 1"]').click();
  expect(await pagina.locator('#userid').isVisible()).toBe(false);
  await pagina.fill('#usuario', 'eva');
  await pagina.fill('#contra', 'x');
  await pagina.click('#bsiguiente');
  await pagina.waitForURL(/inicio\.html/);
  // Without it no box screen knows how this device reads codes.
  expect(await clave(pagina, 'fabricante')).toBeTruthy();
  expect(await pagina.locator('#modmenu_nombre').textContent()).toBe('Eva Ruiz');
});
