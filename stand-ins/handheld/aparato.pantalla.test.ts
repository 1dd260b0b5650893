/*
 * Drives the simulated device in a real browser and checks what the app's page sees of it. Each
 * test gets a fresh browser context with the device's script installed before the first page
 * loads, while the browser and two servers, one for the app's files and one for a company, are
 * shared. Tests act as the user through `window.aparato` and as the app through `window.puente`,
 * then compare the device's state, the page's events or the records that reached the company's
 * server. Going to another page within a test keeps the device's state, which lives in
 * `sessionStorage`.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { createServer, request, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, inject, test } from 'vitest';
import type { ConfiguracionUbicacion } from '../../src/platform/puente.ts';
import { cerrar } from '../../tests/app.ts';
import { type ServidorLocal, servirApp } from '../estatico.ts';
import { guionAparato } from './guion.ts';

let carpeta: string;
let app: ServidorLocal;
let empresa: Server;
let direccionEmpresa: string;
let recibido: { id: string; emp_id: string }[];
let navegador: Browser;
let contexto: BrowserContext;
let pagina: Page;

beforeAll(async () => {
  carpeta = await mkdtemp(join(tmpdir(), 'aparato-'));
  // `sinRed` starts at 0 in each document and counts the `offline` events that this document alone
  // has received.
  const documento =
    '<!doctype html><title>App</title><script>sinRed = 0; addEventListener("offline", () => sinRed++)</script>';
  for (const nombre of ['uno', 'dos']) await writeFile(join(carpeta, `${nombre}.html`), documento);
  app = await servirApp({ carpeta });
  // A company's server on another origin: it takes positions. `/lento` never answers, `/medio` never ends.
  empresa = createServer(async (peticion, respuesta) => {
    respuesta.setHeader('access-control-allow-origin', '*');
    // A JSON body sent from another origin makes the browser ask first with `OPTIONS`. That
    // request gets these headers and `OK` too, and leaves `recibido` alone.
    respuesta.setHeader('access-control-allow-headers', 'content-type');
    if (peticion.url === '/lento') return;
    if (peticion.url === '/medio') return void respuesta.write('medio');
    if (peticion.url === '/antes') return void respuesta.writeHead(301, { location: '/despues' }).end();
    let cuerpo = '';
    for await (const trozo of peticion) cuerpo += trozo;
    if (peticion.method === 'POST') recibido.push(...JSON.parse(cuerpo));
    respuesta.end('OK');
  });
  await new Promise<void>((listo) => empresa.listen(0, '127.0.0.1', listo));
  direccionEmpresa = `http://127.0.0.1:${(empresa.address() as AddressInfo).port}`;
  navegador = await chromium.connect(inject('navegador'));
});

afterAll(async () => {
  await navegador.close();
  await app.cerrar();
  // Requests to `/lento` and `/medio` can still be open, and `close` alone would wait for them.
  empresa.closeAllConnections();
  empresa.close();
  await rm(carpeta, { recursive: true });
});

beforeEach(async () => {
  // The server's handler adds to whatever array this variable holds, so a new one keeps records of
  // earlier tests out.
  recibido = [];
  contexto = await navegador.newContext();
  // This must come before `goto`: an init script runs only in documents loaded after it was added,
  // ahead of their own code.
  await contexto.addInitScript({ content: await guionAparato({ forma: 'terminal', edicion: 'warehouses' }) });
  pagina = await contexto.newPage();
  await pagina.goto(`${app.direccion}/uno.html`);
});

afterEach(() => cerrar(contexto));

/**
 * The positions test relies on `distancia` and `registrosGuardados`: a new record needs 10 metres,
 * and only three are kept.
 */
const configuracion = (direccion: string): ConfiguracionUbicacion => ({
  permiso: 'siempre',
  precision: 'alta',
  distancia: 10,
  direccion,
  metodo: 'POST',
  envioAutomatico: true,
  porLotes: true,
  diasGuardados: 30,
  registrosGuardados: 3,
  seguirAlCerrar: true,
  registro: false,
  extras: { emp_id: '7' },
  explicacion: { titulo: '', mensaje: '', aceptar: '', rechazar: '' },
});

test('a code waits until the page opens its reader', async () => {
  const leido = await pagina.evaluate(async () => {
    const { lector, eventos } = window.puente ?? {};
    const codigos: string[] = [];
    eventos?.addEventListener('lectura', (evento) => codigos.push((evento as CustomEvent<string>).detail));
    lector?.cerrar();
    // Not awaited here, because `escanear` settles only once a reader is open, and gives up after
    // five seconds.
    const lectura = window.aparato.escanear('7861234567890');
    await new Promise((seguir) => setTimeout(seguir, 50));
    // A copy, since `codigos` goes on filling after the reader opens.
    const cerrado = [...codigos];
    lector?.abrir();
    await lectura;
    return { cerrado, codigos };
  });
  expect(leido).toEqual({ cerrado: [], codigos: ['7861234567890'] });
});

test('the device keeps its own things when the app clears its store and opens another page', async () => {
  await pagina.evaluate(async () => {
    window.puente?.avisos?.insignia(4);
    await window.puente?.archivos?.escribir('Panel/ventas.xls', new Blob(['Zona\tTotal']));
    // `Panel2` begins with the same letters as `Panel`, so listing `Panel` must go by the whole
    // folder name.
    await window.puente?.archivos?.escribir('Panel2/otro.xls', new Blob(['']));
    localStorage.clear();
  });
  // The new document has a new `Aparato`, which takes up its state from `sessionStorage`; the
  // badge of 4 must come back from there.
  await pagina.goto(`${app.direccion}/dos.html`);
  const visto = await pagina.evaluate(async () => ({
    insignia: window.aparato.estado.insignia,
    archivos: await window.puente?.archivos?.listar('Panel'),
    texto: await (await window.puente?.archivos?.leer('Panel/ventas.xls'))?.text(),
    abierto: await window.puente?.archivos?.abrir('Panel/ventas.xls'),
  }));
  expect(visto).toEqual({ insignia: 4, archivos: ['ventas.xls'], texto: 'Zona\tTotal', abierto: 'abierto' });
});

test('without a network, requests fail as in the field and the files of the app stay within reach', async () => {
  const visto = await pagina.evaluate(async (empresa) => {
    // Resolves with the name of the first event that ends the request, so a failure is a value to
    // compare and not a rejection.
    const pedir = (direccion: string) =>
      new Promise<string>((listo) => {
        const solicitud = new XMLHttpRequest();
        solicitud.open('GET', direccion);
        for (const fin of ['load', 'error', 'abort', 'timeout'])
          solicitud.addEventListener(fin, () => listo(fin));
        solicitud.send();
      });
    // One request of each kind is under way when the network goes, since `XMLHttpRequest` reports
    // the loss by an event and `fetch` by a `TypeError`.
    const enCurso = [pedir(`${empresa}/lento`), fetch(`${empresa}/lento`).catch((error) => error.name)];
    await new Promise((seguir) => setTimeout(seguir, 50));
    window.aparato.conectar(false);
    const resultado = {
      enCurso: await Promise.all(enCurso),
      nueva: await pedir(empresa),
      propia: await pedir('dos.html'),
      enLinea: navigator.onLine,
    };
    return resultado;
  }, direccionEmpresa);
  expect(visto).toEqual({ enCurso: ['error', 'TypeError'], nueva: 'error', propia: 'load', enLinea: false });

  await pagina.goto(`${app.direccion}/dos.html`);
  // A page that opens offline must find `onLine` false from the start, yet hear no `offline`
  // event, as nothing changed during its life. The expression is a string because `sinRed` is a
  // global of the page that TypeScript does not know.
  expect(await pagina.evaluate('[navigator.onLine, sinRed]'), 'told of no change').toEqual([false, 0]);
  const devuelta = await pagina.evaluate(async (empresa) => {
    window.aparato.conectar(true);
    return [navigator.onLine, await (await fetch(empresa)).text()];
  }, direccionEmpresa);
  expect(devuelta).toEqual([true, 'OK']);
});

test('a device that sends requests itself keeps them whole, loses them with its network, and does so for no other page', async () => {
  // The context from `beforeEach` has a device without `conRed`, so this test makes its own and
  // has to close it itself; `afterEach` closes only `contexto`.
  const propio = await navegador.newContext();
  await propio.addInitScript({ content: await guionAparato({ conRed: true }) });
  pagina = await propio.newPage();
  await pagina.goto(`${app.direccion}/uno.html`);
  const visto = await pagina.evaluate(async (empresa) => {
    const traer = async (ruta: string, opciones = {}) =>
      (await window.puente?.traer?.(empresa + ruta, opciones, true))?.text();
    const fallo = (error: Error) => error.name;
    const mudada = await traer('/antes', { method: 'POST', body: '[{"id":"1"}]' });
    const nadie = await window.puente?.traer?.('http://127.0.0.1:9/', {}, true).catch(fallo);
    const aMedias = traer('/medio').catch(fallo);
    // Leaves time for the first piece of `/medio` to arrive, so that the network is lost in the
    // middle of an answer and not before it.
    await new Promise((seguir) => setTimeout(seguir, 200));
    window.aparato.conectar(false);
    return { mudada, nadie, aMedias: await aMedias, sinRed: await traer('/').catch(fallo) };
  }, direccionEmpresa);
  expect(visto).toEqual({ mudada: 'OK', nadie: 'TypeError', aMedias: 'TypeError', sinRed: 'TypeError' });
  // The browser's own `fetch` turns a POST into a GET without a body when it meets a 301. The
  // record arriving shows that method and body survived the move to `/despues`.
  expect(recibido).toEqual([{ id: '1' }]);
  await cerrar(propio);

  // A page that is left in the middle of an upload takes no other's way.
  const dejada = request(`${app.direccion}/.red/${direccionEmpresa}`, {
    method: 'POST',
    headers: { 'Sec-Fetch-Site': 'same-origin' },
  });
  // The connection is dropped once the first byte is written, and the resulting error ends the
  // wait. The request after it also shows that the server still answers.
  await new Promise((fin) => dejada.on('error', fin).write('[', () => dejada.destroy()));

  // Sent from Node, because code in a page cannot set this header itself.
  const deOtra = await fetch(`${app.direccion}/.red/${direccionEmpresa}`, {
    headers: { 'Sec-Fetch-Site': 'cross-site' },
  });
  expect(deOtra.status).toBe(403);
});

test('positions taken without a network arrive once, the newest within the limit, from a later page', async () => {
  await pagina.evaluate(
    async (configuracion) => {
      const { aparato, puente } = window;
      aparato.conectar(false);
      await puente?.ubicacion?.configurar(configuracion);
      await puente?.ubicacion?.iniciar();
      // About 5.5 metres each: every second step is far enough from the position recorded last.
      for (let paso = 1; paso <= 8; paso++)
        aparato.mover({ latitud: -0.18 + paso * 0.00005, longitud: -78.46 });
    },
    configuracion(`${direccionEmpresa}/kivmovil/movil_act?vSesion=x`),
  );
  // `evaluate` hands back a copy, so the ids are still here to compare after the device has
  // emptied its queue.
  const { pendientes, lotes } = await pagina.evaluate(() => window.aparato.estado.ubicacion);
  expect(pendientes.map(({ latitud }) => latitud)).toEqual(
    [-0.17985, -0.17975, -0.17965].map((n) => expect.closeTo(n, 6)),
  );

  await pagina.goto(`${app.direccion}/dos.html`);
  // Waits until `lotes` has grown on the later page while the network is still off; only then does
  // an empty `recibido` prove anything.
  await pagina.waitForFunction((antes) => window.aparato.estado.ubicacion.lotes.length > antes, lotes.length);
  expect(recibido).toEqual([]);
  await pagina.evaluate(() => window.aparato.conectar(true));
  await pagina.waitForFunction(() => !window.aparato.estado.ubicacion.pendientes.length);
  // Equal arrays mean the same order, no record twice and none lost, each with the `emp_id` from
  // `extras`.
  expect(recibido.map(({ id, emp_id }) => [id, emp_id])).toEqual(pendientes.map(({ id }) => [id, '7']));
});

test('the back button leaves the page unless the page prevents it', async () => {
  // Puts `uno.html` before this page in the history, so that there is somewhere to go back to.
  await pagina.goto(`${app.direccion}/dos.html`);
  const atendido = await pagina.evaluate(() => {
    let veces = 0;
    const oyente = (pulsacion: Event) => {
      veces++;
      // Makes `dispatchEvent` return false, and `atras` then does not call `volver`.
      pulsacion.preventDefault();
    };
    window.puente?.eventos.addEventListener('atras', oyente);
    window.aparato.atras();
    window.puente?.eventos.removeEventListener('atras', oyente);
    return veces;
  });
  expect([atendido, pagina.url()]).toEqual([1, `${app.direccion}/dos.html`]);
  // The page may be gone before it has said that it goes.
  await pagina.evaluate(() => window.aparato.atras()).catch(() => {});
  await pagina.waitForURL(`${app.direccion}/uno.html`);
});

test('the known server is there at the first start; later the list is the user’s, with the address kept right', async () => {
  const demo = { nombre_server: 'Demo', serial: 'demo', ip_kiv: 'http://127.0.0.1:1111' };
  const otro = { nombre_server: 'Otro', serial: 'otro', ip_kiv: 'http://otro' };
  const abrir = async (ip_kiv: string, antes?: object[]) => {
    const contexto = await navegador.newContext();
    const pagina = await contexto.newPage();
    // The first load runs without the device, just to have the origin's `localStorage` to prepare.
    // The script added afterwards takes effect with the reload.
    await pagina.goto(`${app.direccion}/uno.html`);
    // An empty array counts as given and is stored as `[]`, unlike `undefined`, which leaves the
    // key missing as at a first start.
    if (antes)
      await pagina.evaluate((lista) => localStorage.setItem('servidores', lista), JSON.stringify(antes));
    await contexto.addInitScript({ content: await guionAparato({}, { ...demo, ip_kiv }) });
    await pagina.reload();
    const lista = await pagina.evaluate(() => localStorage.getItem('servidores'));
    await cerrar(contexto);
    return JSON.parse(lista ?? 'null');
  };
  const nueva = 'http://127.0.0.1:2222';
  expect(await abrir(nueva)).toEqual([{ ...demo, ip_kiv: nueva }]);
  // The stored entry shares only its `serial` with the known server. Its place and the user's name
  // for it stay, and just the address changes from port 1111 to 2222.
  expect(await abrir(nueva, [otro, { ...demo, nombre_server: 'Mío' }])).toEqual([
    otro,
    { ...demo, nombre_server: 'Mío', ip_kiv: nueva },
  ]);
  // A list that the user has emptied stays empty; the known server is not put back.
  expect(await abrir(nueva, [])).toEqual([]);
});
