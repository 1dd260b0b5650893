import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { tocar } from '../../../tests/manos.ts';

const app = usarApp();

/** What the last dialog gave back, once it is closed. */
async function resultado(pagina: Page): Promise<string | null> {
  await pagina.locator('#salida:not(:empty)').waitFor();
  return pagina.textContent('#salida');
}

const alLado = (pagina: Page) => pagina.touchscreen.tap(195, 20);

test('a text is kept until its dialog takes it or the user gives up', async () => {
  const pagina = await app.abrir('dialogos.muestra');
  await tocar(pagina, 'Texto');
  await pagina.keyboard.press('Enter');
  await pagina.getByText('¡Ingrese la dirección IP!').waitFor();
  await pagina.keyboard.type('192.168.1.20');
  await alLado(pagina);
  await tocar(pagina, 'Aceptar');
  expect(await resultado(pagina)).toBe('"192.168.1.20"');

  await tocar(pagina, 'Observación');
  await tocar(pagina, 'Cancelar');
  expect(await resultado(pagina)).toBe('nada');

  await tocar(pagina, 'Observación');
  await pagina.locator('dialog').getByRole('textbox').fill('');
  await tocar(pagina, 'Guardar');
  expect(await resultado(pagina), 'an empty text is an answer').toBe('""');
});

/** The moment in which a new dialog takes no answer is short, so it stands still while the user taps. */
async function congelar(pagina: Page): Promise<() => Promise<unknown>> {
  const animaciones = await pagina.context().newCDPSession(pagina);
  await animaciones.send('Animation.enable');
  await animaciones.send('Animation.setPlaybackRate', { playbackRate: 0 });
  return () => animaciones.send('Animation.setPlaybackRate', { playbackRate: 1 });
}

test('a dialog closes by a tap beside it, not by the second tap of a hasty finger', async () => {
  const pagina = await app.abrir('dialogos.muestra');
  await pagina.getByRole('button', { name: 'Confirmar', exact: true }).dblclick();
  expect(await pagina.getByRole('dialog').isVisible()).toBe(true);
  await pagina.waitForTimeout(300);
  await alLado(pagina);
  expect(await resultado(pagina)).toBe('false');

  await tocar(pagina, 'Aviso breve');
  await resultado(pagina);
  expect(await pagina.getByRole('dialog').count(), 'it went by itself').toBe(0);
});

test('what is said at the same time is read one after the other, and a tap that comes too soon answers nothing', async () => {
  const pagina = await app.abrir('dialogos.muestra');
  const abiertos = () => pagina.locator('dialog[open]').allInnerTexts();
  await tocar(pagina, 'A la vez');
  expect(await abiertos()).toEqual([expect.stringMatching(/No hay conexión\s+2 veces/)]);
  await pagina.waitForTimeout(300);
  const seguir = await congelar(pagina);
  await alLado(pagina);
  await pagina.getByText('¿Guardar en el dispositivo?').waitFor();
  await pagina.waitForTimeout(300);
  const aceptar = await pagina.getByRole('button', { name: 'Aceptar' }).boundingBox();
  await pagina.touchscreen.tap((aceptar?.x ?? 0) + 20, (aceptar?.y ?? 0) + 20);
  expect(await abiertos()).toEqual([expect.stringContaining('¿Guardar en el dispositivo?')]);
  await seguir();
  await tocar(pagina, 'Aceptar');
  await pagina.locator('dialog').getByRole('textbox').fill('Norte');
  await tocar(pagina, 'Aceptar');
  expect(await resultado(pagina)).toBe('[null,null,true,"Norte"]');
});
