import type { Page, Route } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { enDisco, usarApp } from '../../tests/app.ts';
import { listo, tocar } from '../../tests/manos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

/** Whoever writes a collection chooses his customer in a part of the app that comes with the first tap. */
async function escribirCobro(): Promise<Page> {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo', errores: [] });
  await pagina.tap('#tit_new');
  await listo(pagina);
  await pagina.fill('#pn_observaciones', 'En la puerta');
  return pagina;
}

const cortar = (ruta: Route) => ruta.abort();

test.each([
  ['nothing of it comes', /assets/],
  ['only one of the files that it needs is missing', /assets.contactos\.datos.*js/],
  ['only how it looks is missing', /assets.*css/],
])('a part of the app that did not come is fetched again with the next tap: %s', async (_, archivos) => {
  const pagina = await escribirCobro();
  await pagina.route(`${new URL(pagina.url()).origin}/`, cortar);
  await pagina.route(archivos, cortar);
  await pagina.tap('#pn_cliente');
  await pagina.getByText('No se pudo cargar una parte de la página').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.unroute(archivos);
  await pagina.tap('#pn_cliente');
  await pagina.locator('#modcli_bus').waitFor();
});

test.each([
  ['fetch it again', cortar],
  ['say that it never comes', () => {}],
])('where the browser does not %s, the page begins anew with what was written', async (_, fallar) => {
  const pagina = await escribirCobro();
  await pagina.evaluate(() => {
    const { setTimeout } = window;
    window.setTimeout = ((hacer: () => void, espera = 0) =>
      setTimeout(hacer, espera === 15_000 ? 500 : espera)) as typeof setTimeout;
  });
  await pagina.route(/assets/, fallar);
  await pagina.tap('#pn_cliente');
  await pagina.getByText('hay que abrir la página de nuevo').waitFor();
  await enDisco(pagina);
  await pagina.unroute(/assets/);
  await tocar(pagina, 'Abrir de nuevo');
  await pagina.getByText('Sigue donde te quedaste').waitFor();
  expect(await pagina.inputValue('#pn_observaciones')).toBe('En la puerta');
  await pagina.tap('#pn_cliente');
  await pagina.locator('#modcli_bus').waitFor();
});

test('a chart whose kit did not come is drawn when it is opened again', async () => {
  const pagina = await app.abrir('cobros_clnt', { usuario: 'demo' });
  await pagina.route(`${new URL(pagina.url()).origin}/`, cortar);
  await pagina.route(/graficos.kit/, cortar);
  await pagina.getByText('Valor dinero cobrado').tap();
  await pagina.getByText('No se pudo cargar una parte de la página').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.unroute(/graficos.kit/);
  await tocar(pagina, 'Volver');
  await pagina.getByText('Valor dinero cobrado').tap();
  await pagina.locator('#grafico_dinero canvas').waitFor();
});

test('a menu that did not come is there with the first tap on its button', async () => {
  const pagina = await app.abrir('vista.muestra', { usuario: 'demo' });
  await pagina.route(`${new URL(pagina.url()).origin}/`, cortar);
  await pagina.route(/modmenu.vistas/, cortar);
  await pagina.goto(pagina.url().replace('vista.muestra', 'cobros_clnt'));
  await pagina.getByText('No se pudo cargar una parte de la página').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.unroute(/modmenu.vistas/);
  await tocar(pagina, 'Menú');
  await pagina.locator('#modmenu.abierto').waitFor();
  expect(await pagina.locator('#modmenu').count()).toBe(1);
});
