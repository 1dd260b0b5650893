import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

test('one row at a time offers its options, and a second tap takes them away', async () => {
  const pagina = await app.abrir('opciones.muestra');
  const opcion = pagina.getByRole('button', { name: 'Cantidad' });
  await pagina.getByText('Mango').tap();
  await pagina.getByText('Piña').tap();
  expect(await opcion.count()).toBe(1);
  await opcion.tap();
  expect(await pagina.textContent('#elegida')).toBe('Cantidad P-4');
  expect(await opcion.isVisible(), 'an action leaves the strip open').toBe(true);
  await pagina.getByText('Piña').tap();
  expect(await opcion.count()).toBe(0);
  await pagina.getByText('Piña').tap();
  expect(await opcion.count()).toBe(1);
});

test('the strip of the last row on the screen opens in sight', async () => {
  const pagina = await app.abrir('opciones.muestra', { alto: 660 });
  await pagina.getByText('Piña').tap();
  const tira = await pagina.locator('.row_active').boundingBox();
  expect((tira?.y ?? 660) + (tira?.height ?? 0)).toBeLessThanOrEqual(660);
});
