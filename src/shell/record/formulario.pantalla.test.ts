import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

const guardar = (pagina: Page) => pagina.getByRole('button', { name: 'Guardar' }).tap();
/** The names of the fields that a screen reader calls invalid. */
const faltan = (pagina: Page) =>
  pagina.locator('#gasto .formulario').first().locator('.campo:has([aria-invalid=true]) b').allInnerTexts();

test('a form is filled field by field, and each says what it lacks until it is there', async () => {
  const pagina = await app.abrir('formulario.muestra', { alto: 500 });
  await pagina.getByLabel('Privado').check();
  await pagina.locator('#factura').scrollIntoViewIfNeeded();
  await guardar(pagina);
  expect(await faltan(pagina)).toEqual(Array(7).fill('Falta'));
  const primera = pagina.locator('#cliente');
  await expect.poll(async () => (await primera.boundingBox())?.y).toBeGreaterThan(56);

  await pagina.getByLabel('Cliente').tap();
  await pagina.getByLabel('Categoría').selectOption('Viáticos');
  await pagina.getByLabel('Fecha', { exact: false }).first().tap();
  await pagina.getByRole('button', { name: 'Aceptar' }).tap();
  await pagina.getByLabel('Valor').fill('12.50');
  await pagina.getByLabel('Correo').fill('rosa');
  await pagina.getByLabel('Comentario').fill('Casetas');
  await pagina.getByLabel('Factura').tap();
  expect(await faltan(pagina)).toEqual([]);

  await guardar(pagina);
  expect(await faltan(pagina), 'a value that is there is not missing').toEqual(['No es una dirección']);
  await pagina.getByLabel('Correo').fill('rosa@ñandú.mx');
  await guardar(pagina);
  expect(JSON.parse(await pagina.title())).toMatchObject({
    categoria: 'VIA',
    monto: '12.50',
    correo: 'rosa@ñandú.mx',
    privado: true,
    comentario: 'Casetas',
    factura: 'factura-0042.jpg',
  });
});
