import { borradoresAlDia, porVentana } from '../shell/borrador.ts';
import { enMarcha } from '../shell/escritura.reglas.ts';
import { sesion } from '../shell/sesion.ts';
import { cht_esc } from './mensajes.datos.ts';
import { type Estado, estaDetenido, type Mensaje, type Saliente, sinMostrar } from './mensajes.reglas.ts';

/** What got no answer may still arrive so much later. */
const plazo = 2 * enMarcha;

/**
 * What the user sent and the server doesn't show yet, in every conversation. It outlives the page, so that no text is
 * lost with it.
 */
let salientes: Saliente[] = [];
let redibujar = (): void => {};

const enDisco = porVentana('mensajes', () => salientes);

/** Names what shows them again after a change. */
export function alCambiar(operacion: () => void): void {
  redibujar = operacion;
}

const porEnviar = ({ estado }: Saliente): boolean => estado === 'esperando' || estado === 'enviando';

function cambiar(nuevos: Saliente[]): void {
  const faltaba = salientes.some(porEnviar);
  salientes = nuevos;
  redibujar();
  enDisco.anotar();
  // Other pages ask about them, should this one end now. Only a change is noted: another window may have some too.
  const falta = salientes.some(porEnviar);
  if (falta !== faltaba) sesion.escribir('msj_por_enviar', falta ? 'true' : '');
}

export const salientesPara = (usuario: number): Saliente[] =>
  salientes.filter(({ para }) => para === usuario);

/** The users for whom a text stands that may not have arrived, until this one decides what becomes of it. */
export const sinEntregar = (): Set<number> => new Set(salientes.filter(estaDetenido).map(({ para }) => para));

/**
 * Brings back what an earlier page left. Nobody heard what became of what was on its way; the rest waits. The result are
 * those that this page is the first to find so.
 */
export async function recuperar(): Promise<Saliente[]> {
  const anteriores = await enDisco.retomar();
  const sabidos = anteriores.map(
    (uno): Saliente => ({
      ...uno,
      antes: uno.antes ?? [],
      ...(uno.estado === 'esperando' && { estado: 'pendiente' }),
      ...(uno.estado === 'enviando' && { estado: 'dudoso', hasta: Date.now() + plazo }),
    }),
  );
  cambiar([...sabidos, ...salientes].sort((a, b) => a.clave - b.clave));
  return sabidos.filter((_, n) => porEnviar(anteriores[n] as Saliente));
}

/** Texts leave one after the other, so that they arrive in the order in which they were written. */
let turno: Promise<unknown> = Promise.resolve();

function poner(clave: number, estado: Estado, cambios: Partial<Saliente> = {}): void {
  const hasta = estado === 'dudoso' ? Date.now() + plazo : undefined;
  cambiar(salientes.map((uno) => (uno.clave === clave ? { ...uno, ...cambios, estado, hasta } : uno)));
}

/** A text on its way, and what will have become of it. */
export interface Envio {
  clave: number;
  fin: Promise<Estado>;
}

/** Sends a text that waits, when its turn has come. */
function llevar(clave: number, anteriores: () => Promise<string[]>): Envio {
  const fin = turno.then(async (): Promise<Estado> => {
    const antes = await anteriores();
    const uno = salientes.find((otro) => otro.clave === clave);
    if (!uno) return 'enviado';
    poner(clave, 'enviando', { antes });
    // Should the app end now, nobody may take it for one that never left.
    await borradoresAlDia();
    const estado = await cht_esc(uno.para, uno.texto);
    poner(clave, estado);
    return estado;
  });
  turno = fin;
  return { clave, fin };
}

/** Settles when every text has left. */
export async function todoEnviado(): Promise<void> {
  while (salientes.some(porEnviar)) await turno;
}

/** Sends a text. `anteriores` are the references of the user's messages that are there when it leaves. */
export function enviar(para: number, texto: string, anteriores: () => Promise<string[]>): Envio {
  const momento = Date.now();
  const clave = Math.max(momento, ...salientes.map((uno) => uno.clave + 1));
  cambiar([...salientes, { clave, para, texto, momento, estado: 'esperando', antes: [] }]);
  return llevar(clave, anteriores);
}

/** Whether a text may still arrive by itself. */
export const enCamino = (clave: number): boolean =>
  salientes.some((uno) => uno.clave === clave && Date.now() < (uno.hasta ?? 0));

/** Sends a text that waits or didn't arrive. */
export const repetir = (clave: number, anteriores: () => Promise<string[]>): Envio => {
  poner(clave, 'esperando');
  return llevar(clave, anteriores);
};

export const quitar = (clave: number): void => cambiar(salientes.filter((uno) => uno.clave !== clave));

/** The server has shown a conversation: what stands there needs no place of its own any more. */
export function yaMostrados(usuario: number, propios: Mensaje[], preguntados: number[]): void {
  const suyos = salientesPara(usuario);
  const quedan = sinMostrar(suyos, propios).map(
    // It was taken before the server was asked, and isn't there yet.
    (uno): Saliente =>
      uno.estado === 'enviado' && preguntados.includes(uno.clave)
        ? { ...uno, estado: 'dudoso', hasta: Date.now() + plazo }
        : uno,
  );
  if (JSON.stringify(quedan) !== JSON.stringify(suyos))
    cambiar(
      [...salientes.filter(({ para }) => para !== usuario), ...quedan].sort((a, b) => a.clave - b.clave),
    );
}
