import { html, type TemplateResult } from 'lit-html';
import {
  Download,
  FileArchive,
  FileSpreadsheet,
  FileText,
  FileType,
  FileVideoCamera,
  FolderOpen,
  type IconNode,
  Square,
  Trash2,
} from 'lucide';
import { icono } from '../iconos.ts';
import { textoTamano } from '../numeros.ts';
import { direccionFoto } from '../record/imagenes.ts';
import type { Documento } from './documentos.datos.ts';

export const botonDescargar = (descargar: () => void) =>
  html`<button @click=${descargar}>${icono(Download)}Descargar</button>`;

export const botonesGuardada = (abrir: () => void, eliminar: () => void) => html`
  <button @click=${abrir}>${icono(FolderOpen)}Abrir</button>
  <button class="secundario" @click=${eliminar}>${icono(Trash2)}Eliminar</button>
`;

export const vistaDescarga = (id: number, porcentaje: number, detener: () => void) => html`
  <div class="avance"><div id="progre${id}" style="width: ${porcentaje}%">${porcentaje}%</div></div>
  <button class="secundario" @click=${detener}>${icono(Square)}Detener</button>
`;

/** By the extension exactly as it's written; servers and users know these by their small or capital letters. */
const dibujos: Record<string, IconNode> = {
  pdf: FileText,
  doc: FileType,
  docx: FileType,
  xls: FileSpreadsheet,
  xlsx: FileSpreadsheet,
  avi: FileVideoCamera,
  mov: FileVideoCamera,
  MKV: FileVideoCamera,
  WMV: FileVideoCamera,
  FLV: FileVideoCamera,
};

function figura({ nomb, mini }: Documento): unknown {
  const extension = nomb.split('.').at(-1) ?? '';
  return ['jpg', 'png', 'jpeg'].includes(extension)
    ? html`<img alt="" src=${direccionFoto(mini)} />`
    : icono(dibujos[extension] ?? FileArchive);
}

export const vistaDocumento = (documento: Documento, caja: HTMLElement): TemplateResult => html`
  <article class="documento">
    <div class="figura">${figura(documento)}</div>
    <div class="datos">
      <h3>${documento.nomb}</h3>
      <p class="suave">${textoTamano(documento.tama)}</p>
      ${caja}
    </div>
  </article>
`;
