import { type Desenlace, direccion, type Opciones } from '../platform/red.ts';
import { sesionPerdida } from './caducidad.ts';
import { alertaComun } from './dialogs/dialogos.ts';
import { sinConexion, sinServicio } from './escritura.reglas.ts';
import { type Columnas, enOrden, type Fila as FilaDe, filasDe, seleccion } from './filas.ts';
import type { Sentencia } from './sentencia.ts';
import { sesion } from './sesion.ts';
import { pedirConSesion } from './solicitud.ts';

export type Valores = Parameters<typeof direccion>[2];

/** Address of a named service of the KIV3 server, with the running session. */
export const servicioKiv = (nombre: string, valores: Valores = {}): string =>
  direccion(sesion.leer('ip_kiv'), `kivmovil/${nombre}`, { vSesion: sesion.leer('sesion_kiv'), ...valores });

/** Address that runs a statement on the KIV3 server. */
export const sentenciaKiv = ({ sql }: Sentencia): string => servicioKiv('', { vSQL: sql });

const sinTiempo =
  'Error en la comunicación con el Servidor de KIV3 ERP, o verifique la conexión de internet.';

/** Failed thumbnail requests since the last other failure: a list without a signal gives one alert, not fifty. */
let get_acum = 0;

/** Tells the user that no answer came, with a piece of advice, or that the server lacks the service. */
export function avisarFallo(lugar: string, solicitud: Desenlace, consejo = ''): void {
  if (solicitud.estado === 404) {
    alertaComun(sinServicio);
    return;
  }
  if (solicitud.fin === 'tiempo agotado') alertaComun(sinTiempo + consejo);
  if (solicitud.fin === 'sin conexión') {
    get_acum++;
    const deMiniatura = lugar.includes('kivmovil/miniaturas');
    if (!deMiniatura) get_acum = 0;
    if (!deMiniatura || get_acum === 6) alertaComun(sinConexion + consejo);
  }
}

const sinRespuestaUtil = 'El servidor no pudo responder a esta consulta. Inténtalo de nuevo en un momento.';

/** Why a request failed or can't be read, for the loads that report it plainly; nothing for a service the server doesn't have. */
export function textoFallo({ fin, estado }: Desenlace): string | undefined {
  if (fin === 'sin conexión') return 'No hay conexión con el servidor.';
  if (fin === 'tiempo agotado') return 'El servidor no respondió a tiempo.';
  if (fin === 'detenida') return 'La consulta se detuvo.';
  return estado === 404 ? undefined : sinRespuestaUtil;
}

export interface OpcionesDatos {
  /** Said to a user who got no answer. */
  consejo?: string;
  limite?: number;
  /** The caller says himself that there is no answer. */
  callada?: boolean;
  /** Finds the words of a server that refuses with the status of a failure. */
  enPalabras?: (texto: string) => string | undefined;
  /** The values of a service that takes them from a form. */
  cuerpo?: URLSearchParams;
  /** Asking makes the server do something else too, such as mailing what it answers of. */
  escribe?: Opciones['escribe'];
}

/** For a whole list or record, which takes its time: it may come for as long as something moves. */
export const sinLimite = { limite: 0 };

/**
 * Asks for data that `leer` finds in the answer's text. The result is that, or nothing after the user has been
 * told why there is none.
 */
export async function pedirDatos<T>(
  lugar: string,
  leer: (texto: string) => T | undefined,
  { consejo = '', limite = 15_000, callada = false, enPalabras, cuerpo, escribe }: OpcionesDatos = {},
): Promise<T | undefined> {
  const solicitud = await pedirConSesion(lugar, { limite, cuerpo, escribe }).desenlace;
  if (solicitud.fin !== 'respuesta' || solicitud.estado === 404) {
    if (solicitud.fin !== 'detenida' && !callada) avisarFallo(lugar, solicitud, consejo);
    return undefined;
  }
  if (sesionPerdida(solicitud.texto)) return undefined;
  const datos = solicitud.estado === 200 ? leer(solicitud.texto) : undefined;
  if (datos === undefined && !callada) alertaComun(enPalabras?.(solicitud.texto) ?? sinRespuestaUtil);
  return datos;
}

/**
 * Asks for a whole list, which takes its time. Servers without the service are asked in the old way. The result is
 * nothing after the user has been told why, with a piece of advice when no answer came. `leer` finds the rows in the
 * answer's text.
 */
export async function pedirListado<F>(
  lugar: string,
  antiguo: () => Promise<F[] | undefined>,
  consejo: string,
  leer: (texto: string) => F[] | undefined | Promise<F[] | undefined>,
): Promise<F[] | undefined> {
  const solicitud = await pedirConSesion(lugar, { limite: 90_000 }).desenlace;
  const { fin, estado, texto } = solicitud;
  if (estado === 404) return antiguo();
  if (sesionPerdida(texto)) return undefined;
  const filas = estado === 200 ? await leer(texto) : undefined;
  if (filas) return filas;
  alertaComun(`${textoFallo(solicitud)}${fin === 'respuesta' ? '' : consejo}`);
  return undefined;
}

/** Asks a service of the KIV3 server for rows. Nothing after the user has been told why there are none. */
export const leerServicio = <C extends Columnas>(
  nombre: string,
  valores: Valores,
  columnas: C,
  opciones?: OpcionesDatos,
): Promise<FilaDe<C>[] | undefined> =>
  pedirDatos(servicioKiv(nombre, valores), (texto) => filasDe(texto, columnas), opciones);

/** Reads columns of the KIV3 server's tables. `resto` is the statement from FROM on. */
export const leerTabla = <C extends Columnas>(
  columnas: C,
  resto: Sentencia,
  opciones?: OpcionesDatos,
): Promise<FilaDe<C>[] | undefined> =>
  pedirDatos(
    sentenciaKiv(seleccion(columnas, resto)),
    (texto) => filasDe(texto, enOrden(columnas)),
    opciones,
  );
