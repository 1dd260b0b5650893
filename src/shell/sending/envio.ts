import { type Desenlace, hayRed, pedir } from '../../platform/red.ts';
import { alerta, alertDismissed } from '../dialogs/dialogos.ts';
import { avisarFallo } from '../peticiones.ts';
import { tiempo } from '../tiempo.ts';
import { type Envio, type LectorNumero, leerEnvio } from './envio.reglas.ts';
import type { Cambios, Guardados } from './guardados.datos.ts';

/** How sending a document ended, and the request behind it. */
export type EnvioHecho = Envio & { solicitud: Desenlace };

/** A document on its way to the server. */
export interface Encargo {
  /** The address holds the whole document. */
  direccion: string;
  numero: LectorNumero;
  limite?: number;
  /** For a server that only queues documents: waits for what becomes of the one with that number. */
  seguir?(numero: string): Promise<Envio>;
  /** Where it waits on the device while it is under way; without `id` it could not be put there. */
  guardados: Guardados;
  id?: number;
  /** What is kept on the device of the accepted document. */
  copia(numero: string): Promise<Cambios> | Cambios;
}

/** The documents under way and those that the server took, by their `id`: none of them is sent again. */
const enCamino = new Set<number | undefined>();

async function solicitar({ direccion, numero, limite = 15_000, seguir }: Encargo): Promise<EnvioHecho> {
  const pudoSalir = hayRed();
  const solicitud = await pedir(direccion, { limite }).desenlace;
  const envio = leerEnvio(solicitud.texto, numero);
  if (envio.fin === 'aceptado' && seguir) return { ...(await seguir(envio.numero)), solicitud };
  if (envio.fin !== 'sin respuesta') return { ...envio, solicitud };
  return { ...envio, pudoLlegar: envio.pudoLlegar && pudoSalir && solicitud.estado !== 404, solicitud };
}

/**
 * Sends a document, once, and moves it to the accepted ones when the server has numbered it. It is never sent
 * again from here: after a failure the server may have it all the same, which stays noted on disk. Nothing comes
 * back for a document that is already under way.
 */
export async function enviarDocumento(encargo: Encargo): Promise<EnvioHecho | undefined> {
  const { guardados, id } = encargo;
  if (enCamino.has(id)) return undefined;
  enCamino.add(id);
  let envio: EnvioHecho | undefined;
  try {
    const ahora = new Date();
    if (id !== undefined)
      await guardados.anotarEnvio(id, `${tiempo.fecha(ahora)} ${tiempo.horas(ahora)}`).catch(reportError);
    envio = await solicitar(encargo);
    if (envio.fin === 'aceptado') await guardarCopia(encargo, envio.numero);
    else if (id !== undefined && !(envio.fin === 'sin respuesta' && envio.pudoLlegar))
      await guardados.anotarEnvio(id).catch(reportError);
    return envio;
  } finally {
    if (envio?.fin !== 'aceptado' || id === undefined) enCamino.delete(id);
  }
}

/** The server has the document, so whatever goes wrong now must not look like a failed send. */
async function guardarCopia({ guardados, id, copia }: Encargo, numero: string): Promise<void> {
  try {
    await guardados.aceptar(await copia(numero), id);
  } catch (error) {
    reportError(error);
    await alerta(
      `El servidor aceptó el documento con el número ${numero}, pero no se pudo guardar su copia en este dispositivo. No lo envíe otra vez.`,
    );
  }
}

const puedeExistir =
  'Es posible que el servidor ya tenga el documento. Antes de enviarlo otra vez, verifique en el KIV3 que no exista.';

/** The warning that goes with the question to send, or to keep, a document that may have arrived. */
export const avisoPosible = (momento?: string): string =>
  momento ? `Este documento se envió el ${momento} y no llegó respuesta. ${puedeExistir}` : puedeExistir;

/** Tells the user why a document wasn't accepted, as far as anybody knows. */
export function explicarFallo(envio: EnvioHecho, { conAviso = true, boton = 'Ok' } = {}): void {
  if (envio.fin === 'aceptado') return;
  if (envio.fin === 'sin respuesta' && envio.pudoLlegar && conAviso)
    alerta(puedeExistir).then(alertDismissed);
  if (envio.motivo) alerta(envio.motivo, boton).then(alertDismissed);
  else if (envio.solicitud.fin !== 'respuesta' || envio.solicitud.estado === 404)
    avisarFallo('', envio.solicitud);
}
