import { html, type TemplateResult } from 'lit-html';
import { Search, ShoppingCart, Undo2 } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { precio } from './lista.vistas.ts';
import type { Producto } from './producto.reglas.ts';
import { textoExistencia } from './productos.datos.ts';

/** Two strips of products, of the whole catalogue and of a search, one of them on show. */
export const tiras = (verCatalogo: () => void): TemplateResult => html`
  <section id="barra_listado"><div id="slider_img"></div></section>
  <section id="barra_buscar" hidden>
    <button class="simple" aria-label="Volver al catálogo" @click=${verCatalogo}>
      ${icono(Undo2)}Volver al catálogo
    </button>
    <div id="slider_img_busca"></div>
  </section>
`;

export const pie = (): TemplateResult => html`
  <p id="descripcion"></p>
  <div id="botones_slider" class="botones"></div>
`;

export const portada = ({ codigo }: Producto): TemplateResult =>
  html`<div class="portada">${celdaMiniatura('I', codigo)}</div>`;

export const fichaDigital = (producto: Producto): TemplateResult => html`
  <div class="datos">
    <strong>${producto.codigo}</strong>
    <p><strong>${producto.nombre}</strong></p>
    <p>Existencia: ${textoExistencia({ ...producto, unidad: '' }).trim()}</p>
    <p>Unidad de medida: ${producto.unidad}</p>
  </div>
  ${precio(producto)}
`;

export const botones = (agregar: () => void, ver: () => void): TemplateResult => html`
  <button aria-label="Agregar al carrito" @click=${agregar}>${icono(ShoppingCart)}</button>
  <button class="secundario" aria-label="Ver producto" @click=${ver}>${icono(Search)}</button>
`;
