/*
 * Shows a stored file over the app, as an image, document, text or table by its type. The path in
 * aparato.estado.visor decides whether the viewer is open; the bridge and the file panel set it.
 * vistaVisor starts one read when that path changes and keeps its promise in `contenido` for later
 * drawings.
 */
import { html, nothing, type TemplateResult } from 'lit-html';
import { until } from 'lit-html/directives/until.js';
import { X } from 'lucide';
import { icono } from '../../../src/shell/iconos.ts';
import { type TipoArchivo, tipoDeArchivo } from '../tipos.ts';
import { aparato } from './marco.ts';

let abierta = '';
let contenido: Promise<unknown> | undefined;

/** The device's own viewer, over the app that opened a file in it. */
export function vistaVisor() {
  const { visor } = aparato.estado;
  // Read once for each opening: drawing again must not scroll the file back to its start.
  if (visor !== abierta) contenido = visor ? mostrar(visor) : undefined;
  // Also updated on closing, so opening the same file again reads it anew.
  abierta = visor;
  if (!visor) return nothing;
  return html`
    <div class="visor" role="dialog" aria-label=${visor}>
      <header>
        <strong>${visor.split('/').at(-1)}</strong>
        <button aria-label="Cerrar" @click=${() => aparato.cambiar({ visor: '' })}>${icono(X)}</button>
      </header>
      <div class="hoja">${until(contenido, 'Abriendo…')}</div>
    </div>
  `;
}

/**
 * A file that is gone and a path without a known type both end in the same message.
 */
async function mostrar(ruta: string) {
  const archivo = await aparato.disco.leer(ruta);
  const tipo = tipoDeArchivo(ruta);
  return archivo && tipo ? vistas[tipo](archivo) : 'El archivo ya no existe.';
}

const vistas: Record<TipoArchivo, (archivo: Blob) => TemplateResult | Promise<TemplateResult>> = {
  imagen: (archivo) => html`<img src=${URL.createObjectURL(archivo)} alt="" />`,
  // Wrapped again to give it the type of a PDF, whatever type the stored blob has, because the
  // frame goes by it.
  pdf: (archivo) =>
    html`<iframe title="Documento" src=${URL.createObjectURL(new Blob([archivo], { type: 'application/pdf' }))}></iframe>`,
  texto: async (archivo) => html`<pre>${await archivo.text()}</pre>`,
  tabla: async (archivo) => {
    const [titulos = [], ...filas] = filasDe(await archivo.text());
    return html`
      <table>
        <thead><tr>${titulos.map((titulo) => html`<th>${titulo}</th>`)}</tr></thead>
        <tbody>${filas.map((fila) => html`<tr>${fila.map((valor) => html`<td>${valor}</td>`)}</tr>`)}</tbody>
      </table>
    `;
  },
};

/**
 * The last line break is removed, or it would add an empty row. Each line picks its own separator:
 * with a tab in it, only tabs split, so commas stay in the text; otherwise both commas and
 * semicolons do, and `a;b,c` gives three cells.
 */
const filasDe = (texto: string) =>
  texto
    .replace(/\n$/, '')
    .split(/\r?\n/)
    .map((linea) => linea.split(linea.includes('\t') ? '\t' : /[,;]/));
