import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { listo, tocar } from '../../tests/manos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const nombres = (pagina: Page) => pagina.locator('#user_lista_usuarios .ficha strong').allTextContents();

test('who may, follows a day on the map and point by point; one that does not come leaves what was there', async () => {
  // Visits are noted by hand and carry no device.
  app.kiv3.ejecutar(
    `INSERT INTO Movil_Actividades (Empresa, codigo_usuario, Fecha, Hora, codigo_dispositivo, Codigo_Primario)
     SELECT Empresa, codigo_usuario, Fecha, Hora, '', 'NOVTA' FROM Movil_Actividades WHERE codigo_dispositivo = 'demo-tomas'`,
  );
  const pagina = await app.abrir('rastreo', { usuario: 'demo' });
  await pagina.getByText('Selecciona un usuario (3)').tap();
  expect(await nombres(pagina)).toEqual([
    'Ricardo Mendoza Luna',
    'Ricardo Mendoza Luna',
    'Tomás Villaseñor Ortega',
  ]);
  await pagina.getByText('iPhone de Tomás').tap();
  await listo(pagina);
  expect(await pagina.textContent('#ficha_dispositivo')).toContain('Apple Iphone 13');

  await pagina.tap('#tab1');
  await pagina.locator('.extremo-mapa.A').waitFor();
  await pagina.locator('.posicion-propia').waitFor({ state: 'attached' });
  expect(await pagina.textContent('#slider_p')).toBe('90p.');
  await pagina.tap('#tab2');
  const fila = pagina.locator('#tabla_total .fila').nth(7);
  const [momento = '', velocidad = ''] = await fila.locator('.celda').allTextContents();
  await fila.tap();
  await pagina.locator('.globo-mapa', { hasText: momento }).getByText(velocidad.trim()).waitFor();

  await pagina.tap('#tab0');
  // The device in the user's own hand stands out.
  await pagina.evaluate(() => localStorage.setItem('uuid', 'demo-tomas'));
  await pagina.selectOption('#pais', 'México');
  await expect
    .poll(() => pagina.locator('.ficha.propio').allTextContents())
    .toEqual([expect.stringContaining('iPhone de Tomás')]);
  await pagina.selectOption('#region', 'Jalisco');
  await pagina.selectOption('#ciudad', 'Zapopan');
  await pagina.getByText('Selecciona un usuario (1)').waitFor();

  // All that goes wrong at once is told once.
  app.kiv3.averias.push({ en: /Codigo_Secundario/, falla: 'error 500' });
  await tocar(pagina, 'Actualizar');
  await tocar(pagina, 'Ok');
  await listo(pagina);
  expect(await pagina.getByRole('dialog').count()).toBe(0);
  await pagina.getByText('Selecciona un usuario (1)').waitFor();
  // Nor do they stand under another day.
  const dia = await pagina.inputValue('#fecha_1');
  await pagina.tap('#fecha_1');
  await pagina.keyboard.press('ArrowLeft');
  await pagina.keyboard.press('Enter');
  await tocar(pagina, 'Ok');
  await listo(pagina);
  expect(await pagina.inputValue('#fecha_1')).toBe(dia);

  // Only who was given the right sees where others are.
  await pagina.evaluate(() => localStorage.setItem('lista_accesos', '{"GeoUbAc":1}'));
  await pagina.reload();
  await pagina.getByText('Usted no tiene acceso a esta función.').waitFor();
  expect(await pagina.locator('#rastreos').count()).toBe(0);
});

test('of a device that the server does not answer for only that is missing', async () => {
  app.kiv3.averias.push(
    { en: /Codigo_Secundario.*demo-tomas/s, falla: 'error 500' },
    { en: 'user_equi', falla: 'error 500' },
  );
  const pagina = await app.abrir('rastreo', { usuario: 'demo' });
  await tocar(pagina, 'Ok');
  await pagina.getByText('No se pudo leer la posición de un dispositivo.').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByText('Selecciona un usuario (2)').tap();
  expect(await nombres(pagina)).toEqual(['Ricardo Mendoza Luna', 'Ricardo Mendoza Luna']);
});

test('the last place of each device shows on cards and on the map, for today or a longer time', async () => {
  const pagina = await app.abrir('ubicaciones', { usuario: 'demo' });
  const fichas = pagina.locator('#datos_tabla .ficha');
  await expect.poll(() => fichas.count()).toBe(3);
  await pagina.getByLabel('Solo hoy').tap();
  await tocar(pagina, 'Aceptar');
  await expect.poll(() => fichas.count()).toBe(4);
  expect(await fichas.last().textContent()).toContain('Brenda');
  await pagina.tap('#tab1');
  const caras = pagina.locator('.persona-mapa');
  await expect.poll(() => caras.count()).toBe(4);
  expect(await pagina.locator('.persona-mapa.antigua').count()).toBe(1);

  await pagina.tap('#tab0');
  await pagina.tap('#user_select');
  await pagina.locator('#user_lista_usuarios').getByText('Mostrador León').tap();
  await expect.poll(() => fichas.count()).toBe(1);
  await fichas.tap();
  await pagina.locator('.globo-mapa', { hasText: 'Brenda Ochoa Carmona' }).getByText('En área').waitFor();
  expect(await caras.count()).toBe(1);
  await pagina.tap('#tab0');
  await pagina.tap('#user_select');
  await tocar(pagina, 'Todos los usuarios (4)');
  await expect.poll(() => fichas.count()).toBe(4);
});
