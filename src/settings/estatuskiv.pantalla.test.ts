import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

test('the server shows how it is, with one disk and an old version too, and without an answer nothing is in the way', async () => {
  const pagina = await app.abrir('estatuskiv', { usuario: 'demo' });
  const valor = (nombre: string) =>
    pagina.locator('.dato', { has: pagina.getByText(nombre, { exact: true }) });
  await pagina.locator('#grafico_disco2 canvas').waitFor();
  expect(await valor('Compilado').innerText()).toContain('21 R5.2');
  expect(await valor('Libre').locator('.mal').count()).toBe(1);

  const filas = Array.from({ length: 18 }, (_, n) =>
    n === 12 ? { c2: '' } : n === 17 ? null : { c2: n * 10 },
  );
  app.kiv3.averias.push({ en: 'WS_Status_Srv', respuesta: filas }, { en: 'kiv_ver', respuesta: 'OK' });
  await pagina.reload();
  await pagina.locator('#grafico_base canvas').waitFor();
  expect(await valor('Compilado').innerText()).toContain('Actualizar compilado');
  expect(await pagina.locator('#grafico_disco2').isVisible()).toBe(false);

  app.kiv3.averias.splice(0, 2, { en: 'WS_Status_Srv', respuesta: filas.slice(5) });
  await pagina.reload();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByRole('button', { name: 'Menú' }).click();
  expect(await valor('RAM').innerText()).toContain('—');
});
