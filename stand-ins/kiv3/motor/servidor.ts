import { randomUUID } from 'node:crypto';
import type { BindableValue } from '@sqlite.org/sqlite-wasm';
import type { Base, Registro } from './base.ts';
import { escuchar, filaDeError, type Peticion, type Respuesta, type Servidor } from './http.ts';

export interface Sesion {
  usuario: number;
  /** Company and branch, chosen after the login. */
  empresa: string;
  sucursal: string;
}

export interface Llamada {
  /** A value of the query, "" when it's missing. */
  valor(nombre: string): string;
  peticion: Peticion;
  base: Base;
  /** The server's own base address. */
  direccion: string;
  /** Starts a session and gives its token. */
  abrirSesion(sesion: Sesion): string;
}

export type Servicio = (llamada: Llamada & { sesion: Sesion }) => Respuesta | Promise<Respuesta>;

/**
 * The services of one area, by their path. Those of `abiertos` ask for no session; one that stands in both answers
 * a session more exactly.
 */
export interface Area {
  abiertos?: Record<string, (llamada: Llamada) => Respuesta | Promise<Respuesta>>;
  servicios?: Record<string, Servicio>;
  /** Functions that statements call. */
  funciones?: (base: Base) => void;
}

export interface ServidorDatos extends Servidor {
  /** Reads the database with SQLite's own SQL. */
  filas<F = Registro>(sql: string, parametros?: BindableValue[]): F[];
  /** Changes the database; the result is the number of records. */
  ejecutar(sql: string, parametros?: BindableValue[]): number;
  /** The open sessions by their token; `clear()` is a restarted server. */
  sesiones: Map<string, Sesion>;
}

const porNombre = <T>(grupos: (Record<string, T> | undefined)[]) =>
  new Map(grupos.flatMap((grupo) => Object.entries(grupo ?? {})).map(([n, uno]) => [n.toLowerCase(), uno]));

/** A server of named services over a database. */
export async function iniciarServidor(base: Base, areas: Area[], puerto = 0): Promise<ServidorDatos> {
  const sesiones = new Map<string, Sesion>();
  const abiertos = porNombre(areas.map((area) => area.abiertos));
  const servicios = porNombre(areas.map((area) => area.servicios));
  for (const { funciones } of areas) funciones?.(base);

  const responder = (peticion: Peticion): Respuesta | Promise<Respuesta> => {
    const nombre = peticion.servicio.toLowerCase();
    const valor = (uno: string) => peticion.valores.get(uno) ?? '';
    const llamada: Llamada = { valor, peticion, base, direccion: servidor.direccion, abrirSesion };
    const claves = ['vSesion', 'v_sesion', 'vsesion', 'ss'];
    const sesion = sesiones.get(claves.map(valor).find(Boolean) ?? '');
    // A service may be followed by the name of a file.
    const servicio = servicios.get(nombre) ?? servicios.get(nombre.replace(/\/[^/]*$/, ''));
    const abierto = abiertos.get(nombre);
    if (abierto && !(sesion && servicio)) return abierto(llamada);
    if (!sesion) return filaDeError('Sesion no valida');
    return servicio?.({ ...llamada, sesion });
  };
  const abrirSesion = (sesion: Sesion) => {
    const clave = randomUUID();
    sesiones.set(clave, sesion);
    return clave;
  };

  const servidor = await escuchar(puerto, responder, { otro: Boolean(process.env.OTRO) });
  return {
    ...servidor,
    sesiones,
    filas: (sql, parametros) => base.filas(sql, parametros),
    ejecutar: (sql, parametros) => base.ejecutar(sql, parametros),
    cerrar: () => servidor.cerrar().finally(() => base.cerrar()),
  };
}
