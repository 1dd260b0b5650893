import type { Page } from 'playwright-core';
import { afterEach, expect, test, vi } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { elegirCliente, listo, texto, tocar } from '../../tests/pedidos.ts';

const app = usarApp();
// A collection is many steps, and its server takes seconds to number it.
vi.setConfig({ testTimeout: 90_000 });
afterEach(() => {
  app.kiv3.averias.length = 0;
  app.kiv3.ejecutar(`UPDATE SRV_Cobros_Ajustes SET ANTIGUO = 'false', DEMORA = 0`);
});

async function teclear(pagina: Page, numero: string): Promise<void> {
  for (const tecla of ['C', ...numero, 'OK']) await tocar(pagina, tecla);
}

/** What a customer pays, in cash or by cheque, up to the summary. */
async function llenar(pagina: Page, valor = '500', banco = ''): Promise<void> {
  await pagina.tap('#tit_new');
  await listo(pagina);
  await elegirCliente(pagina, 'C0002');
  await pagina.tap('#cb_valor');
  await teclear(pagina, valor);
  if (banco) {
    await pagina.fill('#cb_cheque', '12');
    await pagina.tap('#cb_fecha_cheque');
    await tocar(pagina, 'Aceptar');
    await pagina.fill('#cb_banco', banco);
  } else {
    await pagina.selectOption('#cb_form_pago', 'EF');
    await pagina.locator('#cb_form_pago1 option[value="EFE"]').waitFor({ state: 'attached' });
  }
  await pagina.fill('#pn_observaciones', 'En la puerta');
  await pagina.tap('#tab1');
  await listo(pagina);
  await pagina.locator('.factura').first().tap();
  await tocar(pagina, 'Aplicar valor');
  await pagina.tap('#tab2');
}

async function enviar(pagina: Page): Promise<void> {
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'OK');
}

const cuentas = async (pagina: Page) => [
  await texto(pagina, 'num_pedidos_pendientes'),
  await texto(pagina, 'num_pedidos_realizados'),
];

/** What the server was given, done or not. */
const recibidos = () => app.kiv3.filas('SELECT * FROM SRV_Cobros_Cola').length;
const debe = () =>
  Number(
    app.kiv3.filas(`SELECT balance FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE = 'C0002'`)[0]?.balance,
  );

test('money goes from the door to the server, onto paper and into the lists', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'joaquin', ancho: 360, alto: 640 });
  await pagina.evaluate(() => localStorage.setItem('impresora', 'Recibos 58 mm'));
  const debia = debe();
  await pagina.tap('#tit_new');
  await listo(pagina);
  await pagina.tap('#tab1');
  expect(await pagina.locator('.campo.falta').count(), 'customer, balance, amount, cheque and notes').toBe(7);
  await elegirCliente(pagina, 'C0002');
  await pagina.tap('#cb_valor');
  await teclear(pagina, '1500.5');
  await pagina.fill('#cb_nombre', 'José & Co');
  await pagina.tap('#tab1');
  await expect
    .poll(() => pagina.locator('#cb_cheque').evaluate((uno) => uno.getBoundingClientRect().top))
    .toBeLessThan(500);
  await pagina.fill('#cb_cheque', 'doce');
  await pagina.tap('#cb_fecha_cheque');
  await tocar(pagina, 'Aceptar');
  await pagina.fill('#cb_banco', 'Banco "Ñ"');
  await pagina.fill('#pn_observaciones', 'En la puerta');
  await pagina.tap('#tab1');
  await pagina.getByText('Solo números').waitFor();
  await pagina.fill('#cb_cheque', '0012');
  await pagina.tap('#tab1');
  await listo(pagina);

  const facturas = pagina.locator('.factura');
  await facturas.nth(0).tap();
  await tocar(pagina, 'Aplicar valor');
  await facturas.nth(1).tap();
  await tocar(pagina, 'Otro valor');
  await teclear(pagina, '500.5');
  await pagina.tap('#tab2');
  await pagina.getByText('La diferencia debe ser igual a 0!').waitFor();
  await tocar(pagina, 'Ok');
  await facturas.nth(0).tap();
  await tocar(pagina, 'Otro valor');
  await teclear(pagina, '99999999');
  await pagina.getByText('EL valor ingresado no puede ser mayor').waitFor();
  await tocar(pagina, 'Ok');
  await teclear(pagina, '1000');
  await pagina.tap('#tab2');
  expect([await texto(pagina, 'pn_fact_9'), await texto(pagina, 'pn_piezas')]).toEqual(['1,500.50', '2']);

  app.kiv3.averias.push({
    en: 'movil_cob_consul',
    respuesta: { Resul1: 'Error: API todavia no se ha procesado. ' },
    veces: 1,
  });
  await enviar(pagina);
  const oferta = await pagina.getByText('Desea imprimir el Cobro').textContent();
  const [cobro] = app.kiv3.filas('SELECT * FROM SRV_Cobros');
  expect(oferta).toBe(`Desea imprimir el Cobro N #${cobro?.NUMERO}!`);
  expect(cobro).toMatchObject({ NOMBRE: 'José & Co', VALOR: 1500.5, COBRADOR: 'K01' });
  expect(JSON.parse(String(cobro?.DETALLE))).toMatchObject({ num_ck: '0012', banco: 'Banco "Ñ"' });
  expect(debe()).toBeCloseTo(debia - 1500.5, 2);
  await tocar(pagina, 'Aceptar');
  await pagina.getByText('Impresion finalizada con exito').waitFor();
  await tocar(pagina, 'Ok');
  const papel = await pagina.evaluate(() => JSON.stringify(window.aparato.estado.bluetooth.hojas));
  expect(papel).toContain(`RECIBO No.           ${cobro?.NUMERO}`);

  expect(await cuentas(pagina)).toEqual(['0', '1']);
  expect(await texto(pagina, 'total_cobrado')).toBe('$ 1,500.50');
  await pagina.tap('#tit_confirm');
  await pagina.locator('.guardado').tap();
  await pagina.getByText('Banco "Ñ"').waitFor();
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Volver');
  await pagina.getByText('Valor dinero cobrado').tap();
  await pagina.locator('#t_dinero').getByText('$ 1,500.50').waitFor();
  await pagina.locator('#grafico_dinero canvas').waitFor();
  expect(await texto(pagina, 'total_dinero')).toBe('$ 1,500.50');

  await tocar(pagina, 'Volver');
  await pagina.tap('#tit_new');
  await listo(pagina);
  await pagina.tap('#pn_cliente');
  expect(await pagina.locator('#modcli_clientes .ficha').count(), 'balances of before').toBe(0);
});

test('money whose answer is lost is never sent twice without a word', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  await llenar(pagina);
  const antes = recibidos();
  app.kiv3.averias.push({ en: 'movil_cob', falla: 'a medias', veces: 1 });
  await enviar(pagina);
  const pregunta = pagina.getByText('No se puede realizar el Cobro');
  expect(await pregunta.textContent()).toContain('Es posible que el servidor ya tenga el documento');
  await tocar(pagina, 'OK');
  await pagina.getByText(/Este documento se envió el .* y no llegó respuesta/).waitFor();
  await tocar(pagina, 'Cancelar');
  // It lies on the device, so the form can be left unasked.
  await tocar(pagina, 'Volver');
  await pagina.locator('#num_pedidos_pendientes:text-is("1")').waitFor();
  await pagina.getByText('Sincronizar Cobros').tap();
  await tocar(pagina, 'OK');
  await pagina.getByText('de los que no llegó respuesta').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').tap();
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'Ya está en el KIV3');
  await pagina.locator('#v_menu').waitFor();
  expect(await cuentas(pagina)).toEqual(['0', '1']);
  await pagina.tap('#tit_confirm');
  await pagina.locator('.guardado').getByText('Sin conexion').waitFor();
  expect(recibidos()).toBe(antes + 1);
});

test('money waits on the device while its user has to log in again', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  await llenar(pagina);
  app.kiv3.averias.push({ en: 'movil_cob', respuesta: [{ ERR: 'Sesion no valida' }], veces: 1 });
  await enviar(pagina);
  await pagina.getByText('ha reiniciado el Servidor').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByText('El cobro espera en "Cobros por confirmar"').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/index/);
});

test('what the user finds on the server is kept as it was sent, whatever the form says by now', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  await llenar(pagina);
  app.kiv3.averias.push({ en: 'movil_cob', falla: 'a medias', veces: 1 });
  await enviar(pagina);
  await tocar(pagina, 'Cancelar');
  await tocar(pagina, 'Ok');
  await pagina.tap('#tab0');
  await pagina.tap('#cb_valor');
  await teclear(pagina, '600');
  await pagina.tap('#tab1');
  await pagina.locator('.factura').first().tap();
  await tocar(pagina, 'Aplicar valor');
  await pagina.tap('#tab2');
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'Ya está en el KIV3');
  await pagina.getByText('Desea imprimir el Cobro N #Sin conexion!').waitFor();
  await tocar(pagina, 'Cancelar');
  expect(await texto(pagina, 'total_cobrado')).toBe('$ 500.00');
});

/** Sends a collection whose number doesn't come any more before the battery is empty. */
async function dejarEnCola(pagina: Page): Promise<void> {
  await llenar(pagina);
  const salio = pagina.waitForResponse(/movil_cob\?/);
  await enviar(pagina);
  await salio;
  await pagina.waitForTimeout(500);
  await pagina.reload();
  await pagina.locator('#num_pedidos_pendientes:text-is("1")').waitFor();
}

test('what lies in the queue of the server is only asked for, whatever happens to the device', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  const antes = recibidos();
  await dejarEnCola(pagina);
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').tap();
  await tocar(pagina, 'Enviar');
  await pagina.getByText('Esta seguro de confimar el cobro').waitFor();
  await tocar(pagina, 'OK');
  await pagina.locator('#v_menu').waitFor({ timeout: 15_000 });
  expect(await cuentas(pagina)).toEqual(['0', '1']);
  expect(recibidos()).toBe(antes + 1);
});

test('refused money stays on the form, to be mended, and goes with it', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  await llenar(pagina);
  for (const respuesta of [
    [{ c2: 'Error: uno' }, { c2: '' }],
    [{ c2: 'OK' }, { c2: 'Error: dos' }],
  ]) {
    app.kiv3.averias.push({ en: 'movil_cob', respuesta, veces: 1 });
    await enviar(pagina);
    await pagina.getByText(/^Error: (uno|dos)$/).waitFor();
    await tocar(pagina, 'Ok');
  }
  app.kiv3.averias.push({ en: 'movil_cob_consul', respuesta: { Resul1: 'Error: en la cola' }, veces: 1 });
  await enviar(pagina);
  await pagina.getByText('Error: en la cola').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await pagina.getByText('Sus cambios de borraran. ¿Esta seguro?').waitFor();
  await tocar(pagina, 'OK');
  await pagina.locator('#num_pedidos_pendientes:text-is("0")').waitFor();

  app.kiv3.ejecutar(`UPDATE SRV_Cobros_Ajustes SET ANTIGUO = 'true'`);
  await llenar(pagina);
  await enviar(pagina);
  await pagina.getByText(/Desea imprimir el Cobro N #\d+\?/).waitFor();
});

test('what waits is sent together, and each keeps its own number', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  const banco = 'Banco "Ñ" & Cía';
  for (const uno of [['100'], ['200', banco]] as const) {
    await llenar(pagina, ...uno);
    await pagina.evaluate(() => window.aparato.conectar(false));
    await tocar(pagina, 'Omitir');
    await enviar(pagina);
    await pagina.getByText('No se puede realizar el Cobro').waitFor();
    await tocar(pagina, 'Cancelar');
    await pagina.getByText('El cobro espera en "Cobros por confirmar"').waitFor();
    await tocar(pagina, 'Ok');
    await tocar(pagina, 'Volver');
    await pagina.evaluate(() => window.aparato.conectar(true));
  }
  const sincronizar = async () => {
    await pagina.getByText('Sincronizar Cobros').tap();
    await tocar(pagina, 'OK');
  };
  app.kiv3.averias.push(
    { en: 'movil_cob', espera: 1500, veces: 1 },
    { en: 'movil_cob', respuesta: [{ c2: 'OK' }, { c2: 'Error: sin saldo' }], veces: 1 },
  );
  await sincronizar();
  await pagina.getByText('Error: sin saldo').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').first().tap();
  await tocar(pagina, 'Enviar');
  await pagina.getByText('ya se está enviando').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  // The list follows what becomes of them.
  await expect.poll(() => pagina.locator('.guardado').count()).toBe(1);
  await tocar(pagina, 'Volver');
  expect(await cuentas(pagina)).toEqual(['1', '1']);

  const otraVez = pagina.waitForEvent('load', { timeout: 20_000 });
  await sincronizar();
  await otraVez;
  await pagina.locator('#num_pedidos_realizados:text-is("2")').waitFor();
  await pagina.tap('#tit_confirm');
  const fichas = await pagina.locator('.guardado').allTextContents();
  const cobros = app.kiv3.filas('SELECT NUMERO, VALOR, DETALLE FROM SRV_Cobros ORDER BY NUMERO DESC LIMIT 2');
  expect(JSON.parse(String(cobros[0]?.DETALLE))).toMatchObject({ num_ck: '12', banco });
  for (const { NUMERO, VALOR } of cobros)
    expect(fichas.filter((una) => una.includes(String(NUMERO)) && una.includes(`${VALOR}.00`))).toHaveLength(
      1,
    );
});

test('the page does not begin anew under a user who is asked something', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  await dejarEnCola(pagina);
  await pagina.getByText('Sincronizar Cobros').tap();
  await tocar(pagina, 'OK');
  await pagina.getByText('Sincronizar Cobros').tap();
  await pagina.locator('#num_pedidos_realizados:text-is("1")').waitFor();
  await pagina.waitForTimeout(3500);
  await tocar(pagina, 'Cancelar');
});

test('a company that records positions takes no money without one', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'ricardo' });
  await pagina.evaluate(() => window.aparato.cambiar({ permisos: { avisos: true, ubicacion: false } }));
  await pagina.tap('#tit_new');
  await pagina.getByText('Error GPS desactivado.').waitFor();
  await pagina.locator('#v_menu').waitFor();
});

test('lists and invoices belong to what was chosen last, and are asked for again when they did not come', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  app.kiv3.averias.push(
    { en: /CURRENCY/, falla: 'error 500', veces: 1 },
    { en: /Int_1 = 1 /, espera: 1500, veces: 1 },
    { en: /CLNT_Factura_Cuotas/, falla: 'error 500', veces: 1 },
  );
  await pagina.tap('#tit_new');
  await pagina.getByText('El servidor no pudo responder').waitFor();
  await tocar(pagina, 'Ok');
  await listo(pagina);
  await pagina.selectOption('#cb_form_pago', 'EF');
  await pagina.waitForTimeout(1800);
  expect(await pagina.inputValue('#cb_form_pago1'), 'the cheques came late').toBe('EFE');
  await elegirCliente(pagina, 'C0002');
  await pagina.tap('#cb_valor');
  await teclear(pagina, '80');
  await pagina.fill('#pn_observaciones', 'x');
  await pagina.tap('#tab1');
  await pagina.locator('#pn_moneda option[value="MN"]').waitFor({ state: 'attached' });
  await pagina.tap('#tab1');
  await pagina.getByText('El servidor no pudo responder').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#tab0');
  await elegirCliente(pagina, 'C0003');
  const [otro] = app.kiv3.filas(
    `SELECT count(*) n FROM CLNT_Factura_Cuotas WHERE CODIGO_CLIENTE_EMPRESA = 'C0003-01' AND BALANCE > 0`,
  );
  await pagina.tap('#tab1');
  await listo(pagina);
  expect(await pagina.locator('.factura').count()).toBe(otro?.n);
  await pagina.tap('#tab0');
  await pagina.tap('#pn_cliente');
  await pagina.getByText('Edicion de cobro deshabilitada').waitFor();
});

test.each([
  ['ConfirmaCobro', 'v_pedidos_realizados'],
  ['PendientCobro', 'v_pedidos_pendientes'],
  ['NuevoCobro', 'v_cobro_nuevo'],
])('the assistant opens the page for %s', async (comando, vista) => {
  const pagina = await app.abrir(`cobros_clnt?Cambio=${comando}`, { usuario: 'demo' });
  await pagina.locator(`#${vista}`).waitFor();
});
