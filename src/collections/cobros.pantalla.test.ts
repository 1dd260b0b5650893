import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { enDisco, usarApp } from '../../tests/app.ts';
import { conLineasAnteriores } from '../../tests/borradores.ts';
import { llenarCobro, sinPausas } from '../../tests/cobros.ts';
import { recordarSesion } from '../../tests/entrar.ts';
import { cortados } from '../../tests/importes.ts';
import { listo, tocar, volverManana } from '../../tests/manos.ts';
import { cuentas, elegirCliente, enviar, teclear, texto } from '../../tests/pedidos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
  app.kiv3.ejecutar(`UPDATE SRV_Cobros_Ajustes SET ANTIGUO = 'false'`);
});

const debe = () =>
  Number(
    app.kiv3.filas(`SELECT balance FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE = 'C0002'`)[0]?.balance,
  );

test('money goes from the door to the server, onto paper and into the lists', async () => {
  const pagina = await sinPausas(
    await app.abrir('cobros_clnt', { usuario: 'joaquin', ancho: 360, alto: 640 }),
  );
  await pagina.evaluate(() => localStorage.setItem('impresora', 'Recibos 58 mm'));
  const debia = debe();
  await pagina.tap('#tit_new');
  await listo(pagina);
  await pagina.tap('#tab1');
  expect(await pagina.locator('.campo.falta').count(), 'customer, balance, amount, cheque and notes').toBe(7);
  await elegirCliente(pagina, 'C0002');
  await pagina.tap('#cb_valor');
  await teclear(pagina, '1500.5');
  await pagina.selectOption('#pn_moneda', 'US');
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
  // The second invoice owes what is shown as 500.50.
  app.kiv3.averias.push({
    en: /CLNT_Factura_Cuotas/,
    alterar: (cuotas) => (cuotas as object[]).map((una, n) => (n === 1 ? { ...una, c4: 500.4987 } : una)),
    veces: 1,
  });
  await pagina.tap('#tab1');
  await listo(pagina);

  const facturas = pagina.locator('.factura');
  await facturas.nth(0).tap();
  await tocar(pagina, 'Aplicar valor');
  await facturas.nth(1).tap();
  await tocar(pagina, 'Otro valor');
  await teclear(pagina, '500.5');
  await pagina.tap('#tab2');
  await pagina.getByText('¡La diferencia debe ser igual a 0!').waitFor();
  await tocar(pagina, 'Ok');
  await facturas.nth(0).tap();
  await tocar(pagina, 'Otro valor');
  await teclear(pagina, '99999999');
  await pagina.getByText('El valor ingresado no puede ser mayor').waitFor();
  await tocar(pagina, 'Ok');
  await teclear(pagina, '1000');
  await pagina.tap('#tab2');
  expect([await texto(pagina, 'pn_fact_9'), await texto(pagina, 'pn_piezas')]).toEqual(['1,500.50', '2']);

  app.kiv3.averias.push({
    en: 'movil_cob_consul',
    respuesta: { Resul1: 'Error: API todavia no se ha procesado. ' },
    veces: 1,
  });
  await pagina.tap('#pn_confirmar');
  await pagina.getByText('por 1,500.50 dólares').waitFor();
  await tocar(pagina, 'OK');
  const oferta = await pagina.getByText('Desea imprimir el Cobro').textContent();
  const [cobro] = app.kiv3.filas('SELECT * FROM SRV_Cobros');
  expect(oferta).toBe(`¿Desea imprimir el Cobro # ${cobro?.NUMERO}?`);
  expect(cobro).toMatchObject({ NOMBRE: 'José & Co', VALOR: 1500.5, COBRADOR: 'K01' });
  expect(JSON.parse(String(cobro?.FACTURAS))).toMatchObject([{ cant: 1000 }, { cant: 500.4987 }]);
  expect(JSON.parse(String(cobro?.DETALLE))).toMatchObject({ num_ck: '0012', banco: 'Banco "Ñ"' });
  expect(debe()).toBeCloseTo(debia - 1500.5, 2);
  await tocar(pagina, 'Aceptar');
  await pagina.getByText('Impresión finalizada con éxito').waitFor();
  await tocar(pagina, 'Ok');
  const papel = await pagina.evaluate(() => JSON.stringify(window.aparato.estado.bluetooth.hojas));
  expect(papel).toContain(`RECIBO No.           ${cobro?.NUMERO}`);
  expect(papel).toContain('MONEDA               dólares');

  expect(await texto(pagina, 'num_pedidos_realizados')).toBe('1');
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
  await tocar(pagina, 'Imprimir');
  const hojas = () => pagina.evaluate(() => JSON.stringify(window.aparato.estado.bluetooth.hojas));
  await expect.poll(hojas).toContain('VALOR COBRADO:    1,500.50');
  await pagina.tap('#cb_fecha_desde');
  await tocar(pagina, 'Mes siguiente');
  await tocar(pagina, 'Aceptar');
  await expect.poll(() => texto(pagina, 'total_dinero')).toBe('$ 0.00');

  await tocar(pagina, 'Volver');
  await pagina.tap('#tit_new');
  await listo(pagina);
  await pagina.tap('#pn_cliente');
  expect(await pagina.locator('#modcli_clientes .ficha').count(), 'balances of before').toBe(0);

  // The app stays open, and the next day begins with nothing.
  await volverManana(pagina);
  await expect.poll(() => texto(pagina, 'total_cobrado')).toBe('');

  // The next user of the device doesn't sign for it.
  await pagina.evaluate(() => Object.assign(localStorage, { id_kiv: '99' }));
  await pagina.reload();
  await pagina.locator('#num_pedidos_realizados:text-is("1")').waitFor();
  await pagina.getByText('Valor dinero cobrado').tap();
  await pagina.getByText('Sin registros').waitFor();
  expect([await texto(pagina, 'total_cobrado'), await texto(pagina, 'total_dinero')]).toEqual(['', '$ 0.00']);
});

async function llenarConTarjeta(pagina: Page): Promise<void> {
  await llenarCobro(pagina);
  await pagina.tap('#tab0');
  await pagina.selectOption('#cb_form_pago', 'TC');
  await pagina.locator('#cb_form_pago1 option[value="TCB"]').waitFor({ state: 'attached' });
  await pagina.fill('#cb_tarjeta', '4000 1234 5678 9017');
  await pagina.fill('#cb_tarj_tip', 'Oro');
  for (const fecha of ['voucher', 'expi']) {
    await pagina.tap(`#cb_fecha_${fecha}`);
    await tocar(pagina, 'Aceptar');
  }
  await pagina.tap('#tab2');
}

test('the device keeps no more of a card than its last four digits', async () => {
  const pagina = await sinPausas(await app.abrir('cobros_clnt', { usuario: 'demo' }));
  await llenarConTarjeta(pagina);
  await enviar(pagina);
  await pagina.getByText('Desea imprimir el Cobro').waitFor();
  await tocar(pagina, 'Cancelar');
  const [cobro] = app.kiv3.filas('SELECT DETALLE FROM SRV_Cobros ORDER BY NUMERO DESC');
  expect(cobro?.DETALLE).toContain('4000 1234 5678 9017');
  await pagina.tap('#tit_confirm');
  await pagina.locator('.guardado').tap();
  await pagina.getByText('**** 9017', { exact: true }).waitFor();
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Volver');

  // While it waits, only who has to send it reads the whole number.
  await llenarConTarjeta(pagina);
  await pagina.evaluate(() => window.aparato.conectar(false));
  await tocar(pagina, 'Omitir');
  await enviar(pagina);
  for (const respuesta of ['Cancelar', 'Guardar', 'Ok', 'Volver']) await tocar(pagina, respuesta);
  const suyo = await pagina.evaluate(() => localStorage.id_kiv);
  for (const [id_kiv, numero] of [
    ['99', '**** 9017'],
    [suyo, '4000 1234 5678 9017'],
  ]) {
    await pagina.evaluate((id_kiv) => Object.assign(localStorage, { id_kiv }), id_kiv);
    await pagina.tap('#tit_pendientes');
    await pagina.locator('#v_pedidos_pendientes .guardado').tap();
    await pagina.getByText(numero, { exact: true }).waitFor();
    await tocar(pagina, 'Volver');
    await tocar(pagina, 'Volver');
  }
});

test('refused money stays on the form, to be mended, and goes with it', async () => {
  const pagina = await sinPausas(await app.abrir('cobros_clnt', { usuario: 'demo' }));
  await llenarCobro(pagina);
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
  await pagina.getByText('Sus cambios se borrarán. ¿Está seguro?').waitFor();
  await tocar(pagina, 'OK');
  await pagina.locator('#num_pedidos_pendientes:text-is("0")').waitFor();

  app.kiv3.ejecutar(`UPDATE SRV_Cobros_Ajustes SET ANTIGUO = 'true'`);
  await llenarCobro(pagina);
  await enviar(pagina);
  await pagina.getByText(/Desea imprimir el Cobro # \d+\?/).waitFor();
});

test.each(['the server', 'another window'])(
  'a collection outlives the session that %s has ended',
  async (quien) => {
    const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
    const volverAEntrar = await recordarSesion(pagina);
    await llenarCobro(pagina);
    if (quien === 'the server')
      app.kiv3.averias.push({ en: 'movil_cob', respuesta: [{ ERR: 'Sesion no valida' }], veces: 1 });
    else {
      const otra = await pagina.context().newPage();
      await otra.goto(pagina.url());
      await tocar(otra, 'Menú');
      await tocar(otra, 'Cerrar sesión');
      await otra.waitForURL(/index/);
    }
    await enviar(pagina);
    // Who logged out himself knows why he is at the login.
    if (quien === 'the server') {
      await pagina.getByText('ha reiniciado el Servidor').waitFor();
      await tocar(pagina, 'Ok');
    }
    await volverAEntrar('cobros_clnt');
    await pagina.tap('#tab2');
    await enviar(pagina);
    await pagina.getByText(/Desea imprimir el Cobro # \d+/).waitFor();
    await tocar(pagina, 'Cancelar');
    await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
  },
);

test('a collection that an earlier version left unfinished pays the invoices that it had', async () => {
  const pagina = await sinPausas(await app.abrir('cobros_clnt', { usuario: 'demo' }));
  await llenarCobro(pagina, '80');
  const cuota = {
    c2: '01/03/2026',
    c3: '31/03/2026',
    c4: 900,
    c5: 'FA',
    c6: 'F',
    c7: 'MN',
    c8: 'F',
    c9: 'V',
  };
  const pagada = { num: 0, moneda: 'Pesos', cantidad: '80.00', saldo: '820.00' };
  await conLineasAnteriores(
    pagina,
    'en curso cobros_movil1.db',
    [{ c1: 'A-10401', ...cuota, c10: 'F', ...pagada }],
    'facturas',
    'pn_observaciones',
  );
  await pagina.tap('#tab0');
  await pagina.fill('#pn_observaciones', 'En la puerta');
  await pagina.tap('#tab1');
  expect(await pagina.locator('.factura').innerText()).toMatch(/80\.00.*FA.*A-10401.*31\/03\/2026.*900\.00/s);
  await pagina.tap('#tab2');
  await enviar(pagina);
  await pagina.getByText('Desea imprimir el Cobro').waitFor();
  const [cobro] = app.kiv3.filas('SELECT * FROM SRV_Cobros ORDER BY NUMERO DESC');
  expect(JSON.parse(String(cobro?.FACTURAS))).toMatchObject([{ ref: 'A-10401', cant: 80, tipo_doc: 'F' }]);
});

test('a company that records positions takes no money without one', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'ricardo' });
  await pagina.evaluate(() => window.aparato.cambiar({ permisos: { avisos: true, ubicacion: false } }));
  await pagina.tap('#tit_new');
  await pagina.getByText('GPS desactivado.').waitFor();
  await pagina.locator('#v_menu').waitFor();
});

test('lists and invoices belong to what was chosen last, and are asked for again when they did not come', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  app.kiv3.averias.push(
    { en: /CURRENCY/, falla: 'error 500', veces: 1 },
    { en: /SELLm/, falla: 'error 500', veces: 1 },
    { en: /CLNT_Factura_Cuotas/, falla: 'error 500', veces: 1 },
  );
  const cheques = /Int_1%20%3D%201%20/;
  const llegar = await retener(pagina, cheques);
  await pagina.tap('#tit_new');
  await pagina.getByText('El servidor no pudo responder').waitFor();
  await tocar(pagina, 'Ok');
  await listo(pagina);
  await pagina.selectOption('#cb_form_pago', 'EF');
  await pagina.locator('#cb_form_pago1 option[value="EFE"]').waitFor({ state: 'attached' });
  const tarde = pagina.waitForResponse(cheques);
  llegar();
  await tarde;
  expect(await pagina.inputValue('#cb_form_pago1'), 'the cheques came late').toBe('EFE');
  // He owes something, but isn't a customer any more.
  await pagina.tap('#pn_cliente');
  await pagina.fill('#modcli_bus', 'C0057');
  await pagina.press('#modcli_bus', 'Enter');
  await pagina.getByText('Sin registros').waitFor();
  await tocar(pagina, 'Volver');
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
  expect(await pagina.inputValue('#cb_cobrador'), 'no money without its collector').toMatch(/^K/);
  await elegirCliente(pagina, 'C0003');
  const [otro] = app.kiv3.filas(
    `SELECT count(*) n FROM CLNT_Factura_Cuotas WHERE CODIGO_CLIENTE_EMPRESA = 'C0003-01' AND BALANCE > 0`,
  );
  await pagina.tap('#tab1');
  await listo(pagina);
  expect(await pagina.locator('.factura').count()).toBe(otro?.n);
  await pagina.tap('#tab0');
  await pagina.tap('#pn_cliente');
  await pagina.getByText('Edición de cobro deshabilitada').waitFor();
});

test('an amount of ten digits is read to its last one on the narrowest phone', async () => {
  const antes = app.kiv3.filas('SELECT rowid id, BALANCE FROM CLNT_Factura_Cuotas');
  app.kiv3.ejecutar('UPDATE CLNT_Factura_Cuotas SET BALANCE = 1234567890.12');
  const pagina = await sinPausas(await app.abrir('cobros_clnt', { usuario: 'demo', ancho: 320 }));
  await llenarCobro(pagina, '1234567890.12');
  expect(await cortados(pagina), 'summary').toEqual([]);
  await pagina.tap('#tab1');
  expect(await cortados(pagina), 'invoices').toEqual([]);
  await pagina.tap('#tab2');
  await enviar(pagina);
  await pagina.getByText('Desea imprimir el Cobro').waitFor();
  await tocar(pagina, 'Cancelar');
  await pagina.locator('#total_cobrado', { hasText: '890.12' }).waitFor();
  expect(await cortados(pagina), 'menu').toEqual([]);
  await pagina.getByText('Valor dinero cobrado').tap();
  await pagina.locator('#t_dinero').getByText('890.12').waitFor();
  expect(await cortados(pagina), 'money collected').toEqual([]);
  await tocar(pagina, 'Volver');
  await pagina.tap('#tit_confirm');
  await pagina.locator('.guardado').getByText('890.12').first().waitFor();
  expect(await cortados(pagina), 'accepted collections').toEqual([]);
  for (const { id, BALANCE } of antes)
    app.kiv3.ejecutar('UPDATE CLNT_Factura_Cuotas SET BALANCE = ? WHERE rowid = ?', [BALANCE, id]);
});

test('the assistant opens what the page has', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  const direccion = pagina.url();
  for (const [comando, vista] of [
    ['ConfirmaCobro', 'v_pedidos_realizados'],
    ['PendientCobro', 'v_pedidos_pendientes'],
    ['NuevoCobro', 'v_cobro_nuevo'],
  ]) {
    await pagina.goto(`${direccion}?Cambio=${comando}`);
    await pagina.locator(`#${vista}`).waitFor();
  }
  // What is being written stays, whatever the assistant opens.
  await pagina.goto(direccion);
  await llenarCobro(pagina, '66.66');
  await enDisco(pagina);
  for (const comando of ['PendientCobro', 'NuevoCobro']) {
    await pagina.goto(`${direccion}?Cambio=${comando}`);
    await pagina.getByText(/Sigue donde te quedaste: \w+/).waitFor();
    if (comando === 'PendientCobro') {
      await pagina.locator('#v_pedidos_pendientes').getByText('Sin registros').waitFor();
      await tocar(pagina, 'Volver');
    }
    await listo(pagina);
    expect(await texto(pagina, 'cb_valor'), comando).toContain('66.66');
  }
});
