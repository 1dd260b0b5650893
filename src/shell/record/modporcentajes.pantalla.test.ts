import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

/** Whether the arc covers the ring at an angle, clockwise from the top. */
async function cubierto(pagina: Page, id: string, grados: number): Promise<boolean> {
  const caja = await pagina.locator(`[id="${id}"] .anillo`).boundingBox();
  if (!caja) throw new Error(`There is no ring in ${id}`);
  const angulo = ((grados - 90) * Math.PI) / 180;
  const clip = {
    x: Math.round(caja.x + 75 + 67.5 * Math.cos(angulo)),
    y: Math.round(caja.y + 75 + 67.5 * Math.sin(angulo)),
    width: 1,
    height: 1,
  };
  const punto = (await pagina.screenshot({ clip })).toString('base64');
  return pagina.evaluate(async (png) => {
    const imagen = new Image();
    imagen.src = `data:image/png;base64,${png}`;
    await imagen.decode();
    const lienzo = new OffscreenCanvas(1, 1).getContext('2d') as OffscreenCanvasRenderingContext2D;
    lienzo.drawImage(imagen, 0, 0);
    return (lienzo.getImageData(0, 0, 1, 1).data[0] ?? 0) < 128;
  }, punto);
}

test('the arc runs clockwise from the top, and strange values still make a ring', async () => {
  const pagina = await app.abrir('modporcentajes.muestra', { alto: 1200 });
  for (const [valor, ...esperado] of [
    ['0', false, false, false],
    ['25', true, false, false],
    ['150', true, true, true],
    ['-10', false, false, false],
    ['NaN', true, true, true],
    ['Infinity', true, true, true],
  ] as const) {
    const id = `valor${valor}`;
    expect(await pagina.locator(`[id="${id}"]`).innerText(), valor).toBe(`${valor}%`);
    const visto = [
      await cubierto(pagina, id, 45),
      await cubierto(pagina, id, 135),
      await cubierto(pagina, id, 350),
    ];
    expect(visto, valor).toEqual(esperado);
  }
});

test('a later value takes the place of the earlier one and leaves an icon alone', async () => {
  const pagina = await app.abrir('modporcentajes.muestra');
  expect(await pagina.locator('#repetido text').allTextContents()).toEqual(['41%']);
  expect(await pagina.locator('#con-icono text').allTextContents()).toEqual(['41%']);
  expect(await pagina.locator('#con-icono > .icono').count()).toBe(1);
});
