import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

const tocar = (pagina: Page, boton: string) => pagina.getByRole('button', { name: boton, exact: true }).tap();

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
  await pagina.getByText('Ingrese la Ip address!').waitFor();
  await pagina.keyboard.type('192.168.1.20');
  await alLado(pagina);
  await tocar(pagina, 'Aceptar');
  expect(await resultado(pagina)).toBe('"192.168.1.20"');

  await tocar(pagina, 'Observación');
  await tocar(pagina, 'Cancelar');
  expect(await resultado(pagina)).toBe('nada');

  await tocar(pagina, 'Observación');
  await pagina.getByRole('textbox').fill('');
  await tocar(pagina, 'Guardar');
  expect(await resultado(pagina), 'an empty text is an answer').toBe('""');
});

test('a dialog closes by a tap beside it, not by one on its own edge', async () => {
  const pagina = await app.abrir('dialogos.muestra');
  await tocar(pagina, 'Confirmar');
  const caja = await pagina.getByRole('dialog').boundingBox();
  await pagina.touchscreen.tap((caja?.x ?? 0) + 8, (caja?.y ?? 0) + 8);
  expect(await pagina.getByRole('dialog').isVisible()).toBe(true);
  await pagina.waitForTimeout(300);
  await alLado(pagina);
  expect(await resultado(pagina)).toBe('false');
});

test('the second tap of a hasty finger does not close the dialog that the first one opened', async () => {
  const pagina = await app.abrir('dialogos.muestra');
  await pagina.getByRole('button', { name: 'Confirmar', exact: true }).dblclick();
  expect(await pagina.getByRole('dialog').isVisible()).toBe(true);
});

test('messages with a time go by themselves; without one an alert waits for a tap', async () => {
  const pagina = await app.abrir('dialogos.muestra');
  for (const boton of ['Aviso breve', 'Alerta con tiempo', 'Mensaje sin tiempo']) {
    await tocar(pagina, boton);
    await resultado(pagina);
    await pagina.locator('dialog, .modmensaje-breve').waitFor({ state: 'detached' });
  }
  await tocar(pagina, 'Alerta');
  await pagina.waitForTimeout(800);
  expect((await pagina.getByRole('dialog').boundingBox())?.height).toBe(100);
  await alLado(pagina);
  await pagina.locator('dialog').waitFor({ state: 'detached' });
});

test('a question is answered by its buttons alone, and its caller learns the answer', async () => {
  const pagina = await app.abrir('dialogos.muestra');
  for (const [boton, respuesta] of [
    ['Aceptar', 'true'],
    ['Cancelar', 'false'],
  ] as const) {
    await tocar(pagina, 'Pregunta');
    await alLado(pagina);
    await tocar(pagina, boton);
    expect(await resultado(pagina)).toBe(respuesta);
    await pagina.locator('dialog').waitFor({ state: 'detached' });
  }
});

test('what is said at the same time is read one after the other, whatever a hasty finger taps', async () => {
  const pagina = await app.abrir('dialogos.muestra');
  const abiertos = () => pagina.locator('dialog[open]').allInnerTexts();
  await tocar(pagina, 'A la vez');
  expect(await abiertos()).toEqual([expect.stringContaining('No hay conexión')]);
  await pagina.waitForTimeout(300);
  // The moment after the first tap is short, so it stands still while the second one comes.
  const animaciones = await pagina.context().newCDPSession(pagina);
  await animaciones.send('Animation.enable');
  await animaciones.send('Animation.setPlaybackRate', { playbackRate: 0 });
  await alLado(pagina);
  await pagina.getByText('¿Guardar en el dispositivo?').waitFor();
  const aceptar = await pagina.getByRole('button', { name: 'Aceptar' }).boundingBox();
  await pagina.touchscreen.tap((aceptar?.x ?? 0) + 20, (aceptar?.y ?? 0) + 20);
  expect(await abiertos()).toEqual([expect.stringContaining('¿Guardar en el dispositivo?')]);
  await animaciones.send('Animation.setPlaybackRate', { playbackRate: 1 });
  await tocar(pagina, 'Aceptar');
  await pagina.getByRole('textbox').fill('Norte');
  await tocar(pagina, 'Aceptar');
  expect(await resultado(pagina)).toBe('[null,true,"Norte"]');
});
