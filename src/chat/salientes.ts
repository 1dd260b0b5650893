import { borrador } from '../shell/borrador.ts';
import { sesion } from '../shell/sesion.ts';
import { cht_esc } from './mensajes.datos.ts';
import { type Estado, estaDetenido, type Mensaje, type Saliente, sinMostrar } from './mensajes.reglas.ts';

/** A server may do so much later what nobody waits for any more. */
const enMarcha = 40_000;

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

const porEnviar = ({ estado }: Saliente): boolean => estado === 'esperando' || estado === 'enviando';

function cambiar(nuevos: Saliente[]): void {
  salientes = nuevos;
  redibujar();
  guardados.guardar(salientes);
  // Other pages ask about them, should the device end the app now.
  sesion.escribir('msj_por_enviar', salientes.some(porEnviar) ? 'true' : '');
}

export const salientesPara = (usuario: number): Saliente[] =>
  salientes.filter(({ para }) => para === usuario);

/** The users for whom a text stands that may not have arrived, until this one decides what becomes of it. */
export const sinEntregar = (): Set<number> => new Set(salientes.filter(estaDetenido).map(({ para }) => para));

/** Brings back what an earlier page left. What hadn't left yet goes out now; nobody heard what became of the rest. */
export async function recuperar(): Promise<void> {
  const anteriores = (await guardados.tomar()) ?? [];
  const sabidos = anteriores.map(
    (uno): Saliente => ({
      ...uno,
      tras: uno.tras ?? -1,
      ...(uno.estado === 'enviando' && { estado: 'dudoso', hasta: Date.now() + enMarcha }),
    }),
  );
  cambiar([...sabidos, ...salientes]);
  for (const { clave, estado } of sabidos) if (estado === 'esperando') llevar(clave);
}

/** Texts leave one after the other, so that they arrive in the order in which they were written. */
let turno: Promise<unknown> = Promise.resolve();

function poner(clave: number, estado: Estado, cambios: Partial<Saliente> = {}): void {
  const hasta = estado === 'dudoso' ? Date.now() + enMarcha : undefined;
  cambiar(salientes.map((uno) => (uno.clave === clave ? { ...uno, ...cambios, estado, hasta } : uno)));
}

/** A text on its way, and what will have become of it. */
export interface Envio {
  clave: number;
  fin: Promise<Estado>;
}

/** Sends a text that waits, when its turn has come. `ultimo` finds the last message that is there before it. */
function llevar(clave: number, ultimo?: () => Promise<number>): Envio {
  const fin = turno.then(async (): Promise<Estado> => {
    const tras = await ultimo?.();
    const uno = salientes.find((otro) => otro.clave === clave);
    if (!uno) return 'enviado';
    poner(clave, 'enviando', tras === undefined ? {} : { tras });
    const estado = await cht_esc(uno.para, uno.texto);
    poner(clave, estado);
    return estado;
  });
  turno = fin;
  return { clave, fin };
}

/** Waits until every text has left: the page takes them along otherwise. */
export const todoEnviado = async (): Promise<boolean> => {
  while (salientes.some(porEnviar)) await turno;
  return true;
};

/** Sends a text. `ultimo` finds the last message that is there when it leaves. */
export function enviar(para: number, texto: string, ultimo: () => Promise<number>): Envio {
  const momento = Date.now();
  const clave = Math.max(momento, ...salientes.map((uno) => uno.clave + 1));
  cambiar([...salientes, { clave, para, texto, momento, estado: 'esperando', tras: -1 }]);
  return llevar(clave, ultimo);
}

/** Whether a text may still arrive by itself. */
export const enCamino = (clave: number): boolean =>
  salientes.some((uno) => uno.clave === clave && Date.now() < (uno.hasta ?? 0));

/** Sends a text again that didn't arrive. */
export const repetir = (clave: number): Envio => {
  poner(clave, 'esperando');
  return llevar(clave);
};

export const quitar = (clave: number): void => cambiar(salientes.filter((uno) => uno.clave !== clave));

/** The server has shown a conversation: what stands there needs no place of its own any more. */
export function yaMostrados(usuario: number, propios: Mensaje[], preguntados: number[]): void {
  const suyos = salientesPara(usuario);
  const quedan = sinMostrar(suyos, propios).map(
    // It was taken before the server was asked, and isn't there.
    (uno): Saliente =>
      uno.estado === 'enviado' && preguntados.includes(uno.clave) ? { ...uno, estado: 'dudoso' } : uno,
  );
  if (JSON.stringify(quedan) !== JSON.stringify(suyos))
    cambiar(
      [...salientes.filter((uno) => !suyos.includes(uno)), ...quedan].sort((a, b) => a.clave - b.clave),
    );
}
