/** How a request ended: with an answer, or with the reason why none came. */
export type Desenlace =
  | { fin: 'respuesta'; estado: number; texto: string; archivo?: Blob }
  | { fin: 'sin conexión' | 'tiempo agotado' | 'detenida'; estado: 0; texto: '' };

export interface Opciones {
  /** Milliseconds until the request is given up; none waits for ever. */
  limite?: number;
  /** Sent as POST when present. */
  cuerpo?: FormData | URLSearchParams | string;
  /** The answer is a file: it comes as `archivo`, and its text stays empty. */
  archivo?: boolean;
  /**
   * Bytes received (or sent, for a POST) and their total, 0 while it is unknown. `viaja` is the length that the
   * answer announces, which for a compressed one is less than what is received.
   */
  alAvanzar?(hechos: number, total: number, viaja: number): void;
}

/** False when the device itself knows that nothing can leave it. */
export const hayRed = (): boolean => navigator.onLine;

export interface Peticion {
  desenlace: Promise<Desenlace>;
  detener(): void;
}

type Valor = string | number | undefined | null;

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

/** Sends one request. It ends in exactly one outcome and never throws. */
export function pedir(lugar: string, { limite = 0, cuerpo, archivo, alAvanzar }: Opciones = {}): Peticion {
  const solicitud = new XMLHttpRequest();
  const desenlace = new Promise<Desenlace>((terminar) => {
    const sinRespuesta = (fin: 'sin conexión' | 'tiempo agotado' | 'detenida') => () =>
      terminar({ fin, estado: 0, texto: '' });
    solicitud.onload = () => {
      const { status: estado } = solicitud;
      if (archivo) terminar({ fin: 'respuesta', estado, texto: '', archivo: solicitud.response });
      else terminar({ fin: 'respuesta', estado, texto: solicitud.responseText });
    };
    solicitud.onerror = sinRespuesta('sin conexión');
    solicitud.ontimeout = sinRespuesta('tiempo agotado');
    solicitud.onabort = sinRespuesta('detenida');
    if (alAvanzar) {
      const avance = cuerpo === undefined ? solicitud : solicitud.upload;
      avance.onprogress = ({ loaded, lengthComputable, total }) =>
        alAvanzar(
          loaded,
          lengthComputable ? total : 0,
          Number(solicitud.getResponseHeader('Content-Length')) || 0,
        );
    }
    try {
      solicitud.open(cuerpo === undefined ? 'GET' : 'POST', lugar);
      solicitud.timeout = limite;
      if (archivo) solicitud.responseType = 'blob';
      solicitud.send(cuerpo);
    } catch {
      // An address that can't be read, typed by the user for a server, ends like a server that isn't there.
      sinRespuesta('sin conexión')();
    }
  });
  return { desenlace, detener: () => solicitud.abort() };
}
