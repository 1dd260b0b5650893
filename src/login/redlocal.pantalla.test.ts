/*
 * Checks in a real browser which address the app uses after login: the server's public one or the
 * private one it reports. The tests set that report through `averias`, log in, and compare the
 * address kept in `localStorage.ip_kiv`. The list belongs to the shared `app`, so each test
 * empties it at its end.
 */
import type { Page, Route } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { iniciarKiv3 } from '../../stand-ins/kiv3/servidor.ts';
import { usarApp } from '../../tests/app.ts';
import { entrar } from '../../tests/entrar.ts';
import { lugarDe } from '../../tests/retener.ts';

const app = usarApp();

const direccion = (pagina: Page) => pagina.evaluate(() => localStorage.ip_kiv);

test('another server at the private address gets neither the session nor its user', async () => {
  const ajeno = await iniciarKiv3();
  onTestFinished(() => ajeno.cerrar());
  // The app's own server now names the other one as its private address.
  app.kiv3.averias.push({ en: 'Geg_IP_Local', respuesta: ajeno.direccion });
  const pagina = await app.abrir('index');
  await entrar(pagina);
  expect(await direccion(pagina)).toBe(app.kiv3.direccion);

  // One of another version can't be the same server, and needn't see the session to be told apart.
  ajeno.averias.push({ en: 'kiv_ver', respuesta: 'OK|20 R1' });
  // Forgets the first login's requests, so that the list compared below holds those of the second
  // alone.
  ajeno.peticiones.length = 0;
  await pagina.goto(pagina.url().replace('inicio', 'index'));
  await entrar(pagina);
  expect(await direccion(pagina)).toBe(app.kiv3.direccion);
  // The version was the one thing asked: no request with a session reached the other server.
  expect(ajeno.peticiones.map(({ servicio }) => servicio)).toEqual(['kiv_ver']);
  app.kiv3.averias.length = 0;
});

test('who reaches the server by https is never led to an address in clear text', async () => {
  const [publica, interna] = ['https://kiv3.example', 'https://interna.example'] as const;
  const pagina = await app.abrir('index');
  // Neither name needs to exist: whatever is asked of them is fetched from the test server with
  // the same path and query.
  await pagina.context().route(/https:.*\.example/, async (ruta) => {
    const { pathname, search } = new URL(lugarDe(ruta.request()));
    const respuesta = ruta.fetch({ url: app.kiv3.direccion + pathname + search });
    // A page that is left takes no answer any more.
    await respuesta.then((response) => ruta.fulfill({ response })).catch(() => {});
  });
  await pagina.evaluate((ip_kiv) => {
    localStorage.servidores = JSON.stringify([{ nombre_server: 'Cifrado', serial: 'cifrado', ip_kiv }]);
  }, publica);
  // Gathers the protocol of each request that carries a session. A single one in clear text would
  // add 'http:' and fail the comparison at the end.
  const conSesion = new Set<string>();
  pagina.on(
    'request',
    (una) => una.url().includes('vSesion=') && conSesion.add(new URL(lugarDe(una)).protocol),
  );
  // Each pair holds the address the server reports and the one that must be used: an http one is
  // passed over, an https one is taken.
  for (const [dicha, usada] of [
    [app.kiv3.direccion, publica],
    [interna, interna],
  ] as const) {
    // Puts this round's answer in the place of the last one; in the first round the list is empty
    // and it is just added.
    app.kiv3.averias.splice(0, 1, { en: 'Geg_IP_Local', respuesta: dicha });
    await pagina.goto(pagina.url().replace('inicio', 'index'));
    await entrar(pagina);
    expect(await direccion(pagina)).toBe(usada);
  }
  expect([...conSesion]).toEqual(['https:']);
  app.kiv3.averias.length = 0;
});

test('a device that leaves the company goes on at the public address', async () => {
  // The same server under another name, so the two addresses reach one place and can still be told
  // apart.
  const dentro = app.kiv3.direccion.replace('127.0.0.1', 'localhost');
  app.kiv3.averias.push({ en: 'Geg_IP_Local', respuesta: dentro });
  const pagina = await app.abrir('index');
  await entrar(pagina);
  expect(await direccion(pagina)).toBe(dentro);
  // Elsewhere another company's server has the address.
  const aDentro = ({ href }: URL) => href.includes(`${dentro}/`);
  // Set after the login, which needed the real server there. The header lets the page read the
  // answer; without it the browser would report a failed request instead of this refusal.
  await pagina.context().route(aDentro, (ruta) =>
    ruta.fulfill({
      json: [{ ERR: 'Sesion no valida' }],
      headers: { 'Access-Control-Allow-Origin': '*' },
    }),
  );
  await pagina.goto(pagina.url().replace('inicio', 'usuarios'));
  // This element stands for a page that got its data, so the address is read after the change and
  // not during it.
  await pagina.locator('#moduser_4').waitFor();
  expect(await direccion(pagina)).toBe(app.kiv3.direccion);

  // Or a router has it, or nothing.
  const pagina404 = { status: 404, body: '<p>Not found', headers: { 'Access-Control-Allow-Origin': '*' } };
  for (const contestar of [(ruta: Route) => ruta.fulfill(pagina404), (ruta: Route) => ruta.abort()]) {
    // The step before left the public address in use, so each round puts the private one back
    // before loading again.
    await pagina.evaluate((ip_kiv) => Object.assign(localStorage, { ip_kiv, red_local: 'true' }), dentro);
    // Takes away the previous answer, leaving this round's as the one in force.
    await pagina.context().unroute(aDentro);
    await pagina.context().route(aDentro, contestar);
    await pagina.reload();
    await pagina.locator('#moduser_4').waitFor();
    // The change of address must not open a dialog.
    expect(await pagina.locator('dialog[open]').count()).toBe(0);
  }
  app.kiv3.averias.length = 0;
});

test('a server that does not tell its private address is used at the public one, without a word', async () => {
  app.kiv3.averias.push({ en: 'Geg_IP_Local', falla: 'silencio' });
  const pagina = await app.abrir('index');
  await entrar(pagina);
  expect(await direccion(pagina)).toBe(app.kiv3.direccion);
  app.kiv3.averias.length = 0;
});
