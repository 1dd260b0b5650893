/*
 * Adds columns to tables that three pages read, then checks that each page still shows its data. A
 * query that joins tables and names a shared column without its table would fail as ambiguous.
 */
import { expect, test } from 'vitest';
import { usarApp } from './app.ts';

const app = usarApp();

// A failed try is rolled back by `usarApp`, or the retry would add columns that exist already.
test('what is read from two tables says of which one, where a server has the same column in both', async () => {
  for (const columna of [
    'CLNT_Ficha_Principal ADD CORP',
    'CLNT_Ficha_Principal ADD ORIGIN',
    'CLNT_Pedidos_Principal ADD Codigo_pais',
    'CLNT_Pedidos_Principal ADD Codigo_estado',
    'CLNT_Pedidos_Principal ADD Codigo_ciudad',
    'INVT_Produccion_Requi_Detalle ADD PRODUCCproducto',
  ])
    app.kiv3.ejecutar(`ALTER TABLE ${columna}`);

  const planificacion = await app.abrir('plan_rutas_entreg', { usuario: 'demo' });
  await planificacion.locator('#modprep_pedidos .ficha').first().waitFor();

  const ruta = await app.abrir('segui_rutas', { usuario: 'demo' });
  await ruta.locator('.fuera-ruta .parada', { hasText: 'México' }).first().waitFor();

  const ordenes = await app.abrir('manufactura', { usuario: 'demo' });
  await ordenes.locator('.ficha', { hasText: '502' }).tap();
  await expect.poll(() => ordenes.locator('#prioridad').textContent()).toBe('Media');
});
