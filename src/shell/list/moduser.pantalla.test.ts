import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

test('a page lists the users of some days in its own way, and the newest days win', async () => {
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
  const pagina = await app.abrir('moduser.muestra?RUTAS', { usuario: 'demo' });
  const filas = pagina.locator('#user_lista_usuarios .ficha');
  await filas.first().waitFor();
  expect(await filas.allTextContents()).toEqual(['Lucíaequipo-4', 'Ricardoequipo-2']);

  app.kiv3.averias.push({ en: /Movil_Actividades/, espera: 800, veces: 1 });
  const consultar = pagina.getByRole('button', { name: 'Consultar' });
  await consultar.dispatchEvent('click');
  await pagina.locator('#fecha_1').evaluate((campo: HTMLInputElement) => {
    campo.value = '02/03/2024';
  });
  await consultar.dispatchEvent('click');
  await expect.poll(() => filas.allTextContents()).toEqual(['Ricardoequipo-2']);
  await pagina.waitForLoadState('networkidle');
  expect(await filas.allTextContents()).toEqual(['Ricardoequipo-2']);

  await filas.click();
  await pagina.getByRole('button', { name: 'Ver recorrido' }).waitFor();
  expect(await pagina.textContent('#moduser_cargo')).toBe('Vendedor de ruta');
});
