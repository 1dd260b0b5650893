import { traerAparte } from './conexion.ts';
import { puente } from './puente.ts';

/** How a request ended: with an answer, or with the reason why none came. */
export type Desenlace =
  | { fin: 'respuesta'; estado: number; texto: string; archivo?: Blob }
  | { fin: 'sin conexión' | 'tiempo agotado' | 'detenida'; estado: 0; texto: ''; archivo?: undefined };

export interface Opciones {
  /** Milliseconds until the request is given up. Without them it may take as long as something moves. */
  limite?: number;
  /** Sent as POST when present. */
  cuerpo?: FormData | URLSearchParams | string | undefined;
  /** It changes something at the server: `una vez` when a second time would change more. */
  escribe?: 'una vez' | 'repetible';
  /** The answer is a file: it comes as `archivo`, and its text stays empty. */
  archivo?: boolean;
  /** Bytes received and their total, 0 while it is unknown. A compressed answer announces less than is received. */
  alAvanzar?: ((hechos: number, total: number) => void) | undefined;
}

/**
 * Whether a request can leave for its server. A device may take a company's network without internet for none, so one
 * that changes nothing goes ahead.
 */
export const hayPaso = async (lugar: string): Promise<boolean> => navigator.onLine || responde(lugar);

/** Whether a server answers, whatever it says. */
export async function responde(lugar: string): Promise<boolean> {
  try {
    const { origin } = new URL(lugar);
    const senal = AbortSignal.timeout(5000);
    const peticion: RequestInit = { method: 'HEAD', mode: 'no-cors', cache: 'no-store', signal: senal };
    await enviar(origin, peticion);
    return true;
  } catch {
    return false;
  }
}

export interface Peticion {
  desenlace: Promise<Desenlace>;
  detener(): void;
}

type Valor = string | number | undefined | null;

/** The address as the user means it: without blanks around it, and http unless it says otherwise. */
export function normalizar(escrita: string): string {
  // Phones begin words with a capital.
  const limpia = escrita.trim().replace(/https?:\/\//i, (protocolo) => protocolo.toLowerCase());
  return /https?:\/\//.test(limpia) ? limpia : `http://${limpia}`;
}

/**
 * Puts an address together and encodes it, once and only here: every character of a value reaches the server as
 * it was given. The order of the values is kept. Addresses carry session tokens, so they belong in no log.
 */
export function direccion(base: string, ruta: string, valores: Record<string, Valor> = {}): string {
  const consulta = Object.entries(valores).map(([clave, valor]) => `${clave}=${codificar(valor)}`);
  const raiz = `${base.replace(/\/+$/, '')}/${ruta}`;
  return consulta.length ? `${raiz}?${consulta.join('&')}` : raiz;
}

// Half of a character pair, left by a text cut in the middle, would make the encoder throw.
export const codificar = (valor: Valor) =>
  encodeURIComponent(String(valor ?? '').replace(/\p{Surrogate}/gu, '\ufffd'));

/**
 * Sends one request. It ends in exactly one outcome and never throws. What is asked for never stays in the browser's
 * cache, because its address holds the session, and a login's the password.
 */
export function pedir(lugar: string, opciones: Opciones = {}): Peticion {
  const reloj = vigilarTiempo(opciones.limite, tiempoDeSalida(lugar, opciones.cuerpo));
  const desenlace = traer(lugar, opciones, reloj);
  desenlace.finally(reloj.parar);
  return { desenlace, detener: () => reloj.cortar('detenida') };
}

const sinMovimiento = 60_000;

/** What a very weak connection carries in a millisecond. */
const bytesLentos = 4;

/** No browser tells how much of a request has left, unless it may ask the server for leave first. */
function tiempoDeSalida(lugar: string, cuerpo: Opciones['cuerpo']): number {
  const partes = cuerpo instanceof FormData ? [...cuerpo.values()] : [String(cuerpo ?? '')];
  const bytes = partes.reduce(
    (suma, una) => suma + (una instanceof Blob ? una.size : una.length),
    lugar.length,
  );
  return bytes / bytesLentos;
}

type Reloj = ReturnType<typeof vigilarTiempo>;

/** Cuts a request off at its limit, or, without one, when nothing has moved for a minute after it can have left. */
function vigilarTiempo(limite = 0, salida = 0) {
  const control = new AbortController();
  let motivo: 'sin conexión' | 'tiempo agotado' | 'detenida' = 'sin conexión';
  const cortar = (razon: typeof motivo) => {
    motivo = razon;
    control.abort();
  };
  const agotar = () => cortar('tiempo agotado');
  let plazo = setTimeout(agotar, limite || sinMovimiento + salida);
  return {
    senal: control.signal,
    cortar,
    avanza(): void {
      if (limite) return;
      clearTimeout(plazo);
      plazo = setTimeout(agotar, sinMovimiento);
    },
    parar: () => clearTimeout(plazo),
    /** The outcome of a request that ended without an answer. */
    fallo: (): Desenlace => ({ fin: motivo, estado: 0, texto: '' }),
  };
}

/** The device has the page's own files; no network leads there. */
const enLaRed = (lugar: string): boolean => new URL(lugar, document.baseURI).origin !== location.origin;

/** Sends it on the way that fits. `terminada` has to run when its answer has come whole. */
async function enviar(lugar: string, peticion: RequestInit, escribe?: Opciones['escribe']) {
  const terminada = () => {};
  if (puente?.traer && enLaRed(lugar)) {
    await puente.listo;
    // Blanks, quotes and letters stand in it as they were typed; a browser encodes them by itself.
    const { href } = new URL(lugar);
    return { respuesta: await puente.traer(href, peticion, escribe !== undefined), terminada };
  }
  if (escribe) return traerAparte(lugar, peticion, escribe === 'una vez');
  return { respuesta: await fetch(lugar, peticion), terminada };
}

async function traer(
  lugar: string,
  { cuerpo, archivo, escribe, alAvanzar }: Opciones,
  reloj: Reloj,
): Promise<Desenlace> {
  try {
    const peticion: RequestInit = {
      cache: 'no-store',
      signal: reloj.senal,
      ...(cuerpo !== undefined && { method: 'POST', body: cuerpo }),
    };
    const { respuesta, terminada } = await enviar(lugar, peticion, escribe);
    const anunciados = Number(respuesta.headers.get('Content-Length')) || 0;
    const partes: Uint8Array<ArrayBuffer>[] = [];
    let hechos = 0;
    const lector = respuesta.body?.getReader();
    for (let parte = await lector?.read(); parte && !parte.done; parte = await lector?.read()) {
      partes.push(parte.value);
      hechos += parte.value.length;
      reloj.avanza();
      alAvanzar?.(hechos, anunciados);
    }
    terminada();
    const tipo = respuesta.headers.get('Content-Type') ?? '';
    const { status: estado } = respuesta;
    if (archivo) return { fin: 'respuesta', estado, texto: '', archivo: new Blob(partes, { type: tipo }) };
    return { fin: 'respuesta', estado, texto: descifrar(partes, tipo) };
  } catch {
    // An address that can't be read, typed by the user for a server, ends like a server that isn't there.
    return reloj.fallo();
  }
}

/** Older servers write their texts in another alphabet than UTF-8, and say so. */
function alfabeto(tipo: string): TextDecoder {
  try {
    return new TextDecoder(/charset=["']?([\w-]+)/i.exec(tipo)?.[1]);
  } catch {
    return new TextDecoder();
  }
}

function descifrar(partes: Uint8Array[], tipo: string): string {
  const lector = alfabeto(tipo);
  // A letter may have been cut in two.
  return partes.map((parte) => lector.decode(parte, { stream: true })).join('') + lector.decode();
}
