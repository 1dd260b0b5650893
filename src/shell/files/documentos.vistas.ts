import './documentos.css';
import { html, type TemplateResult } from 'lit-html';
import { FileArchive, FileSpreadsheet, FileText, FileType, FileVideoCamera, type IconNode } from 'lucide';
import { icono } from '../iconos.ts';
import { textoTamano } from '../numeros.ts';
import { direccionFoto } from '../record/imagenes.ts';
import type { Documento } from './documentos.datos.ts';

/** What follows the last dot of a name, as it's written; the whole name when it has none. */
export const extensionDe = (nombre: string): string => nombre.slice(nombre.lastIndexOf('.') + 1);

/** A name as it is shown. Signs that turn its direction would hide what kind of file it is. */
export const nombreVisible = (nombre: string): string => nombre.replace(/[\u202a-\u202e\u2066-\u2069]/g, '');

/** By the extension exactly as it's written; servers and users know these by their small or capital letters. */
const dibujos: Record<string, IconNode> = {
  pdf: FileText,
  doc: FileType,
  docx: FileType,
  xls: FileSpreadsheet,
  xlsx: FileSpreadsheet,
  ...Object.fromEntries(
    ['asf', 'avi', 'AVI', 'mp4', 'mov', 'MOV', 'mpg', 'MPG', 'mpeg', 'MPEG', 'MKV', 'WMV', 'FLV'].map(
      (video) => [video, FileVideoCamera],
    ),
  ),
};

/** The drawing of a kind of file. */
export const iconoArchivo = (nombre: string): unknown => icono(dibujos[extensionDe(nombre)] ?? FileArchive);

/** Whether a file is shown as the picture that it is. */
export const esImagen = (nombre: string): boolean => ['jpg', 'png', 'jpeg'].includes(extensionDe(nombre));

/** A document's small picture, or the drawing of its kind. */
export const figura = ({ nombre, miniatura }: Documento): TemplateResult => html`
  <div class="figura-documento">
    ${esImagen(nombre) && miniatura ? html`<img alt="" src=${direccionFoto(miniatura)} />` : iconoArchivo(nombre)}
  </div>
`;

export const vistaDocumento = (documento: Documento, caja: HTMLElement): TemplateResult => html`
  <article class="documento">
    ${figura(documento)}
    <div class="datos">
      <h3>${nombreVisible(documento.nombre)}</h3>
      <p class="suave">${textoTamano(documento.bytes)}</p>
      ${caja}
    </div>
  </article>
`;
