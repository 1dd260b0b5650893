/*
 * Runs `servirApp` on a temporary folder and checks over real HTTP what it answers. One server and
 * one folder tree serve all the tests, so a file that a test adds stays there until the end. Paths
 * that need odd spellings go out through `pedirTalCual`, the others through `fetch`.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { get } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type ServidorLocal, servirApp } from './estatico.ts';

let base: string;
let servidor: ServidorLocal;

beforeAll(async () => {
  base = await mkdtemp(join(tmpdir(), 'estatico-'));
  await mkdir(join(base, 'app', 'sub'), { recursive: true });
  // Its name begins like that of the served `app`, so comparing paths without the closing
  // separator would let it through.
  await mkdir(join(base, 'app-privada'));
  await writeFile(join(base, 'secreto.txt'), 'secreto');
  await writeFile(join(base, 'app-privada', 'secreto.txt'), 'secreto');
  // This page has a `<head>` with an attribute, and the next has only a `<header>`, which must not
  // be taken for one: there the script goes in after the 15 characters of the doctype.
  await writeFile(
    join(base, 'app', 'index.html'),
    '<!doctype html><html><head lang="es"><script>propio()</script></head><header></header></html>',
  );
  await writeFile(
    join(base, 'app', 'sub', 'index.html'),
    '<!DOCTYPE html>\n<header></header><script>propio()</script>',
  );
  await writeFile(join(base, 'app', 'motor.wasm'), 'wasm');
  // As replacement text in `String.replace`, `$&` would turn into the matched text, so it shows
  // that the script arrives unchanged.
  servidor = await servirApp({ carpeta: join(base, 'app'), inyectar: 'window.aparato = "$&"' });
});

afterAll(async () => {
  await servidor.cerrar();
  await rm(base, { recursive: true });
});

/** `fetch` would tidy the address up before it leaves. */
const pedirTalCual = (ruta: string) =>
  new Promise<{ estado?: number; texto: string }>((listo, fallo) => {
    const { hostname, port } = new URL(servidor.direccion);
    get({ hostname, port, path: ruta }, async (respuesta) => {
      let texto = '';
      for await (const trozo of respuesta) texto += trozo;
      listo({ estado: respuesta.statusCode, texto });
    }).on('error', fallo);
  });

// The URL parser resolves the first two to `/secreto.txt` inside the folder, where no such file
// exists. An encoded slash survives parsing and becomes a step upwards only when decoded, which
// `buscar` then refuses. The last one cannot be decoded at all.
test.each([
  '/../secreto.txt',
  '/%2e%2e/secreto.txt',
  '/..%2fsecreto.txt',
  '/sub/..%2f..%2fsecreto.txt',
  '/..%2fapp-privada/secreto.txt',
  '//..%2fsecreto.txt',
  '/%00',
  '/%E0%A4%A',
])('nothing outside the folder is served: %s', async (ruta) => {
  expect(await pedirTalCual(ruta)).toEqual({ estado: 404, texto: 'Not found' });
});

test.each(['/', '/sub/'])('the injected script comes before the code of %s', async (ruta) => {
  const documento = await (await fetch(servidor.direccion + ruta)).text();
  const [, guion = ''] = /<script src="([^"]+)"><\/script>/.exec(documento) ?? [];
  expect(documento.indexOf(guion)).toBeLessThan(documento.indexOf('propio()'));
  expect(documento).toMatch(/^<!doctype html>/i);
  // If no script tag was found, `guion` is empty and this reads the start page instead, so the
  // comparison fails here.
  expect(await (await fetch(new URL(guion, servidor.direccion))).text()).toBe('window.aparato = "$&"');
});

test('WebAssembly comes with the type that browsers ask for', async () => {
  const { headers } = await fetch(`${servidor.direccion}/motor.wasm`);
  expect(headers.get('content-type')).toBe('application/wasm');
});

test('a rebuilt file of the same size is seen, an unchanged one is not sent again', async () => {
  const archivo = join(base, 'app', 'codigo.js');
  await writeFile(archivo, 'uno');
  const pedir = (etiqueta = '') =>
    fetch(`${servidor.direccion}/codigo.js`, { headers: { 'if-none-match': etiqueta } });
  const marca = (await pedir()).headers.get('etag') ?? '';
  expect((await pedir(marca)).status).toBe(304);
  // Both texts have three bytes, so only a mark made from the content can tell them apart.
  await writeFile(archivo, 'dos');
  expect(await (await pedir(marca)).text()).toBe('dos');
});
