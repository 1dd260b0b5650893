import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

const rojo = 'rgb(251, 143, 141)';
const verde = 'rgb(176, 227, 116)';
const blanco = 'rgb(255, 255, 255)';

const fondo = (pagina: Page, id: string) =>
  pagina.locator(`#${id}`).evaluate((lugar) => getComputedStyle(lugar).backgroundColor);

test('a field is marked while it differs from what it held, and begins anew after a save', async () => {
  const pagina = await app.abrir('campos.muestra');
  await pagina.fill('#ciudad', 'Quito');
  await pagina.selectOption('#tipo', 'Mayorista');
  expect([await fondo(pagina, 'ciudad'), await fondo(pagina, 'tipo')]).toEqual([verde, verde]);
  await pagina.fill('#ciudad', 'Tulcán');
  expect(await fondo(pagina, 'ciudad')).toBe(blanco);

  await pagina.getByRole('button', { name: 'Guardado' }).tap();
  expect(await fondo(pagina, 'tipo')).toBe(blanco);
  await pagina.selectOption('#tipo', 'Minorista');
  expect(await fondo(pagina, 'tipo')).toBe(verde);
});

test('missing fields flash in sight and get back the mark they had', async () => {
  const pagina = await app.abrir('campos.muestra');
  await pagina.fill('#nombre', '');
  // Two seconds can be short on a busy machine, so the flash stands still while it is looked at.
  const animaciones = await pagina.context().newCDPSession(pagina);
  await animaciones.send('Animation.enable');
  await animaciones.send('Animation.setPlaybackRate', { playbackRate: 0 });
  await pagina.getByRole('button', { name: 'Guardar' }).tap();
  expect([await fondo(pagina, 'nombre'), await fondo(pagina, 'ciudad')]).toEqual([rojo, blanco]);
  await animaciones.send('Animation.setPlaybackRate', { playbackRate: 1 });
  await expect.poll(async () => (await pagina.locator('#nombre').boundingBox())?.y).toBeGreaterThan(0);
  await expect.poll(() => fondo(pagina, 'nombre'), { timeout: 5000 }).toBe(verde);
});

test('an address is judged at once, however long it is', async () => {
  const pagina = await app.abrir('campos.muestra');
  for (const [correo, valido] of [
    ['ana.maria-lopez@frutas-valle.com.ec', true],
    ['a@b.co', true],
    ['ana@frutas.info', false],
    ['ana lopez@frutas.ec', false],
    ['ana.frutas.ec', false],
    ['ana@frutas.ec.', false],
    ['ana..lopez@frutas.ec', false],
    ['peña@frutas.ec', false],
    ['a'.repeat(60), false],
    [`${'a.'.repeat(20_000)}@`, false],
    ['', false],
  ] as const) {
    await pagina.fill('#correo', correo);
    expect(await fondo(pagina, 'correo'), correo.slice(0, 60)).toBe(valido ? blanco : rojo);
  }
});

test('typing takes the warning off the cell, and a scanner finds its field empty', async () => {
  const pagina = await app.abrir('campos.muestra');
  expect(await fondo(pagina, 'celda')).toBe(rojo);
  await pagina.locator('#correo').pressSequentially('viejo');
  expect(await fondo(pagina, 'celda')).toBe('rgba(0, 0, 0, 0)');
  await pagina.getByRole('button', { name: 'Otro código' }).tap();
  await pagina.keyboard.type('7501');
  expect(await pagina.inputValue('#correo')).toBe('7501');
});
