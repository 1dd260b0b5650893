import { borrador } from '../shell/borrador.ts';
import { cht_esc } from './mensajes.datos.ts';
import { type Estado, estaDetenido, type Saliente, sinMostrar } from './mensajes.reglas.ts';

const guardados = borrador<Saliente[]>('mensajes');

/**
 * What the user sent and the server doesn't show yet, in every conversation. It outlives the page, so that no text is
 * lost with it.
 */
let salientes: Saliente[] = [];
let redibujar = (): void => {};

/** Names what shows them again after a change. */
export function alCambiar(operacion: () => void): void {
  redibujar = operacion;
}

function cambiar(nuevos: Saliente[]): void {
  salientes = nuevos;
  redibujar();
  guardados.guardar(salientes);
}

export const salientesPara = (usuario: number): Saliente[] =>
  salientes.filter(({ para }) => para === usuario);

/** The users for whom a text stands that may not have arrived, until this one decides what becomes of it. */
export const sinEntregar = (): Set<number> => new Set(salientes.filter(estaDetenido).map(({ para }) => para));

/** Brings back what an earlier page left. Nobody heard what became of a text that was on its way. */
export async function recuperar(): Promise<void> {
  const anteriores = await guardados.tomar();
  if (!anteriores?.length) return;
  const sabidos = anteriores.map(
    (uno): Saliente => (uno.estado === 'enviando' ? { ...uno, estado: 'dudoso' } : uno),
  );
  cambiar([...sabidos, ...salientes]);
}

/** Texts leave one after the other, so that they arrive in the order in which they were written. */
let turno: Promise<unknown> = Promise.resolve();

/** Sends a text, and says what became of it. */
export async function enviar(para: number, texto: string): Promise<Estado> {
  const momento = Date.now();
  const clave = Math.max(momento, ...salientes.map((uno) => uno.clave + 1));
  cambiar([...salientes, { clave, para, texto, momento, estado: 'enviando' }]);
  const envio: Promise<Estado> = turno.then(() => cht_esc(para, texto));
  turno = envio;
  const estado = await envio;
  cambiar(salientes.map((uno) => (uno.clave === clave ? { ...uno, estado } : uno)));
  return estado;
}

export const quitar = (clave: number): void => cambiar(salientes.filter((uno) => uno.clave !== clave));

/** The server has shown a conversation: what stands there now needs no place of its own any more. */
export function yaMostrados(usuario: number, nuevos: string[], tomados: Saliente[]): void {
  const suyos = salientesPara(usuario);
  const quedan = sinMostrar(suyos, nuevos, tomados);
  if (quedan.length === suyos.length) return;
  cambiar(salientes.filter((uno) => !suyos.includes(uno) || quedan.includes(uno)));
}
