import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { cortados } from '../../tests/importes.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

/** Opens a customer's record through the address, as other screens do. */
const abrir = (codigo: string) => app.abrir(`clientes?menu=4&query=${codigo}`, { usuario: 'demo' });

const campo = (pagina: Page, nombre: string) => pagina.locator(`#modcli_d_${nombre}`);

const volver = (pagina: Page) => pagina.locator('#modclidetal [aria-label=Volver]').dispatchEvent('click');

test('the record shows what its codes stand for, and a code that nobody knows as it is', async () => {
  app.kiv3.ejecutar(
    `UPDATE CLNT_Ficha_Principal SET SALESMAN = 'V01', CLIENT_TYPE = '', PRICELIST = 9, ZONA = 'Z99',
       GRUPO_DCTO_ID_CORP = 'GD01', LOCALIZACION_CLIENTE = 'E', Codigo_pais = 'XX', MUNICIPIO_S = 'ZAP',
       COLONIA_S = 'Sin lista', INACTIVO = 'false' WHERE CODIGO_CLIENTE = 'C0005'`,
  );
  const pagina = await abrir('C0005');
  await pagina.getByText('Ricardo Mendoza').waitFor();
  await campo(pagina, 'municipio').getByText('ZAP Zapopan').waitFor({ state: 'attached' });
  const mostrado = async (...nombres: string[]) =>
    Promise.all(nombres.map((nombre) => campo(pagina, nombre).textContent()));
  await expect
    .poll(() => mostrado('tipo', 'listaprecios', 'zona', 'grupodescuento', 'localizacion', 'pais', 'colonia'))
    .toEqual(['Todos', '9', 'Z99', 'Ninguno', 'Extranjero', '—', 'Sin lista']);
});

async function buscar(pagina: Page, codigo: string) {
  await volver(pagina);
  await pagina.fill('#modcli_bus', codigo);
  await pagina.press('#modcli_bus', 'Enter');
  await pagina.locator('#modcli_clientes .ficha').filter({ hasText: codigo }).click();
}

test('the server tells once what a code stands for, and each company has its own names', async () => {
  app.kiv3.ejecutar(
    `UPDATE CLNT_Ficha_Principal SET SUCURSAL = '001' WHERE CODIGO_CLIENTE IN ('C0002', 'S0002')`,
  );
  const preguntas = () =>
    app.kiv3.peticiones.filter(({ valores }) => /GROUP.CATEGORY/.test(valores.get('vSQL') ?? '')).length;
  const sucursal = (nombre: string) => campo(pagina, 'sucursal').getByText(nombre).waitFor();
  const pagina = await abrir('C0002');
  await sucursal('Guadalajara Matriz');
  await pagina.waitForLoadState('networkidle');
  const antes = preguntas();
  await buscar(pagina, 'C0002');
  await sucursal('Guadalajara Matriz');
  await pagina.waitForLoadState('networkidle');
  expect(preguntas()).toBe(antes);

  await pagina.evaluate(() => Object.assign(localStorage, { id_emp_kiv: '02', id_suc_kiv: '001' }));
  await buscar(pagina, 'S0002');
  await sucursal('Planta Tlaquepaque');
});

test('nothing of one customer gets into the record of the next', async () => {
  const pagina = await abrir('C0002');
  await campo(pagina, 'rfc').waitFor();
  await volver(pagina);
  // The first customer answers late, after the user has gone back and opened another one.
  const responder = await retener(pagina, /IDENTIFICACION_FISCAL.*SALESMAN.*C0002/);
  await pagina.locator('#modcli_clientes .ficha').click();
  await buscar(pagina, 'C0003');
  await campo(pagina, 'rfc').waitFor();
  await responder();
  expect(await pagina.textContent('#modcli_nombre')).toBe('3 Hermanos Minisúper');
  await volver(pagina);

  app.kiv3.averias.push({ en: /FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE/, falla: 'error 500' });
  await pagina.locator('#modcli_clientes .ficha').click();
  await pagina.getByRole('button', { name: 'Ok' }).click();
  expect(await campo(pagina, 'rfc').count()).toBe(0);
  app.kiv3.averias.length = 0;
  await pagina.getByRole('button', { name: 'Reintentar' }).click();
  await campo(pagina, 'rfc').waitFor();
});

test('documents, contacts and the map belong to the record', async () => {
  const pagina = await abrir('C0002');
  await pagina.getByText('Contrato de crédito.PDF').waitFor();
  await pagina.getByRole('tab', { name: 'Contactos' }).click();
  const [{ n } = { n: 0 }] = app.kiv3.filas<{ n: number }>(
    `SELECT count(*) n FROM com_Contacts WHERE ID = '0330001C0002'`,
  );
  expect(await pagina.locator('.contacto').count()).toBe(n);
  await pagina.getByRole('tab', { name: 'Dirección' }).click();
  await campo(pagina, 'ciudad').getByText('Zapopan').waitFor();
  // A thumb must hit the number that it wants to call.
  expect((await campo(pagina, 'telefono1').getByRole('link').boundingBox())?.height).toBeGreaterThanOrEqual(
    44,
  );
  await campo(pagina, 'direccion1').getByRole('button').click();
  await pagina.locator('.leaflet-popup').getByText('Av. Vallarta, Zapopan, Jalisco, México').waitFor();
  await pagina.locator('#modmapa_vista [aria-label=Volver]').click();
  expect(await campo(pagina, 'direccion1').isVisible()).toBe(true);

  // Who may not download sees no documents.
  await pagina.evaluate(() => localStorage.setItem('accesos_descar_file', '0'));
  await pagina.reload();
  await pagina.getByText('No existen archivos digitales').waitFor();
});

test('neither editor nor map opens over the list when its code comes after the record was left', async () => {
  const pagina = await app.abrir('clientesedicion?query=C0002', { usuario: 'demo' });
  for (const [boton, vista] of [
    ['#modcli_edit', '#modclienteedicion'],
    ['#modcli_d_direccion1 button', '#modmapa_vista'],
  ] as const) {
    await campo(pagina, 'direccion1').waitFor({ state: 'attached' });
    const cargar = await retener(pagina, /\.js$/);
    await pagina.locator(boton).dispatchEvent('click');
    await volver(pagina);
    await cargar();
    await pagina.waitForLoadState('networkidle');
    expect(await pagina.locator(vista).isVisible()).toBe(false);
    await pagina.locator('#modcli_clientes .ficha').click();
  }
});

test('the balances lead to what a customer still owes, with credits left out', async () => {
  const pagina = await app.abrir('clientes?menu=9', { usuario: 'demo' });
  const [deudor] = app.kiv3.filas<{ codigo: string; nombre: string; saldo: number }>(
    `SELECT CODIGO_CLIENTE codigo, NOMBRE_CLIENTE nombre, balance saldo FROM CLNT_Ficha_Principal
     WHERE EMPRESA = '01' AND balance < 0 AND INACTIVO = 'false' LIMIT 1`,
  );
  app.kiv3.ejecutar(`UPDATE CLNT_Ficha_Principal SET TIPO_MONEDA = 'US' WHERE CODIGO_CLIENTE = ?`, [
    deudor?.codigo ?? '',
  ]);
  app.kiv3.ejecutar(`UPDATE CLNT_Factura_Principal SET CODIGO_MONEDA = 'US'`);
  await pagina.fill('#modcli_bus', deudor?.codigo ?? '');
  await pagina.press('#modcli_bus', 'Enter');
  const fila = pagina.locator('#modcli_clientes .ficha');
  await fila.getByText(`$ -${Math.abs(deudor?.saldo ?? 0).toFixed(2)} US`).waitFor();
  app.kiv3.ejecutar(
    `UPDATE CLNT_Factura_Cuotas SET BALANCE = -5 WHERE CODIGO_CLIENTE_EMPRESA = ? AND rowid <> (SELECT min(rowid)
     FROM CLNT_Factura_Cuotas WHERE CODIGO_CLIENTE_EMPRESA = ?)`,
    [`${deudor?.codigo}-01`, `${deudor?.codigo}-01`],
  );
  app.kiv3.ejecutar(
    `UPDATE CLNT_Factura_Cuotas SET BALANCE = 1234.5, fecha_vence = '01/02/2020'
     WHERE CODIGO_CLIENTE_EMPRESA = ? AND BALANCE <> -5`,
    [`${deudor?.codigo}-01`],
  );
  await fila.click();
  await pagina.getByText('1,234.50 dólares').waitFor();
  expect(await pagina.locator('.cuota').count()).toBe(1);
  await pagina.locator('.cuota').getByText('Vencida').waitFor();
  await pagina.locator('#modctas_x_cob_detal [aria-label=Volver]').click();
  await fila.waitFor();
});

test('what a customer owes is read to its last digit on the narrowest phone', async () => {
  app.kiv3.ejecutar('UPDATE CLNT_Ficha_Principal SET balance = 1234567890.12');
  app.kiv3.ejecutar('UPDATE CLNT_Factura_Cuotas SET BALANCE = 1234567890.12');
  const pagina = await app.abrir('clientes?menu=9', { usuario: 'demo', ancho: 320 });
  await pagina.getByLabel('Listar todos').tap();
  await pagina.getByText('890.12').first().waitFor();
  expect(await cortados(pagina), 'list').toEqual([]);
  await pagina.locator('#modcli_clientes .ficha').first().tap();
  await pagina.locator('.cuota').first().waitFor();
  expect(await cortados(pagina), 'instalments').toEqual([]);
});
