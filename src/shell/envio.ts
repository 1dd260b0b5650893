import { type Desenlace, hayRed, pedir } from '../platform/red.ts';
import { type Envio, type LectorNumero, leerEnvio } from './envio.reglas.ts';

/** How sending a document ended, and the request behind it. */
export type EnvioHecho = Envio & { solicitud: Desenlace };

/**
 * Sends a document, once. It is never repeated here: after a failure the server may have the document, unless the
 * device knew that it had no network or the server lacks the service.
 */
export async function enviarDocumento(
  lugar: string,
  numeroDe: LectorNumero,
  limite = 15_000,
): Promise<EnvioHecho> {
  const pudoSalir = hayRed();
  const solicitud = await pedir(lugar, { limite }).desenlace;
  const envio = leerEnvio(solicitud.texto, numeroDe);
  if (envio.fin !== 'sin respuesta') return { ...envio, solicitud };
  return { ...envio, pudoLlegar: envio.pudoLlegar && pudoSalir && solicitud.estado !== 404, solicitud };
}
