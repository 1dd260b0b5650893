import { html, type TemplateResult } from 'lit-html';
import { sesion } from '../sesion.ts';
import { vacia } from '../vistas.ts';
import { cajaCopia, carpetaCopias } from './copias.ts';
import { type Documento, GAD_get_bin } from './documentos.datos.ts';
import { vistaDocumento } from './documentos.vistas.ts';

/** The folder in which an area keeps its documents. */
type Uso = 'inventario' | 'clientes' | 'digitales';

/** The box that downloads a document of the server's store, and opens or deletes its copy on the device. */
export const cajaDocumento = (uso: Uso, { id, nombre }: Pick<Documento, 'id' | 'nombre'>): HTMLElement =>
  cajaCopia(carpetaCopias(uso), {
    clave: id,
    nombre,
    traer: (alAvanzar) => GAD_get_bin({ id, nombre }, alAvanzar),
  });

/** A record's documents, each with its box. A user who may not download sees none. */
export function listaDocumentos(uso: Uso, documentos: Documento[]): TemplateResult {
  const puedeDescargar = Number(sesion.leer('accesos_descar_file')) !== 0;
  if (!documentos.length || !puedeDescargar) return vacia('No existen archivos digitales ');
  return html`${documentos.map((documento) => vistaDocumento(documento, cajaDocumento(uso, documento)))}`;
}
