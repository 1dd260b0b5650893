import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { entrar } from '../../../tests/entrar.ts';
import { listo } from '../../../tests/manos.ts';

const app = usarApp();

const abrirMenu = (pagina: Page) => pagina.getByRole('button', { name: 'Menú' }).click();

/** Begins the page anew with other values of the session. */
async function conSesion(pagina: Page, valores: Record<string, string>): Promise<void> {
  await pagina.evaluate((nuevos) => void Object.assign(localStorage, nuevos), valores);
  await pagina.reload();
}

test('the menu marks and opens the section of its page, and opens others in its place', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await pagina.locator('#cssmenu > li:nth-child(6).open > a.actual').waitFor({ state: 'attached' });
  await listo(pagina);
  // By keyboard alone.
  await pagina.getByRole('button', { name: 'Menú' }).press('Enter');
  await pagina.keyboard.press('Escape');
  expect(
    await pagina.getByRole('button', { name: 'Menú' }).evaluate((boton) => boton.matches(':focus')),
  ).toBe(true);
  await pagina.keyboard.press('Enter');
  await pagina.getByRole('link', { name: 'Usuarios conectados' }).click();
  await pagina.waitForURL(/usuarios_conectados/);
  expect(await pagina.evaluate(() => localStorage.acceso)).toBe('ADUsuCon');
});

test('a denied entry answers with the refusal, or is hidden when the company wants that', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  await conSesion(pagina, { lista_accesos: '{"ADUsuari":0}' });
  await abrirMenu(pagina);
  await pagina.getByRole('button', { name: 'Administración' }).click();
  await pagina.getByText('Usuarios', { exact: true }).click();
  await pagina.getByText('Usted no tiene acceso a esta función.').waitFor();
  expect(pagina.url()).toContain('inicio');

  await conSesion(pagina, { ocultar_menus: 'true' });
  await pagina.locator('#ADUsuari[hidden]').waitFor({ state: 'attached' });
  expect(await pagina.locator('#ADEstado[hidden]').count()).toBe(0);
});

test('an edition offers neither what is for others nor pages of a second server that it never connects to', async () => {
  const pagina = await app.abrir('clientes?menu=9', { usuario: 'demo', aparato: { edicion: 'sales' } });
  await pagina.getByRole('heading', { name: 'Cuotas por cobrar' }).waitFor();
  await pagina.locator('#CBCuotas:not([hidden])').waitFor({ state: 'attached' });
  await pagina.locator('#BOConteo[hidden]').waitFor({ state: 'attached' });
  expect(await pagina.locator('#AGCalend, #TKNuevo, #TKGrafic, #YKProyec').count()).toBe(0);
});

test('a page stays closed to whoever may not open it, also by its address', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await conSesion(pagina, { lista_accesos: '{"ADUsuari":0}' });
  await pagina.getByText('Usted no tiene acceso a esta función.').waitFor();
  expect(await pagina.locator('#moduser_1').count()).toBe(0);
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.waitForURL(/inicio/);
  // The same page, with a letter written otherwise.
  await pagina.goto(pagina.url().replace('inicio', '%75suarios'));
  await pagina.getByText('Usted no tiene acceso a esta función.').waitFor();

  const nadie = await app.abrir('usuarios');
  await nadie.waitForURL(/index/);
});

test('the back button closes what is open, and then leads out of the page or of the app', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  const atras = () => pagina.evaluate(() => window.aparato.atras());
  await abrirMenu(pagina);
  await atras();
  await pagina.locator('#modmenu[inert]').waitFor({ state: 'attached' });
  await atras();
  expect(await pagina.evaluate(() => window.aparato.estado.delante)).toBe(false);
  await pagina.evaluate(() => location.assign('usuarios.html'));
  await pagina.locator('#moduser_2').click();
  await pagina.locator('#moduser_cargo').waitFor();
  await atras();
  expect(await pagina.locator('#moduser_detalles').isHidden()).toBe(true);
  // The page leaves, and couldn't say any more that it heard.
  await pagina.evaluate(() => void setTimeout(() => window.aparato.atras()));
  await pagina.waitForURL(/inicio/);
});

test('a server that was restarted sends the user back to the login, with one notice and once', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url());
  for (const una of [pagina, otra]) await una.locator('#modmenu').waitFor({ state: 'attached' });
  app.kiv3.sesiones.clear();
  await otra.evaluate(() => window.aparato.reanudar());
  const enOtra = otra.locator('dialog', { hasText: 'reiniciado' }).getByRole('button');
  await enOtra.waitFor();
  await pagina.evaluate(() => window.aparato.reanudar());
  await pagina.evaluate(() => window.aparato.reanudar());
  await pagina.getByText('El Administrador KIV3 ha reiniciado el Servidor').waitFor();
  expect(await pagina.getByText('El Administrador KIV3 ha reiniciado el Servidor').count()).toBe(1);
  await pagina.locator('dialog', { hasText: 'reiniciado' }).getByRole('button').click();
  await pagina.waitForURL(/index\.html\?test/);

  // His second window still says so when he is in again, and leaves him there.
  await entrar(pagina);
  await enOtra.click();
  await otra.goto(otra.url().replace('inicio', 'pedidos'));
  await otra.getByText('Nuevo pedido').first().waitFor();
});

test('who has logged out in one window is led to the login by the other one too, without a word', async () => {
  const pagina = await app.abrir('usuarios', { usuario: 'demo' });
  await pagina.locator('#moduser_2').waitFor();
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url());
  await abrirMenu(otra);
  await otra.getByRole('button', { name: 'Cerrar sesión' }).click();
  await otra.waitForURL(/index/);
  // It may be on its way there before he taps.
  pagina
    .locator('#moduser_2')
    .click()
    .catch(() => {});
  await pagina.waitForURL(/index/);
  expect(await pagina.getByRole('dialog').count()).toBe(0);
});
