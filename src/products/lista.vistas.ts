import { html, nothing, type TemplateResult } from 'lit-html';
import { Ban, Tag } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { divisas } from '../shell/numeros.ts';
import { cabe } from '../shell/vistas.ts';
import type { Producto } from './producto.reglas.ts';
import { textoExistencia } from './productos.datos.ts';

export const nombre = ({
  nombre: texto,
  bloqueado,
  promocion = false,
}: Pick<Producto, 'nombre' | 'bloqueado'> & Partial<Producto>): TemplateResult => html`${texto}
  ${bloqueado ? html`<span class="bloqueado" role="img" aria-label="Bloqueado">${icono(Ban)}</span>` : nothing}
  ${promocion ? html`<span class="promocion" role="img" aria-label="En promoción">${icono(Tag)}</span>` : nothing}`;

/** The price with its currency. Without one its place stays blank. */
export const precio = ({ precio: valor, moneda }: Pick<Producto, 'precio' | 'moneda'>): unknown =>
  Number.isFinite(valor)
    ? html`<span class="precio">${cabe(divisas(valor))} <small>${moneda}</small></span>`
    : nothing;

export const sinPrecios = html`<p class="franja">No se pudieron consultar los precios.</p>`;

export const filaListado = (producto: Producto): TemplateResult => html`
  <div class="producto ficha">
    <dl class="renglones">
      ${renglon('ID', producto.codigo)} ${renglon('Nombre', nombre(producto))}
      ${renglon('Existencias', textoExistencia(producto))} ${renglon('Precio', precio(producto))}
    </dl>
  </div>
`;

export const filaIndice = (producto: Producto): TemplateResult =>
  html`<div class="producto ficha nombre"><p class="datos">${nombre(producto)}</p></div>`;

export const filaMiniatura = (producto: Producto): TemplateResult => html`
  <div class="producto ficha">
    ${celdaMiniatura('I', producto.codigo, 'grande')}
    <div class="datos">
      <strong>${producto.codigo}</strong>
      <p>${nombre(producto)}</p>
      <p class="suave">${textoExistencia(producto)}</p>
      <p>${precio(producto)}</p>
    </div>
  </div>
`;
