import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

test('a page lists users of its own source in its own way, and offers what may be done with the one that came', async () => {
  for (const [usuario, dia] of [
    [4, '01/03/2024'],
    [2, '02/03/2024'],
    [2, '02/03/2024'],
    [3, '03/03/2024'],
  ] as const)
    app.kiv3.ejecutar(
      'INSERT INTO Movil_Actividades (codigo_usuario, Fecha, codigo_dispositivo) VALUES (?, ?, ?)',
      [usuario, dia, `equipo-${usuario}`],
    );
  const pagina = await app.abrir('moduser.muestra', { usuario: 'demo' });
  const filas = pagina.locator('#user_lista_usuarios .ficha');
  await filas.first().waitFor();
  expect(await filas.allTextContents()).toEqual(['Lucíaequipo-4', 'Ricardoequipo-2']);

  // The newest days win, and the search stays.
  await pagina.fill('#user_filtro', 'ric');
  app.kiv3.averias.push({ en: /Movil_Actividades/, espera: 800, veces: 1 });
  const consultar = pagina.getByRole('button', { name: 'Consultar' });
  await consultar.dispatchEvent('click');
  await pagina.locator('#fecha_2').evaluate((campo: HTMLInputElement) => {
    campo.value = '03/03/2024';
  });
  await consultar.dispatchEvent('click');
  await pagina.waitForLoadState('networkidle');
  expect(await filas.allTextContents()).toEqual(['Ricardoequipo-2']);
  await pagina.fill('#user_filtro', '');
  await pagina.getByRole('button', { name: 'Todos los usuarios(3)' }).waitFor();

  // The device in the user's hand stands out.
  const propio = await pagina.evaluate(() => localStorage.getItem('uuid'));
  app.kiv3.ejecutar('UPDATE Movil_Actividades SET codigo_dispositivo = ? WHERE codigo_usuario = 2', [propio]);
  await consultar.click();
  const color = (usuario: number) =>
    pagina.locator(`#moduser_${usuario}`).evaluate((fila) => getComputedStyle(fila).backgroundColor);
  await expect.poll(() => color(2)).toBe('rgba(34, 206, 13, 0.5)');
  expect(await color(4)).toBe('rgb(255, 255, 255)');

  await filas.getByText('Ricardo').click();
  await pagina.getByRole('button', { name: 'Revocar a ricardo' }).waitFor();
  expect(await pagina.textContent('#moduser_cargo')).toBe('Vendedor de ruta');
  await pagina.getByRole('button', { name: 'Volver' }).click();
  // Nothing may be done with a user who didn't come, least of all with the one before.
  app.kiv3.averias.push({ en: 'WS_Users_Conec', falla: 'error 500' });
  await filas.getByText('Lucía').click();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByText('No se pudo cargar').waitFor();
  expect(await pagina.locator('#moduser_add button').count()).toBe(0);
  app.kiv3.averias.length = 0;
  await pagina.getByRole('button', { name: 'Reintentar' }).click();
  await pagina.getByRole('button', { name: 'Revocar a lucia' }).waitFor();
});
