import { html, type TemplateResult } from 'lit-html';
import { type Carpeta, carpeta } from '../../platform/archivos.ts';
import type { Desenlace, Opciones, Peticion } from '../../platform/red.ts';
import { sesionPerdida } from '../caducidad.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { rechazo } from '../filas.ts';
import { elemento, fragmento } from '../fragmento.ts';
import { sesion } from '../sesion.ts';
import { avanzar, botonDescargar, botonesGuardada, vistaDescarga } from './copias.vistas.ts';
import { nombreVisible } from './documentos.vistas.ts';
import { abrirArchivo } from './visor.ts';

/** A file on a server, as far as its copy on this device needs to know it. */
export interface Remoto {
  /** Tells it from the other files of its folder. */
  clave: number | string;
  /** Its name on the server; the extension chooses the app that opens it. */
  nombre: string;
  /** Begins the transfer of the file itself. */
  traer(alAvanzar: Opciones['alAvanzar']): Peticion;
}

/**
 * The folder in which an area keeps its copies. Servers number their files alike, so each has a folder of its own; files
 * of a second server name theirs.
 */
export const carpetaCopias = (area: string, servidor = sesion.leer('serial')): Carpeta =>
  carpeta(area, servidor);

/** A file's copy on this device, there or still to come, and the box that shows it. */
interface Copia {
  remoto: Remoto;
  lugar: Carpeta;
  /** Its name on this device. */
  nombre: string;
  /** Whether the user may delete it. */
  eliminable: boolean;
  caja: HTMLElement;
  porcentaje: number;
  transferencia?: Peticion;
}

/** The downloads under way, so that a list that is drawn again goes on showing them. */
const enCurso = new Map<string, Copia>();

/** What the copy is called: other files may have the same name, and the device goes by the extension. */
export const nombreCopia = ({ clave, nombre }: Pick<Remoto, 'clave' | 'nombre'>): string =>
  clave + nombre.slice(Math.max(0, nombre.lastIndexOf('.'))).toLowerCase();

/** The box that downloads a file, and opens or deletes its copy on this device. */
export function cajaCopia(lugar: Carpeta, remoto: Remoto, { eliminable = true } = {}): HTMLElement {
  const caja = elemento(html`<div id="div${remoto.clave}" class="caja-copia"></div>`);
  const nombre = nombreCopia(remoto);
  const descarga = enCurso.get(lugar.ruta(nombre));
  if (descarga) {
    descarga.caja = caja;
    mostrarDescarga(descarga);
  } else {
    const dicho = { ...remoto, nombre: nombreVisible(remoto.nombre) };
    const copia: Copia = { remoto: dicho, lugar, nombre, eliminable, caja, porcentaje: 0 };
    const hay = lugar.existe(nombre).catch(() => false);
    hay.then((si) => (si ? mostrarGuardada(copia) : mostrarFaltante(copia)));
  }
  return caja;
}

const mostrar = ({ caja }: Copia, vista: TemplateResult) => caja.replaceChildren(fragmento(vista));

const mostrarFaltante = (copia: Copia) =>
  mostrar(
    copia,
    botonDescargar(() => descargar(copia)),
  );

const mostrarGuardada = (copia: Copia) =>
  mostrar(
    copia,
    botonesGuardada(() => abrir(copia), copia.eliminable && (() => eliminar(copia))),
  );

const mostrarDescarga = (copia: Copia) =>
  mostrar(
    copia,
    vistaDescarga(copia.porcentaje, () => copia.transferencia?.detener()),
  );

async function descargar(copia: Copia): Promise<void> {
  const ruta = copia.lugar.ruta(copia.nombre);
  copia.transferencia = copia.remoto.traer((hechos, total) => {
    if (!total) return;
    copia.porcentaje = Math.round((100 * hechos) / total);
    avanzar(copia.caja, copia.porcentaje);
  });
  copia.porcentaje = 0;
  enCurso.set(ruta, copia);
  mostrarDescarga(copia);
  const guardada = await guardar(copia, await copia.transferencia.desenlace);
  enCurso.delete(ruta);
  if (guardada) mostrarGuardada(copia);
  else mostrarFaltante(copia);
}

/** Whether the whole file is on the device now. If not, the user knows why. */
async function guardar({ remoto, lugar, nombre }: Copia, desenlace: Desenlace): Promise<boolean> {
  if (desenlace.fin === 'detenida') return false;
  if (desenlace.fin !== 'respuesta') {
    alerta(`No se pudo descargar “${remoto.nombre}”. Revisa tu conexión e inténtalo de nuevo.`);
    return false;
  }
  const { estado, archivo } = desenlace;
  // The server refuses in words, with an answer like any other.
  const texto = archivo && archivo.size < 1000 ? await archivo.text() : '';
  if (sesionPerdida(texto)) return false;
  if (estado !== 200 || !archivo?.size || rechazo(texto) !== undefined) {
    alerta(`El servidor no entregó “${remoto.nombre}”. Inténtalo de nuevo en un momento.`);
    return false;
  }
  try {
    await lugar.escribir(nombre, archivo);
    return true;
  } catch {
    alerta(`No se pudo guardar “${remoto.nombre}” en este dispositivo. Revisa si queda espacio.`);
    return false;
  }
}

async function abrir(copia: Copia): Promise<void> {
  try {
    await abrirArchivo(copia.lugar, copia.nombre);
  } catch {
    await alerta(`“${copia.remoto.nombre}” ya no está en este dispositivo. Descárgalo de nuevo.`);
    mostrarFaltante(copia);
  }
}

async function eliminar(copia: Copia): Promise<void> {
  if (await copia.lugar.existe(copia.nombre)) await copia.lugar.borrar(copia.nombre);
  mostrarFaltante(copia);
}
