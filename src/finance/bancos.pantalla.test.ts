import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { lugarDe } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const movimiento = (codigo: string) =>
  app.kiv3.filas<{ AUTORIZADO: string; sello: string }>(
    'SELECT AUTORIZADO, info_autorizacion_pago sello FROM BANC_Movimientos_Principal WHERE CODIGO_MOVIMIENTO = ?',
    [codigo],
  )[0];
const anotadas = (codigo: string) =>
  app.kiv3.filas('SELECT * FROM SIST_Usuario_Actividades WHERE DOC_ID = ?', [codigo]).length;

async function aprobar(pagina: Page, codigo: string): Promise<void> {
  await pagina.fill('#filtro_pagos', codigo);
  await pagina.locator('#g_pagos .tanda > *').click();
  await pagina.getByRole('button', { name: 'Aprobar pago' }).click();
}
const aceptar = (pagina: Page) => pagina.getByRole('button', { name: 'Aceptar' }).click();

test('a payment is approved once, with the stamp of who did it, also when the answer gets lost', async () => {
  // Each company numbers its own.
  app.kiv3.ejecutar(`UPDATE BANC_Movimientos_Principal SET CODIGO_MOVIMIENTO = 90210 WHERE EMPRESA = '02'`);
  const pagina = await app.abrir('aprobacion', { usuario: 'demo' });
  await pagina.fill('#filtro_pagos', 'lácteos');
  await expect.poll(() => pagina.textContent('#numbusca')).toBe('2');
  await aprobar(pagina, '90210');
  await pagina.getByRole('button', { name: 'Cancelar' }).click();
  expect(movimiento('90210')?.AUTORIZADO).toBe('false');
  await pagina.getByRole('button', { name: 'Aprobar pago' }).click();
  await aceptar(pagina);
  await pagina.getByText('Pago 90210 aprobado').waitFor();
  await pagina.getByText('Sin registros').waitFor();
  expect(movimiento('90210')).toMatchObject({
    AUTORIZADO: 'true',
    sello: expect.stringMatching(/^1;\d\d\/\d\d\/\d{4};\d\d:\d\d:\d\d;[^;]+;webmovil$/),
  });
  expect(anotadas('90210')).toBe(1);
  expect(app.kiv3.filas(`SELECT AUTORIZADO FROM BANC_Movimientos_Principal WHERE EMPRESA = '02'`)).toEqual([
    { AUTORIZADO: 'false' },
  ]);

  app.kiv3.averias.push({
    en: /^UPDATE BANC/,
    falla: 'a medias',
    veces: 1,
    alterar(respuesta) {
      app.kiv3.ejecutar(
        'UPDATE BANC_Movimientos_Principal SET info_autorizacion_pago = substr(info_autorizacion_pago, 1, 25)',
      );
      return respuesta;
    },
  });
  await aprobar(pagina, '90211');
  await aceptar(pagina);
  await pagina.getByText('Sin registros').waitFor();
  expect(anotadas('90211')).toBe(1);
});

test.each([
  ['approved', '90212', `AUTORIZADO = 'true', info_autorizacion_pago = '2;otro'`],
  ['voided', '90213', `ANULADO = 'true'`],
  ['paid', '90214', `IMPRESO = 'true'`],
])('nobody approves what another user has %s meanwhile', async (_, codigo, cambio) => {
  const pagina = await app.abrir('aprobacion', { usuario: 'demo' });
  await aprobar(pagina, codigo);
  // The user approved it once before, and took that back.
  app.kiv3.ejecutar(
    `UPDATE BANC_Movimientos_Principal SET info_autorizacion_pago = '1;01/01/2024;10:00:00;Demo;webmovil' WHERE CODIGO_MOVIMIENTO = ?`,
    [codigo],
  );
  app.kiv3.ejecutar(`UPDATE BANC_Movimientos_Principal SET ${cambio} WHERE CODIGO_MOVIMIENTO = ?`, [codigo]);
  const antes = movimiento(codigo);
  await aceptar(pagina);
  await pagina.getByText('Error al aprobar el pago').waitFor();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByLabel('Volver').last().click();
  await pagina.getByText('Sin registros').waitFor();
  expect([movimiento(codigo), anotadas(codigo)]).toEqual([antes, 0]);
});

test('nobody approves an amount that he has not seen', async () => {
  const pagina = await app.abrir('aprobacion', { usuario: 'demo' });
  await aprobar(pagina, '90226');
  app.kiv3.ejecutar('UPDATE BANC_Movimientos_Principal SET VALOR = 98765.43 WHERE CODIGO_MOVIMIENTO = 90226');
  await aceptar(pagina);
  await pagina.getByText('Este pago cambió en el KIV3').waitFor();
  expect(await pagina.textContent('#detalles .monto')).toContain('98,765.43');
  expect(movimiento('90226')?.AUTORIZADO).toBe('false');
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByRole('button', { name: 'Aprobar pago' }).click();
  await aceptar(pagina);
  await expect.poll(() => movimiento('90226')?.AUTORIZADO).toBe('true');
});

test('an approval that could not be read back is told so, and written down once it can', async () => {
  const pagina = await app.abrir('aprobacion', { usuario: 'demo' });
  await aprobar(pagina, '90218');
  app.kiv3.averias.push({ en: /^SELECT AUTORIZADO, ?info_autorizacion_pago/, falla: 'error 500', veces: 3 });
  await aceptar(pagina);
  await pagina.getByText('No se pudo comprobar si el servidor guardó').waitFor();
  expect([movimiento('90218')?.AUTORIZADO, anotadas('90218')]).toEqual(['true', 0]);
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByText('Sin registros').waitFor();
  await pagina.getByText('Pago 90218 aprobado').waitFor();
  await expect.poll(() => anotadas('90218')).toBe(1);

  // The list doesn't come, and what is approved waits no more all the same.
  await aprobar(pagina, '90219');
  app.kiv3.averias.push({
    en: /^SELECT PAGO_NUMERO.*IMPRESO = False AND EMPRESA/,
    falla: 'error 500',
    veces: 9,
  });
  await aceptar(pagina);
  await expect.poll(() => anotadas('90219')).toBe(1);
  await pagina.getByText('Sin registros').waitFor();
});

test('an approval that arrives long after its connection broke counts as the one that it was', async () => {
  const pagina = await app.abrir('aprobacion', { usuario: 'demo' });
  await aprobar(pagina, '90220');
  let enCamino = '';
  await pagina.route(/UPDATE/, async (ruta) => {
    enCamino ||= lugarDe(ruta.request());
    await ruta.abort();
  });
  await aceptar(pagina);
  await pagina.getByText('hasta ahora no tiene la aprobación').waitFor();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  await pagina.getByRole('button', { name: 'Aprobar pago' }).click();
  await aceptar(pagina);
  await fetch(enCamino);
  await pagina.getByText('Sin registros').waitFor();
  expect([movimiento('90220')?.AUTORIZADO, anotadas('90220')]).toEqual(['true', 1]);
});

test('the balances are those that the branch may use, and a refresh keeps the filter', async () => {
  app.kiv3.ejecutar(
    `UPDATE BANC_Ficha_Principal SET CUENTA_BANCO_DESCRIPCION = 'EL ROBLE DE LA SIERRA 4410' WHERE CUENTA_BANCO_DESCRIPCION LIKE '%NOMINA'`,
  );
  const pagina = await app.abrir('bancos', { usuario: 'demo' });
  await pagina.getByText('Banca Occidente Usd 0092').waitFor();
  await pagina.getByText(/^El Roble de la Sierra 4410/).waitFor();
  expect(await pagina.locator('#g_bancos dl').count()).toBe(4);
  await pagina.fill('#filtro_bancos', 'agrícola');
  expect(await pagina.locator('#g_bancos .cantidad').allTextContents()).toEqual(['-1,250,000.00']);
  app.kiv3.ejecutar(`UPDATE BANC_Ficha_Principal SET BALANCE_CUENTA = -999.5 WHERE BALANCE_CUENTA < 0`);
  await pagina.getByLabel('Actualizar').click();
  await pagina.getByText('-999.50').waitFor();
  expect(await pagina.textContent('#bancos_num')).toBe('1');
});
