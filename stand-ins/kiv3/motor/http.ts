import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { leerConsulta } from './consulta.ts';

/** What was asked of a server: for tests that look at the app's requests. */
export interface Peticion {
  /** The path without "kivmovil/" before it and without a "/" at the end; "kivmovil" alone runs statements. */
  servicio: string;
  valores: URLSearchParams;
  /** The text after "?" as it came, for services whose values are made of fields. */
  consulta: string;
  /** The body of a POST. */
  cuerpo: string;
  /** The files of a form, by the names of their fields. */
  archivos: Map<string, { nombre: string; contenido: Buffer }>;
}

/**
 * Something that goes wrong because a test wants it to: `averias.push({ en: 'login', falla: 'corte', veces: 1 })`.
 * The first one that fits a request is used.
 */
export interface Averia {
  /** A service, by name, every statement whose text fits, or whatever the test chooses. */
  en: string | RegExp | ((peticion: Peticion) => boolean);
  /** Milliseconds that pass before anything else happens. */
  espera?: number;
  /** The server begins its work when this settles. */
  hasta?: Promise<unknown>;
  /**
   * `rechazo`: an error row. `error 500`: an error page. `corte`: the connection drops. `404`: an old server that
   * lacks the service. All four leave the data as it was. `silencio`: the server does its work and never answers.
   * `a medias`: it does its work, and the connection drops in the middle of the answer. `sin respuesta`: it drops before
   * the answer begins. `a destiempo`: it drops before the server begins.
   */
  falla?:
    | 'rechazo'
    | 'error 500'
    | 'corte'
    | '404'
    | 'silencio'
    | 'a medias'
    | 'sin respuesta'
    | 'a destiempo';
  /** An answer of the test's own, in place of the server's work. */
  respuesta?: string | object;
  /** What becomes of the server's true answer. */
  alterar?: (respuesta: Respuesta) => Respuesta;
  /** How often it happens; always when left out. */
  veces?: number;
}

/** An answer: a text or a file is sent as it is, anything else as JSON; nothing means that there is no such service. */
export type Respuesta = string | object | undefined;

type Responder = (peticion: Peticion) => Respuesta | Promise<Respuesta>;

export interface Servidor {
  /** Base address, without a "/" at the end. */
  direccion: string;
  /** The last requests, oldest first. */
  peticiones: Peticion[];
  /** Faults in force; push to add one, `length = 0` to end all. */
  averias: Averia[];
  cerrar(): Promise<void>;
}

export const filaDeError = (mensaje: string) => [{ ERR: mensaje }];

const recordadas = 500;
/** Whole orders travel in the address. */
const maxHeaderSize = 8 * 1024 * 1024;

const cabeceras = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, POST, OPTIONS',
  'Access-Control-Allow-Headers': '*',
  'Access-Control-Allow-Private-Network': 'true',
};

interface Forma {
  /** Knows no requests for leave, which browsers send before some others. Small servers are so. */
  sinPermisos?: boolean;
  /** Writes what it answers as another one might. */
  otro?: boolean;
}

/** Listens on this machine only. Port 0 takes a free one. */
export async function escuchar(
  puerto: number,
  responder: Responder,
  { sinPermisos = false, otro = false }: Forma = {},
): Promise<Servidor> {
  const peticiones: Peticion[] = [];
  const averias: Averia[] = [];
  const atender = async (solicitud: IncomingMessage, salida: ServerResponse) => {
    if (solicitud.method === 'OPTIONS')
      return sinPermisos ? salida.writeHead(405).end() : salida.writeHead(204, cabeceras).end();
    // The app only keeps a connection busy. Elsewhere any answer takes longer than it takes to open another one.
    if (solicitud.method === 'HEAD') return void setTimeout(() => salida.writeHead(204).end(), 200);
    const peticion = await leerPeticion(solicitud);
    peticiones.push(peticion);
    if (peticiones.length > recordadas) peticiones.shift();
    const averia = tomarAveria(averias, peticion);
    if (averia?.falla === 'a destiempo') salida.destroy();
    if (averia?.espera) await new Promise((seguir) => setTimeout(seguir, averia.espera));
    await averia?.hasta;
    if (averia?.falla === 'corte') return salida.destroy();
    const [estado, respuesta] = await resolver(peticion, responder, averia);
    if (averia?.falla === 'sin respuesta') return salida.destroy();
    if (averia?.falla !== 'silencio' && !salida.destroyed)
      enviar(salida, estado, otro ? deOtro(respuesta) : respuesta, averia?.falla === 'a medias');
  };
  const servidor = createServer({ maxHeaderSize }, (solicitud, salida) => {
    atender(solicitud, salida).catch((error) => {
      console.error(`${solicitud.url?.split('?')[0]} failed:`, error);
      enviar(salida, 500, 'Internal Server Error');
    });
  });
  await new Promise<void>((listo, error) => {
    servidor.once('error', error);
    servidor.listen(puerto, '127.0.0.1', listo);
  });
  return {
    direccion: `http://127.0.0.1:${(servidor.address() as AddressInfo).port}`,
    peticiones,
    averias,
    cerrar: () =>
      new Promise((listo) => {
        servidor.close(() => listo());
        servidor.closeAllConnections();
      }),
  };
}

async function leerPeticion(solicitud: IncomingMessage): Promise<Peticion> {
  const [, ruta = '', consulta = ''] = /^\/*([^?]*?)\/*(?:\?(.*))?$/s.exec(solicitud.url ?? '') ?? [];
  const valores = leerConsulta(consulta);
  const partes: Buffer[] = [];
  for await (const parte of solicitud) partes.push(parte);
  const cuerpo = Buffer.concat(partes);
  const tipo = solicitud.headers['content-type'] ?? '';
  const archivos: Peticion['archivos'] = new Map();
  if (/form/.test(tipo)) {
    const campos = await new Response(cuerpo, { headers: { 'content-type': tipo } }).formData();
    for (const [nombre, valor] of campos) {
      valores.append(nombre, String(valor));
      if (valor instanceof File)
        archivos.set(nombre, { nombre: valor.name, contenido: Buffer.from(await valor.arrayBuffer()) });
    }
  }
  return {
    servicio: ruta.replace(/^kivmovil\//i, ''),
    valores,
    consulta,
    cuerpo: cuerpo.toString(),
    archivos,
  };
}

function tomarAveria(averias: Averia[], peticion: Peticion): Averia | undefined {
  const sentencia = peticion.valores.get('vSQL');
  const n = averias.findIndex(({ en }) => {
    if (typeof en === 'function') return en(peticion);
    if (typeof en === 'string')
      return `${peticion.servicio}/`.toLowerCase().startsWith(`${en}/`.toLowerCase());
    return sentencia && en.test(sentencia);
  });
  const averia = averias[n];
  if (averia?.veces && --averia.veces === 0) averias.splice(n, 1);
  return averia;
}

/** The status and the content of an answer, with what a test wants to go wrong. */
async function resolver(
  peticion: Peticion,
  responder: Responder,
  { falla, respuesta: ordenada, alterar }: Partial<Averia> = {},
): Promise<[estado: number, respuesta: string | object]> {
  if (falla === 'error 500') return [500, 'Internal Server Error'];
  if (falla === 'rechazo') return [200, filaDeError('El servidor no aceptó la petición')];
  const verdadera = falla === '404' ? undefined : (ordenada ?? (await responder(peticion)));
  const respuesta = alterar ? alterar(verdadera) : verdadera;
  return respuesta === undefined ? [404, 'Not Found'] : [200, respuesta];
}

/** What another server may make of the same rows: a column more, numbers as texts, null for what is empty. */
function deOtro(respuesta: string | object): string | object {
  const sinSesion = Array.isArray(respuesta) && respuesta[0]?.ERR === 'Sesion no valida';
  if (typeof respuesta === 'string' || respuesta instanceof Buffer || sinSesion) return respuesta;
  const cambiar = (_: string, valor: unknown) => {
    if (Array.isArray(valor))
      return valor.map((fila) => (fila && typeof fila === 'object' ? { ...fila, otra: 1 } : fila));
    if (typeof valor === 'number') return Number.isInteger(valor) ? String(valor) : valor.toFixed(4);
    return valor === '' ? null : valor;
  };
  return `\uFEFF${JSON.stringify(respuesta, cambiar)}\n`;
}

function enviar(salida: ServerResponse, estado: number, respuesta: string | object, aMedias = false): void {
  const [tipo, cuerpo] =
    respuesta instanceof Buffer
      ? ['application/octet-stream', respuesta]
      : typeof respuesta === 'string'
        ? ['text/plain; charset=utf-8', Buffer.from(respuesta)]
        : ['application/json; charset=utf-8', Buffer.from(JSON.stringify(respuesta))];
  salida.writeHead(estado, { ...cabeceras, 'Content-Type': tipo, 'Content-Length': cuerpo.length });
  if (aMedias) salida.write(cuerpo.subarray(0, cuerpo.length / 2), () => salida.destroy());
  else salida.end(cuerpo);
}
