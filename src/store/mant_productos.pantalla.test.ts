import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { tocar } from '../../tests/manos.ts';

const app = usarApp();

test('a product is opened, or maintained, from its row', async () => {
  const pagina = await app.abrir('mant_productos', { usuario: 'demo' });
  await pagina.getByRole('heading', { name: 'Mantenimiento Productos' }).waitFor();
  await pagina.fill('#modinv_b_var', 'ABA0001');
  await pagina.press('#modinv_b_var', 'Enter');
  const fila = pagina.locator('#modinv_b_items .producto');
  await fila.tap();
  await tocar(pagina, 'Mantener');
  await pagina.getByText('Producto arreglado').waitFor();
  await tocar(pagina, 'Ok');
  expect(await pagina.locator('.row_options').count()).toBe(0);
  await fila.tap();
  await tocar(pagina, 'Ver producto');
  await tocar(pagina, 'Volver');
  await fila.waitFor();
});
