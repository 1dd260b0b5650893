import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { entrar } from '../../../tests/entrar.ts';

const app = usarApp();

/** So many hours from now, as the second server writes it. */
const dentroDe = (horas: number) => {
  const cuando = new Date(Date.now() + horas * 3_600_000);
  const dos = (numero: number) => String(numero).padStart(2, '0');
  return `${cuando.getFullYear()}-${dos(cuando.getMonth() + 1)}-${dos(cuando.getDate())} ${dos(cuando.getHours())}:${dos(cuando.getMinutes())}`;
};

test('the cards show what comes next, and never a value that the server left out', async () => {
  const cita = (asun: string, desde: number) => ({
    asun,
    start_date: dentroDe(desde),
    end_date: dentroDe(desde + 1),
  });
  // It takes the whole day.
  const medianoche = `${dentroDe(0).slice(0, 10)} 00:00`;
  app.kiv3.averias.push({
    en: 'w_cal/ls_events',
    respuesta: [
      cita('Tercera', 72),
      cita('Pasada', -5),
      null,
      { asun: 'Primera', start_date: medianoche, end_date: medianoche },
      { asun: 'Sin día' },
      { ...cita('Segunda', 48), start_date: `${dentroDe(48).slice(0, 10)} 09:30` },
    ],
  });
  app.kiv3.averias.push({ en: /CRM_CASOS/, respuesta: [{ c1: 5, c2: null }, { c1: 'FIN' }] });
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  const eventos = pagina.locator('#inicio_eventos');
  await eventos.getByText('Primera').waitFor();
  expect(
    (await eventos.locator('.cita').allInnerTexts()).map((texto) => /Asunto: (.*)/.exec(texto)?.[1]),
  ).toEqual(['Primera', 'Segunda', 'Tercera']);
  expect(await eventos.locator('.cita').nth(1).innerText()).toContain('De 09:30 a ');
  expect(await eventos.locator('#num_eventos').textContent()).toBe('4');
  await pagina.locator('#num_tickets', { hasText: '1' }).waitFor();
  expect(await pagina.innerText('body')).not.toMatch(/undefined|null|NaN/);
  app.kiv3.averias.length = 0;
});

test('the tickets on the home screen lead to all of them, unless that page is denied', async () => {
  const filas = [1, 2, 3, 4, 5].map((c1) => ({ c1, c2: `Asunto ${c1}` }));
  app.kiv3.averias.push({ en: /CRM_CONTACTOS/, respuesta: [...filas, { c1: 'FIN' }] });
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  const verMas = pagina.getByRole('button', { name: 'Ver más tickets' });
  // The company has no CRM of its own, but the user a second server.
  const conAccesos = async (lista_accesos: string) => {
    const valores = { yek1: 'false', yek2: 'true', CRM0: '0', CRM1: '0', lista_accesos };
    await pagina.evaluate((nuevos) => void Object.assign(localStorage, nuevos), valores);
    await pagina.reload();
    await verMas.click();
  };
  await conAccesos('{"TKAbiert":0}');
  await pagina.getByText('Usted no tiene acceso a esta función.').waitFor();
  await conAccesos('{}');
  await pagina.waitForURL(/casos/);
  await pagina.getByRole('heading', { name: 'Tickets' }).waitFor();
  app.kiv3.averias.length = 0;
});

test('a refused warning is told once, and stays away when the user asks for that', async () => {
  app.kiv3.averias.push({ en: 'movil_ConfigPaneles', respuesta: [{ c1: 'ERR: sin licencia' }] });
  const pagina = await app.abrir('index');
  await entrar(pagina);
  const aviso = pagina.locator('dialog', { hasText: 'ERR: sin licencia' });
  await aviso.getByRole('checkbox').check();
  await aviso.getByRole('button', { name: 'OK' }).click();
  await pagina.getByRole('button', { name: 'Avisos' }).click();
  await pagina.locator('#lista_avisos').getByText('ERR: sin licencia').waitFor();
  const leido = pagina.waitForResponse(/movil_ConfigPaneles/);
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  await entrar(pagina);
  await leido;
  await pagina.waitForTimeout(300);
  expect(await aviso.count()).toBe(0);

  // An update of the app drops what the device kept, and with it the day of that wish.
  await pagina.evaluate(() => localStorage.removeItem('version_app'));
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  await pagina.getByRole('button', { name: 'Siguiente' }).click();
  await pagina.click('#b_publi');
  await entrar(pagina);
  await aviso.waitFor();
  app.kiv3.averias.length = 0;
});

test('outdated panels are told once after each login, and only to who may open them', async () => {
  const aviso = (pagina: Page) => pagina.locator('dialog', { hasText: 'Existen Paneles desactualizados' });
  const campana = (pagina: Page) => pagina.getByRole('button', { name: 'Avisos' });
  const pagina = await app.abrir('index');
  // The company's zones, which don't come, have nothing to do with it.
  app.kiv3.averias.push({ en: /SIST_LISTA_5/, falla: 'error 500', veces: 1 });
  await entrar(pagina);
  await aviso(pagina).getByRole('button', { name: 'OK' }).click();
  await pagina.reload();
  await campana(pagina).waitFor();
  expect(await aviso(pagina).count()).toBe(0);

  app.kiv3.ejecutar("UPDATE SRV_Accesos SET NEGADOS = 'GEPanel' WHERE CODIGO_USUARIO = 1");
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  await entrar(pagina);
  await campana(pagina).waitFor();
  expect(await aviso(pagina).count()).toBe(0);
});

test('a message looks on the home page as on any other', async () => {
  const aspecto = async (nombre: string) => {
    const pagina = await app.abrir(nombre, { usuario: 'demo' });
    await pagina.getByRole('button', { name: 'Menú' }).waitFor();
    await pagina.evaluate(() => dispatchEvent(new Event('almacenlleno')));
    const mensaje = pagina.getByRole('dialog');
    await mensaje.getByText('La memoria de la aplicación está llena').waitFor();
    const fondo = await mensaje.evaluate((uno) => getComputedStyle(uno).backgroundColor);
    return [fondo, await mensaje.boundingBox()];
  };
  expect(await aspecto('inicio')).toEqual(await aspecto('inventario'));
});
