import { direccion, pedir } from '../platform/red.ts';
import { direccionServidor } from './servidores.ts';
import { sesion } from './sesion.ts';

/** Asks a server that may not be there at all. Nothing without a good answer. */
async function preguntar(base: string, servicio: string, valores = {}): Promise<string | undefined> {
  const lugar = direccion(base, `kivmovil/${servicio}`, valores);
  const { estado, texto } = await pedir(lugar, { limite: 6000 }).desenlace;
  return estado === 200 ? texto.trim() : undefined;
}

/** What a KIV3 server says of itself to anybody; nothing from any other device. */
export async function version(base: string): Promise<string | undefined> {
  const dicha = await preguntar(base, 'kiv_ver');
  return dicha?.startsWith('OK|') ? dicha : undefined;
}

/** The private address that the session's server tells, and no other one: it has to know the session. */
export async function direccionLocal(base: string): Promise<string | undefined> {
  const suya = await preguntar(base, 'Geg_IP_Local', { vSesion: sesion.leer('sesion_kiv') });
  return suya && /^https?:\/\//.test(suya) ? suya : undefined;
}

/** Where the server is reached from anywhere. */
export const direccionPublica = (): string => direccionServidor().replace(/\/+$/, '');

let saliendo: Promise<string | undefined> | undefined;

async function buscarFuera(): Promise<string | undefined> {
  const publica = direccionPublica();
  if (sesion.leer('red_local') !== 'true') return publica;
  if (!(await direccionLocal(publica))) return undefined;
  sesion.escribirTodo({ ip_kiv: publica, red_local: 'false' });
  return publica;
}

/** Leaves the company's network: the session goes on at the server's public address, if that knows it. */
export function salirDeRedLocal(): Promise<string | undefined> {
  saliendo ??= buscarFuera().finally(() => {
    saliendo = undefined;
  });
  return saliendo;
}
