import { type IncomingMessage, request as porHttp, type ServerResponse } from 'node:http';
import { request as porHttps } from 'node:https';
import { pipeline } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { rutaRed, sinRespuesta } from './red.ts';

const seConservan = [301, 302, 307, 308];

/**
 * Does what a device does that sends the app's requests itself: it passes one on to the server whose address follows
 * `rutaRed`, once and on a connection of its own.
 */
export async function reenviar(pedida: IncomingMessage, respuesta: ServerResponse): Promise<void> {
  // Any other page in this browser could read the local network through it.
  if (pedida.headers['sec-fetch-site'] !== 'same-origin') return void respuesta.writeHead(403).end();
  const { method, headers } = pedida;
  // Nothing leaves of a request that its page gives up before it has come whole.
  const cuerpo = await buffer(pedida).catch(() => undefined);
  if (!cuerpo) return;
  const tipo = headers['content-type'];

  function enviar(lugar: URL): void {
    const pedir = lugar.protocol === 'https:' ? porHttps : porHttp;
    const salida = pedir(lugar, { agent: false, method, headers: tipo ? { 'content-type': tipo } : {} });
    salida.on('response', (recibida) => {
      const { statusCode = 0, headers } = recibida;
      const { location = '' } = headers;
      if (seConservan.includes(statusCode) && URL.canParse(location, lugar)) {
        recibida.resume();
        return enviar(new URL(location, lugar));
      }
      const deContenido = Object.entries(headers).filter(([nombre]) => nombre.startsWith('content-'));
      respuesta.writeHead(statusCode, Object.fromEntries(deContenido));
      // What breaks in the middle of an answer does so for the page too.
      pipeline(recibida, respuesta, () => {});
    });
    salida.on('error', () => respuesta.headersSent || respuesta.writeHead(sinRespuesta).end());
    respuesta.on('close', () => salida.destroy());
    salida.end(cuerpo);
  }

  try {
    enviar(new URL((pedida.url ?? '').slice(rutaRed.length)));
  } catch {
    respuesta.writeHead(sinRespuesta).end();
  }
}
