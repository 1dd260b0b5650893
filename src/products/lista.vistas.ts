import { html, nothing, type TemplateResult } from 'lit-html';
import { Ban, Tag } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { divisas } from '../shell/numeros.ts';
import { type Producto, textoExistencia } from './productos.datos.ts';

export const nombre = ({
  c2,
  c11,
  c12 = false,
}: Pick<Producto, 'c2' | 'c11'> & Partial<Producto>): TemplateResult => html`${c2}
  ${c11 ? html`<span class="bloqueado" role="img" aria-label="Bloqueado">${icono(Ban)}</span>` : nothing}
  ${c12 ? html`<span class="promocion" role="img" aria-label="En promoción">${icono(Tag)}</span>` : nothing}`;

/** The price with its currency. Without one its place stays blank. */
export const precio = ({ c10, moneda }: Pick<Producto, 'c10' | 'moneda'>): unknown =>
  Number.isFinite(c10) ? html`<span class="precio">${divisas(c10)} <small>${moneda}</small></span>` : nothing;

export const sinPrecios = html`<p class="franja">No se pudieron consultar los precios.</p>`;

export const filaListado = (producto: Producto): TemplateResult => html`
  <div class="producto ficha">
    <dl class="renglones">
      ${renglon('ID', producto.c1)} ${renglon('Nombre', nombre(producto))}
      ${renglon('Existencias', textoExistencia(producto))} ${renglon('Precio', precio(producto))}
    </dl>
  </div>
`;

export const filaIndice = (producto: Producto): TemplateResult =>
  html`<div class="producto ficha nombre"><p class="datos">${nombre(producto)}</p></div>`;

export const filaMiniatura = (producto: Producto): TemplateResult => html`
  <div class="producto ficha">
    ${celdaMiniatura('I', producto.c1, 'grande')}
    <div class="datos">
      <strong>${producto.c1}</strong>
      <p>${nombre(producto)}</p>
      <p class="suave">${textoExistencia(producto)}</p>
      <p>${precio(producto)}</p>
    </div>
  </div>
`;
