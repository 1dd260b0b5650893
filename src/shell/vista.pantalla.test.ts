import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

test('what comes late for one opening never gets into the next, and typed text stays', async () => {
  const pagina = await app.abrir('vista.muestra');
  await pagina.clock.install();
  const tocar = (nombre: string) => pagina.getByRole('button', { name: nombre }).dispatchEvent('click');
  await tocar('Abrir uno');
  await tocar('Abrir dos');
  await pagina.getByLabel('Nota').fill('a medio escribir');
  await pagina.getByText('dos Registro dos').waitFor();
  await pagina.clock.runFor(600);
  expect(await pagina.textContent('#ficha h1')).toBe('dos Registro dos');
  expect(await pagina.getByLabel('Nota').inputValue()).toBe('a medio escribir');
});

test('a tap counts when something arrives while the finger is down', async () => {
  const pagina = await app.abrir('vista.muestra');
  await pagina.getByRole('button', { name: 'Abrir uno' }).dispatchEvent('click');
  await pagina.locator('#ficha svg').hover();
  await pagina.mouse.down();
  await pagina.getByText('uno Registro uno').waitFor();
  await pagina.mouse.up();
  expect(await pagina.textContent('output')).toBe('1');
});

test('a save runs once, and leads nowhere when the user has gone elsewhere', async () => {
  const pagina = await app.abrir('vista.muestra');
  await pagina.clock.install();
  const tocar = (nombre: string) => pagina.getByRole('button', { name: nombre }).dispatchEvent('click');
  await tocar('Abrir uno');
  await tocar('Guardar');
  await tocar('Guardar');
  expect(await pagina.textContent('output')).toBe('1');
  await pagina.locator('#ficha').waitFor({ state: 'hidden' });

  await tocar('Abrir uno');
  await tocar('Guardar');
  await tocar('Abrir dos');
  await pagina.clock.runFor(600);
  expect(await pagina.locator('#ficha').isVisible()).toBe(true);
});

test('the veil comes down however the work ends', async () => {
  const pagina = await app.abrir('vista.muestra');
  const tocar = (nombre: string) => pagina.getByRole('button', { name: nombre }).dispatchEvent('click');
  await tocar('Abrir dos');
  await tocar('Fallar');
  await pagina.locator('#modmenuespera').waitFor({ state: 'hidden' });
});
