import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { enDisco, estadoDe, matar, reabrir, usarApp } from '../../tests/app.ts';
import { tocar } from '../../tests/manos.ts';
import { abrirFormulario } from '../../tests/pedidos.ts';

const app = usarApp();

const clave = (pagina: Page, nombre: string) =>
  pagina.evaluate((nombre) => localStorage.getItem(nombre), nombre);
const enServidor = () => [...app.kiv3.sesiones.values()].at(-1);

/** Chooses the other company's branch and asks for the change. */
async function cambiar(pagina: Page): Promise<void> {
  await tocar(pagina, /Cambiar de empresa/);
  await mudar(pagina);
}

async function mudar(pagina: Page): Promise<void> {
  await pagina.selectOption('#emp', '02');
  await pagina.locator('#suc option', { hasText: 'Tlaquepaque' }).waitFor({ state: 'attached' });
  await tocar(pagina, 'Cambiar');
}

test('another company begins with its own rights, currency and branch, and nothing of the last one', async () => {
  app.kiv3.ejecutar(
    `UPDATE SIST_Parametros_1 SET [CURRENCY CODE 1] = 'USD', [CURRENCY NAME1] = 'Dólares' WHERE CORP = '02'`,
  );
  const pagina = await app.abrir('opciones?_Opciones', { usuario: 'demo' });
  const logo = await clave(pagina, 'foto_emp_kiv');
  await pagina.evaluate(() => localStorage.setItem('prod', 'el último producto'));
  await cambiar(pagina);
  await tocar(pagina, 'Cancelar');
  await pagina.waitForURL(/Cambio=CambioEmpresa/);
  await expect.poll(() => pagina.textContent('#empresa_actual')).toBe('Salsas y Conservas La Ceiba');
  for (const [nombre, valor] of Object.entries({
    id_emp_kiv: '02',
    name_suc_kiv: 'Planta Tlaquepaque',
    QS_CLI: 'S0001',
    QS_MON: 'USD',
    nombre_moneda1: 'dólares',
    empresa_GS1: '7509876',
    prod: null,
  }))
    expect(await clave(pagina, nombre), nombre).toBe(valor);
  expect(await clave(pagina, 'foto_emp_kiv')).not.toBe(logo);

  // Without them labels and orders of the company can't be made, and the user has to know why.
  app.kiv3.averias.push({ en: /SIST_Parametros_1/, falla: 'error 500', veces: 1 });
  await pagina.selectOption('#emp', '01');
  await pagina.locator('#suc option', { hasText: 'Guadalajara' }).first().waitFor({ state: 'attached' });
  await tocar(pagina, 'Cambiar');
  await tocar(pagina, 'Cancelar');
  await pagina.getByText('No se pudieron cargar todos los datos de la empresa').waitFor();
  expect(await clave(pagina, 'empresa_GS1')).toBeNull();
  await tocar(pagina, 'Ok');
  await expect.poll(() => pagina.textContent('#empresa_actual')).toBe('Distribuidora La Ceiba, S.A. de C.V.');

  // One that has just begun has none.
  app.kiv3.averias.push({ en: /SIST_Parametros_1/, respuesta: [], veces: 1 });
  await mudar(pagina);
  await tocar(pagina, 'Cancelar');
  await expect.poll(() => pagina.textContent('#empresa_actual')).toBe('Salsas y Conservas La Ceiba');
});

test('what another window has open goes to no other company, and waits for its own', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await abrirFormulario(pagina);
  await pagina.fill('#pn_contacto', 'Rosa');
  await enDisco(pagina);
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url().replace('pedidos.html', 'opciones.html?_Opciones'));
  app.kiv3.averias.push({ en: /SIST_Parametros_1/, falla: 'error 500', veces: 1 });
  await cambiar(otra);
  await tocar(otra, 'Cancelar');
  await pagina.locator('#v_pedido_nuevo').waitFor({ state: 'detached' });
  // The window that moved it goes on to its end, whatever the first one writes by now.
  await pagina.evaluate(() => localStorage.setItem('prod', 'otro'));
  await pagina.reload();
  await tocar(otra, 'Ok');
  await otra.waitForURL(/Cambio=CambioEmpresa/);
  await otra.selectOption('#emp', '01');
  await otra.locator('#suc option', { hasText: 'Guadalajara' }).first().waitFor({ state: 'attached' });
  await tocar(otra, 'Cambiar');
  await tocar(otra, 'Cancelar');
  await expect.poll(() => pagina.inputValue('#pn_contacto').catch(() => '')).toBe('Rosa');
});

test('a change that the server did not make leaves everything where it was', async () => {
  let pagina = await app.abrir('opciones?_Opciones', { usuario: 'demo' });
  app.kiv3.averias.push({ en: 'get_access', falla: 'error 500', veces: 1 });
  await cambiar(pagina);
  await pagina.getByText('Sigues en: Distribuidora La Ceiba').waitFor();
  expect(enServidor()).toMatchObject({ empresa: '01', sucursal: '001' });
  expect(await clave(pagina, 'id_emp_kiv')).toBe('01');
  pagina = await reabrir(pagina);
  await tocar(pagina, /Cambiar de empresa/);
  await pagina.selectOption('#emp', '02');
  await pagina.locator('#suc option', { hasText: 'Tlaquepaque' }).waitFor({ state: 'attached' });

  // An error page says nothing, in whatever words.
  app.kiv3.averias.push({ en: 'Val_Login', falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Cambiar');
  await pagina.getByText('Sigues en: Distribuidora La Ceiba').waitFor();
  expect([enServidor()?.empresa, await clave(pagina, 'id_emp_kiv')]).toEqual(['01', '01']);
  await tocar(pagina, 'Ok');

  // Nobody knows where the session works now, and the server may still be at it.
  app.kiv3.averias.push({ en: ({ valores }) => valores.get('vEmpre_Cod') === '02', falla: 'sin respuesta' });
  await tocar(pagina, 'Cambiar');
  await pagina.getByText('Inicia sesión otra vez').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/index\.html/);
  expect(await clave(pagina, 'sesion_kiv')).toBeNull();
  app.kiv3.averias.length = 0;
});

test('a browser that is killed does not come back with the company that the server has left', async () => {
  const pagina = await app.abrir('opciones?_Opciones', { usuario: 'demo' });
  const antes = await estadoDe(pagina);
  await cambiar(pagina);
  await tocar(pagina, 'Cancelar');
  await pagina.waitForURL(/Cambio=CambioEmpresa/);
  const otra = await matar(pagina, antes);
  await otra.waitForURL(/index\.html/);
});

test('whoever can’t be led back to his company logs in again: the server works in the other one', async () => {
  const pagina = await app.abrir('opciones?_Opciones', { usuario: 'demo' });
  app.kiv3.averias.push(
    { en: 'get_access', falla: 'error 500', veces: 1 },
    { en: ({ valores }) => valores.get('vEmpre_Cod') === '01', falla: 'error 500' },
  );
  await cambiar(pagina);
  await pagina.getByText('Inicia sesión otra vez').waitFor();
  expect(enServidor()?.empresa).toBe('02');
  app.kiv3.averias.length = 0;
});

test('who has no way to the server keeps his session: he could not log in again', async () => {
  const pagina = await app.abrir('opciones?_Opciones', { usuario: 'demo' });
  await tocar(pagina, /Cambiar de empresa/);
  await pagina.selectOption('#emp', '02');
  await pagina.locator('#suc option', { hasText: 'Tlaquepaque' }).waitFor({ state: 'attached' });
  await pagina.context().setOffline(true);
  await tocar(pagina, 'Omitir');
  await tocar(pagina, 'Cambiar');
  await pagina.getByText('Sigues en: Distribuidora La Ceiba').waitFor();
  expect(await clave(pagina, 'lista_accesos')).not.toBeNull();
});

test('a change that breaks off leaves no session to go on with, from the moment that the server is asked', async () => {
  const pagina = await app.abrir('opciones?_Opciones', { usuario: 'demo' });
  const sesion = await pagina.evaluate(() => ({ ...localStorage }));
  app.kiv3.averias.push({ en: 'get_access', falla: 'silencio' });
  const pedidos = pagina.waitForRequest(/get_access/);
  await cambiar(pagina);
  await pedidos;
  await pagina.goto(pagina.url().replace(/opciones.*/, 'pedidos.html'));
  await pagina.waitForURL(/index\.html/);
  app.kiv3.averias.length = 0;

  await pagina.evaluate((valores) => Object.assign(localStorage, valores), sesion);
  await pagina.goto(pagina.url().replace(/index.*/, 'opciones.html?_Opciones'));
  await cambiar(pagina);
  await pagina.getByText('¿Está seguro de sincronizar').waitFor();
  await pagina.reload();
  await pagina.waitForURL(/index\.html/);
});

test('what the device keeps of a company is replaced only by what came whole', async () => {
  const pagina = await app.abrir('opciones?_Opciones', { usuario: 'demo' });
  const zonas = await clave(pagina, 'kiv_zonas');
  const sincronizar = async () => {
    await tocar(pagina, 'Sincronizar datos de la empresa');
    await tocar(pagina, 'Aceptar');
  };
  app.kiv3.ejecutar(
    `UPDATE SIST_LISTA_5 SET DESCRIPTION_SPN = 'Méjico' WHERE GROUP_CATEGORY = 'PAIS' AND CORP = '01'`,
  );
  app.kiv3.averias.push({ en: 'user_Foto', falla: 'corte' });
  await sincronizar();
  await pagina.getByText('No se pudieron cargar los datos').waitFor();
  expect(await clave(pagina, 'kiv_zonas')).toBe(zonas);
  await tocar(pagina, 'Ok');

  app.kiv3.averias.splice(0, 1, { en: /SIST_LISTA_5/, falla: 'silencio' });
  await sincronizar();
  await tocar(pagina, 'Volver sin sincronizar');
  await pagina.locator('#opciones2').waitFor();

  app.kiv3.averias.length = 0;
  await sincronizar();
  await expect.poll(() => clave(pagina, 'kiv_zonas').catch(() => '')).toContain('Méjico');
});
