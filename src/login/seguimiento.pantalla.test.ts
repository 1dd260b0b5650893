import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { entrar, identificar } from '../../tests/entrar.ts';

const app = usarApp();

const mover = (pagina: Page, latitud: number) =>
  pagina.evaluate((latitud) => window.aparato.mover({ latitud, longitud: -103.35 }), latitud);

const recibidas = () =>
  app.kiv3.filas('SELECT codigo_usuario, Empresa, codigo_secundario, Latitud FROM Movil_Actividades');

test('the places of a tracked user reach the server, until he logs out', async () => {
  const pagina = await app.abrir('index');
  await entrar(pagina, 'ricardo');
  const suya = { codigo_usuario: 2, Empresa: '01', codigo_secundario: 'Teléfono de ventas' };
  await mover(pagina, 20.7);
  await expect.poll(recibidas).toContainEqual({ ...suya, Latitud: 20.7 });

  await pagina.getByRole('button', { name: 'Menú' }).click();
  await pagina.getByText('Cerrar sesión').click();
  await pagina.waitForURL(/index\.html\?test/);
  const antes = recibidas().length;
  await mover(pagina, 20.8);
  await entrar(pagina, 'demo');
  await mover(pagina, 20.9);
  await pagina.waitForLoadState('networkidle');
  expect(recibidas()).toHaveLength(antes);
});

test('a tracked user who does not allow his location comes in all the same', async () => {
  const pagina = await app.abrir('index');
  await pagina.evaluate(() => window.aparato.cambiar({ permisos: { avisos: true, ubicacion: false } }));
  await entrar(pagina, 'ricardo');
});

test('a location service that never answers keeps nobody from coming in', async () => {
  const pagina = await app.abrir('index');
  await pagina.context().addInitScript(() => {
    const { setTimeout } = window;
    const pronto = (hacer: () => void, espera = 0) => setTimeout(hacer, espera === 20_000 ? 0 : espera);
    Object.assign(window, { setTimeout: pronto });
    Object.assign(window.puente?.ubicacion ?? {}, { configurar: () => new Promise(() => {}) });
  });
  await pagina.reload();
  await entrar(pagina, 'ricardo');
});

test('who is not tracked waits for no location service, neither in nor out', async () => {
  const pagina = await app.abrir('index');
  await pagina.context().addInitScript(() => {
    Object.assign(window.puente?.ubicacion ?? {}, { detener: () => new Promise(() => {}) });
  });
  await pagina.reload();
  await entrar(pagina);
  await pagina.getByRole('button', { name: 'Menú' }).click();
  await pagina.getByText('Cerrar sesión').click();
  await pagina.waitForURL(/index\.html\?test/);
});

test('a device without room for the session tells nobody where its user is', async () => {
  const pagina = await app.abrir('index');
  await pagina.evaluate(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (clave: string, texto: string) {
      if (clave === 'lista_accesos') throw new DOMException('full', 'QuotaExceededError');
      setItem.call(this, clave, texto);
    };
  });
  await identificar(pagina, '2', 'ricardo', 'ventas');
  await pagina.locator('#suc option').first().waitFor({ state: 'attached' });
  await pagina.click('#b_empresa');
  await pagina.getByText('La memoria de la aplicación está llena').waitFor();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByText('No se pudo abrir la sesión').waitFor();
  expect(await pagina.evaluate(() => window.aparato.estado.ubicacion.activo)).toBe(false);
});
