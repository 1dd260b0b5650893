import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import type { Averia } from '../../stand-ins/kiv3/motor/http.ts';
import { cerrar, discoLento, reabrir, usarApp } from '../../tests/app.ts';
import { recordarSesion } from '../../tests/entrar.ts';
import { esperarServidor, listo, tocar, volverManana } from '../../tests/manos.ts';
import {
  abrirFormulario,
  agregar,
  cuentas,
  eliminarUltimo,
  enviar,
  llenar,
  teclear,
  texto,
} from '../../tests/pedidos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

/** What the last orders or quotations on the server hold, each by its products. */
const enServidor = (cuantos: number) =>
  app.kiv3
    .filas<{ productos: string }>(
      `SELECT group_concat(PRODUCT_ID, ' ') productos FROM SRV_Pedidos_Lineas
       GROUP BY CONTRATO_NUM ORDER BY CONTRATO_NUM DESC LIMIT ${cuantos}`,
    )
    .map(({ productos }) => productos);

async function perderRed(pagina: Page): Promise<void> {
  await pagina.evaluate(() => window.aparato.conectar(false));
  await tocar(pagina, 'Omitir');
}

/** A browser that is short of disk space deletes the page's databases, and only them. */
async function perderBases(pagina: Page): Promise<void> {
  const navegador = await pagina.context().newCDPSession(pagina);
  const { origin } = new URL(pagina.url());
  await navegador.send('Storage.clearDataForOrigin', { origin, storageTypes: 'file_systems,indexeddb' });
}

/** Opens the only document that waits. */
async function abrirPendiente(pagina: Page): Promise<void> {
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado').tap();
}

/** Sends an order whose answer is lost, and adds a product to it. */
async function corregir(pagina: Page, servicio: string, falla: Averia['falla']): Promise<void> {
  await llenar(pagina);
  app.kiv3.averias.push({ en: servicio, falla, veces: 1 });
  await enviar(pagina);
  await pagina
    .getByRole('dialog')
    .filter({ hasText: 'Es posible que el servidor ya tenga' })
    .getByRole('button')
    .first()
    .tap();
  await pagina.tap('#tab1');
  await agregar(pagina, 'ABA0001');
  await pagina.tap('#tab2');
  await esperarServidor(pagina);
}

const recibidos = () => app.kiv3.filas('SELECT contrato_id FROM CLNT_Pedidos_Principal').length;

test('an order without a signal waits on the device, and is sent later, once', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  // The device makes its memory while the user taps already.
  await pagina.locator('#tit_pendientes').evaluate((entrada: HTMLElement) => entrada.click());
  await pagina.getByText('Sin registros').waitFor();
  await tocar(pagina, 'Volver');
  await llenar(pagina);
  const antes = recibidos();
  await perderRed(pagina);
  await pagina.tap('#tab0');
  await pagina.fill('#pn_descuento_porc', '5');
  await pagina.getByText('No se pudieron calcular los precios').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#tab2');
  await enviar(pagina);
  const pregunta = pagina.getByText('No existe comunicación al KIV3 ERP');
  expect(await pregunta.textContent(), 'the device knows that nothing left it').not.toContain('Es posible');
  await tocar(pagina, 'OK');
  await pagina.locator('#v_menu').waitFor();
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '0']);
  expect(await pagina.locator('dialog[open]').count()).toBe(0);

  await pagina.evaluate(() => {
    window.aparato.conectar(true);
    // The server was taken off the list and added again, with another address that leads to it.
    const [antes] = JSON.parse(localStorage.getItem('servidores') ?? '');
    const nuevo = { ...antes, serial: 'nuevo', ip_kiv: `${antes.ip_kiv}/` };
    localStorage.setItem('servidores', JSON.stringify([nuevo]));
    localStorage.setItem('server', nuevo.serial);
  });
  await perderBases(pagina);
  await pagina.reload();
  await pagina.getByText('para un servidor que ya no está en tu lista').waitFor();
  await tocar(pagina, 'Es el mismo');
  await abrirPendiente(pagina);
  await pagina.locator('#pd_geo').waitFor();
  await pagina.getByRole('button', { name: 'Enviar', exact: true }).evaluate((boton: HTMLElement) => {
    boton.click();
    boton.click();
  });
  await tocar(pagina, 'OK');
  await pagina.locator('#v_menu').waitFor();
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
  expect(recibidos()).toBe(antes + 1);
});

test('an order whose quantity was changed without a signal leaves later with its free units', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  await perderRed(pagina);
  await pagina.tap('#tab1');
  await pagina.locator('#pn_productos button.cantidad').tap();
  await teclear(pagina, '12');
  await pagina.getByText('Se calcularán de nuevo con el próximo cambio o al enviar.').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#tab2');
  await enviar(pagina);
  await tocar(pagina, 'OK');
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '0']);

  await pagina.evaluate(() => window.aparato.conectar(true));
  await abrirPendiente(pagina);
  await tocar(pagina, 'Enviar');
  await pagina.getByText('¿Está seguro de confirmar el pedido?').waitFor();
  expect(await pagina.getByText('sin impuestos ni unidades gratis').count()).toBe(0);
  await tocar(pagina, 'OK');
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
  const lineas = app.kiv3.filas(
    `SELECT PRODUCT_ID id, CANTIDAD n FROM SRV_Pedidos_Lineas
     WHERE CONTRATO_NUM = (SELECT max(CONTRATO_NUM) FROM SRV_Pedidos_Lineas) ORDER BY n DESC`,
  );
  expect(lineas.map(({ id, n }) => [id, n])).toEqual([
    ['ABA0005', 12],
    ['ABA0005', 2],
  ]);
});

test('an order whose delivery passes behind the question whether to keep it stays on its form', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  await perderRed(pagina);
  await enviar(pagina);
  await pagina.getByText('¿Desea guardar el pedido en el Móvil').waitFor();
  await volverManana(pagina);
  await tocar(pagina, 'OK');
  await pagina.getByText('hay que elegir otra vez la fecha de entrega').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#pn_confirmar');
  await pagina.locator('.falta #pn_fecha_entrega').tap();
  await tocar(pagina, 'Aceptar');
  await pagina.tap('#tab2');
  await enviar(pagina);
  await tocar(pagina, 'OK');
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '0']);
});

test('a product that was blocked since then leaves neither the form nor the device', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  const bloquear = (bloqueado: boolean) =>
    app.kiv3.ejecutar("UPDATE INVT_Ficha_Principal SET ESTATUS_PRODUCTO = ? WHERE PRODUCT_ID = 'ABA0005'", [
      String(bloqueado),
    ]);
  const antes = recibidos();
  await llenar(pagina);
  bloquear(true);
  await enviar(pagina);
  await pagina.getByText('Producto ABA0005 bloqueado. Quítalo').waitFor();
  await tocar(pagina, 'Ok');

  // Nobody can tell him now, and he keeps his order.
  await perderRed(pagina);
  await enviar(pagina);
  await tocar(pagina, 'OK');
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '0']);
  await pagina.evaluate(() => window.aparato.conectar(true));
  await abrirPendiente(pagina);
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'OK');
  await pagina.getByText('Mientras lo esté, no se puede enviar el pedido').waitFor();
  await tocar(pagina, 'Ok');
  expect(recibidos()).toBe(antes);
  bloquear(false);
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'OK');
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
});

test('an order that a full device can keep only after it has left is never repeated without a word, either', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo', errores: [] });
  await llenar(pagina);
  /** What the device's databases write finds room, or none. */
  const conSitio = (hay: boolean) =>
    pagina.workers()[0]?.evaluate((hay) => {
      const { prototype } = Reflect.get(globalThis, 'FileSystemSyncAccessHandle');
      prototype.escribir ??= prototype.write;
      prototype.write = hay ? prototype.escribir : () => 0;
    }, hay);
  await conSitio(false);
  app.kiv3.averias.push({ en: 'movil_ped', falla: 'sin respuesta', veces: 1 });
  await enviar(pagina);
  await pagina.getByText('Es posible que el servidor ya tenga').waitFor();
  await conSitio(true);
  await tocar(pagina, 'OK');
  await abrirPendiente(pagina);
  await esperarServidor(pagina);
  await tocar(pagina, 'Enviar');
  await pagina.getByText(/Este documento se envió el .* y no llegó respuesta/).waitFor();
});

test('an order whose answer is lost is never repeated without a word', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  const antes = recibidos();
  app.kiv3.averias.push({ en: 'movil_ped', falla: 'a medias', veces: 1 });
  await enviar(pagina);
  const pregunta = pagina.getByText('No existe comunicación al KIV3 ERP');
  expect(await pregunta.textContent()).toContain('Es posible que el servidor ya tenga el documento');
  await tocar(pagina, 'Cancelar');

  // Whoever looked for it now might find nothing, and send a second one.
  const aviso = pagina.getByText(/Este documento se envió el .* y no llegó respuesta/);
  const espera = pagina.getByText(/Esperando al servidor: .* envió el \d\d\/\d\d\/\d{4} \d\d:\d\d:\d\d\./);
  await pagina.clock.install();
  await pagina.tap('#pn_confirmar');
  await espera.waitFor();
  await tocar(pagina, 'Volver');
  await pagina.tap('#pn_confirmar');
  await espera.waitFor();
  await pagina.clock.fastForward(10_000);
  expect(await aviso.count()).toBe(0);
  await pagina.clock.fastForward(10_000);
  await aviso.waitFor();
  await tocar(pagina, 'Cancelar');
  await pagina.evaluate(() => window.aparato.atras());
  await pagina.getByText('Quedó en "Pedidos pendientes"').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.locator('#num_pedidos_pendientes:text-is("1")').waitFor();
  await abrirPendiente(pagina);
  await tocar(pagina, 'Enviar');
  await aviso.waitFor();
  await tocar(pagina, 'Ya está en el KIV3');
  await tocar(pagina, 'Sí, está ahí');
  await pagina.locator('#v_menu').waitFor();
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
  expect(recibidos()).toBe(antes + 1);
});

test('a silent server keeps nobody from his next order', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  let contestar = () => {};
  await pagina.route(
    /movil_ped/,
    async (peticion) => {
      await new Promise<void>((listo) => {
        contestar = listo;
      });
      await peticion.continue();
    },
    { times: 1 },
  );
  await pagina.clock.install();
  const salio = pagina.waitForRequest(/movil_ped/);
  await enviar(pagina);
  await salio;
  await pagina.clock.fastForward(15_000);
  await tocar(pagina, 'Seguir con otro pedido');
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '0']);
  await llenar(pagina, ['ABA0001']);
  contestar();
  await pagina.getByText(/Pedido # \d+ enviado/).waitFor();
  await enviar(pagina);
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '2']);
  expect(enServidor(2)).toEqual(['ABA0001', 'ABA0005']);
});

test('an order that was left under way is sent again from its list once nobody waits for it any more', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  const cortar = await retener(pagina, /movil_ped/, (ruta) => ruta.abort());
  await pagina.clock.install();
  const salio = pagina.waitForRequest(/movil_ped/);
  await enviar(pagina);
  await salio;
  await pagina.clock.fastForward(15_000);
  await tocar(pagina, 'Seguir con otro pedido');
  await abrirPendiente(pagina);
  await tocar(pagina, 'Enviar');
  await pagina.getByText('Esperando al servidor').waitFor();
  await pagina.clock.runFor(30_000);
  await cortar();
  await pagina.clock.runFor(43_000);
  await tocar(pagina, 'Enviar otra vez');
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
});

test('an order that nobody wants any more is dropped by a user who knows that the server may have it', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  app.kiv3.averias.push({ en: 'movil_ped', falla: 'a medias', veces: 1 });
  await enviar(pagina);
  await tocar(pagina, 'Cancelar');
  await pagina.evaluate(() => window.aparato.atras());
  await tocar(pagina, 'Ok');
  // However little room there is, its amount is in sight.
  await pagina.setViewportSize({ width: 320, height: 200 });
  await pagina.tap('#tit_pendientes');
  const ficha = pagina.locator('.guardado');
  expect(await ficha.evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)).toBe(0);
  await ficha.tap();
  await eliminarUltimo(pagina, 'puede que el KIV3 lo tenga');
});

test('a waiting order is sent by one window only, and goes with the form that is left', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  const antes = recibidos();
  // It is on its way when the app dies.
  await pagina.route(/movil_ped/, () => {}, { times: 1 });
  const salio = pagina.waitForRequest(/movil_ped/);
  await enviar(pagina);
  await salio;
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url());
  await abrirPendiente(otra);
  await esperarServidor(otra);
  // The first window still waits for its answer.
  await tocar(otra, 'Enviar');
  await otra.getByText('Esperando al servidor').waitFor();
  for (const una of [pagina, otra]) {
    await una.reload();
    await una.locator('#num_pedidos_pendientes:text-is("1")').waitFor();
  }
  for (const una of [pagina, otra]) {
    await una.tap('#tit_pendientes');
    await una.locator('.guardado').tap();
    await una.locator('#pd_geo').waitFor();
  }
  await esperarServidor(pagina);
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'Enviar otra vez');
  await pagina.locator('#v_menu').waitFor();
  await tocar(otra, 'Enviar');
  await otra.getByText('ya se envió o se eliminó').waitFor();
  await tocar(otra, 'Ok');
  await otra.locator('#v_pedidos_pendientes').getByText('Sin registros').waitFor();
  expect(recibidos()).toBe(antes + 1);
  await cerrar(otra);

  await llenar(pagina);
  app.kiv3.averias.push({ en: 'movil_ped', respuesta: [{ c2: 'Error: sin saldo' }], veces: 1 });
  await enviar(pagina);
  await tocar(pagina, 'OK');
  await pagina.evaluate(() => window.aparato.atras());
  await tocar(pagina, 'OK');
  await pagina.locator('#num_pedidos_pendientes:text-is("0")').waitFor();
});

test('the menu counts anew when its user comes back to it from another page', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '0']);
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url());
  await llenar(otra);
  await enviar(otra);
  await expect.poll(() => cuentas(otra)).toEqual(['0', '1']);
  await pagina.evaluate(() => window.aparato.reanudar());
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
});

function olvidarSesion(codigo: number): void {
  for (const [clave, { usuario }] of app.kiv3.sesiones)
    if (usuario === codigo) app.kiv3.sesiones.delete(clave);
}

test('an order outlives the session that it was written in, whatever found out that it was over', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'tomas' });
  const volverAEntrar = await recordarSesion(pagina);
  await llenar(pagina);
  const sesiones = [...app.kiv3.sesiones];
  const antes = recibidos();
  await pagina.tap('#pn_confirmar');
  await pagina.getByText('¿Está seguro de realizar el pedido?').waitFor();
  // Nothing but the sending itself may find the session gone.
  await pagina.waitForLoadState('networkidle');
  olvidarSesion(5);
  await tocar(pagina, 'OK');
  await pagina.getByText('El Administrador KIV3 ha reiniciado el Servidor').waitFor();
  await tocar(pagina, 'Ok');
  for (const [clave, sesion] of sesiones) app.kiv3.sesiones.set(clave, sesion);
  await volverAEntrar('pedidos');
  // It is on the form as it was left, and waits nowhere else.
  await pagina.getByText('ABA0005').first().waitFor();
  await pagina.tap('#tab2');
  await enviar(pagina);
  await pagina.locator('#v_menu').waitFor();
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
  expect(recibidos()).toBe(antes + 1);
});

test('an order that was being written is there again when the device ended the app, until it is given up', async () => {
  let pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  const direccion = pagina.url();
  pagina = await reabrir(pagina, { en: `${direccion}?Cambio=PendientPedid` });
  await pagina.getByText('Sin registros').waitFor();
  await tocar(pagina, 'Volver');
  await pagina.tap('#tit_new');
  await pagina.locator('#pn_cliente').getByText('Abarrotes').waitFor();
  pagina = await reabrir(pagina, { en: direccion });
  await pagina.getByText('ABA0005').first().waitFor();
  await pagina.tap('#tab0');
  expect(await pagina.inputValue('#pn_contacto')).toBe('José & Co');
  const otraVez = pagina.waitForEvent('load');
  await pagina.evaluate(() => window.aparato.atras());
  await tocar(pagina, 'OK');
  await otraVez;
  pagina = await reabrir(pagina);
  await pagina.locator('#num_pedidos_pendientes:text-is("0")').waitFor();
  expect(await pagina.locator('#v_pedido_nuevo').count()).toBe(0);

  // Whoever begins with a name finds that too.
  await abrirFormulario(pagina);
  await pagina.fill('#pn_contacto', 'Lucía');
  pagina = await reabrir(pagina);
  await expect.poll(() => pagina.inputValue('#pn_contacto')).toBe('Lucía');
});

test('an order that the device cannot note any more stays on its form, and nobody blames the server', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo', errores: [] });
  await llenar(pagina);
  app.kiv3.averias.push({ en: 'movil_ped', respuesta: [{ c2: 'Error: sin saldo' }], veces: 1 });
  await enviar(pagina);
  await tocar(pagina, 'OK');
  await pagina.evaluate(() => {
    Worker.prototype.postMessage = () => {
      throw new Error('its files are closed');
    };
  });
  await enviar(pagina);
  await pagina.getByText('No se pudo leer la memoria').waitFor();
  await tocar(pagina, 'OK');
  await tocar(pagina, /^Enviar pedido/);
  await pagina.getByText('¿Está seguro de realizar el pedido?').waitFor();
});

test('an order leaves only when the device has noted that it does, however slow its memory', async () => {
  let pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  await discoLento(pagina);
  await pagina.route(/movil_ped/, () => {}, { times: 1 });
  const salio = pagina.waitForRequest(/movil_ped/);
  await enviar(pagina);
  await salio;
  pagina = await reabrir(pagina, { alInstante: true });
  await pagina.locator('#num_pedidos_pendientes:text-is("1")').waitFor();
  expect(await pagina.locator('#v_pedido_nuevo').count(), 'it waits in one place').toBe(0);
});

test('an order whose app ends while the device notes it waits in one place', async () => {
  let pagina = await app.abrir('pedidos', { usuario: 'demo' });
  const antes = recibidos();
  await llenar(pagina);
  await discoLento(pagina);
  await enviar(pagina);
  await pagina.waitForFunction(() => localStorage.getItem('sin_enviar pedidos_movil.db'), null, {
    polling: 10,
  });
  pagina = await reabrir(pagina, { alInstante: true });
  await pagina.locator('#num_pedidos_pendientes:text-is("1")').waitFor();
  expect(recibidos()).toBe(antes);

  // No form lies over the menu.
  await abrirFormulario(pagina);
});

test('what was changed in an order since it left without an answer is there again when the device ended the app', async () => {
  let pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina);
  app.kiv3.averias.push({ en: 'movil_ped', falla: 'sin respuesta', veces: 1 });
  await enviar(pagina);
  await tocar(pagina, 'Cancelar');
  await pagina.tap('#tab0');
  await pagina.fill('#pn_observaciones', 'Por la tarde');
  pagina = await reabrir(pagina);
  await expect.poll(() => pagina.inputValue('#pn_observaciones')).toBe('Por la tarde');
  await pagina.tap('#tab2');
  await esperarServidor(pagina);
  await pagina.tap('#pn_confirmar');
  await pagina.getByText('y no llegó respuesta').waitFor();
});

test.each([
  ['pedidos', 'movil_ped', 'El KIV3 tiene el pedido como estaba al salir'],
  ['pedidos?vista=_COTIZACION', 'movil_cot', 'El KIV3 tiene la cotización como estaba al salir'],
])(
  'what was added to a document of %s that had arrived is still there to be sent',
  async (lugar, servicio, dicho) => {
    const pagina = await app.abrir(lugar, { usuario: 'demo' });
    await corregir(pagina, servicio, 'a medias');
    await pagina.tap('#pn_confirmar');
    await tocar(pagina, 'Ya está en el KIV3');
    await tocar(pagina, 'Sí, está ahí');
    await pagina.getByText(dicho).waitFor();
    await tocar(pagina, 'Ok');
    await pagina.tap('#tab1');
    await pagina.locator('#pn_productos .producto', { hasText: 'ABA0005' }).tap();
    await tocar(pagina, 'Eliminar');
    await tocar(pagina, 'OK');
    await listo(pagina);
    await pagina.tap('#tab2');
    await enviar(pagina);
    await expect.poll(() => enServidor(2)).toEqual(['ABA0001', 'ABA0005']);
    await expect.poll(() => cuentas(pagina)).toEqual(['0', '2']);
  },
);

test('what a user sends again takes the place of what never arrived', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await corregir(pagina, 'movil_ped', 'corte');
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'Enviar otra vez');
  await pagina.locator('#v_menu').waitFor();
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);
  expect(enServidor(1)).toEqual(['ABA0005 ABA0001']);
});

test('what was added to an order that a colleague sent meanwhile comes back to its user', async () => {
  let pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await corregir(pagina, 'movil_ped', 'corte');
  const usuario = await pagina.evaluate(() => localStorage.getItem('id_kiv') ?? '');
  const entrar = async (codigo: string) => {
    pagina = await reabrir(pagina, { en: pagina.url().replace('pedidos', '1') });
    await pagina.evaluate((uno) => localStorage.setItem('id_kiv', uno), codigo);
    await pagina.goto(pagina.url().replace(/1\.html/, 'pedidos.html'));
  };
  await entrar('99');
  await abrirPendiente(pagina);
  await esperarServidor(pagina);
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'Enviar otra vez');
  await expect.poll(() => cuentas(pagina)).toEqual(['0', '1']);

  await entrar(usuario);
  await pagina.getByText('como estaba antes de tus últimos cambios').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.locator('#pn_productos').getByText('ABA0001').waitFor();
  await pagina.tap('#tab2');
  await pagina.tap('#pn_confirmar');
  await pagina.getByText('¿Está seguro de realizar el pedido?').waitFor();
  expect(await pagina.getByText('no llegó respuesta').count(), 'it never left').toBe(0);
});

test('what was added to an order that another window sent meanwhile stays on its form', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await corregir(pagina, 'movil_ped', 'corte');
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url());
  await abrirPendiente(otra);
  await esperarServidor(otra);
  await tocar(otra, 'Enviar');
  await tocar(otra, 'Enviar otra vez');
  await expect.poll(() => cuentas(otra)).toEqual(['0', '1']);
  await cerrar(otra);
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'Enviar otra vez');
  await pagina.getByText('como estaba antes de tus últimos cambios').waitFor();
  await tocar(pagina, 'Ok');
  expect(await texto(pagina, 'pn_articulos')).toBe('2');
});

test('an order that was corrected before it could be sent again waits once, and is compared by its user', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await corregir(pagina, 'movil_ped', 'a medias');
  await perderRed(pagina);
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'Enviar otra vez');
  await pagina.getByText('No existe comunicación al KIV3 ERP').waitFor();
  await tocar(pagina, 'OK');
  await expect.poll(() => cuentas(pagina)).toEqual(['1', '0']);
  await pagina.evaluate(() => window.aparato.conectar(true));
  await pagina.tap('#tit_pendientes');
  await pagina.locator('.guardado', { hasText: 'y no llegó respuesta' }).tap();
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'Ya está en el KIV3');
  await tocar(pagina, 'Sí, está ahí');
  await pagina.getByText('sin tus últimos cambios').waitFor();
  await tocar(pagina, 'Ok');
  await eliminarUltimo(pagina, 'No llegó al KIV3.');
});
