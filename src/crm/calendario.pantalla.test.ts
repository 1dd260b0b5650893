import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { esperarServidor, tocar } from '../../tests/manos.ts';
import { tiempo } from '../shell/tiempo.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const casilla = (pagina: Page, name: string) => pagina.getByRole('checkbox', { name });
const marcados = (pagina: Page) =>
  pagina.locator('.agenda-elegible:visible', { has: pagina.locator(':checked') }).allInnerTexts();

/** Whose events were asked for, each time. */
const pedidos = () =>
  app.kiv3.peticiones
    .filter(({ servicio }) => servicio === 'w_cal/ls_events')
    .map(({ valores }) => valores.get('v_users'));

test('an event is kept until the server has it, with those who attend; agendas are chosen apart', async () => {
  const pagina = await app.abrir('calendario', { usuario: 'demo' });
  await pagina.getByText('Inventario de la cámara fría').waitFor();
  expect(pedidos().at(-1)).toBe('1');

  await tocar(pagina, 'Nuevo evento a las 9:00');
  await pagina.getByLabel('Asunto').fill("Visita a O'Neil & Cía");
  await pagina.getByLabel('Hora de inicio').selectOption('10:05');
  expect(await pagina.getByLabel('Hora de fin').inputValue()).toBe('11:05');
  await pagina.locator('#evento_asistentes').tap();
  await casilla(pagina, 'Mariana Robles Ibarra').tap();
  await tocar(pagina, 'Aceptar');
  await pagina.getByText('Seleccione un usuario').waitFor();
  await tocar(pagina, 'Ok');
  await casilla(pagina, 'Mariana Robles Ibarra').tap();
  await casilla(pagina, 'Tomás Villaseñor Ortega').tap();
  expect(await marcados(pagina)).toEqual(['Mariana Robles Ibarra', 'Tomás Villaseñor Ortega']);
  await tocar(pagina, 'Aceptar');

  app.kiv3.averias.push({ en: 'w_cal/new_event', falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  expect(await pagina.getByLabel('Asunto').inputValue()).toBe("Visita a O'Neil & Cía");
  // The server stores it, but its answer gets lost.
  app.kiv3.averias.push({ en: 'w_cal/new_event', falla: 'a medias', veces: 1 });
  await pagina.getByRole('button', { name: 'Guardar' }).dblclick();
  await tocar(pagina, /^Visita a O'Neil.* 10:05/);
  expect(
    app.kiv3.filas(
      `SELECT AUTOR, ASISTENTES, INICIO, FIN, FECHA = HASTA igual FROM SRV_Agenda WHERE ASUNTO LIKE 'Visita a O%'`,
    ),
  ).toEqual([{ AUTOR: 1, ASISTENTES: '1,5', INICIO: '10:05', FIN: '11:05', igual: 1 }]);

  // Its form opens also when nobody says what has become of it.
  app.kiv3.averias.push({ en: 'w_cal/ls_events', falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Editar evento');
  await pagina.getByLabel('Asunto').fill('Visita cancelada');
  await tocar(pagina, 'Guardar');
  await pagina.getByRole('button', { name: /Visita cancelada/ }).waitFor();

  // What the choice of attendees marked is marked here too; it counts only once it's accepted.
  await tocar(pagina, 'Elegir agendas');
  expect(await marcados(pagina)).toEqual(['Mariana Robles Ibarra', 'Tomás Villaseñor Ortega']);
  await casilla(pagina, 'Mariana Robles Ibarra').tap();
  await tocar(pagina, 'Volver');
  expect(pedidos().at(-1)).toBe('1');
  await tocar(pagina, 'Elegir agendas');
  for (const nombre of await marcados(pagina)) await casilla(pagina, nombre).tap();
  await tocar(pagina, 'Aceptar');
  await expect.poll(() => pedidos().at(-1)).toBe('');
  await expect.poll(() => pagina.getByText('Visita cancelada').count()).toBe(0);
  // Whoever doesn't see his event reads that it is there.
  await tocar(pagina, 'Nuevo evento');
  await pagina.getByLabel('Asunto').fill('Invisible');
  await tocar(pagina, 'Guardar');
  await pagina.getByText('No está entre las agendas que ves').waitFor();
});

test('events of others are only read; a month that did not come can be asked for again, and one that did stays', async () => {
  app.kiv3.averias.push({ en: 'w_cal/ls_events', falla: 'error 500', veces: 1 });
  app.kiv3.ejecutar(`UPDATE SRV_Agenda SET AUTOR = 5 WHERE ASUNTO LIKE 'Inventario%'`);
  const pagina = await app.abrir('calendario', { usuario: 'demo' });
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Reintentar');
  await tocar(pagina, /Inventario de la cámara fría/);
  await pagina.locator('#modevento').getByText('Mariana Robles Ibarra').waitFor();
  expect(await pagina.getByRole('button', { name: 'Editar evento' }).count()).toBe(0);
  await tocar(pagina, 'Volver');
  app.kiv3.averias.push({ en: 'w_cal/ls_events', falla: 'error 500', veces: 1 });
  await pagina.evaluate(() => window.aparato.reanudar());
  await tocar(pagina, 'Ok');
  await pagina.getByRole('button', { name: 'Reintentar' }).waitFor();
  await pagina.getByRole('button', { name: /Inventario de la cámara fría/ }).waitFor();
});

test('an event of which only the subject was changed stays where a colleague has moved it', async () => {
  app.kiv3.ejecutar(`UPDATE SRV_Agenda SET AUTOR = 1 WHERE ASUNTO LIKE 'Inventario%'`);
  let pagina = await app.abrir('calendario', { usuario: 'demo' });
  await tocar(pagina, /Inventario de la cámara fría/);
  app.kiv3.ejecutar(`UPDATE SRV_Agenda SET INICIO = '14:00', FIN = '15:00' WHERE ASUNTO LIKE 'Inventario%'`);
  await tocar(pagina, 'Editar evento');
  expect(await pagina.getByLabel('Hora de inicio').inputValue()).toBe('14:00');
  await pagina.getByLabel('Asunto').fill('Inventario completo');
  app.kiv3.ejecutar(`UPDATE SRV_Agenda SET INICIO = '16:00', FIN = '17:00' WHERE ASUNTO LIKE 'Inventario%'`);
  pagina = await reabrir(pagina);
  await tocar(pagina, 'Entendido');
  await tocar(pagina, /Inventario de la cámara fría/);
  await tocar(pagina, 'Editar evento');
  await expect.poll(() => pagina.getByLabel('Asunto').inputValue()).toBe('Inventario completo');
  await tocar(pagina, 'Guardar');
  await pagina.getByRole('button', { name: /Inventario completo/ }).waitFor();
  expect(app.kiv3.filas(`SELECT INICIO, FIN FROM SRV_Agenda WHERE ASUNTO = 'Inventario completo'`)).toEqual([
    { INICIO: '16:00', FIN: '17:00' },
  ]);

  // Whoever gave it another end did so for the hour that he saw.
  await tocar(pagina, /Inventario completo/);
  await tocar(pagina, 'Editar evento');
  await pagina.getByLabel('Hora de fin').selectOption('18:00');
  app.kiv3.ejecutar(`UPDATE SRV_Agenda SET INICIO = '15:00', FIN = '16:00' WHERE ASUNTO LIKE 'Inventario%'`);
  pagina = await reabrir(pagina);
  await tocar(pagina, 'Entendido');
  await tocar(pagina, /Inventario completo/);
  await tocar(pagina, 'Editar evento');
  await expect.poll(() => pagina.getByLabel('Hora de fin').inputValue()).toBe('18:00');
  expect(await pagina.getByLabel('Hora de inicio').inputValue()).toBe('16:00');
});

test('an unfinished event is named and led to, and leaves the next one alone', async () => {
  const hoy = new Date();
  const manana = new Date(hoy.getFullYear(), hoy.getMonth(), hoy.getDate() + 1);
  const dejados = (pagina: Page) => pagina.getByRole('dialog').getByRole('listitem').allInnerTexts();
  let pagina = await app.abrir('calendario', { usuario: 'demo' });
  await tocar(pagina, 'Nuevo evento a las 8:00');
  await pagina.getByLabel('Hora de inicio').selectOption('08:30');
  await pagina.getByLabel('Asunto').fill('Comida con Ana');
  pagina = await reabrir(pagina);
  // He missed the button beside it.
  await tocar(pagina, 'Descartar');
  await tocar(pagina, 'Cancelar');
  await tocar(pagina, 'Entendido');
  await tocar(pagina, 'Siguiente');
  await tocar(pagina, 'Nuevo evento a las 16:00');
  expect(await pagina.getByLabel('Asunto').inputValue()).toBe('');
  expect(await pagina.getByLabel('Hora de inicio').inputValue()).toBe('16:00');
  await pagina.getByLabel('Asunto').fill('Corte de caja');
  await tocar(pagina, 'Guardar');
  await pagina.getByRole('button', { name: /Corte de caja/ }).waitFor();
  // Who only chose an hour has nothing to finish.
  await tocar(pagina, 'Nuevo evento a las 17:00');
  await pagina.getByLabel('Hora de fin').selectOption('19:00');
  app.kiv3.averias.push({ en: 'w_cal/ls_users', falla: 'error 500', veces: 1 });
  pagina = await reabrir(pagina);
  await tocar(pagina, 'Ok');
  await expect.poll(() => dejados(pagina)).toEqual([`Comida con Ana, ${tiempo.fecha(hoy)} 08:30`]);
  await tocar(pagina, /Comida con Ana/);
  // It opens as soon as those who may attend are known.
  await tocar(pagina, 'Reintentar');
  await expect.poll(() => pagina.getByLabel('Asunto').inputValue()).toBe('Comida con Ana');
  await tocar(pagina, 'Guardar');
  await pagina.getByRole('button', { name: /Comida con Ana/ }).waitFor();
  expect(
    app.kiv3.filas(
      `SELECT ASUNTO, FECHA, INICIO, FIN FROM SRV_Agenda WHERE ASUNTO IN ('Comida con Ana', 'Corte de caja') ORDER BY INICIO`,
    ),
  ).toEqual([
    { ASUNTO: 'Comida con Ana', FECHA: tiempo.fecha(hoy), INICIO: '08:30', FIN: '09:30' },
    { ASUNTO: 'Corte de caja', FECHA: tiempo.fecha(manana), INICIO: '16:00', FIN: '17:00' },
  ]);
  pagina = await reabrir(pagina);
  await pagina.getByRole('button', { name: /Comida con Ana/ }).waitFor();
  expect(await dejados(pagina)).toEqual([]);
});

test('an event that may have arrived is asked about when another form says the same, and holds up no other one', async () => {
  const pagina = await app.abrir('calendario', { usuario: 'demo' });
  await pagina.locator('.evento').first().waitFor();
  const crear = async (asunto: string) => {
    await tocar(pagina, 'Nuevo evento');
    await pagina.getByLabel('Asunto').fill(asunto);
    await tocar(pagina, 'Guardar');
  };
  app.kiv3.averias.push(
    { en: 'w_cal/new_event', falla: 'a medias', veces: 1 },
    { en: 'w_cal/ls_events', falla: 'error 500', veces: 1 },
  );
  await crear('Corte de mes');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'OK');
  await crear('Otra cosa');
  await pagina.getByRole('button', { name: /Otra cosa/ }).waitFor({ timeout: 10_000 });
  await esperarServidor(pagina);
  await crear('Corte de mes');
  await tocar(pagina, 'Ya está en el KIV3');
  await tocar(pagina, 'Sí, está ahí');
  await pagina.locator('#modeventoedicion').waitFor({ state: 'hidden' });
  expect(app.kiv3.filas(`SELECT 1 FROM SRV_Agenda WHERE ASUNTO = 'Corte de mes'`)).toHaveLength(1);
});

test('a user without a calendar is told so', async () => {
  app.kiv3.averias.push({ en: 'w_cal/ls_users', respuesta: [] });
  const pagina = await app.abrir('calendario', { usuario: 'demo' });
  await pagina.getByText('Usuario YEK sin configurar.').waitFor();
});

test('a user whom the login could not connect to the second server is told so, and stays logged in', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  // The home screen asks that server, too.
  await pagina.waitForLoadState('networkidle');
  await pagina.evaluate(() => localStorage.removeItem('sesion_yek1'));
  const antes = app.kiv3.peticiones.length;
  await pagina.goto(pagina.url().replace('inicio', 'calendario'));
  await pagina.getByText('No hay conexión con el servidor YEK1').waitFor();
  expect(app.kiv3.peticiones.slice(antes).filter(({ servicio }) => /^w_cal|^wsql/.test(servicio))).toEqual(
    [],
  );
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/inicio/);
});
