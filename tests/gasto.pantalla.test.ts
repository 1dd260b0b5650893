import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from './app.ts';
import { entrar } from './entrar.ts';
import { pestana, tocar } from './manos.ts';

const app = usarApp();

/** Opens a page by its menu entry, which may lie in a section that is closed. */
async function ir(pagina: Page, entrada: string, seccion?: string): Promise<void> {
  await tocar(pagina, 'Menú');
  if (seccion) await tocar(pagina, seccion);
  await pagina.getByRole('link', { name: entrada }).tap();
}

test('a taxi is photographed, recorded and set against the budget of its trip', async () => {
  // The home screen would warn of panels that are out of date.
  app.kiv3.ejecutar('DELETE FROM SRV_Paneles');
  const pagina = await app.abrir('index');
  await entrar(pagina);
  await ir(pagina, 'Nuevo gasto', 'Proyectos y gastos');
  await tocar(pagina, 'Fotografiar el recibo');
  await tocar(pagina, 'Capturar imagen');
  await pagina.evaluate(() =>
    window.aparato.fotografiar(document.createElement('canvas').toDataURL().replace(/^.*,/, '')),
  );
  await pagina.locator('.recibo img').waitFor();
  await pagina.getByLabel('Valor').fill('1234.50');
  await pagina.getByLabel('Comentario').fill('Taxi al aeropuerto');
  await tocar(pagina, 'Guardar');
  const aviso = await pagina.getByText(/Se guardó el gasto/).textContent();
  const gasto = /GST\d+/.exec(aviso ?? '')?.[0] ?? '';
  await tocar(pagina, 'Ingresar otro gasto');

  await ir(pagina, 'Nuevo presupuesto de viaje', 'Cajas, fotos y presupuestos');
  for (const campo of ['Fecha Desde', 'Fecha Hasta']) {
    await pagina.getByLabel(campo).tap();
    await tocar(pagina, 'Aceptar');
  }
  await pagina.getByLabel('Valor Presupuesto').fill('2000');
  await pagina.getByLabel('Comentario').fill('Feria de León');
  await tocar(pagina, 'Planear gastos');
  await tocar(pagina, 'Agregar detalle');
  await pagina.locator('#gastos_selec').getByLabel('Valor').fill('700');
  await pagina.locator('#gastos_selec').getByLabel('Comentarios').fill('Hotel');
  await pestana(pagina, 'Gastos');
  await tocar(pagina, 'Agregar gastos');
  await pagina.locator('#lista_gastos .ficha', { hasText: gasto }).tap();
  await pagina.getByRole('button', { name: /^Listo: / }).tap();
  await tocar(pagina, 'Guardar');
  await pagina.getByText(/Se guardó el presupuesto PRE/).waitFor();
  await tocar(pagina, 'Ver mis presupuestos');

  await pagina.locator('#list_rut_pres .ficha').first().tap();
  await pagina.locator('#valor_dif', { hasText: '$ 65.50' }).waitFor();
  const presupuesto = (await pagina.locator('#cod_pres').innerText()).trim();

  await tocar(pagina, 'Volver');
  await ir(pagina, 'Listado de gastos');
  await pagina.fill('#modcli_bus', gasto);
  await pagina.press('#modcli_bus', 'Enter');
  await pagina.locator('#modcli_clientes .ficha', { hasText: gasto }).tap();
  await pagina.locator('#modcli_imagen img').waitFor();
  expect(
    app.kiv3.filas(
      'SELECT Valor, Codigo_Pres_Informe AS de FROM MOVIL_RegistroGastos WHERE Doc_id_Corp = ?',
      [gasto],
    ),
  ).toEqual([{ Valor: 1234.5, de: presupuesto }]);
});
