import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import type { ServidorDatos } from '../../stand-ins/kiv3/motor/servidor.ts';
import { iniciarYek } from '../../stand-ins/yek/servidor.ts';
import { usarApp } from '../../tests/app.ts';
import { entrar } from '../../tests/entrar.ts';

const app = usarApp();
let yek: ServidorDatos;

beforeAll(async () => {
  yek = await iniciarYek();
});
afterAll(() => yek.cerrar());
afterEach(() => {
  yek.averias.length = 0;
});

/** What home has to say of the company's own server may come at any moment. */
const avisos = (pagina: Page) =>
  pagina.locator('dialog[open]').filter({ hasNotText: 'Paneles desactualizados' });

const acceso = (clave: string) =>
  app.kiv3.ejecutar('UPDATE SIST_Usuario_Principal SET CRM_Acceso = ? WHERE CODIGO_USUARIO = 5', [
    `tomas;${clave};${yek.direccion};;;http://;`,
  ]);

test('a second server that forgot its session is logged in to again, once and quietly, or its pages say so', async () => {
  acceso('externo');
  const pagina = await app.abrir('index');
  await entrar(pagina, 'tomas');
  await pagina.locator('#num_tickets', { hasText: /\d/ }).waitFor();
  const entradas = () => yek.peticiones.filter(({ servicio }) => servicio === 'portalv2/login').length;
  const antes = entradas();

  yek.sesiones.clear();
  await pagina.reload();
  for (const tarjeta of ['tickets', 'eventos', 'tareas'])
    await pagina.locator(`#num_${tarjeta}`, { hasText: /\d/ }).waitFor();
  expect(entradas()).toBe(antes + 1);
  expect(await avisos(pagina).count()).toBe(0);

  // What is written arrives, too.
  await pagina.goto(pagina.url().replace('inicio.html', 'casos.html?_CASOS_TODOS'));
  await pagina.getByRole('button', { name: 'Listar todos' }).click();
  await pagina.locator('.tanda > *').first().click();
  await pagina.getByRole('tab', { name: '+ Opciones' }).click();
  await pagina.getByRole('button', { name: 'Nuevo comentario' }).click();
  await pagina.getByPlaceholder('Escribe un comentario... ').fill('Ya funciona');
  yek.sesiones.clear();
  await pagina.getByRole('button', { name: 'Guardar' }).click();
  await pagina.getByRole('tabpanel', { name: '+ Opciones' }).getByText('Ya funciona').waitFor();

  // A new password that the profile doesn't know.
  acceso('vieja');
  yek.sesiones.clear();
  await pagina.goto(pagina.url().replace(/casos.*/, 'inicio.html'));
  await pagina.locator('#lista_eventos').getByText('No se pudo cargar').waitFor();
  expect(await avisos(pagina).count()).toBe(0);
  await pagina.goto(pagina.url().replace('inicio.html', 'calendario.html'));
  await pagina.getByText('El servidor YEK cerró tu sesión').waitFor();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.goto(pagina.url().replace('calendario.html', 'pedidos.html'));
  await pagina.getByText('Nuevo pedido').first().waitFor();
});

test('a second server may say in words of its own that it forgot the session', async () => {
  acceso('externo');
  const pagina = await app.abrir('index');
  await entrar(pagina, 'tomas');
  const contados = () => pagina.locator('#num_tickets', { hasText: /\d/ }).waitFor();
  await contados();
  yek.averias.push({
    en: () => true,
    alterar: (respuesta) =>
      Array.isArray(respuesta) && respuesta[0]?.ERR ? [{ ERR: 'Session expired' }] : respuesta,
  });
  yek.sesiones.clear();
  await pagina.reload();
  await contados();
});

test('a second server may give its user the same session each time', async () => {
  acceso('externo');
  const pagina = await app.abrir('index');
  await entrar(pagina, 'tomas');
  const contados = () => pagina.locator('#num_tickets', { hasText: /\d/ }).waitFor();
  await contados();
  const [[suya = '', datos] = []] = yek.sesiones;
  yek.averias.push({
    en: 'portalv2/login',
    alterar(respuesta) {
      if (datos) yek.sesiones.set(suya, datos);
      return (respuesta as object[]).map((fila, n) => (n ? fila : { ...fila, id: suya }));
    },
  });
  yek.sesiones.clear();
  await pagina.reload();
  await contados();
});
