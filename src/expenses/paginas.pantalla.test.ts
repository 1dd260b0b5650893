import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { volverManana } from '../../tests/manos.ts';

const app = usarApp();
const abrir = (pagina: string) => app.abrir(pagina, { usuario: 'demo' });

test('the charts show what the user spent in this company, and say when that is nothing', async () => {
  const ajenos = `CODIGO_USUARIO <> 1 OR Empresa <> '01'`;
  app.kiv3.ejecutar(`UPDATE MOVIL_RegistroGastos SET Fecha_Registro = '1/1/2020' WHERE NOT (${ajenos})`);
  const hoy = new Date();
  const fecha = [hoy.getDate(), hoy.getMonth() + 1, hoy.getFullYear()].join('/');
  const pagina = await abrir('graficos_gastos');
  await expect.poll(() => pagina.getByText('Sin gastos').count()).toBe(3);

  app.kiv3.ejecutar(
    `UPDATE MOVIL_RegistroGastos SET Fecha_Registro = ?, Valor = 1000.1 WHERE Doc_id_Corp IN ('GST000001', 'GST000002')`,
    [fecha],
  );
  await pagina.reload();
  await pagina.getByRole('heading', { name: 'Hoy · $ 2,000.20' }).waitFor();
  for (const id of ['hoy', 'semana', 'mes']) await pagina.locator(`#grafico_${id} canvas`).waitFor();
  // On a phone they stand one below the other, none out of sight beside them.
  const ancho = await pagina.locator('#graficos_gastos .contenido').evaluate((caja) => caja.scrollWidth);
  expect(ancho).toBe(pagina.viewportSize()?.width);

  // What was spent then isn't today's any more.
  await volverManana(pagina);
  await pagina.getByRole('heading', { name: 'Hoy · $ 0.00' }).waitFor();
});

test('the older list tells which record holds an expense, and nothing waits for approval', async () => {
  const lista = await abrir('list_gast');
  const ficha = lista.locator('.ficha', { hasText: 'INF000001' }).first();
  await ficha.getByText('Cód. Informe').waitFor();
  await ficha.tap();
  await lista.getByRole('heading', { name: /^Gasto \(.+ - .+\)$/ }).waitFor();
  const estado = await abrir('Status_aprob');
  await estado.getByText('No hay ningún presupuesto - informe pendiente de aprobación').waitFor();
});
