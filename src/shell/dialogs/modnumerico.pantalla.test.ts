import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { tocar } from '../../../tests/manos.ts';

const app = usarApp();

async function teclear(pagina: Page, teclas: string): Promise<void> {
  for (const tecla of teclas.split(' ')) await tocar(pagina, tecla);
}

test('OK gives what was typed to the caller, who may refuse it', async () => {
  const pagina = await app.abrir('modnumerico.muestra');
  await tocar(pagina, 'Conteo');
  expect(await pagina.textContent('#modnumericounidad')).toBe('Pedido: 1,250.00\nKILOGRAMOS');
  await teclear(pagina, '+1 4 5 OK');
  await pagina.getByText('Es demasiado.').waitFor();
  await tocar(pagina, 'Ok');
  expect(await pagina.textContent('#modnumericototal')).toBe('1345');
  await teclear(pagina, 'C 5 2 . 5 OK');
  expect(await pagina.isVisible('#modnumericotemplate')).toBe(false);
  expect(await pagina.locator('#aceptados li').allTextContents()).toEqual(['52.5']);
});

test('each opening follows its own mode, zero is refused where it means nothing, and a tap beside gives no value', async () => {
  const pagina = await app.abrir('modnumerico.muestra');
  await tocar(pagina, 'Conteo');
  await teclear(pagina, '0 OK');
  await tocar(pagina, 'Pedido');
  await teclear(pagina, '. OK');
  await pagina.getByText('El valor no puede ser 0.').waitFor();
  await tocar(pagina, 'Ok');
  expect(await pagina.textContent('#modnumericototal')).toBe('0');
  await teclear(pagina, '7 OK');
  await tocar(pagina, 'Cobro');
  await pagina.touchscreen.tap(195, 800);
  await expect.poll(() => pagina.locator('#aceptados li').allTextContents()).toEqual(['0', '7', 'nada']);
});

test('the grade keypad offers the grades of its last opening, twenty at most', async () => {
  const pagina = await app.abrir('modnumerico.muestra');
  const teclas = pagina.locator('#modclasifictemplate button');
  await tocar(pagina, '21 notas');
  expect(await teclas.count()).toBe(22);
  await pagina.touchscreen.tap(195, 800);

  await tocar(pagina, '6 notas');
  expect(await teclas.allTextContents()).toEqual(['A', 'B', 'C-', 'D', 'E', 'F', 'C', 'OK']);
  const [ultima, borrar] = await Promise.all([teclas.nth(5).boundingBox(), teclas.nth(6).boundingBox()]);
  expect(borrar?.y, 'C begins a row').toBeGreaterThan(ultima?.y ?? 0);

  await teclear(pagina, 'A C- C OK');
  await pagina.getByText('El valor no puede estar en blanco.').waitFor();
  await tocar(pagina, 'Ok');
  await teclear(pagina, 'A C- OK');
  await expect.poll(() => pagina.locator('#aceptados li').allTextContents()).toEqual(['nada', 'C-']);
});

/** What a reader does that types like a keyboard: all keys of its code within one moment. */
const leerCodigo = (pagina: Page, codigo: string) =>
  pagina.evaluate((signos) => {
    for (const key of [...signos, 'Enter'])
      document.activeElement?.dispatchEvent(
        new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
      );
  }, codigo);

test('numbers are asked for one after the other, from a keyboard too, and a scanned code is none', async () => {
  const pagina = await app.abrir('modnumerico.muestra');
  const pantalla = pagina.locator('#modnumericototal');
  await pagina.getByRole('button', { name: 'Varios' }).press('Enter');
  await pagina.getByText('Arroz blanco').waitFor();
  await leerCodigo(pagina, '7501234000024');
  expect(await pantalla.textContent()).toBe('1');
  // The first digit takes the place of the 1 that stands there.
  await pagina.keyboard.type('1024', { delay: 60 });
  await pagina.keyboard.press('Enter');
  await pagina.getByText('Solo quedan 500.').waitFor();
  await pagina.keyboard.press('Enter');
  await pagina.getByText('Solo quedan 500.').waitFor({ state: 'detached' });
  await pagina.keyboard.press('Backspace');
  await pagina.keyboard.press('Backspace');
  await pagina.keyboard.press('Enter');

  await pagina.locator('.que-se-teclea', { hasText: 'Lenteja' }).waitFor();
  await teclear(pagina, 'C OK');
  await pagina.getByText('Escribe un número.').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.keyboard.press('Escape');
  await expect
    .poll(() => pagina.locator('#aceptados li').allTextContents())
    .toEqual(['Arroz blanco súper extra Don Mateo 1 kg: 10', 'Lenteja Don Mateo 500 g: nada']);
});

test('a long value shows whole', async () => {
  const pagina = await app.abrir('modnumerico.muestra', { ancho: 360, alto: 640 });
  await tocar(pagina, 'Cobro');
  await pagina.keyboard.type('00000.0000', { delay: 60 });
  expect(
    await pagina.locator('#modnumericototal').evaluate((uno) => uno.scrollWidth <= uno.clientWidth),
  ).toBe(true);
});
