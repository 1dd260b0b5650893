import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();

test('a page never shows empty', async () => {
  const pagina = await app.abrir('inventario', { usuario: 'demo' });
  const procesador = await pagina.context().newCDPSession(pagina);
  await procesador.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  await pagina.goto(pagina.url().replace('inventario', 'clientes'));
  const dibujos = () =>
    pagina.evaluate(() => performance.getEntriesByType('paint').map(({ startTime }) => startTime));
  await expect.poll(async () => (await dibujos()).length).toBe(2);
  const [primero, conContenido] = await dibujos();
  expect(conContenido).toBe(primero);
});

test('without a network the page is covered, and what failed meanwhile is told afterwards', async () => {
  const pagina = await app.abrir('inventario', { usuario: 'demo' });
  const aviso = pagina.locator('#offline');
  await pagina.context().setOffline(true);
  await pagina.getByRole('button', { name: 'Refrescar' }).tap();
  await pagina.getByText('Sigues sin conexión').waitFor();
  await pagina.context().setOffline(false);
  await aviso.waitFor({ state: 'hidden' });

  await pagina.context().setOffline(true);
  await pagina.getByRole('button', { name: 'Omitir' }).tap();
  await pagina.fill('#modinv_b_var', 'arroz');
  await pagina.press('#modinv_b_var', 'Enter');
  await pagina.getByText('Verifica tu conexión a internet').waitFor();
  await pagina.evaluate(() => dispatchEvent(new Event('offline')));
  expect(await pagina.locator('dialog[open]').count(), 'one after the other').toBe(1);
  await pagina.getByRole('button', { name: 'Ok' }).tap();
  await aviso.waitFor();
});
