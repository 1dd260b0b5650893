import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, resolve, sep } from 'node:path';
import { rutaRed } from './handheld/red.ts';
import { reenviar } from './handheld/reenvio.ts';

const tipos: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.wasm': 'application/wasm',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.pdf': 'application/pdf',
  '.mp3': 'audio/mpeg',
  '.txt': 'text/plain; charset=utf-8',
};

/** Whole orders travel in the addresses that are passed on. */
const maxHeaderSize = 8 * 1024 * 1024;

const rutaGuion = '/.inyectado.js';

export interface ServidorLocal {
  direccion: string;
  cerrar(): Promise<void>;
}

/**
 * Serves a built folder to this machine only. The browser asks again for every document, so a new build is seen at
 * the next load. `inyectar` is a script that runs in each document before the app's own code.
 */
export async function servirApp(opciones: {
  carpeta: string;
  puerto?: number;
  inyectar?: string;
}): Promise<ServidorLocal> {
  const { carpeta, puerto = 0, inyectar } = opciones;

  async function leer(ruta: string): Promise<{ tipo: string; cuerpo: Buffer | string } | undefined> {
    if (ruta === rutaGuion && inyectar !== undefined) return { tipo: tipos['.js'] ?? '', cuerpo: inyectar };
    const archivo = await buscar(carpeta, ruta);
    if (!archivo) return;
    const tipo = tipos[extname(archivo).toLowerCase()] ?? 'application/octet-stream';
    const cuerpo = await readFile(archivo);
    const conGuion = inyectar !== undefined && tipo.startsWith('text/html');
    return { tipo, cuerpo: conGuion ? ponerGuion(cuerpo.toString()) : cuerpo };
  }

  /** The build names them by their content, so that a browser which has one needs no other. */
  const fijo = /^\/assets\//;
  const servidor = createServer({ maxHeaderSize }, async (peticion, respuesta) => {
    if (peticion.url?.startsWith(rutaRed)) return reenviar(peticion, respuesta);
    const ruta = rutaPedida(peticion.url);
    const hallado = ruta === undefined ? undefined : await leer(ruta).catch(() => undefined);
    if (!hallado) return respuesta.writeHead(404, { 'content-type': 'text/plain' }).end('Not found');
    const marca = `"${createHash('sha1').update(hallado.cuerpo).digest('base64url')}"`;
    const igual = peticion.headers['if-none-match'] === marca;
    respuesta.writeHead(igual ? 304 : 200, {
      'content-type': hallado.tipo,
      'cache-control': fijo.test(ruta ?? '') ? 'max-age=31536000, immutable' : 'no-cache',
      etag: marca,
    });
    respuesta.end(igual ? undefined : hallado.cuerpo);
  });

  await new Promise<void>((listo, fallo) => {
    servidor.once('error', fallo);
    servidor.listen(puerto, '127.0.0.1', listo);
  });
  return {
    direccion: `http://127.0.0.1:${(servidor.address() as AddressInfo).port}`,
    cerrar: () =>
      new Promise((listo) => {
        servidor.close(() => listo());
        servidor.closeAllConnections();
      }),
  };
}

function rutaPedida(direccion = '/'): string | undefined {
  try {
    return decodeURIComponent(new URL(direccion, 'http://local').pathname);
  } catch {
    return undefined;
  }
}

/** The file behind an address, or nothing when there is none inside the folder. */
async function buscar(carpeta: string, ruta: string): Promise<string | undefined> {
  const raiz = resolve(carpeta);
  const archivo = join(raiz, ruta);
  if (archivo !== raiz && !archivo.startsWith(raiz + sep)) return;
  const datos = await stat(archivo).catch(() => undefined);
  if (datos?.isFile()) return archivo;
  // Only with the closing slash, so that the document's relative addresses stay inside its folder.
  if (datos?.isDirectory() && ruta.endsWith('/')) return buscar(carpeta, `${ruta}index.html`);
}

function ponerGuion(documento: string): string {
  const guion = `<script src="${rutaGuion}"></script>`;
  const cabeza = /<head(\s[^>]*)?>/i.exec(documento);
  const lugar = cabeza
    ? cabeza.index + cabeza[0].length
    : (/^\s*<!doctype[^>]*>/i.exec(documento)?.[0].length ?? 0);
  return documento.slice(0, lugar) + guion + documento.slice(lugar);
}
