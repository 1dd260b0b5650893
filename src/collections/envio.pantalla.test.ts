import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { abrirAlDiaSiguiente, reabrir, usarApp } from '../../tests/app.ts';
import { llenarCobro, sinPausas } from '../../tests/cobros.ts';
import { esperarServidor, listo, tocar } from '../../tests/manos.ts';
import { cuentas, eliminarUltimo, enviar, teclear, texto } from '../../tests/pedidos.ts';
import { retener } from '../../tests/retener.ts';
import { tiempo } from '../shell/tiempo.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
  app.kiv3.ejecutar('UPDATE SRV_Cobros_Ajustes SET DEMORA = 0');
});

const abrir = async () => sinPausas(await app.abrir('cobros_clnt', { usuario: 'demo' }));

/** Somebody else collects so much of each invoice. */
const cobrar = (valor: number) =>
  app.kiv3.ejecutar(`UPDATE CLNT_Factura_Cuotas SET BALANCE = round(BALANCE - ${valor}, 2)`);

/** What the server was given, done or not. */
const recibidos = () => app.kiv3.filas('SELECT * FROM SRV_Cobros_Cola').length;

test('money whose answer is lost is never sent twice without a word', async () => {
  const pagina = await abrir();
  await llenarCobro(pagina);
  const antes = recibidos();
  app.kiv3.averias.push({ en: 'movil_cob', falla: 'a medias', veces: 1 });
  await enviar(pagina);
  const pregunta = pagina.getByText('No se puede realizar el Cobro');
  expect(await pregunta.textContent()).toContain('Es posible que el servidor ya tenga el documento');
  await esperarServidor(pagina);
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
  await tocar(pagina, 'Sí, está ahí');
  await pagina.locator('#v_menu').waitFor();
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
  await pagina.tap('#tit_confirm');
  await pagina.locator('.guardado').getByText('Sin número', { exact: true }).waitFor();
  expect(recibidos()).toBe(antes + 1);
});

test('who has no printer for receipts hears the number all the same', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo', aparato: { edicion: 'entry' } });
  await llenarCobro(await sinPausas(pagina));
  await enviar(pagina);
  await pagina.getByText(/^Cobro # \d+ enviado$/).waitFor();
});

test('what the user finds on the server is kept as it was sent, whatever the form says by now', async () => {
  const pagina = await abrir();
  await llenarCobro(pagina);
  app.kiv3.averias.push({ en: 'movil_cob', falla: 'a medias', veces: 1 });
  await enviar(pagina);
  await tocar(pagina, 'Cancelar');
  await tocar(pagina, 'Ok');
  await esperarServidor(pagina);
  await pagina.tap('#tab0');
  await pagina.tap('#cb_valor');
  await teclear(pagina, '600');
  await pagina.tap('#tab1');
  await pagina.locator('.factura').first().tap();
  await tocar(pagina, 'Aplicar valor');
  await pagina.tap('#tab2');
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'Ya está en el KIV3');
  await tocar(pagina, 'Sí, está ahí');
  await pagina.getByText('sin tus últimos cambios').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByText('¿Desea imprimir el Cobro? El recibo saldrá sin número.').waitFor();
  await tocar(pagina, 'Cancelar');
  expect(await texto(pagina, 'total_cobrado')).toBe('$ 500.00');
  // It doesn't wait any more either, to be sent a second time.
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
});

/** Sends a collection whose number doesn't come any more before the battery is empty. */
async function dejarEnCola(pagina: Page): Promise<void> {
  await llenarCobro(pagina);
  app.kiv3.averias.push({ en: 'movil_cob_consul', falla: 'silencio', veces: 1 });
  const preguntado = pagina.waitForRequest(/movil_cob_consul/);
  await enviar(pagina);
  await preguntado;
  await pagina.reload();
  await pagina.locator('#num_pedidos_pendientes:text-is("1")').waitFor();
}

test('what lies in the queue of the server is only asked for, whatever happens to the device', async () => {
  const pagina = await abrir();
  const antes = recibidos();
  await dejarEnCola(pagina);
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').tap();
  await tocar(pagina, 'Enviar');
  await pagina.getByText('¿Está seguro de confirmar el cobro?').waitFor();
  await tocar(pagina, 'OK');
  await pagina.locator('#v_menu').waitFor();
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);

  // The page doesn't begin anew under a user who is asked something.
  await dejarEnCola(pagina);
  const responder = await retener(pagina, /movil_cob_consul/);
  await pagina.getByText('Sincronizar Cobros').tap();
  await tocar(pagina, 'OK');
  await pagina.getByText('Sincronizar Cobros').tap();
  await pagina.getByText('¿Está seguro de que desea confirmar').waitFor();
  responder();
  await pagina.locator('#num_pedidos_realizados:text-is("2")').waitFor();
  await pagina.waitForTimeout(300);
  await tocar(pagina, 'Cancelar');
  expect(recibidos()).toBe(antes + 2);
});

test('a number that comes late finds its collection, and so does a late refusal', async () => {
  const pagina = await abrir();
  app.kiv3.ejecutar('UPDATE SRV_Cobros_Ajustes SET DEMORA = 3600000');
  await llenarCobro(pagina);
  await enviar(pagina);
  await pagina.getByText('¿Desea imprimir el Cobro? El recibo saldrá sin número.').waitFor();
  await tocar(pagina, 'Cancelar');
  await pagina.tap('#tit_confirm');
  const ficha = pagina.locator('.guardado');
  await ficha.getByText('Todavía sin número').waitFor();
  app.kiv3.ejecutar('UPDATE SRV_Cobros_Cola SET TURNO = 0');
  await tocar(pagina, 'Volver');
  await pagina.tap('#tit_confirm');
  await ficha.getByText(/^5\d{3}$/).waitFor();
  await tocar(pagina, 'Volver');

  await llenarCobro(pagina);
  await enviar(pagina);
  await tocar(pagina, 'Cancelar');
  app.kiv3.averias.push({ en: 'movil_cob_consul', respuesta: { Resul1: 'Error: sin saldo' }, veces: 1 });
  await pagina.reload();
  await pagina.getByText(/no confirmó el cobro de .* por 500.00: Error: sin saldo/).waitFor();
  await tocar(pagina, 'Ok');
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '1']);
  await pagina.tap('#tit_pendientes');
  await ficha.tap();
  await tocar(pagina, 'Enviar');
  await pagina.getByText('Es posible que el servidor ya tenga el documento').waitFor();
});

/** Keeps the money of the form where there is no signal. */
async function guardarSinRed(pagina: Page): Promise<void> {
  await pagina.evaluate(() => window.aparato.conectar(false));
  await tocar(pagina, 'Omitir');
  await enviar(pagina);
  await pagina.getByText('No se puede realizar el Cobro').waitFor();
  await tocar(pagina, 'Cancelar');
  await tocar(pagina, 'Guardar');
  await pagina.getByText('El cobro espera en "Cobros por confirmar"').waitFor();
  await tocar(pagina, 'Ok');
}

/** Takes money where there is no signal. */
async function cobrarSinRed(pagina: Page, ...uno: [valor?: string, banco?: string]): Promise<void> {
  await llenarCobro(pagina, ...uno);
  await guardarSinRed(pagina);
  await tocar(pagina, 'Volver');
  await pagina.evaluate(() => window.aparato.conectar(true));
}

test.each([
  ['was kept keeps its day', true],
  ['was only being written is of today, and so is what its customer owes', false],
])('a collection of yesterday that %s', async (_, guardado) => {
  const hoy = tiempo.fecha(new Date());
  const pagar = (valor: number) =>
    app.kiv3.ejecutar(`UPDATE CLNT_Ficha_Principal SET balance = balance - ${valor}`);
  let pagina = await abrir();
  await llenarCobro(pagina, '300');
  const saldo = await pagina.inputValue('#cb_saldo');
  if (guardado) await guardarSinRed(pagina);
  const [primera] = app.kiv3.filas(
    `SELECT BALANCE - 250 resto FROM CLNT_Factura_Cuotas WHERE CODIGO_CLIENTE_EMPRESA = 'C0002-01' AND BALANCE > 0`,
  );
  const cobrado = guardado ? 0 : Number(primera?.resto);
  cobrar(cobrado);
  pagar(50_000);
  pagina = await sinPausas(await abrirAlDiaSiguiente(pagina));
  const dia = await pagina.inputValue('#cb_fecha_cobro');
  expect(dia === hoy).toBe(guardado);
  await listo(pagina);
  // By now he has a credit.
  await expect.poll(() => pagina.inputValue('#cb_saldo')).toMatch(guardado ? saldo : /^-/);
  pagar(-50_000);
  await pagina.tap('#tab2');
  if (!guardado) {
    await pagina.getByText('¡La diferencia debe ser igual a 0!').waitFor();
    await tocar(pagina, 'Ok');
    await pagina.tap('#cb_valor');
    await teclear(pagina, '250');
    await pagina.tap('#tab2');
  }
  await enviar(pagina);
  await pagina.getByText('Desea imprimir el Cobro').waitFor();
  await tocar(pagina, 'Cancelar');
  expect(app.kiv3.filas('SELECT FECHA FROM SRV_Cobros ORDER BY NUMERO DESC')[0]?.FECHA).toBe(dia);
  await pagina.tap('#tit_confirm');
  await pagina.locator('.guardado').getByText(dia).waitFor();
  cobrar(-cobrado);
});

async function sincronizar(pagina: Page): Promise<void> {
  await pagina.getByText('Sincronizar Cobros').tap();
  await tocar(pagina, 'OK');
}

test('money is sent by who took it, and each refusal or doubt says whose it is', async () => {
  const pagina = await abrir();
  await cobrarSinRed(pagina, '111');
  await cobrarSinRed(pagina, '222');
  await cobrarSinRed(pagina, '333');
  const antes = recibidos();
  const entrar = (sesion: object) => pagina.evaluate((una) => Object.assign(localStorage, una), sesion);
  const id_kiv = await pagina.evaluate(() => localStorage.id_kiv);
  await entrar({ id_kiv: '99' });
  await sincronizar(pagina);
  await pagina.getByText('Hay cobros que hizo otra persona').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').first().tap();
  expect(await pagina.getByLabel('Eliminar').isVisible()).toBe(false);
  await tocar(pagina, 'Enviar');
  await pagina.getByText('Este cobro lo hizo').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Volver');
  expect(recibidos()).toBe(antes);

  await entrar({ id_kiv, pedidos_vendedor: 'K99' });
  const negativa = [{ c2: 'OK' }, { c2: 'Error: la caja esta cerrada' }];
  app.kiv3.averias.push(
    { en: 'movil_cob', respuesta: negativa, veces: 2 },
    { en: 'movil_cob', falla: 'a medias', veces: 1 },
  );
  await sincronizar(pagina);
  const avisos: (string | null)[] = [];
  for (const _ of '12') {
    const aviso = pagina.getByRole('dialog').getByText('la caja esta cerrada');
    avisos.push(await aviso.textContent());
    await tocar(pagina, 'Ok');
    await aviso.filter({ hasText: avisos.at(-1) ?? '' }).waitFor({ state: 'hidden' });
  }
  expect(avisos.join()).toMatch(/(?=.*por 111\.00)(?=.*por 222\.00)/s);
  await pagina.getByText(/por 333\.00:\s+No llegó respuesta.*Es posible que el servidor ya tenga/s).waitFor();
});

test('what waits is sent together, and each keeps its own number', async () => {
  const pagina = await abrir();
  const banco = 'Banco "Ñ" & Cía';
  await cobrarSinRed(pagina, '100');
  await cobrarSinRed(pagina, '200', banco);
  // The first one stays on its way until its user has seen that it is.
  const llegar = await retener(pagina, /movil_cob\?/);
  app.kiv3.averias.push({ en: 'movil_cob', falla: '404', veces: 1 });
  await sincronizar(pagina);
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').first().tap();
  await tocar(pagina, 'Enviar');
  await pagina.getByText('ya se está enviando').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  llegar();
  await pagina.getByText('El servidor KIV3 no está actualizado.').waitFor();
  await tocar(pagina, 'Ok');
  // The list follows what becomes of them.
  await expect.poll(() => pagina.locator('.guardado').count()).toBe(1);
  await tocar(pagina, 'Volver');
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '1']);

  const otraVez = pagina.waitForEvent('load');
  await sincronizar(pagina);
  await otraVez;
  await pagina.locator('#num_pedidos_realizados:text-is("2")').waitFor();
  await pagina.tap('#tit_confirm');
  const fichas = await pagina.locator('.guardado').allTextContents();
  const cobros = app.kiv3.filas('SELECT * FROM SRV_Cobros ORDER BY NUMERO DESC LIMIT 2');
  const conCheque = cobros.find(({ VALOR }) => Number(VALOR) === 200);
  expect(JSON.parse(String(conCheque?.DETALLE))).toMatchObject({ num_ck: '12', banco });
  expect(conCheque).toMatchObject({ CEDULA: '1712345678', TELEFONO: '0991234567' });
  for (const { NUMERO, VALOR } of cobros)
    expect(fichas.filter((una) => una.includes(String(NUMERO)) && una.includes(`${VALOR}.00`))).toHaveLength(
      1,
    );
});

test('a refused collection isn’t sent with the others, and what never left can be dropped', async () => {
  let pagina = await abrir();
  await llenarCobro(pagina, '66.66');
  const antes = recibidos();
  app.kiv3.averias.push({
    en: 'movil_cob',
    respuesta: [{ c2: 'OK' }, { c2: 'Error: la caja esta cerrada' }],
    veces: 1,
  });
  await enviar(pagina);
  await pagina.getByText('Error: la caja esta cerrada').waitFor();
  await tocar(pagina, 'Ok');
  // The device ends the app on the form, and the collector finds it as he left it.
  pagina = await reabrir(pagina);
  // However fast he is, no empty one takes its place.
  await pagina.tap('#tit_new', { timeout: 1500 }).catch(() => {});
  await sinPausas(pagina);
  await pagina.tap('#tab0');
  expect(await texto(pagina, 'cb_valor')).toContain('66.66');
  await pagina.evaluate(() => {
    // As if the form had been lost all the same.
    indexedDB.deleteDatabase('en curso cobros_movil1.db');
  });
  pagina = await sinPausas(await reabrir(pagina));
  await pagina.getByText('Sincronizar Cobros').tap();
  await tocar(pagina, 'OK');
  await pagina.getByText('Hay cobros que el KIV3 rechazó').waitFor();
  await tocar(pagina, 'Ok');
  expect(recibidos()).toBe(antes);
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado', { hasText: 'Rechazado: Error: la caja esta cerrada' }).tap();
  await eliminarUltimo(pagina, 'No llegó al KIV3.');
});

test('money that the browser sent twice by itself is booked once, and its collector learns so', async () => {
  const pagina = await abrir();
  app.kiv3.ejecutar(`UPDATE SRV_Cobros_Ajustes SET ANTIGUO = 'true'`);
  await llenarCobro(pagina);
  const cobros = () => app.kiv3.filas('SELECT NUMERO FROM SRV_Cobros').length;
  const antes = cobros();
  // A browser without connections apart shows only the answer to its second request.
  app.kiv3.averias.push({
    en: 'movil_cob',
    alterar: () => [{ c2: 'OK' }, { c2: 'Error: la factura A-10429 no tiene ese saldo' }],
    veces: 1,
  });
  await enviar(pagina);
  await pagina.getByText('Desea imprimir el Cobro').waitFor();
  expect(cobros()).toBe(antes + 1);
  app.kiv3.ejecutar(`UPDATE SRV_Cobros_Ajustes SET ANTIGUO = 'false'`);
});

test('money whose place in the queue is forgotten before its collector heard of it is found by what is owed', async () => {
  const pagina = await abrir();
  await llenarCobro(pagina);
  const antes = recibidos();
  app.kiv3.averias.push(
    { en: 'movil_cob_consul', falla: 'sin respuesta', veces: 1 },
    { en: 'movil_cob_consul', respuesta: { Resul1: 'Error: no existe el registro' }, veces: 1 },
  );
  await enviar(pagina);
  await pagina.getByText('Desea imprimir el Cobro').waitFor();
  expect(recibidos()).toBe(antes + 1);
});

test('money that may have been refused because it was booked is not called refused', async () => {
  const pagina = await abrir();
  await llenarCobro(pagina);
  app.kiv3.averias.push(
    { en: /CLNT_Factura_Cuotas/, falla: 'error 500', veces: 1 },
    { en: 'movil_cob_consul', alterar: () => ({ Resul1: 'Error: la factura no tiene ese saldo' }), veces: 1 },
  );
  await enviar(pagina);
  await pagina.getByText('Error: la factura no tiene ese saldo').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByText('Es posible que el servidor ya tenga el documento').waitFor();
  await tocar(pagina, 'Cancelar');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '0']);
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').tap();
  await eliminarUltimo(pagina, 'puede que el KIV3 lo tenga');
});

test('what the server says of money that it neither took nor refused is told before the question', async () => {
  const pagina = await abrir();
  await llenarCobro(pagina);
  const dicho = 'ERROR: la caja espera autorización';
  app.kiv3.averias.push({ en: 'movil_cob', respuesta: [{ c2: 'OK' }, { c2: dicho }], veces: 1 });
  await enviar(pagina);
  await pagina.getByText(dicho).waitFor();
  await tocar(pagina, 'Ok');
  const pregunta = pagina.getByText('No se puede realizar el Cobro');
  expect(await pregunta.textContent()).toContain('Es posible que el servidor ya tenga el documento');
  await tocar(pagina, 'OK');
  app.kiv3.averias.push({ en: 'movil_cob', respuesta: [{ c2: 'En cola' }, { c2: '70012' }], veces: 1 });
  await tocar(pagina, 'Enviar otra vez');
  await pregunta.waitFor();
  expect(await pagina.getByText('70012').count(), 'a bare number').toBe(0);
});

test('money that the queue forgot while the app was closed is not sent again unasked', async () => {
  const pagina = await abrir();
  await dejarEnCola(pagina);
  const antes = recibidos();
  app.kiv3.averias.push({
    en: 'movil_cob_consul',
    respuesta: { Resul1: 'Error: no existe el registro' },
    veces: 1,
  });
  await sincronizar(pagina);
  await pagina.getByText(/Cobro de .* por 500.00:\s+Error: no existe el registro/).waitFor();
  await tocar(pagina, 'Ok');
  await sincronizar(pagina);
  await pagina.getByText('de los que no llegó respuesta').waitFor();
  await tocar(pagina, 'Ok');
  expect(recibidos()).toBe(antes);
});

test('money is refused for good when somebody else collected the same invoice meanwhile', async () => {
  const pagina = await abrir();
  await llenarCobro(pagina);
  cobrar(500);
  const motivo = 'Error: la factura A-10429 no tiene ese saldo';
  app.kiv3.averias.push({ en: 'movil_cob', respuesta: [{ c2: 'OK' }, { c2: motivo }], veces: 1 });
  await enviar(pagina);
  await pagina.getByText(motivo).waitFor();
  await tocar(pagina, 'Ok');
  cobrar(-500);
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '0']);
});

test('of two collections that pay the same invoice the second is refused, though they are sent together', async () => {
  const pagina = await abrir();
  app.kiv3.ejecutar('UPDATE CLNT_Factura_Cuotas SET BALANCE = 500 WHERE BALANCE > 500');
  await cobrarSinRed(pagina);
  await cobrarSinRed(pagina);
  await sincronizar(pagina);
  await pagina.getByText(/Cobro de .* por 500.00:\s+Error: la factura .* no tiene ese saldo/).waitFor();
  await tocar(pagina, 'Ok');
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '1']);
});

test('after a refusal the form learns what is left of its invoices, so that nobody writes it anew', async () => {
  const pagina = await abrir();
  await llenarCobro(pagina, '80');
  app.kiv3.ejecutar('UPDATE CLNT_Factura_Cuotas SET BALANCE = 50.25 WHERE BALANCE > 50.25');
  await enviar(pagina);
  await pagina.getByText(/no tiene ese saldo/).waitFor();
  await tocar(pagina, 'Ok');
  app.kiv3.averias.push({ en: /CLNT_Factura_Cuotas/, falla: 'error 500', veces: 1 });
  await pagina.tap('#tab1');
  await tocar(pagina, 'Ok');
  await pagina.tap('#tab0');
  await pagina.tap('#tab1');
  await pagina.locator('#pn_fact_dif').getByText('29.75').waitFor();
  await pagina.tap('#tab0');
  await pagina.tap('#cb_valor');
  await teclear(pagina, '50.25');
  await pagina.tap('#tab2');
  await enviar(pagina);
  await pagina.getByText('Desea imprimir el Cobro').waitFor();
});
