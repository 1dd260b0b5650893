import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { dice, listo, tocar } from '../../tests/manos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

async function fotografiar(pagina: Page): Promise<void> {
  await tocar(pagina, 'Agregar imagen');
  await tocar(pagina, 'Capturar imagen');
  await pagina.evaluate(() =>
    window.aparato.fotografiar(document.createElement('canvas').toDataURL().replace(/^.*,/, '')),
  );
  await pagina.locator('.pendiente img').waitFor();
}

const guardado = (codigo: string) =>
  app.kiv3.filas(
    `SELECT Valor, Codigo_Categoria, Tipo_Gasto, Comentario FROM MOVIL_RegistroGastos WHERE Doc_id_Corp = ?`,
    [codigo],
  )[0];

test('the list tells where each expense belongs to, in every look that is remembered', async () => {
  app.kiv3.ejecutar(
    `UPDATE MOVIL_RegistroGastos SET Valor = 87.5, Codigo_Categoria = 'XX', Codigo_Pres_Informe = 'INF000001'
     WHERE Doc_id_Corp = 'GST000012'`,
  );
  const pagina = await app.abrir('Listado_gastos', { usuario: 'demo' });
  // The look of another list, which this one doesn't have.
  await pagina.evaluate(() => localStorage.setItem('modcli_render', '2'));
  await listo(pagina);
  await pagina.fill('#modcli_bus', '12');
  await pagina.keyboard.press('Enter');
  await dice(pagina, 'Las búsquedas deben ser de más de 2 caracteres');
  await pagina.fill('#modcli_bus', '0012');
  await pagina.keyboard.press('Enter');
  const valores = () => pagina.locator('#modcli_clientes dd').allInnerTexts();
  await expect
    .poll(valores)
    .toEqual(['GST000012', '—', '$ 87.50', expect.stringMatching(/^\d\d\//), 'INF000001']);
  await dice(pagina, 'Cód. Informe');
  await tocar(pagina, 'Listar todos');
  await expect.poll(() => pagina.locator('#modcli_clientes dt', { hasText: 'Estatus' }).count()).toBe(10);
  expect(await pagina.evaluate(() => localStorage.getItem('modcli_render'))).toBe('2');
});

test('the editor writes what was changed, and stays open until all of it is stored', async () => {
  // Its codes may differ from those of the catalogue in capitals.
  app.kiv3.ejecutar(
    `UPDATE MOVIL_RegistroGastos SET Comentario = ?, Codigo_Categoria = lower(Codigo_Categoria),
     Tipo_Gasto = lower(Tipo_Gasto) WHERE Doc_id_Corp = 'GST000003'`,
    ['Uno\r\nDos'],
  );
  app.kiv3.ejecutar(`DELETE FROM SIST_Lista_7 WHERE Codigo_Relacionado = 'OTR'`);
  const pagina = await app.abrir('Listado_gastos', { usuario: 'demo' });
  await tocar(pagina, 'Listar todos');
  await pagina.getByText('GST000003').tap();
  await dice(pagina, /\(Alimentación - /);
  await tocar(pagina, 'Editar');
  const editor = pagina.locator('#modclienteedicion');
  for (const escrito of ['Uno\nDos.', 'Uno\nDos']) await editor.getByLabel('Comentario').fill(escrito);
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Nada que actualizar');
  await tocar(pagina, 'Ok');

  for (const lista of ['Categoría', 'Tipo Gasto']) {
    const ofrecidas = await editor.getByLabel(lista).locator('option').allInnerTexts();
    expect(ofrecidas.length, 'each once').toBe(new Set(ofrecidas).size);
  }
  await editor.getByLabel('Valor').fill('1,250');
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Solo números, sin separar los miles');
  await editor.getByLabel('Valor').fill('12,50');
  // Every expense has a type, and this category has none.
  await editor.getByLabel('Categoría').selectOption('Otros');
  await tocar(pagina, 'Guardar');
  await editor.locator('.falta', { hasText: 'Tipo Gasto' }).waitFor();
  await editor.getByLabel('Categoría').selectOption('Hospedaje');
  await fotografiar(pagina);
  await tocar(pagina, 'Cancelar');
  await fotografiar(pagina);
  app.kiv3.averias.push({ en: /Web_SQL_Sist_Imagenes/, falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'El servidor no guardó la foto');
  await tocar(pagina, 'Ok');
  expect(guardado('GST000003')).toEqual({
    Valor: 12.5,
    Codigo_Categoria: 'HOS',
    Tipo_Gasto: 'HOS1',
    Comentario: 'Uno\r\nDos',
  });
  await editor.locator('.pendiente img').waitFor();

  // Changed by another device meanwhile: only the picture is still to be sent.
  app.kiv3.ejecutar(`UPDATE MOVIL_RegistroGastos SET Valor = 13 WHERE Doc_id_Corp = 'GST000003'`);
  await tocar(pagina, 'Guardar');
  await dice(pagina, '(Hospedaje - Hotel)');
  await dice(pagina, '$ 13.00');
  await pagina.locator('#modcli_imagen img').waitFor();
  await pagina.getByRole('tab', { name: 'Anexos' }).tap();
  await pagina.getByTitle('Ver imagen').tap();
  await pagina.locator('#ver_imagen img').waitFor();
});

test('the total of a report follows a corrected expense', async () => {
  const enInforme = (valor: number, codigo: string) =>
    app.kiv3.ejecutar(
      `UPDATE MOVIL_RegistroGastos SET Valor = ?, Codigo_Pres_Informe = 'INF000001' WHERE Doc_id_Corp = ?`,
      [valor, codigo],
    );
  app.kiv3.ejecutar(`UPDATE MOVIL_RegistroGastos SET Codigo_Pres_Informe = ''`);
  enInforme(20.5, 'GST000003');
  const total = () =>
    app.kiv3.filas<{ v: number }>(
      `SELECT Valor_Presupuesto AS v FROM Movil_presupuesto_Informe WHERE Doc_id_Corp = 'INF000001'`,
    )[0]?.v;
  const pagina = await app.abrir('Listado_gastos', { usuario: 'demo' });
  await pagina.getByText('GST000002').tap();
  await tocar(pagina, 'Editar');
  // The report takes it while it's being corrected.
  enInforme(1477, 'GST000002');
  const valor = pagina.locator('#modclienteedicion').getByLabel('Valor');
  await valor.fill('147');
  await pagina.locator('#modclienteedicion').getByLabel('Comentario').fill('Con factura');
  app.kiv3.averias.push({ en: /^UPDATE Movil_presupuesto/, falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'El servidor no guardó el total del informe');
  await tocar(pagina, 'Ok');
  // The amount is stored, and the total still has to follow.
  await tocar(pagina, 'Volver');
  await dice(pagina, 'El valor del gasto ya cambió, pero puede que el total de su informe no. ¿Está seguro?');
  await tocar(pagina, 'Cancelar');
  await valor.fill('148');
  await tocar(pagina, 'Volver');
  await dice(pagina, 'Sus otros cambios se borrarán.');
  await tocar(pagina, 'Cancelar');
  await tocar(pagina, 'Guardar');
  await valor.waitFor({ state: 'hidden' });
  expect(total()).toBe(168.5);
});

test('nothing of one expense gets into the next, and what didn’t come can be asked for again', async () => {
  const pagina = await app.abrir('Listado_gastos', { usuario: 'demo' });
  await tocar(pagina, 'Listar todos');
  app.kiv3.averias.push({ en: /FROM MOVIL_RegistroGastos.*GST000001/, falla: 'error 500', veces: 1 });
  await pagina.getByText('GST000001').tap();
  await tocar(pagina, 'Ok');
  await pagina.getByRole('button', { name: 'Editar' }).waitFor({ state: 'hidden' });
  await tocar(pagina, 'Reintentar');
  await pagina.locator('#clicod', { hasText: 'GST000001' }).waitFor();
  await pagina.locator('#modcli_imagen img').waitFor();
  await pagina.locator('#modclidetal').getByRole('button', { name: 'Volver' }).tap();
  // The second one has no receipt.
  await pagina.getByText('GST000006').tap();
  await pagina.locator('#clicod', { hasText: 'GST000006' }).waitFor();
  expect(await pagina.locator('#modcli_imagen img').count()).toBe(0);
});

test('an expense is there while its receipt and its owner’s name are still on their way', async () => {
  const pagina = await app.abrir('Listado_gastos', { usuario: 'demo' });
  await pagina.getByText('GST000002').waitFor();
  let soltar = () => {};
  const hasta = new Promise<void>((listo) => {
    soltar = listo;
  });
  app.kiv3.averias.push({ en: /SIST_Usuario_Principal/, hasta }, { en: 'miniaturas', hasta });
  await pagina.getByText('GST000002').tap();
  await pagina.locator('#clicod', { hasText: 'GST000002' }).waitFor();
  await pagina.locator('#modmenuespera').waitFor({ state: 'hidden' });
  await pagina.getByRole('tab', { name: 'Anexos' }).tap();
  await pagina.getByRole('status', { name: 'Cargando' }).last().waitFor();
  soltar();
  await pagina.getByTitle('Ver imagen').waitFor();
});
