import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { boton } from '../../../tests/manos.ts';

const app = usarApp();

/** A form with an empty date, on a day of one's choice. */
async function abrir(hoy: Date) {
  const pagina = await app.abrir('dialogos.muestra');
  await pagina.clock.setFixedTime(hoy);
  return { pagina, campo: pagina.locator('#fecha') };
}

test('a day picked by hand goes into the field', async () => {
  const { pagina, campo } = await abrir(new Date(2024, 0, 31));
  await campo.tap();
  await boton(pagina, 'Mes siguiente').tap();
  // The fifth of February 2024 is a Monday.
  const izquierda = async (dia: string) => (await boton(pagina, dia).boundingBox())?.x;
  expect(await izquierda('1')).toBe(await izquierda('8'));
  expect(await izquierda('5')).toBeLessThan((await izquierda('4')) ?? 0);
  await boton(pagina, '14').tap();
  await boton(pagina, 'Aceptar').tap();
  await expect.poll(() => campo.inputValue()).toBe('14/02/2024');
});

test('the keyboard moves by days, weeks and months, and short months keep their last day', async () => {
  const { pagina, campo } = await abrir(new Date(2024, 0, 31));
  for (const [teclas, fecha] of [
    ['PageDown Enter', '29/02/2024'],
    ['ArrowRight ArrowUp Enter', '23/02/2024'],
    ['PageUp ArrowLeft ArrowDown Enter', '29/01/2024'],
  ] as const) {
    await campo.press('Enter');
    for (const tecla of teclas.split(' ')) await pagina.keyboard.press(tecla);
    await expect.poll(() => campo.inputValue()).toBe(fecha);
  }
  await campo.press('Enter');
  await pagina.getByLabel('Año').selectOption('2023');
  await pagina.getByLabel('Mes', { exact: true }).selectOption('feb');
  await boton(pagina, 'Aceptar').tap();
  await expect.poll(() => campo.inputValue()).toBe('28/02/2023');
});

test('an empty field begins at today and stays empty when the user goes back', async () => {
  const { pagina, campo } = await abrir(new Date(2024, 2, 10, 23, 30));
  await campo.tap();
  expect(await pagina.locator('[aria-current=date]').allTextContents()).toEqual([
    expect.stringContaining('10'),
  ]);
  expect(await pagina.textContent('.elegida')).toBe('dom 10/03/2024');
  await boton(pagina, 'Cancelar').tap();
  await pagina.getByRole('dialog').waitFor({ state: 'detached' });
  expect(await campo.inputValue()).toBe('');
});
