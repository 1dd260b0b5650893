import './fotoeditable.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { Camera, LoaderCircle, X } from 'lucide';
import { icono } from '../iconos.ts';
import type { FotoEditada } from './edicion.reglas.ts';
import { direccionFoto } from './imagenes.ts';

interface Acciones {
  cambiarImagen(): void;
  cancelarImagen(): void;
}

/** The picture of a record in its form, with what can be done to it below. */
export const fotoEditable = (
  titulo: string,
  { imagen, nueva }: Pick<FotoEditada, 'imagen' | 'nueva'>,
  { cambiarImagen, cancelarImagen }: Acciones,
): TemplateResult => html`
  <section>
    <h2 class="titulo-seccion">${titulo}</h2>
    <div id="ecliimg" class="foto-editable ${nueva ? 'pendiente' : ''}">
      ${
        nueva || imagen
          ? html`<img id="eimgcliente" alt="" src=${guard([nueva, imagen], () => direccionFoto(nueva || (imagen as string)))} />`
          : imagen === undefined
            ? icono(LoaderCircle, 'girando')
            : nothing
      }
      <div id="menuimagenes">
        ${
          nueva
            ? html`<button type="button" class="cancelar" @click=${cancelarImagen}>${icono(X)}Cancelar</button>`
            : html`<button type="button" @click=${cambiarImagen}>${icono(Camera)}${imagen === '' ? 'Agregar imagen' : 'Cambiar imagen'}</button>`
        }
      </div>
    </div>
  </section>
`;
