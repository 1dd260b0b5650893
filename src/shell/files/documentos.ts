import './documentos.css';
import { html, type TemplateResult } from 'lit-html';
import { type Carpeta, carpeta } from '../../platform/archivos.ts';
import type { Desenlace, Peticion } from '../../platform/red.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { elemento, fragmento } from '../fragmento.ts';
import { sesion } from '../sesion.ts';
import { vacia } from '../vistas.ts';
import { archivoDe, type Documento, GAD_get_bin } from './documentos.datos.ts';
import { botonDescargar, botonesGuardada, vistaDescarga, vistaDocumento } from './documentos.vistas.ts';
import { abrirArchivo } from './visor.ts';

/** The folder in which an area keeps its documents. */
export type Uso = 'inventario' | 'clientes' | 'digitales';

/** A document's copy on this device, there or still to come, and the box that shows it. */
interface Copia {
  documento: Pick<Documento, 'id' | 'nomb'>;
  lugar: Carpeta;
  nombre: string;
  caja: HTMLElement;
  porcentaje: number;
  transferencia?: Peticion;
}

/** The downloads under way, so that a list that is drawn again goes on showing them. */
const enCurso = new Map<string, Copia>();

/** The device chooses the viewer by the extension; the rest of the name may stand on several documents. */
const nombreLocal = ({ id, nomb }: Copia['documento']) =>
  id + nomb.slice(Math.max(0, nomb.lastIndexOf('.'))).toLowerCase();

/** The box that downloads a document, and opens or deletes its copy on the device. */
export function cajaDocumento(uso: Uso, documento: Copia['documento']): HTMLElement {
  const caja = elemento(html`<div id="div${documento.id}" class="caja-documento"></div>`);
  const nombre = nombreLocal(documento);
  const descarga = enCurso.get(nombre);
  if (descarga) {
    descarga.caja = caja;
    mostrarDescarga(descarga);
  } else {
    // Servers number their documents alike, so each has a folder of its own.
    const lugar = carpeta(uso, sesion.leer('serial'));
    const copia: Copia = { documento, lugar, nombre, caja, porcentaje: 0 };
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
    botonesGuardada(
      () => abrir(copia),
      () => eliminar(copia),
    ),
  );

const mostrarDescarga = (copia: Copia) =>
  mostrar(
    copia,
    vistaDescarga(copia.documento.id, copia.porcentaje, () => copia.transferencia?.detener()),
  );

async function descargar(copia: Copia): Promise<void> {
  copia.transferencia = GAD_get_bin(copia.documento, (hechos, total) => {
    if (total) avanzar(copia, Math.round((100 * hechos) / total));
  });
  copia.porcentaje = 0;
  enCurso.set(copia.nombre, copia);
  mostrarDescarga(copia);
  const guardada = await guardar(copia, await copia.transferencia.desenlace);
  enCurso.delete(copia.nombre);
  if (guardada) mostrarGuardada(copia);
  else mostrarFaltante(copia);
}

/** Changes the bar alone: a button that is drawn anew under the finger misses its tap. */
function avanzar(copia: Copia, porcentaje: number): void {
  copia.porcentaje = porcentaje;
  const barra = copia.caja.querySelector<HTMLElement>('.avance > div');
  if (!barra) return;
  barra.style.width = `${porcentaje}%`;
  barra.textContent = `${porcentaje}%`;
}

/** Whether the whole document is on the device now. If not, the user knows why. */
async function guardar({ documento, lugar, nombre }: Copia, desenlace: Desenlace): Promise<boolean> {
  if (desenlace.fin === 'detenida') return false;
  const { nomb } = documento;
  if (desenlace.fin !== 'respuesta') {
    alerta(`No se pudo descargar “${nomb}”. Revisa tu conexión e inténtalo de nuevo.`);
    return false;
  }
  const archivo = await archivoDe(desenlace);
  if (!archivo) {
    alerta(`El servidor no entregó “${nomb}”. Inténtalo de nuevo en un momento.`);
    return false;
  }
  try {
    await lugar.escribir(nombre, archivo);
    return true;
  } catch {
    alerta(`No se pudo guardar “${nomb}” en este dispositivo. Revisa si queda espacio.`);
    return false;
  }
}

async function abrir(copia: Copia): Promise<void> {
  try {
    await abrirArchivo(copia.lugar, copia.nombre);
  } catch {
    await alerta(`“${copia.documento.nomb}” ya no está en este dispositivo. Descárgalo de nuevo.`);
    mostrarFaltante(copia);
  }
}

async function eliminar(copia: Copia): Promise<void> {
  if (!(await copia.lugar.existe(copia.nombre))) return;
  await copia.lugar.borrar(copia.nombre);
  mostrarFaltante(copia);
}

/** A record's documents, each with its box. A user who may not download sees none. */
export function listaDocumentos(uso: Uso, documentos: Documento[]): TemplateResult {
  const puedeDescargar = Number(sesion.leer('accesos_descar_file')) !== 0;
  if (!documentos.length || !puedeDescargar) return vacia('No existen archivos digitales ');
  return html`${documentos.map((documento) => vistaDocumento(documento, cajaDocumento(uso, documento)))}`;
}
