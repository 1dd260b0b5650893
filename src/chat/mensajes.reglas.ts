import { restaFechas, tiempo } from '../shell/tiempo.ts';

export interface Mensaje {
  /** The server's own name for it. It begins with the codes of who sent it and who gets it. */
  ref: string;
  texto: string;
  /** Milliseconds since 1970. */
  momento: number;
}

const parte =
  (lugar: number) =>
  ({ ref }: Mensaje): string =>
    ref.split('_')[lugar] ?? '';

/** Codes of the users who sent a message and who gets it. */
export const emisor = parte(0);
export const receptor = parte(1);

/** When a message was sent, on the device's clock; `NaN` when the text doesn't say it. */
export function leerMomento(fec: string): number {
  const partes = /^(\d+)[/-](\d+)[/-](\d{4}) (\d+):(\d+)(?::(\d+))?$/.exec(fec.trim());
  if (!partes) return Number.NaN;
  const [dia = 0, mes = 0, ano = 0, hora = 0, minuto = 0, segundo = 0] = partes
    .slice(1)
    .map((n) => Number(n ?? 0));
  return new Date(ano, mes - 1, dia, hora, minuto, segundo).getTime();
}

/** Both lists as one, oldest first, each message once. Those of the same moment keep their order. */
export function unir(unos: Mensaje[], otros: Mensaje[]): Mensaje[] {
  const porReferencia = new Map<string, Mensaje>();
  for (const uno of [...unos, ...otros]) if (!porReferencia.has(uno.ref)) porReferencia.set(uno.ref, uno);
  return [...porReferencia.values()].sort((a, b) => a.momento - b.momento);
}

/**
 * What became of a text that the user sent. `esperando`: it hasn't left yet. `pendiente`: nor did it when its page was
 * left, and now it waits until he says so. `dudoso`: no answer came, so the server may have it or not. `enviado`: the
 * server took it, and hasn't shown it among the messages yet.
 */
export type Estado = 'esperando' | 'pendiente' | 'enviando' | 'enviado' | 'dudoso' | 'fallido';

export interface Saliente {
  clave: number;
  /** Code of the user that it's for. */
  para: number;
  texto: string;
  momento: number;
  estado: Estado;
  /** References of the user's messages that were there before it. None of them is this one. */
  antes: string[];
  /** Until then the server may still be at it. Missing where it's known what became of it. */
  hasta?: number | undefined;
}

/** Whether the user has to decide what becomes of it. */
export const estaDetenido = ({ estado }: Pick<Saliente, 'estado'>): boolean =>
  ['pendiente', 'dudoso', 'fallido'].includes(estado);

/**
 * The texts that still have to be shown beside the server's own messages. Each of the user's messages (`propios`, oldest
 * first) stands for one of them that was written before it. A server may change a text that it took; one that it took
 * and doesn't show may not have arrived.
 */
export function sinMostrar(salientes: Saliente[], propios: Mensaje[]): Saliente[] {
  let quedan = salientes;
  const sobran: Mensaje[] = [];
  const tomar = (mensaje: Mensaje, cual: (uno: Saliente) => boolean): boolean => {
    const hallado = quedan.find((uno) => !uno.antes.includes(mensaje.ref) && cual(uno));
    if (!hallado) return false;
    // No other text can be this message any more.
    quedan = quedan
      .filter((uno) => uno !== hallado)
      .map((uno) => ({ ...uno, antes: [...uno.antes, mensaje.ref] }));
    return true;
  };
  for (const mensaje of propios) {
    const igual = (estado: Estado) => (uno: Saliente) =>
      uno.estado === estado && uno.texto === mensaje.texto.trim();
    if (!(['enviado', 'enviando', 'dudoso'] as const).some((estado) => tomar(mensaje, igual(estado))))
      sobran.push(mensaje);
  }
  for (const mensaje of sobran) tomar(mensaje, ({ estado }) => estado === 'enviado');
  return quedan;
}

/** A message as it's drawn, whoever sent it. */
export interface Globo {
  propio: boolean;
  texto: string;
  momento: number;
  saliente?: Saliente;
}

/** What the line between two days says. */
export function nombreDia(momento: number, hoy = new Date()): string {
  const cuando = new Date(momento);
  const dias = restaFechas(tiempo.fecha(cuando), tiempo.fecha(hoy));
  return ['Hoy', 'Ayer'][dias] ?? tiempo.larga(cuando);
}

/** How a message stands below the one before it: under a day of its own, or close to the sender's last one. */
export function enlazar(globo: Globo, anterior?: Globo): { dia: string; apegado: boolean } {
  const mismoDia =
    anterior && tiempo.fecha(new Date(anterior.momento)) === tiempo.fecha(new Date(globo.momento));
  return {
    dia: mismoDia ? '' : nombreDia(globo.momento),
    apegado: mismoDia === true && anterior?.propio === globo.propio,
  };
}
