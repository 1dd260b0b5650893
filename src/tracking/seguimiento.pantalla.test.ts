import type { Locator, Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { enDisco, reabrir, reabrirConFoto, usarApp } from '../../tests/app.ts';
import { entrar } from '../../tests/entrar.ts';
import { escrituras } from '../../tests/escrituras.ts';
import { boton, dice, listo, tocar, volverManana } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

async function cargada(pagina: Page): Promise<Page> {
  await pagina.locator('.fuera-ruta .parada').first().waitFor();
  await listo(pagina);
  return pagina;
}
const abrirRuta = async () => cargada(await app.abrir('segui_rutas', { usuario: 'demo' }));

async function cambiarEstado(pagina: Page, parada: Locator, estado: string): Promise<void> {
  await parada.tap();
  await tocar(pagina, 'Estado');
  await pagina.getByLabel(estado).check();
  await tocar(pagina, 'OK');
}

const entregas = (pagina: Page) => pagina.locator('.linea-ruta .parada');
const cuentas = (pagina: Page) => pagina.locator('.resumen-ruta b').first().textContent();

test('a route is put into its order, changed on the way, and handed to the navigation app', async () => {
  const pagina = await abrirRuta();
  expect(await entregas(pagina).count()).toBe(0);
  const total = await pagina.locator('.fuera-ruta .parada').count();
  await pagina.fill('#time', '0');
  await pagina.tap('#wizard');
  await expect.poll(() => entregas(pagina).count()).toBe(total);
  const segunda = await entregas(pagina).nth(1).locator('strong').textContent();

  await cambiarEstado(pagina, entregas(pagina).first(), 'Suspendido');
  await expect.poll(() => cuentas(pagina)).toBe(`${total - 1}/1`);
  expect(await entregas(pagina).first().locator('strong').textContent()).toBe(segunda);
  expect(await entregas(pagina).first().textContent()).toContain('Entrega # 1');

  await tocar(pagina, 'Mapa de la ruta');
  await pagina.locator('.numero-mapa').nth(1).waitFor({ state: 'attached' });
  // Whoever gets several orders has one mark, and so has the depot.
  const lugares = new Set(await entregas(pagina).locator('.suave').allTextContents());
  expect(await pagina.locator('.numero-mapa').count()).toBe(lugares.size + 1);
  await tocar(pagina, 'Iniciar la ruta');
  await tocar(pagina, 'OK');
  await pagina.getByText('Navegador lanzado con éxito').waitFor();
  const viaje = await pagina.evaluate(() => window.aparato.estado.navegacion);
  expect(viaje?.inicio).toContain('Calzada Independencia');
  expect(viaje?.destinos).toHaveLength(total - 1);
});

async function abrirComprobantes(pagina: Page, parada: number): Promise<void> {
  await pagina.locator('.parada').nth(parada).tap();
  await tocar(pagina, 'Detalle');
  await pagina.getByRole('button', { name: 'Comprobantes de entrega' }).tap();
  await tocar(pagina, 'OK');
  await pagina.locator('#v_comprobantes').waitFor();
  await listo(pagina);
}

async function fotografiar(pagina: Page, ranura = 'Foto 1'): Promise<void> {
  await abrirComprobantes(pagina, 0);
  await tocar(pagina, ranura);
  await tocar(pagina, 'Tomar Fotografía');
  await pagina.waitForFunction(() => window.aparato.camara);
}

const firmas = (pagina: Page) => pagina.locator('#foto_firma1_delete');

test('a proof of delivery belongs to its order, outlives the page, and counts only once it is written', async () => {
  const pagina = await abrirRuta();
  await abrirComprobantes(pagina, 0);
  await pagina.evaluate(() => {
    const { archivos } = window.puente ?? {};
    if (!archivos) return;
    const { escribir } = archivos;
    archivos.escribir = async () => {
      archivos.escribir = escribir;
      throw new Error('No space left');
    };
  });
  const firmar = async () => {
    await tocar(pagina, 'Firma');
    await pagina.locator('#pn_firma canvas').tap();
    await tocar(pagina, 'Guardar firma');
  };
  await firmar();
  await pagina.getByText('No se pudo guardar en este dispositivo').waitFor();
  await tocar(pagina, 'Ok');
  expect(await firmas(pagina).count()).toBe(0);
  await firmar();
  await firmas(pagina).waitFor();
  // One that nobody asks for any more.
  await pagina.evaluate(() =>
    window.puente?.archivos?.escribir('rutas/demo~01~7~scan1~1000.png', new Blob(['x'])),
  );
  // The server was taken off the list and added again.
  await pagina.evaluate(() => {
    for (const clave of ['serial', 'server', 'servidores'])
      localStorage.setItem(clave, (localStorage.getItem(clave) ?? '').replace('demo', 'otra'));
  });

  // The order is delivered with it.
  await tocar(pagina, 'Marcar como entregado');
  await pagina.locator('.parada', { hasText: 'Entregado' }).waitFor();

  await pagina.reload();
  await cargada(pagina);
  await abrirComprobantes(pagina, 1);
  expect(await firmas(pagina).count()).toBe(0);
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Volver');
  await abrirComprobantes(pagina, 0);
  await firmas(pagina).waitFor();
  // A dispatched order leaves the list. Its number still leads to its proofs.
  const numero = /\d+/.exec((await pagina.textContent('#v_comprobantes h1')) ?? '')?.[0] ?? '';
  app.kiv3.ejecutar(
    `UPDATE CLNT_Pedidos_Principal SET Pedido_Cerrado_Despachos = 'true' WHERE CONTRATO_ID = ${numero}`,
  );
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Volver');
  await pagina.fill('#modconteo_bus', numero);
  await pagina.press('#modconteo_bus', 'Enter');
  await firmas(pagina).waitFor();
  await tocar(pagina, 'Firma');
  await tocar(pagina, 'Eliminar');
  await tocar(pagina, 'Eliminar');
  await firmas(pagina).waitFor({ state: 'detached' });
  const quedan = await pagina.evaluate(() => window.puente?.archivos?.listar('rutas'));
  expect(quedan).toEqual([]);
});

test('a picture whose camera the app did not outlive is kept, or asked for again', async () => {
  let pagina = await abrirRuta();
  await abrirComprobantes(pagina, 0);
  await tocar(pagina, 'Foto 1');
  await boton(pagina, 'Tomar Fotografía').waitFor();
  pagina = await cargada(await reabrir(pagina));
  await fotografiar(pagina);
  await pagina.evaluate(() => window.puente?.camara?.cerrar?.());
  pagina = await cargada(await reabrir(pagina));
  expect(await pagina.getByRole('dialog').count(), 'no camera was open').toBe(0);
  const tomar = async () => {
    await fotografiar(pagina);
    pagina = await reabrir(pagina);
  };
  await tomar();
  await pagina.getByText('tómala otra vez').waitFor();
  await tocar(pagina, 'Ok');
  await cargada(pagina);
  await pagina.context().addInitScript(() => {
    if (window.puente?.camara) window.puente.camara.pendiente = async () => btoa('foto');
  });
  await tomar();
  await pagina.getByText('se guardó entre sus comprobantes').waitFor();
  pagina = await cargada(await reabrir(pagina));
  expect(await pagina.getByRole('dialog').count(), 'it is there').toBe(0);
  await abrirComprobantes(pagina, 0);
  await pagina.locator('#foto_galery1_delete').waitFor();
});

test('in a browser a file that is no picture becomes no proof, and its user knows', async () => {
  const pagina = await abrirRuta();
  await pagina.addInitScript(() => {
    delete window.puente;
  });
  await pagina.reload();
  await cargada(pagina);
  await abrirComprobantes(pagina, 0);
  const elegir = async (buffer: Buffer) => {
    const eleccion = pagina.waitForEvent('filechooser');
    await tocar(pagina, 'Foto 1');
    await (await eleccion).setFiles({ name: 'foto.png', mimeType: 'image/png', buffer });
  };
  await elegir(Buffer.from('no soy una foto'));
  await dice(pagina, 'Este archivo no se puede leer como imagen.');
  await tocar(pagina, 'Ok');
  expect(await pagina.locator('#foto_galery1_delete').count()).toBe(0);
  await elegir(await pagina.screenshot());
  await pagina.locator('#foto_galery1_delete').waitFor();
});

test('what the device hands over belongs to the last camera that it ended the app behind', async () => {
  const { pagina: direccion, abrir } = escrituras['archivo de oportunidad'] as (typeof escrituras)[string];
  let pagina = await abrirRuta();
  const ruta = pagina.url();
  const oportunidades = ruta.replace('segui_rutas', direccion);
  const fotografiarPapel = async () => {
    await abrir?.(pagina);
    await tocar(pagina, 'Tomar foto');
    await tocar(pagina, 'Tomar fotografía');
    await pagina.waitForFunction(() => window.aparato.camara);
  };
  // The other camera didn't end the app.
  await fotografiar(pagina);
  pagina = await reabrirConFoto(pagina, oportunidades);
  await fotografiarPapel();
  await pagina.evaluate(() => window.puente?.camara?.cerrar?.());
  await enDisco(pagina);
  await pagina.goto(ruta);
  await pagina.getByText('se guardó entre sus comprobantes').waitFor();
  await tocar(pagina, 'Ok');

  await cargada(pagina);
  await fotografiar(pagina, 'Foto 2');
  pagina = await reabrir(pagina, { en: oportunidades });
  await fotografiarPapel();
  pagina = await reabrir(pagina, { en: ruta });
  await pagina.getByText('tómala otra vez').waitFor();
  // Who hasn't read it yet is told again.
  pagina = await reabrir(pagina);
  await pagina.getByText('tómala otra vez').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.goto(oportunidades);
  await tocar(pagina, 'Entendido');
  await abrir?.(pagina);
  await pagina.locator('.adjuntado.imagen img').waitFor();
});

test("a delivery's picture waits until its user is back in the company of the order", async () => {
  let pagina = await abrirRuta();
  const ruta = pagina.url();
  await fotografiar(pagina);
  pagina = await reabrirConFoto(pagina, ruta.replace('segui_rutas', 'vista.muestra'));
  for (const empresa of ['02', '01']) {
    app.kiv3.sesiones.clear();
    await pagina.goto(ruta.replace('segui_rutas', 'index'));
    await entrar(pagina, 'demo', empresa);
    await pagina.goto(ruta);
    await dice(pagina, /Sin registros|Pedido #/);
    await listo(pagina);
    const suya = pagina.getByRole('dialog').getByText('se guardó entre sus comprobantes');
    if (empresa === '01') await suya.waitFor();
    else expect(await pagina.getByRole('dialog').count(), 'the order of another company').toBe(0);
  }
});

test("a customer's address stays open until the server has it, and shows at once in his order", async () => {
  let pagina = await abrirRuta();
  const abrirParada = async () => {
    await pagina.locator('.parada').first().tap();
    await tocar(pagina, 'Detalle');
    await listo(pagina);
  };
  await abrirParada();
  await tocar(pagina, 'Editar dirección');
  await pagina.fill('#clidir1', "Calle O'Higgins 5");
  app.kiv3.averias.push({ en: /UPDATE/, falla: 'rechazo', veces: 1 });
  await tocar(pagina, 'Guardar dirección');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Cancelar');
  expect(await pagina.inputValue('#clidir1')).toBe("Calle O'Higgins 5");

  // The device ends the app.
  pagina = await reabrir(pagina);
  await pagina.getByText(/^Dirección de /).waitFor();
  await tocar(pagina, 'Entendido');
  await cargada(pagina);
  await abrirParada();
  await expect.poll(() => pagina.inputValue('#clidir1')).toBe("Calle O'Higgins 5");
  // The map shows what is typed, but the way doesn't lead there yet.
  await tocar(pagina, 'Mapa');
  await tocar(pagina, 'Ruta');
  await pagina.getByText('la ruta lleva a la anterior').waitFor();
  await pagina.keyboard.press('Escape');
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Guardar dirección');
  await pagina.locator('#edit_direccion').waitFor();
  await tocar(pagina, 'Volver');
  await abrirParada();
  expect(await pagina.inputValue('#clidir1')).toBe("Calle O'Higgins 5");
  const filas = app.kiv3.filas('SELECT 1 FROM CLNT_Ficha_Principal WHERE DIRECCION_PRINCIPAL_1 = ?', [
    "Calle O'Higgins 5",
  ]);
  expect(filas).toHaveLength(1);

  // The way leads there, too.
  await tocar(pagina, 'Volver');
  await pagina
    .getByText(/^Calle O'Higgins 5, .*México$/)
    .first()
    .waitFor();
  await abrirParada();
  const buscada = pagina.waitForResponse(/geocode.*Higgins/);
  await tocar(pagina, 'Mapa');
  const { results } = await (await buscada).json();
  await tocar(pagina, 'Ruta');
  await tocar(pagina, 'OK');
  await pagina.getByText('Navegador lanzado con éxito').waitFor();
  const { lat, lng } = results[0].geometry.location;
  const viaje = await pagina.evaluate(() => window.aparato.estado.navegacion);
  expect(viaje?.destinos).toContain(`${lat},${lng}`);
});

test('a route that could not be had is asked for again with its map', async () => {
  const pagina = await app.abrir('segui_rutas', { usuario: 'demo' });
  const guion = /maps\/api\/js/;
  await pagina.route(guion, (ruta) => ruta.abort());
  await pagina.reload();
  await pagina.getByText('No se pudo abrir el servicio de rutas').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#wizard');
  expect(await entregas(pagina).first().textContent()).toContain('Hora estimada—');
  await pagina.unroute(guion);
  await tocar(pagina, 'Mapa de la ruta');
  await pagina.locator('.numero-mapa').nth(1).waitFor({ state: 'attached' });
  await tocar(pagina, 'Volver');
  const primera = await entregas(pagina).first().locator('strong').textContent();

  // Out of reach, the route that is there holds, also after a search that finds nothing to look for.
  await pagina.evaluate(() => {
    const { DirectionsService } = window.google?.maps ?? {};
    if (DirectionsService)
      DirectionsService.prototype.route = (_: object, responder: (...respuesta: unknown[]) => void) =>
        responder(null, 'UNKNOWN_ERROR');
  });
  await tocar(pagina, 'Mapa de la ruta');
  await pagina.getByText('Solicitud de direcciones fallida debido a UNKNOWN_ERROR').waitFor();
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Volver');
  await pagina.fill('#modconteo_bus', 'ab');
  await pagina.press('#modconteo_bus', 'Enter');
  await pagina.getByText('Las búsquedas deben ser de más de 2 caracteres').waitFor();
  await pagina.tap('#wizard');
  expect(await entregas(pagina).first().locator('strong').textContent()).toBe(primera);
  expect(await entregas(pagina).first().textContent()).toMatch(/Hora estimada\d/);
});

test('what was delivered is still known when the page opens anew, also after another login', async () => {
  const pagina = await abrirRuta();
  const entregadas = pagina.locator('.parada', { hasText: 'Entregado' });
  await cambiarEstado(pagina, pagina.locator('.parada').first(), 'Entregado');
  await tocar(pagina, 'Listar todos');
  await listo(pagina);
  expect(await entregadas.count()).toBe(1);
  // The other company has orders of the same numbers.
  for (const [empresa, cuantas] of [
    ['02', 0],
    ['01', 1],
  ] as const) {
    app.kiv3.sesiones.clear();
    // Another request may have found it out before, and says so.
    await boton(pagina, 'Listar todos').dispatchEvent('click');
    await tocar(pagina, 'Ok');
    await pagina.waitForURL(/index/);
    await entrar(pagina, 'demo', empresa);
    await pagina.goto(pagina.url().replace('inicio', 'segui_rutas'));
    await listo(pagina);
    expect(await entregadas.count()).toBe(cuantas);
  }
});

test('the run is still there when the app begins anew without a signal', async () => {
  const pagina = await abrirRuta();
  await pagina.tap('#wizard');
  await cambiarEstado(pagina, entregas(pagina).first(), 'Entregado');
  const nombres = () => entregas(pagina).locator('strong').allTextContents();
  await pagina.locator('.parada', { hasText: 'Entregado' }).waitFor();
  const antes = await nombres();
  app.kiv3.averias.push({ en: /CLNT_Pedidos_Principal/, falla: 'error 500', veces: 1 });
  await pagina.reload();
  await tocar(pagina, 'Ok');
  await pagina.getByText('como las viste por última vez').waitFor();
  expect(await nombres()).toEqual(antes);
  await tocar(pagina, 'Reintentar');
  await listo(pagina);
  expect(await pagina.getByText('como las viste por última vez').count()).toBe(0);

  // The orders that didn't come aren't said to be there.
  app.kiv3.averias.push({ en: /CLNT_Pedidos_Principal/, falla: 'error 500', veces: 1 });
  await pagina.getByText('Todos', { exact: true }).last().tap();
  await tocar(pagina, 'Ok');
  expect(await pagina.getByRole('radio', { name: 'Hoja impresa' }).isChecked()).toBe(true);

  const impresas = await pagina.locator('.parada').count();
  await tocar(pagina, 'Listar todos');
  await listo(pagina);
  expect(await pagina.locator('.parada').count()).toBeGreaterThan(impresas);
  expect(await pagina.getByRole('radio', { name: 'Todos' }).isChecked()).toBe(true);

  // One tap leads back from a search.
  const impresa = pagina.getByText('Hoja impresa');
  await impresa.tap();
  await listo(pagina);
  await pagina.fill('#modconteo_bus', (await pagina.locator('.parada dd').first().textContent()) ?? '');
  await pagina.press('#modconteo_bus', 'Enter');
  await expect.poll(() => pagina.locator('.parada').count()).toBe(1);
  await impresa.tap();
  await expect.poll(() => pagina.locator('.parada').count()).toBe(impresas);

  // Phones put a blank after a word that they proposed.
  const cliente = (await pagina.locator('.parada strong').first().textContent()) ?? '';
  await pagina.focus('#modconteo_bus');
  await pagina.keyboard.insertText(`${cliente} `);
  await pagina.keyboard.press('Enter');
  await listo(pagina);
  expect(new Set(await pagina.locator('.parada strong').allTextContents())).toEqual(new Set([cliente]));
});

test('a page that stayed open overnight loads the stops of the new run', async () => {
  const pagina = await abrirRuta();
  const entregada = pagina.locator('.parada', { hasText: 'Entregado' });
  await cambiarEstado(pagina, pagina.locator('.parada').first(), 'Entregado');
  await entregada.waitFor();
  // In the morning the signal may come later than the driver, who keeps what he had until then.
  app.kiv3.averias.push({ en: /CLNT_Pedidos_Principal/, falla: 'error 500', veces: 1 });
  await volverManana(pagina);
  await tocar(pagina, 'Ok');
  await entregada.waitFor();
  await tocar(pagina, 'Reintentar');
  await entregada.waitFor({ state: 'detached' });

  // A run may end after midnight: its order stays.
  await listo(pagina);
  await pagina.tap('#wizard');
  await entregas(pagina).first().waitFor();
  await volverManana(pagina, 3);
  await listo(pagina);
  expect(await entregas(pagina).count()).toBeGreaterThan(0);

  // An evening without stops says nothing of the morning.
  await pagina.fill('#modconteo_bus', 'nadie');
  await pagina.press('#modconteo_bus', 'Enter');
  await pagina.getByText('Sin registros').waitFor();
  app.kiv3.averias.push({ en: /CLNT_Pedidos_Principal/, falla: 'error 500', veces: 1 });
  await volverManana(pagina);
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Reintentar');
  await pagina.locator('.parada').first().waitFor();
});

test('an order that was delivered from a search is so when the app begins anew without a signal', async () => {
  let pagina = await abrirRuta();
  await pagina.tap('#wizard');
  await entregas(pagina).first().waitFor();
  const total = await entregas(pagina).count();
  const numero = (await entregas(pagina).nth(1).locator('dd').first().textContent()) ?? '';
  await pagina.fill('#modconteo_bus', numero);
  await pagina.press('#modconteo_bus', 'Enter');
  await listo(pagina);
  await cambiarEstado(pagina, pagina.locator('.parada').first(), 'Entregado');
  app.kiv3.averias.push({ en: /CLNT_Pedidos_Principal/, falla: 'error 500', veces: 1 });
  pagina = await reabrir(pagina);
  await tocar(pagina, 'Ok');
  await pagina.locator('.parada', { hasText: 'Entregado' }).getByText(numero).waitFor();
  expect(await entregas(pagina).count()).toBe(total - 1);
});

test('a hasty finger marks one order as delivered, and the route goes on', async () => {
  const pagina = await abrirRuta();
  await pagina.tap('#wizard');
  await entregas(pagina).first().tap();
  const total = await entregas(pagina).count();
  await tocar(pagina, 'Detalle');
  await listo(pagina);
  const { x = 0, y = 0, width = 0 } = (await boton(pagina, 'Marcar como entregado').boundingBox()) ?? {};
  await Promise.all([1, 2].map(() => pagina.touchscreen.tap(x + width - 40, y + 20)));
  await expect.poll(() => entregas(pagina).count()).toBe(total - 1);
  await listo(pagina);
  expect(await pagina.getByRole('radio', { name: 'Hoja impresa' }).isChecked()).toBe(true);
});

test('a map vendor who fails keeps nobody from delivering', async () => {
  const pagina = await app.abrir('vista.muestra', { usuario: 'demo' });
  const fallos: object[] = [{ status: 500 }];
  await pagina.route(/geocode/, (ruta) => {
    const fallo = fallos.pop();
    return fallo ? ruta.fulfill(fallo) : ruta.fallback();
  });
  const soltar = await retener(pagina, /geocode/);
  await pagina.goto(pagina.url().replace('vista.muestra', 'segui_rutas'));
  // He hasn't said anything yet.
  await pagina.locator('.parada').first().tap();
  await tocar(pagina, 'Detalle');
  await pagina.getByText('Total Productos').waitFor();
  await tocar(pagina, 'Marcar como entregado');
  await pagina.locator('.parada', { hasText: 'Entregado' }).waitFor();
  await soltar();
  const falta = pagina.getByText('Una dirección no se pudo ubicar');
  await falta.waitFor();

  // He charges for each question: when the page opens again, only the one that he left open is asked, and he refuses it.
  fallos.push({
    headers: { 'access-control-allow-origin': '*' },
    json: { results: [], status: 'OVER_QUERY_LIMIT' },
  });
  let preguntas = 0;
  pagina.on('request', (una) => {
    if (/geocode/.test(una.url())) preguntas++;
  });
  await pagina.reload();
  await falta.waitFor();
  expect(preguntas).toBe(1);
  await pagina.tap('#wizard');
  const sinHora = entregas(pagina).filter({ hasText: 'Hora estimada—' });
  await expect.poll(() => sinHora.count()).toBeGreaterThan(0);
  await tocar(pagina, 'Reintentar');
  await pagina.tap('#wizard');
  await expect.poll(() => sinHora.count()).toBe(0);
});
