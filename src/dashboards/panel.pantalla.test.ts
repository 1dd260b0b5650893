import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { pestana, tocar } from '../../tests/manos.ts';

const app = usarApp();

const abrir = () => app.abrir('panel_ejecutivo', { usuario: 'demo' });
const visor = (pagina: Page) => pagina.evaluate(() => window.aparato.estado.visor);
const libre = (pagina: Page) => pagina.locator('#modmenuespera').waitFor({ state: 'hidden' });

test('a report is written as it opens, and the file of the tab in sight opens', async () => {
  const pagina = await abrir();
  await pagina.locator('#grafico_2 canvas').waitFor();
  expect(await pagina.locator('.mini button').allInnerTexts()).not.toContain('Clima');
  await tocar(pagina, 'Saldos de la empresa');
  await pagina.locator('#tabla .fila').first().waitFor();
  await libre(pagina);
  await pestana(pagina, 'Abrir archivo');
  await expect.poll(() => visor(pagina)).toBe('PanelEjecutivo/Saldos_de la empresa.xls');
  const escrito = await pagina.evaluate(async () =>
    (await window.aparato.disco.leer('PanelEjecutivo/Saldos_de la empresa.xls'))?.text(),
  );
  const renglones = escrito?.split('\n') ?? [];
  expect(renglones[0]).toBe('Nombre\tValor\tCantidad\tActivo\tPasivo');
  expect(renglones).toHaveLength(7);
  expect(renglones[1]).toMatch(/^\S.*\t\d/);
  await pestana(pagina, 'Gráfico');
  await pestana(pagina, 'Abrir archivo');
  await expect.poll(() => visor(pagina)).toBe('PanelEjecutivo/Saldos de la empresa.pdf');
});

test('a report that lost its rows shows and opens nothing of before', async () => {
  const pagina = await abrir();
  app.kiv3.ejecutar(
    `UPDATE RSRV_Reportes_Impresion SET Error_Desc = 'Error: sin conciliar' WHERE codigo = 'Banc_Saldo_Res1'`,
  );
  await tocar(pagina, 'Saldo de Bancos');
  await pagina.locator('#error', { hasText: 'Error: sin conciliar' }).waitFor();
  await libre(pagina);
  await tocar(pagina, 'Volver');

  app.kiv3.ejecutar(
    `UPDATE RSRV_Reportes_Impresion SET Error_Desc = 'OK', Json_Datos = '[]', Json_Chart = '' WHERE codigo = 'Banc_Saldo_Res1'`,
  );
  await tocar(pagina, 'Saldo de Bancos');
  await pagina.locator('#tabla', { hasText: 'Sin registros' }).waitFor();
  await libre(pagina);
  expect(await pagina.locator('#error').innerText()).toBe('');
  await pestana(pagina, 'Abrir archivo');
  await pagina.getByText('No hay un archivo de esta tabla.').waitFor();
  expect(await visor(pagina)).toBe('');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');

  // Rows without titles are no table either, and asking again would change nothing.
  app.kiv3.ejecutar(
    `UPDATE RSRV_Reportes_Impresion SET Json_Datos = '[{"c1":"A"}]', Json_Etiquetas = '' WHERE codigo = 'Banc_Saldo_Res1'`,
  );
  await tocar(pagina, 'Saldo de Bancos');
  await pagina.locator('#tabla', { hasText: 'Sin registros' }).waitFor();
});

test('a company without a panel is told so, and one that could not be read can be asked again', async () => {
  app.kiv3.averias.push({ en: /CFG_PANEL_EJEC/, falla: 'corte', veces: 1 });
  app.kiv3.averias.push({ en: /CFG_PANEL_EJEC/, respuesta: '', veces: 1 });
  const pagina = await abrir();
  await tocar(pagina, 'Reintentar');
  await pagina.getByText('Sin gráficos seleccionados').waitFor();
});
