import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import type { FotosProducto } from './widgets.ts';

const app = usarApp();

/** Moves a finger sideways over an element. */
async function deslizar(pagina: Page, donde: Locator, distancia: number): Promise<void> {
  const caja = await donde.boundingBox();
  if (!caja) throw new Error('Nothing to swipe on');
  const dedo = await pagina.context().newCDPSession(pagina);
  const y = caja.y + caja.height / 2;
  const desde = caja.x + caja.width / 2 - distancia / 2;
  const tocar = (type: 'touchStart' | 'touchMove' | 'touchEnd', avance?: number) =>
    dedo.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: avance === undefined ? [] : [{ x: desde + distancia * avance, y }],
    });
  await tocar('touchStart', 0);
  for (const avance of [0.25, 0.5, 0.75, 1]) await tocar('touchMove', avance);
  await tocar('touchEnd');
}

test('a switch follows a swipe; a tap only turns it off', async () => {
  const pagina = await app.abrir('widgets.muestra');
  const sonido = pagina.locator('.checkbox', { hasText: 'Mensajes hablados' });
  await sonido.tap();
  expect(await pagina.textContent('#cambios')).toBe('');
  await deslizar(pagina, sonido, 60);
  await deslizar(pagina, sonido, 60);
  expect(await pagina.isChecked('#sonido')).toBe(true);
  await sonido.tap();
  expect(await pagina.textContent('#cambios')).toBe('sonido=true sonido=false ');
});

test('a drop-down opens once for a hasty finger, and closes by its icon or by a tap beside it', async () => {
  const pagina = await app.abrir('widgets.muestra');
  const lista = pagina.getByRole('button', { name: 'Sincronizar' });
  const menu = await pagina.locator('#menu').boundingBox();
  const tocar = () => pagina.touchscreen.tap((menu?.x ?? 0) + 24, (menu?.y ?? 0) + 24);
  // Time stands still between the taps, however slow this machine is.
  await pagina.clock.install();
  await pagina.clock.pauseAt(Date.now() + 60_000);
  await tocar();
  await tocar();
  expect(await lista.isVisible()).toBe(true);
  await pagina.clock.runFor(300);
  await tocar();
  expect(await lista.isVisible()).toBe(false);
  await pagina.clock.runFor(300);
  await tocar();
  await pagina.touchscreen.tap(100, 600);
  expect(await lista.isVisible()).toBe(false);
});

test('the photo carousel tells the product module which photo is in use', async () => {
  const pagina = await app.abrir('widgets.muestra');
  const fotos = () => pagina.evaluate(() => (window as unknown as { fotos: FotosProducto }).fotos);
  const enUso = (numero: number) => pagina.locator(`#circle_${numero}.actual`).waitFor();
  await enUso(2);
  expect(await fotos()).toMatchObject({ tabs_select: 1, img_position_1: '', img_position_2: 2 });

  await pagina.getByRole('tab', { name: 'Foto1' }).tap();
  await enUso(1);
  expect(await fotos()).toMatchObject({ tabs_select: 0, img_position_1: 1, img_position_3: '' });
  expect(await pagina.locator('.carrusel-mandos').count()).toBe(1);

  await deslizar(pagina, pagina.locator('.slider'), -250);
  await enUso(2);
  expect(await pagina.getByRole('tab', { selected: true }).allTextContents()).toEqual([
    expect.stringContaining('Foto2'),
  ]);

  // The photo that the camera fills is also the one on show when it was chosen out of sight.
  const ocultar = (oculto: boolean) =>
    pagina.locator('.slider').evaluate((pista: HTMLElement, uno) => {
      pista.hidden = uno;
    }, oculto);
  await ocultar(true);
  await pagina.getByRole('tab', { name: 'Foto3' }).tap();
  await ocultar(false);
  await expect
    .poll(() => pagina.locator('.slider').evaluate((pista) => pista.scrollLeft / pista.clientWidth))
    .toBe(2);
  expect(await fotos()).toMatchObject({ tabs_select: 2 });
});

test('a comment field grows line by line and speech reaches the device', async () => {
  const pagina = await app.abrir('widgets.muestra');
  const comentario = pagina.getByLabel('Comentario', { exact: true });
  for (const [lineas, filas] of [
    [1, 4],
    [9, 9],
    [2, 4],
  ] as const) {
    await comentario.fill(Array(lineas).fill('texto').join('\n'));
    expect(await comentario.getAttribute('rows')).toBe(String(filas));
  }
  await comentario.fill('uno\n'.repeat(8));
  await pagina.getByRole('button', { name: 'Otro comentario' }).tap();
  expect(await comentario.getAttribute('rows'), 'a field that is added later leaves it alone').toBe('9');
  await pagina.getByRole('button', { name: 'Hablar' }).tap();
  expect(await pagina.evaluate(() => window.aparato.estado.hablado)).toEqual(['Error GS1-128']);
});
