import './adjuntos.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Camera, FileUp, X } from 'lucide';
import { icono } from '../iconos.ts';
import { textoTamano } from '../numeros.ts';
import type { Adjunto } from './adjuntos.ts';
import { iconoArchivo } from './documentos.vistas.ts';

interface Eleccion {
  elegirArchivo(): void;
  /** Missing where only files are taken. */
  tomarImagen?(): void;
  quitar(): void;
  /** The last attempt to send stopped because there is nothing here. */
  falta?: boolean;
}

/** Where a form shows what will be sent, large enough to be read, or the ways to bring it. */
export function zonaAdjunto(adjunto: Adjunto | undefined, eleccion: Eleccion): TemplateResult {
  const { elegirArchivo, tomarImagen, quitar, falta = false } = eleccion;
  if (!adjunto)
    return html`
      <div class="adjuntar campo ${falta ? 'falta' : ''}">
        <button type="button" class="elegir" @click=${elegirArchivo}>${icono(FileUp)}Elegir archivo</button>
        ${tomarImagen ? html`<button type="button" class="elegir" @click=${tomarImagen}>${icono(Camera)}Tomar foto</button>` : nothing}
      </div>
    `;
  const { nombre, forma, contenido, imagen } = adjunto;
  const cambiar = (forma === 'imagen' && tomarImagen) || elegirArchivo;
  return html`
    <div class="adjuntado ${forma}">
      ${
        imagen
          ? html`<h2 class="titulo-seccion">Vista Previa</h2>
              <img alt=${nombre} src=${imagen} />`
          : html`<div class="archivo">
              ${iconoArchivo(nombre)}
              <p><b>${nombre}</b>${textoTamano(contenido.size)}</p>
            </div>`
      }
      <div class="botones">
        <button type="button" @click=${cambiar}>${imagen ? 'Cambiar Imagen' : 'Cambiar archivo'}</button>
        <button type="button" class="simple" aria-label="Quitar ${nombre}" @click=${quitar}>${icono(X)}</button>
      </div>
    </div>
  `;
}
