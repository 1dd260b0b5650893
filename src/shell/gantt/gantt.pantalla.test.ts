import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

test('a thousand tasks open like a few; their columns come and go by name, and a tap leads to a bar', async () => {
  const pagina = await app.abrir('gantt.muestra?1000,plana');
  const duracion = await pagina.evaluate(() => performance.getEntriesByName('gantt')[0]?.duration);
  expect(duracion).toBeLessThan(500);
  expect(await pagina.locator('.fila').count()).toBeLessThan(200);

  const titulos = () => pagina.getByRole('columnheader').allInnerTexts();
  expect((await titulos()).slice(0, 2)).toEqual(['ID', 'Actividad']);
  await pagina.locator('.rejilla').evaluate((tabla) => tabla.scrollTo(0, 9000));
  const fila = pagina.getByText('603 Probar con los usuarios');
  await fila.waitFor();
  await pagina.getByRole('button', { name: 'Columnas' }).tap();
  await pagina.getByRole('switch', { name: 'Inicio' }).tap();
  await expect.poll(titulos).toContain('Inicio');
  // The menu has closed, and the user is where he was.
  expect(await pagina.getByRole('switch').count()).toBe(0);
  expect((await fila.boundingBox())?.y).toBeLessThan(200);

  const barra = pagina.locator('.fila', { has: fila }).locator('.barra');
  await fila.tap();
  await expect.poll(async () => (await barra.boundingBox())?.x).toBeLessThan(390);
  expect((await barra.boundingBox())?.x).toBeGreaterThan(150);
});
