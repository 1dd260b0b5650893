import './copias.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Download, FolderOpen, Square, Trash2 } from 'lucide';
import { icono } from '../iconos.ts';

export const botonDescargar = (descargar: () => void): TemplateResult =>
  html`<button type="button" @click=${descargar}>${icono(Download)}Descargar</button>`;

export const botonesGuardada = (abrir: () => void, eliminar: (() => void) | false): TemplateResult => html`
  <button type="button" @click=${abrir}>${icono(FolderOpen)}Abrir</button>
  ${eliminar ? html`<button type="button" class="secundario" @click=${eliminar}>${icono(Trash2)}Eliminar</button>` : nothing}
`;

/** How far a transfer is; without a number the bar only moves. */
export const barraAvance = (porcentaje?: number): TemplateResult =>
  porcentaje === undefined
    ? html`<div class="avance sin-medida" role="progressbar"><div></div></div>`
    : html`<div class="avance" role="progressbar"><div style="width: ${porcentaje}%">${porcentaje}%</div></div>`;

export const vistaDescarga = (porcentaje: number, detener: () => void): TemplateResult => html`
  ${barraAvance(porcentaje)}
  <button type="button" class="secundario" @click=${detener}>${icono(Square)}Detener</button>
`;

/** Changes the bar alone: a button that is drawn anew under the finger misses its tap. */
export function avanzar(caja: HTMLElement, porcentaje: number): void {
  const barra = caja.querySelector<HTMLElement>('.avance > div');
  if (!barra) return;
  barra.style.width = `${porcentaje}%`;
  barra.textContent = `${porcentaje}%`;
}
