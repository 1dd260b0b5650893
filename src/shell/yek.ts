import { direccion, pedir } from '../platform/red.ts';
import { sesionPerdida } from './caducidad.ts';
import { alerta } from './dialogs/dialogos.ts';
import { type Columnas, enOrden, esNegativa, type Fila, filasDe, seleccion } from './filas.ts';
import { avisarFallo, type OpcionesDatos, pedirDatos, type Valores } from './peticiones.ts';
import type { Sentencia } from './sentencia.ts';
import { sesion } from './sesion.ts';

/** The login connects up to two second servers; the first holds CRM and projects, the second the support tickets. */
export type Ranura = 1 | 2;

/** Each group of its services calls the session otherwise. */
type ClaveSesion = 'vSesion' | 'v_sesion' | 'ss';

/** The KIV3 server is its own second server: its tables have other names, and its company and branch decide. */
export const modoInterno = (): boolean =>
  sesion.leer('YEK_interno') === 'true' && Number(sesion.leer('KIV_comp')) >= 19;

const base = (ranura: Ranura) => sesion.leer(`ip_yek${ranura}`);
const token = (ranura: Ranura) => sesion.leer(`sesion_yek${ranura}`);

/** Address of one of its services. It holds the session, so it belongs in no log. */
export const servicioYek = (
  ranura: Ranura,
  ruta: string,
  valores: Valores = {},
  clave: ClaveSesion = 'v_sesion',
): string => direccion(base(ranura), ruta, { [clave]: token(ranura), ...valores });

/** Asks a service for rows. Nothing after the user has been told why there are none. */
export const leerServicioYek = <C extends Columnas>(
  lugar: string,
  columnas: C,
  opciones?: OpcionesDatos,
): Promise<Fila<C>[] | undefined> => pedirDatos(lugar, (texto) => filasDe(texto, columnas), opciones);

/** The same for a service that takes its values, and the session, from a form. */
export const leerFormularioYek = <C extends Columnas>(
  ranura: Ranura,
  ruta: string,
  valores: Record<string, string>,
  columnas: C,
): Promise<Fila<C>[] | undefined> =>
  leerServicioYek(direccion(base(ranura), ruta), columnas, {
    cuerpo: new URLSearchParams({ v_sesion: token(ranura), ...valores }),
  });

const lugarSentencia = (ranura: Ranura, { sql }: Sentencia) =>
  servicioYek(ranura, 'wsql/', { vSQL: sql }, 'vSesion');

/** Reads columns of its tables. `resto` is the statement from FROM on. */
export const leerTablaYek = <C extends Columnas>(
  ranura: Ranura,
  columnas: C,
  resto: Sentencia,
  opciones?: OpcionesDatos,
): Promise<Fila<C>[] | undefined> =>
  pedirDatos(
    lugarSentencia(ranura, seleccion(columnas, resto)),
    (texto) => filasDe(texto, enOrden(columnas), { conCierre: true }),
    opciones,
  );

/** A form for a service that takes its session from there, and that service's address. */
export function formularioYek(
  ranura: Ranura,
  ruta: string,
  valores: Record<string, string | Blob>,
): { lugar: string; formulario: FormData } {
  const formulario = new FormData();
  for (const [nombre, valor] of Object.entries({ v_sesion: token(ranura), ...valores }))
    formulario.append(nombre, valor);
  return { lugar: direccion(base(ranura), ruta), formulario };
}

/** Without an answer nobody knows whether the server did it; see `guardarUnaVez`. */
const consejo = '\nPuede que el cambio ya esté guardado. Guárdalo otra vez: no se repetirá.';

/**
 * Sends a change to an address, or posts it as a form. This server doesn't say "OK": true means that it answered, and
 * neither with an error nor with a page. Otherwise the user has been told.
 */
async function enviarYek(lugar: string, cuerpo?: Record<string, string>): Promise<boolean> {
  const formulario = cuerpo && new URLSearchParams(cuerpo);
  const desenlace = await pedir(lugar, { cuerpo: formulario, limite: 15_000 }).desenlace;
  const { fin, estado, texto } = desenlace;
  if (fin !== 'respuesta' || estado === 404) {
    avisarFallo(lugar, desenlace, consejo);
    return false;
  }
  if (sesionPerdida(texto)) return false;
  const hecho = estado >= 200 && estado < 300 && !esNegativa(texto);
  if (!hecho) alerta('El servidor no guardó el cambio. Inténtalo de nuevo en un momento.');
  return hecho;
}

const palabras = (texto: string) => texto.trim().replace(/\s+/g, ' ');

/** Whether two texts say the same: a server may write line breaks in its own way. */
export const dicenIgual = (uno: string, otro: string): boolean => palabras(uno) === palabras(otro);

/**
 * Sends something new. When it left before without a clear answer, the server may have it: then that is asked first, so
 * that there is never a second one.
 */
export async function guardarUnaVez(
  salio: boolean,
  yaEsta: () => Promise<boolean | undefined>,
  enviar: () => Promise<boolean>,
): Promise<boolean> {
  const esta = salio && (await yaEsta());
  return esta === undefined ? false : esta || enviar();
}

/** Posts a change to one of its services that take the session from a form. */
export const publicarYek = (
  ranura: Ranura,
  ruta: string,
  valores: Record<string, string>,
): Promise<boolean> => enviarYek(direccion(base(ranura), ruta), { v_sesion: token(ranura), ...valores });

/** Changes its data by a statement. */
export const modificarYek = (ranura: Ranura, cambio: Sentencia): Promise<boolean> =>
  enviarYek(lugarSentencia(ranura, cambio));
