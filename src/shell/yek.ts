import { direccion } from '../platform/red.ts';
import type { Tablas } from './cambios.ts';
import { type Lector, sinPalabras } from './escritura.reglas.ts';
import type { Escritura } from './escritura.ts';
import { type Columnas, enOrden, esNegativa, type Fila, filasDe, seleccion } from './filas.ts';
import { type OpcionesDatos, pedirDatos, type Valores } from './peticiones.ts';
import type { Sentencia } from './sentencia.ts';
import { sesion } from './sesion.ts';

/** The login connects up to two second servers; the first holds CRM and projects, the second the support tickets. */
type Ranura = 1 | 2;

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

/** The same for a service that takes its values, and the session, from a form. Such a portal may take its time. */
export const leerFormularioYek = <C extends Columnas>(
  ranura: Ranura,
  ruta: string,
  valores: Record<string, string>,
  columnas: C,
): Promise<Fila<C>[] | undefined> =>
  leerServicioYek(direccion(base(ranura), ruta), columnas, {
    cuerpo: new URLSearchParams({ v_sesion: token(ranura), ...valores }),
    limite: 90_000,
  });

const lugarSentencia = (ranura: Ranura, { sql }: Sentencia) =>
  servicioYek(ranura, 'wsql/', { vSQL: sql }, 'vSesion');

/** Reads columns of its tables. `resto` is the statement from FROM on. `distintas`: rows that are alike come once. */
export const leerTablaYek = <C extends Columnas>(
  ranura: Ranura,
  columnas: C,
  resto: Sentencia,
  { distintas, ...opciones }: OpcionesDatos & { distintas?: boolean } = {},
): Promise<Fila<C>[] | undefined> =>
  pedirDatos(
    lugarSentencia(ranura, seleccion(columnas, resto, distintas)),
    (texto) => filasDe(texto, enOrden(columnas), { conCierre: true }),
    opciones,
  );

/** What can be read and changed by statements there. */
export const tablasDe = (ranura: Ranura): Tablas => ({
  lugar: (sentencia) => lugarSentencia(ranura, sentencia),
  leer: leerYek,
  filas: (columnas, resto, opciones) => leerTablaYek(ranura, columnas, resto, opciones),
});

/** Not all of its services say "OK": what is neither a refusal, nor a page, nor empty says that it was done. */
export const leerYek: Lector = (respuesta) => {
  if (/^\s*(<|\[\s*\]\s*$|\{\s*\}\s*$|$)/.test(respuesta)) return undefined;
  // What it says then is for programmers.
  return !esNegativa(respuesta) || sinPalabras;
};

/** A change for one of its services that take the session from a form. */
export const envioYek = <M>(
  ranura: Ranura,
  ruta: string,
  valores: Record<string, string>,
  resto: Omit<Escritura<M>, 'lugar' | 'cuerpo' | 'leer' | 'contenido'>,
): Escritura<M> => ({
  ...resto,
  lugar: direccion(base(ranura), ruta),
  cuerpo: new URLSearchParams({ v_sesion: token(ranura), ...valores }),
  leer: leerYek,
  contenido: JSON.stringify(valores),
});

/** A form with files for one of its services that take the session from there. */
export function formularioYek(
  ranura: Ranura,
  ruta: string,
  valores: Record<string, string | Blob>,
): Pick<Escritura, 'lugar' | 'cuerpo' | 'leer'> {
  const cuerpo = new FormData();
  for (const [nombre, valor] of Object.entries({ v_sesion: token(ranura), ...valores }))
    cuerpo.append(nombre, valor);
  return { lugar: direccion(base(ranura), ruta), cuerpo, leer: leerYek };
}
