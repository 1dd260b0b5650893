import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

test('a touch shows the values at a label, whatever signs its name has', async () => {
  const pagina = await app.abrir('graficos.muestra');
  const caja = pagina.locator('#negativos');
  await caja.locator('canvas').waitFor();
  await caja.tap({ position: { x: 95, y: 80 } });
  await caja.getByText('Cremería <i>El Roble</i>').waitFor();
  expect(await caja.innerText()).toMatch(/Valor: 15,400/);
});

test('a chart that was drawn in a hidden box fills it once the box is shown', async () => {
  const pagina = await app.abrir('graficos.muestra');
  const lienzo = pagina.locator('#lineas canvas');
  await lienzo.waitFor();
  const caja = pagina.locator('#lineas');
  await caja.evaluate((una) => una.toggleAttribute('hidden'));
  await pagina.setViewportSize({ width: 844, height: 390 });
  await caja.evaluate((una) => una.toggleAttribute('hidden'));
  await expect.poll(async () => (await lienzo.boundingBox())?.width).toBe((await caja.boundingBox())?.width);
});
