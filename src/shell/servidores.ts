import { esObjeto } from './filas.ts';
import { ajustesAparato, borrarSesion, haySesion, recordable, sesion, type ValoresSesion } from './sesion.ts';

/** A saved server. */
export interface Servidor {
  nombre_server: string;
  /** Its key in the list. */
  serial: string;
  /** The address that it was given. A session inside the company may use another one. */
  ip_kiv: string;
  /** The major version that it last answered with. */
  KIV_comp?: string;
  /** The device's push token, as it was with this server. */
  token?: string;
  /** What the last session left for the next one. */
  sesion: ValoresSesion;
}

/** Earlier versions kept the session's keys beside the address, its tokens among them. */
function leerServidor(entrada: unknown): Servidor[] {
  if (!esObjeto(entrada) || !entrada.serial) return [];
  const { nombre_server = '', serial, ip_kiv = '', KIV_comp, token } = entrada;
  const guardada = esObjeto(entrada.sesion) ? { impresora: entrada.impresora, ...entrada.sesion } : entrada;
  const opcional = (valor: unknown) => (valor === undefined ? undefined : String(valor));
  return [
    {
      nombre_server: String(nombre_server),
      serial: String(serial),
      ip_kiv: String(ip_kiv),
      KIV_comp: opcional(KIV_comp),
      token: opcional(token),
      sesion: recordable((clave) => guardada[clave]),
    },
  ];
}

/** The saved servers; nothing when the stored text is damaged. */
export function leerServidores(): Servidor[] | undefined {
  try {
    const lista: unknown = JSON.parse(sesion.leer('servidores') || '[]');
    return Array.isArray(lista) ? lista.flatMap(leerServidor) : undefined;
  } catch {
    return undefined;
  }
}

export const actualizar_servidores = (servidores: Servidor[]): boolean =>
  sesion.escribir('servidores', JSON.stringify(servidores));

/** Changes the record of a server. False when it isn't in the list any more, or the device has no room. */
export function cambiarServidor(serial: string, cambios: Partial<Servidor>): boolean {
  const servidores = leerServidores();
  const servidor = servidores?.find((uno) => uno.serial === serial);
  if (!servidores || !servidor) return false;
  Object.assign(servidor, cambios);
  return actualizar_servidores(servidores);
}

/** The record of the server that the session runs on, or that it ran on last. */
const servidorActual = (): Servidor | undefined =>
  leerServidores()?.find(({ serial }) => serial === sesion.leer('server'));

/**
 * The address that the session's server was given, by which all that is kept on the device knows it: the address stays the
 * same when a server is taken off the list and added again.
 */
export const direccionServidor = (): string => servidorActual()?.ip_kiv ?? sesion.leer('ip_kiv');

const deLaSesion = (): Partial<Servidor> => ({
  KIV_comp: sesion.leer('KIV_comp') || undefined,
  token: sesion.leer('token') || undefined,
  sesion: recordable((clave) => (sesion.tiene(clave) ? sesion.leer(clave) : undefined)),
});

/** Keeps the running session in its server's record, in place of the last one. */
export const guardarSesion = (): boolean => cambiarServidor(sesion.leer('server'), deLaSesion());

/** A session that nobody logged out of goes into its server's record before the login begins anew. */
export const guardarInterrumpida = (): boolean => haySesion() && guardarSesion();

/** Ends the session, and keeps in its server's record what the next one begins with. */
export function cerrarSesion(): void {
  // A second tap on the way out has nothing left to keep.
  if (!sesion.tiene('sesion_kiv')) return;
  sesion.escribir('recordarme', 'false');
  const cambios = deLaSesion();
  // First of all: it must end also when the record is gone or the device is full.
  borrarSesion();
  cambiarServidor(sesion.leer('server'), cambios);
}

/** Begins with what the last session on a server left. What belongs to the device stays as it is now. */
export function restaurarSesion({ serial, sesion: ultima, ...registro }: Servidor): void {
  borrarSesion(['token']);
  sesion.escribir('serial', serial);
  sesion.escribir('server', serial);
  const valores: ValoresSesion = { ...ultima, ...registro };
  for (const clave of ['token', ...ajustesAparato] as const) if (sesion.tiene(clave)) delete valores[clave];
  sesion.escribirTodo(valores);
}
