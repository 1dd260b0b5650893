import { html } from 'lit-html';
import { LoaderCircle } from 'lucide';
import { alDejar } from '../../platform/dejada.ts';
import { type Desenlace, hayPaso } from '../../platform/red.ts';
import { borradoresAlDia } from '../borrador.ts';
import { sinSesion } from '../caducidad.ts';
import { alerta, alertasLeidas, confirmar, dialogo, hojaAcciones } from '../dialogs/dialogos.ts';
import { sleep } from '../dialogs/modmensajes.ts';
import { enMarcha, type Lector } from '../escritura.reglas.ts';
import { enTurno, enviarCambio, loVio } from '../escritura.ts';
import { icono } from '../iconos.ts';
import { avisarFallo } from '../peticiones.ts';
import { haySesion } from '../sesion.ts';
import {
  comoEnvio,
  type Envio,
  type LectorNumero,
  leerEnvio,
  limiteDe,
  momentoDe,
  salidaEn,
  sinSaber,
  textosDe,
} from './envio.reglas.ts';
import { type Cambios, type Guardados, memoriaCerrada, origen } from './guardados.datos.ts';

/** How the documents of a page reach the server. */
export interface Canal<C extends string> {
  guardados: Guardados<C>;
  numero: LectorNumero;
  /** Its user's word settles what became of an attempt without an answer: what he sends again takes its place. */
  reemplaza?: boolean;
  /** For a server that only queues documents: waits for what becomes of the one with that number. */
  seguir?(cola: string): Promise<Envio>;
}

/** Finds out whether the server took a document whose answer leaves that open. */
export interface Vigilancia {
  /** What it looks at. Documents that change the same leave one after the other. */
  de: string;
  /** Looks before the document leaves. The result looks again: whether the server has it, or nothing when that can't be told. */
  mirar(): Promise<() => Promise<boolean | undefined>>;
}

/** A document to be sent. */
interface Encargo<C extends string> {
  /** The address holds the whole document. */
  direccion: string;
  /** Where it waits on the device, if it does. */
  id?: number;
  /** When it left without an answer, as far as its user was told; else empty. */
  enviado: string;
  /** It was changed since. */
  cambiado?: boolean;
  /** Its number in the server's queue, which then is only asked what became of it. */
  cola?: string;
  /** What the device keeps of it while it waits, when that is new. */
  fila?: Cambios<C>;
  /** What the device keeps of it once the server has it. */
  copia(numero: string): Promise<Cambios<C>> | Cambios<C>;
  /** The user found it on the server. It isn't sent, and has no number. */
  yaLlego?: boolean;
  /** Gives its form the moment at which it leaves, before the device notes that. */
  alSalir?(sale: string): void;
  /** Gives its form the place that it has on the device now, before it leaves. */
  alAnotar?(id: number | undefined): void;
  vigilancia?: Vigilancia;
}

/** `ajeno`: it was sent or dropped meanwhile, by another page or together with others. */
type Fin = Envio | { fin: 'ajeno' };

/** How sending a document ended, and what the device knows of it now. */
export type EnvioHecho = Fin & {
  solicitud?: Desenlace;
  id?: number;
  enviado: string;
};

/** Now, as a document notes when it left. */
export const momento = (): string => salidaEn(new Date());

/** Documents whose answer this window still waits for, by when they left. */
const enCamino = new Set<string>();

/**
 * Sends a document, once. What its own reader finds in the answer counts, whatever else there is to the answer: a server may
 * number it on an error's page. `salida`: what was noted when it left.
 */
export async function entregar(
  lugar: string,
  leer: Lector,
  salida = momento(),
): Promise<Envio & { solicitud: Desenlace; enviado: string }> {
  const envioHecho = enviarCambio({ lugar, unaVez: true, leer });
  enCamino.add(salida);
  // Other windows know it by this name. An address without https has no locks.
  navigator.locks
    ?.request(salida, () => Promise.race([envioHecho, new Promise<void>(alDejar)]))
    .catch(() => {});
  const { solicitud, ...fin } = await envioHecho;
  enCamino.delete(salida);
  const envio = comoEnvio(fin, leer(solicitud.texto));
  const pudoLlegar = envio.fin === 'sin respuesta' && envio.pudoLlegar;
  const respondio = fin.fin === 'dudoso' && fin.respondio;
  return { ...envio, solicitud, enviado: pudoLlegar ? sinSaber(salida, solicitud, respondio) : '' };
}

async function solicitar<C extends string>(
  { numero, seguir, guardados }: Canal<C>,
  { direccion, cola, yaLlego }: Encargo<C>,
  ahora: string,
  id?: number,
): Promise<Envio & { solicitud?: Desenlace; enviado?: string }> {
  if (yaLlego) return { fin: 'aceptado', numero: '' };
  if (cola && seguir) return seguir(cola);
  let recibido = '';
  const leer = (respuesta: string) => {
    const dicho = leerEnvio(respuesta, numero);
    if (dicho && 'motivo' in dicho) return dicho.motivo;
    recibido = dicho?.numero ?? '';
    return recibido !== '' || undefined;
  };
  const envio = await entregar(direccion, leer, ahora);
  if (envio.fin !== 'aceptado') return envio;
  if (!seguir) return { ...envio, numero: recibido };
  if (id !== undefined) await guardados.anotar(id, { cola: recibido }).catch(reportError);
  return { ...(await seguir(recibido)), solicitud: envio.solicitud };
}

/** What is known of a document in doubt after somebody looked for it. */
function trasMirar(envio: Envio, llego: boolean | undefined): Envio {
  if (llego) return { fin: 'aceptado', numero: '' };
  if (llego === false || envio.fin !== 'rechazado') return envio;
  return { fin: 'sin respuesta', pudoLlegar: true, motivo: envio.motivo };
}

/** A refusal that names the balance may come from a second request of the browser's own: the first one took it. */
const enDuda = (envio: Envio): boolean =>
  envio.fin === 'rechazado'
    ? envio.incierto || /saldo/i.test(envio.motivo)
    : envio.fin === 'sin respuesta' && envio.pudoLlegar;

/** Puts a document on disk as one that is under way. The result is its place there, or why it can't leave. */
async function anotarSalida<C extends string>(
  { guardados }: Canal<C>,
  { id, enviado, fila, cambiado, yaLlego }: Encargo<C>,
  ahora: string,
): Promise<{ id?: number } | Exclude<Fin, { fin: 'aceptado' }>> {
  try {
    // What the user found on the server is what left, not what he made of it since.
    if (id === undefined || (cambiado && enviado && !yaLlego))
      return { id: await guardados.guardar(fila ?? {}, { enviado: ahora }) };
    return (await guardados.tomar(id, enviado, ahora, fila)) ? { id } : { fin: 'ajeno' };
  } catch (error) {
    reportError(error);
    // A device without room for a new document can still send it. One that waits may have been sent by another page.
    if (id === undefined) return {};
    return { fin: 'sin respuesta', pudoLlegar: false, motivo: memoriaCerrada };
  }
}

/**
 * Sends a document, once, and moves it to the accepted ones when the server has numbered it. It stands on disk before
 * it leaves, with the note that the server may have it, until the answer says otherwise. It is never sent again from
 * here, and not at all when it no longer waits: another page may have sent it.
 */
export function enviarDocumento<C extends string>(canal: Canal<C>, encargo: Encargo<C>): Promise<EnvioHecho> {
  const { vigilancia } = encargo;
  if (!vigilancia) return enviarUno(canal, encargo);
  return enTurno(`${canal.guardados.archivo} ${vigilancia.de}`, () => enviarUno(canal, encargo));
}

/** Why nothing can leave now, so that nothing is noted either. */
async function impedimento<C extends string>(
  { reemplaza }: Canal<C>,
  { direccion, enviado, yaLlego }: Encargo<C>,
): Promise<Desenlace | undefined> {
  // Another window has ended the session. What is noted now would belong to no company, and nobody would find it again.
  if (!haySesion()) return { fin: 'respuesta', estado: 200, texto: sinSesion };
  // What left before is still what its user has to look for.
  const sigueEnDuda = reemplaza && enviado && !yaLlego && !(await hayPaso(direccion));
  return sigueEnDuda ? { fin: 'sin conexión', estado: 0, texto: '' } : undefined;
}

async function enviarUno<C extends string>(canal: Canal<C>, encargo: Encargo<C>): Promise<EnvioHecho> {
  const impide = await impedimento(canal, encargo);
  if (impide) {
    const { id, enviado } = encargo;
    return { fin: 'sin respuesta', pudoLlegar: false, solicitud: impide, id, enviado };
  }
  const llego = encargo.yaLlego || encargo.cola ? undefined : await encargo.vigilancia?.mirar();
  const desde = origen();
  const ahora = momento();
  encargo.alSalir?.(ahora);
  await borradoresAlDia();
  const salida = await anotarSalida(canal, encargo, ahora);
  if ('fin' in salida) return { ...salida, id: encargo.id, enviado: encargo.enviado };
  const { id } = salida;
  encargo.alAnotar?.(id);
  await borradoresAlDia();
  const { solicitud, enviado: salio, ...dicho } = await solicitar(canal, encargo, ahora, id);
  const envio = llego && enDuda(dicho) ? trasMirar(dicho, await llego()) : dicho;
  if (envio.fin === 'aceptado') await guardarCopia(canal, encargo, envio, desde, id);
  const pudoLlegar = envio.fin === 'sin respuesta' && envio.pudoLlegar;
  // A refusal says nothing of an earlier attempt, which may have arrived all the same: a queue forgets what it has done.
  const antes = id === encargo.id && !canal.reemplaza ? encargo.enviado : '';
  const enviado = pudoLlegar ? salio || momentoDe(ahora) : antes;
  const rechazo = envio.fin === 'rechazado' ? envio.motivo : '';
  if (envio.fin !== 'aceptado' && id !== undefined)
    await canal.guardados.anotar(id, { enviado, cola: '', rechazo }).catch(reportError);
  return { ...envio, solicitud, id, enviado };
}

/** The server has the document, so whatever goes wrong now must not look like a failed send. */
async function guardarCopia<C extends string>(
  { guardados }: Canal<C>,
  { copia }: Encargo<C>,
  { numero, cola }: Envio & { fin: 'aceptado' },
  desde: ReturnType<typeof origen>,
  id?: number,
): Promise<void> {
  try {
    await guardados.aceptar(await copia(numero), id, cola, desde);
  } catch (error) {
    reportError(error);
    // Some servers give words in its place.
    const conNumero = /\d/.test(numero) ? ` con el número ${numero}` : '';
    await alerta(
      `El servidor aceptó el documento${conNumero}, pero no se pudo guardar su copia en este dispositivo. No lo envíes otra vez.`,
    );
  }
}

const puedeExistir = 'Es posible que el servidor ya tenga el documento. Antes de enviarlo otra vez,';

/** The word that goes with the question to keep a document that may have arrived, or still be on its way. */
export const avisoPosible = (envio: EnvioHecho): string =>
  envio.fin === 'sin respuesta' && envio.pudoLlegar
    ? `\n\n${puedeExistir} hay que esperar un momento y buscarlo en el KIV3.`
    : '';

/** What the server said of a document in doubt. Nobody can tell from it whether it took it, but its user may know. */
export function palabrasDe(envio: EnvioHecho): string {
  if (envio.fin !== 'sin respuesta' || envio.motivo) return '';
  const [, dicho] = textosDe(envio.solicitud?.texto ?? '');
  // The place in a queue tells nobody anything.
  return /\p{L}{3}/u.test(dicho) ? dicho : '';
}

const esperando = (salio: string) =>
  `Esperando al servidor: todavía puede recibir el documento que se envió el ${salio}. En unos segundos podrás buscarlo en el KIV3.`;

/** Shows why its user waits, until he taps the button; false when there is nothing to wait for any more. */
export const esperarCon = async (texto: string, boton: string, hasta: AbortSignal): Promise<boolean> =>
  (await dialogo(
    html`${icono(LoaderCircle, 'girando')}
      <p>${texto}</p>
      <div class="botones"><button value="si">${boton}</button></div>`,
    'alerta con-icono',
    { mensaje: true, firme: true, hasta },
  )) === 'si';

/** Whether a window still waits for the answer to what left then. */
async function sigueEnCamino(salida: string): Promise<boolean> {
  if (enCamino.has(salida)) return true;
  const nombres = await navigator.locks?.query().catch(() => undefined);
  return nombres?.held?.some(({ name }) => name === salida) ?? false;
}

/** Looks whether the server has a document; nothing when it doesn't say. */
type Buscar = () => Promise<boolean | undefined>;

/**
 * Waits until the server can't be at a document any more that left without an answer: whoever looked for it earlier would
 * find nothing, and send a second one. True when it's there; nothing when the user went back.
 */
export async function esperarServidor(enviado: string, buscar?: Buscar): Promise<boolean | undefined> {
  // Nobody waits until a clock that was set back has caught up.
  const hasta = performance.now() + Math.min(limiteDe(enviado) - Date.now(), 2 * enMarcha);
  const falta = () => hasta - performance.now();
  const puedeLlegar = async () => falta() > 0 || (await sigueEnCamino(enviado));
  if (!(await puedeLlegar())) return false;
  const fin = new AbortController();
  let llego: boolean | undefined;
  const esperar = async () => {
    while (!llego && !fin.signal.aborted && (await puedeLlegar())) {
      await sleep(falta() > 0 ? Math.min(2000, falta()) : 2000);
      llego = await buscar?.();
    }
    fin.abort();
  };
  esperar();
  await esperarCon(esperando(momentoDe(enviado)), 'Volver', fin.signal);
  const esperado = fin.signal.aborted;
  fin.abort();
  return esperado ? llego === true : undefined;
}

/**
 * Asks before a document is sent. One that may have arrived is sent again only by a user who knows that, once it can't come
 * any more; he can also say that it is there. Where the app can look for it, `buscar` spares him that until then.
 */
export async function preguntarEnvio(
  pregunta: string,
  enviado: string,
  buscar?: Buscar,
): Promise<'enviar' | 'ya llegó' | undefined> {
  if (!enviado) return (await confirmar(pregunta, 'OK')) ? 'enviar' : undefined;
  const llego = await esperarServidor(enviado, buscar);
  if (llego !== false) return llego && 'ya llegó';
  const elegida = await hojaAcciones(
    `Este documento se envió el ${momentoDe(enviado)} y no llegó respuesta. ${puedeExistir} hay que buscarlo en el KIV3.\n\n${pregunta}`,
    ['Enviar otra vez', 'Ya está en el KIV3'],
  );
  if (elegida !== 1) return elegida === 0 ? 'enviar' : undefined;
  return (await loVio()) ? 'ya llegó' : undefined;
}

/** Tells the user why a document wasn't accepted, as far as anybody knows, and waits until he has read it. */
export async function explicarFallo(
  envio: EnvioHecho,
  { aviso = avisoPosible(envio), boton = 'Ok' } = {},
): Promise<void> {
  const { solicitud } = envio;
  if (envio.fin === 'aceptado') return;
  if (envio.fin === 'ajeno')
    await alerta('Este documento ya se envió o se eliminó. Míralo en las listas antes de repetirlo.');
  else if (envio.motivo) await alerta(envio.motivo + aviso, boton);
  else if (solicitud && (solicitud.fin !== 'respuesta' || solicitud.estado === 404)) {
    avisarFallo('', solicitud, aviso);
    await alertasLeidas();
  } else if (aviso || palabrasDe(envio)) await alerta((palabrasDe(envio) + aviso).trim());
}
