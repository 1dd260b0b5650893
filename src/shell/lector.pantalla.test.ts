import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { teclear } from '../../tests/lector.ts';

const app = usarApp();

async function abrir(fabricante = ''): Promise<Page> {
  const pagina = await app.abrir('lector.muestra', { usuario: 'demo', aparato: { forma: 'terminal' } });
  if (!fabricante) return pagina;
  await pagina.evaluate((fabricante) => localStorage.setItem('fabricante', fabricante), fabricante);
  await pagina.reload();
  return pagina;
}

const lecturas = (pagina: Page) => pagina.locator('#lecturas li').allInnerTexts();

/** Keeps the page busy while something else happens to it. */
const ocupar = (pagina: Page, milisegundos: number) =>
  pagina.evaluate((milisegundos) => {
    const fin = performance.now() + milisegundos;
    while (performance.now() < fin);
  }, milisegundos);

test('typed codes arrive whole, once, and leave no trace, whatever has the focus', async () => {
  const pagina = await abrir();
  for (const enfocado of ['Buscador', 'Bodega', 'Borrar']) {
    const lugar = pagina.getByLabel(enfocado).or(pagina.getByRole('button', { name: enfocado, exact: true }));
    for (const [n, codigo] of ['LAC0001\r', 'BE 0003'].entries()) {
      await lugar.focus();
      await teclear(pagina, codigo);
      await expect.poll(async () => (await lecturas(pagina)).length).toBe(n + 1);
    }
    expect(await lecturas(pagina), enfocado).toEqual(['[LAC0001]', '[BE 0003]']);
    await pagina.locator('#lecturas').evaluate((lista) => lista.replaceChildren());
  }
  expect(await pagina.inputValue('#buscador')).toBe('arroz');
  expect(await pagina.inputValue('#bodega')).toBe('Matriz');
});

test('a code stays whole when its last sign is late, or all of them are slow', async () => {
  const pagina = await abrir();
  await pagina.getByRole('button', { name: 'Borrar', exact: true }).focus();
  await teclear(pagina, 'LAC0012', 8, { tarde: 80 });
  await expect.poll(() => lecturas(pagina)).toEqual(['[LAC0012]']);
  await teclear(pagina, 'LAC00013\r', 60);
  await expect.poll(() => lecturas(pagina)).toEqual(['[LAC0012]', '[LAC00013]']);
});

test('two codes that a busy page gets at once stay two', async () => {
  const pagina = await abrir();
  const ocupada = ocupar(pagina, 900);
  const primero = teclear(pagina, 'LAC0001');
  await pagina.waitForTimeout(300);
  await Promise.all([ocupada, primero, teclear(pagina, 'BEB0003')]);
  await expect.poll(() => lecturas(pagina)).toEqual(['[LAC0001]', '[BEB0003]']);
});

test('a handheld that writes a whole code at once needs no field, and may take its time for Enter', async () => {
  const pagina = await abrir('CHAINWAY');
  for (const codigo of ['750', '7', 'AB 1234', '750']) {
    await pagina.locator('input[inputmode=none]:focus').waitFor({ state: 'attached' });
    await pagina.keyboard.insertText(codigo);
    await pagina.waitForTimeout(150);
    await pagina.keyboard.press('Enter');
  }
  // Its keyboard may also compose the code, as words are.
  const consola = await pagina.context().newCDPSession(pagina);
  for (const text of ['LAC', 'LAC0001'])
    await consola.send('Input.imeSetComposition', {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    });
  await expect.poll(async () => (await lecturas(pagina)).length).toBe(5);
  await pagina.waitForTimeout(500);
  expect(await lecturas(pagina)).toEqual(['[750]', '[7]', '[AB 1234]', '[750]', '[LAC0001]']);
  await pagina.focus('#buscador');
  await pagina.keyboard.press('End');
  await pagina.keyboard.insertText(' blanco ');
  await pagina.waitForTimeout(200);
  expect(await pagina.inputValue('#buscador'), 'a word that the keyboard offers').toBe('arroz blanco ');
});

test('a code of which a handheld writes only the end into its field counts once', async () => {
  const pagina = await abrir('CHAINWAY');
  await pagina.locator('input[inputmode=none]:focus').waitFor({ state: 'attached' });
  await pagina.evaluate(() => {
    const campo = document.activeElement as HTMLInputElement;
    campo.blur();
    document.addEventListener('keyup', () => campo.focus(), { once: true });
  });
  for (const codigo of ['LAC0001', 'BEB0003']) {
    await teclear(pagina, `${codigo}\r`);
    await expect.poll(async () => (await lecturas(pagina)).at(-1)).toBe(`[${codigo}]`);
  }
  expect(await lecturas(pagina)).toEqual(['[LAC0001]', '[BEB0003]']);
});

test('what a person types is no code', async () => {
  const pagina = await abrir();
  await pagina.focus('#buscador');
  await pagina.keyboard.press('End');
  await teclear(pagina, ' blanco\r', 80);
  await expect.poll(() => lecturas(pagina)).toEqual(['enviado']);
  expect(await pagina.inputValue('#buscador')).toBe('arroz blanco');
  await pagina.focus('#bodega');
  await teclear(pagina, 'mo', 80);
  expect(await pagina.inputValue('#bodega')).toBe('Morelia');
});

test('words that a handheld keyboard offers, and letters that come late, stay in their field', async () => {
  const pagina = await abrir('CHAINWAY');
  await pagina.focus('#buscador');
  await pagina.keyboard.press('End');
  await pagina.keyboard.insertText('blanco');
  const ocupada = ocupar(pagina, 900);
  await teclear(pagina, ' extra', 120, { sinNombre: true });
  await ocupada;
  await pagina.waitForTimeout(300);
  expect(await pagina.inputValue('#buscador')).toBe('arrozblanco extra');
  expect(await lecturas(pagina)).toEqual([]);
});

test('a code that is read into an open question does not answer it, and counts once that is answered', async () => {
  const pagina = await abrir();
  const tocar = (nombre: string) => pagina.getByRole('button', { name: nombre, exact: true }).click();
  await tocar('Borrar todo');
  await teclear(pagina, 'LAC0001\r');
  await teclear(pagina, 'BEB0003\r');
  await pagina.getByText('esperan tu respuesta: 2').waitFor();
  expect(await lecturas(pagina)).toEqual([]);
  await tocar('Cancelar');
  await expect.poll(() => lecturas(pagina)).toEqual(['[LAC0001]', '[BEB0003]']);

  await tocar('Teclear');
  await tocar('7');
  await teclear(pagina, '7501\r');
  await expect.poll(() => lecturas(pagina)).toEqual(['[LAC0001]', '[BEB0003]', '[7501]', 'undefined']);
  await pagina.getByText('El teclado se cerró sin cambiar la cantidad').waitFor();

  await pagina.context().setOffline(true);
  await pagina.getByText('Revisa tu conexión').waitFor();
  await teclear(pagina, '7502\r');
  await expect
    .poll(() => lecturas(pagina), { message: 'a missing network asks nothing' })
    .toContain('[7502]');
  await pagina.context().setOffline(false);
  await pagina.getByText('Revisa tu conexión').waitFor({ state: 'hidden' });

  await tocar('Salir');
  await teclear(pagina, 'LAC0001\r');
  await pagina.getByText('esperan tu respuesta: 1').waitFor();
  await tocar('Aceptar');
  await pagina.locator('#otra:not([hidden])').waitFor({ state: 'attached' });
  await teclear(pagina, 'LAC0001\r');
  await pagina.getByText('Aquí no se leen códigos.').waitFor();
  expect((await lecturas(pagina)).length, 'the answer led away from where it would count').toBe(5);
});

test('a handheld that can only write into a field goes on while a notice is open', async () => {
  const pagina = await abrir('CHAINWAY');
  await pagina.getByRole('button', { name: 'Avisar' }).click();
  for (const codigo of ['750', '751']) {
    await pagina.locator('dialog input[inputmode=none]:focus').waitFor({ state: 'attached' });
    await pagina.keyboard.insertText(codigo);
    await pagina.waitForTimeout(150);
  }
  await expect.poll(() => lecturas(pagina)).toEqual(['[750]', '[751]']);
  await pagina.waitForTimeout(500);
  await pagina.keyboard.press('Enter');
  await pagina.getByRole('dialog').waitFor({ state: 'detached' });
  await pagina.locator('input[inputmode=none]:focus').waitFor({ state: 'attached' });

  // A reader that found no code sends its Enter alone. That is no answer.
  await pagina.getByRole('button', { name: 'Borrar todo' }).click();
  await pagina.locator('dialog input[inputmode=none]:focus').waitFor({ state: 'attached' });
  await pagina.keyboard.press('Enter');
  await pagina.getByRole('dialog').getByRole('button', { name: 'Cancelar' }).click();
  expect(await lecturas(pagina)).toEqual(['[750]', '[751]']);
});
