import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { listo, tocar } from '../../tests/manos.ts';

const app = usarApp();

test('an open order is found by its customer, with its transport, its place and what is prepared of it', async () => {
  app.kiv3.ejecutar(`INSERT INTO CLNT_Pedidos_Principal (contrato_id, client_id, CLIENT_ID_CORP, Tipo_Doc_OC_PE_CT,
      CONFIRMED, fecha_desde, FECHA_ENTREGA, CODIGO_TRANSPORTE, CORP, ORIGIN)
    VALUES (9001, 'C0007', 'C0007-01', 'PE', 'true', '01/02/2026', '03/02/2026', 'T02', '01', '001')`);
  app.kiv3.ejecutar(`INSERT INTO CLNT_Pedidos_Detalle (CONTRATO_NUM, PRODUCT_ID, PRODUCT_NAME, UM, QUANTITY)
    VALUES (9001, 'ABA0001', 'Arroz', 'KG', 30.5), (9001, 'ABA0002', 'Frijol', 'KG', 4)`);
  app.kiv3.ejecutar(
    "UPDATE CLNT_Ficha_Principal SET NOMBRE_CLIENTE = 'Bar 100% D''Luna' WHERE CODIGO_CLIENTE = 'C0007'",
  );
  const pagina = await app.abrir('plan_rutas_entreg', { usuario: 'demo' });
  await pagina.fill('#modconteo_bus', "100% d'luna");
  await pagina.press('#modconteo_bus', 'Enter');
  const ficha = pagina.locator('#modprep_pedidos .ficha', { hasText: '9001' });
  await ficha.getByText('Paquetería').waitFor();
  await ficha.tap();
  await listo(pagina);
  expect(await pagina.textContent('#clipais')).toBe('México');
  expect(await pagina.textContent('#total_unidades')).toContain('34.5');

  await pagina.locator('.tarjeta-linea', { hasText: 'Arroz' }).locator('.ficha').tap();
  await tocar(pagina, 'Cantidad');
  for (const tecla of ['7', '.', '5', 'OK']) await tocar(pagina, tecla);
  await expect
    .poll(() => pagina.locator('.tarjeta-linea b').allTextContents())
    .toEqual(['30.5', '7', '4', '']);
  await pagina.locator('#clidir1 button').tap();
  await pagina.locator('.leaflet-popup', { hasText: 'México' }).waitFor();
});

test('the orders are there although the names of their transports do not come', async () => {
  app.kiv3.averias.push({ en: /SIST_Lista_3/, falla: 'error 500' });
  const pagina = await app.abrir('plan_rutas_entreg', { usuario: 'demo' });
  await pagina.locator('#modprep_pedidos .ficha', { hasText: 'T02' }).first().waitFor();
});

test('a city that the company has had only since the login goes to the map with its name', async () => {
  // The second one bears the same code in another state.
  app.kiv3.ejecutar(`INSERT INTO SIST_LISTA_5
      (CORP, GROUP_CATEGORY, DESCRIPTION_SPN, CODE1_STRNG_10, CODE2_STRNG_10, CODE3_STRNG_25)
    VALUES ('01', 'PAIS', 'Belice', 'BZ', '', ''), ('01', 'CIUDA', 'San Ignacio', 'BZ', 'CY', 'S1'),
      ('01', 'CIUDA', 'San Pedro', 'BZ', 'BE', 'S1')`);
  app.kiv3.ejecutar(
    "UPDATE CLNT_Ficha_Principal SET Codigo_pais = 'BZ', Codigo_estado = 'CY', Codigo_ciudad = 's1'",
  );
  const conCiudad = /geocode.*Belice%2CSan%20Ignacio%2C/;
  const pagina = await app.abrir('plan_rutas_entreg', { usuario: 'demo' });
  await pagina.locator('#modprep_pedidos .ficha').first().tap();
  await listo(pagina);
  expect(await pagina.textContent('#clipais')).toBe('Belice');
  await Promise.all([pagina.waitForRequest(conCiudad), pagina.locator('#clidir1 button').tap()]);
  await Promise.all([
    pagina.waitForRequest(conCiudad),
    pagina.goto(pagina.url().replace('plan_rutas_entreg', 'segui_rutas')),
  ]);
});
