import { html, nothing, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { Gift } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { divisas, number_format } from '../shell/numeros.ts';
import { teclaComoToque } from '../shell/toque.ts';
import { conSolicitud } from './lineas.reglas.ts';
import type { order_item } from './pedidos.tipos.ts';

const par = (etiqueta: unknown, valor: unknown) => html`<div><dt>${etiqueta}</dt><dd>${valor}</dd></div>`;

export const moneda = (nombre: string) => html`<span class="moneda">${nombre}</span>`;

/** A product in a document: an ordered one, or the free units of its promotion. */
export type Renglon = Pick<order_item, 'codigo' | 'nombre' | 'unidad' | 'precio' | 'moneda'>;

const precioUnitario = ({ precio, moneda: nombre }: Renglon, marca: unknown = nothing) =>
  par('Precio unitario', html`${divisas(precio)} ${moneda(nombre)} ${marca}`);

const precios = (linea: order_item): TemplateResult => html`
  ${
    Number(linea.pr_dsctolineagp ?? 0) !== 0
      ? html`${par('Precio Cliente', html`${linea.pr_preciovta_orig} ${moneda(linea.moneda)}`)}
          ${par('Descuento', `${linea.pr_dsctolineagp} %`)}`
      : nothing
  }
  ${precioUnitario(linea)}
  ${
    conSolicitud(linea)
      ? html`${par('Precio solicitado', number_format(linea.precio_sol ?? 0, 2))}
          ${par('Descuento solicitado', (linea.precio_descto ?? 0).toFixed(2))}`
      : nothing
  }
`;

/** What the user can do with a line of the form. */
export interface AccionesLinea {
  /** Offers what there is to do with it. */
  tocar(fila: HTMLElement): void;
  pedirCantidad(): void;
}

interface Partes {
  /** Stands out at the right. */
  destacado: unknown;
  precios: unknown;
  cantidad: unknown;
}

/** The quantity is a button of its own, because it's what changes most. */
function dibujar(una: Renglon, { destacado, precios, cantidad }: Partes, acciones?: AccionesLinea) {
  const datos = html`<span class="etiqueta">ID</span> ${una.codigo} ${destacado}<strong>${una.nombre}</strong>`;
  if (!acciones)
    return html`<div class="linea">
      <div class="producto">${datos}</div>
      <dl>${precios}</dl>
      <span class="cantidad">${cantidad}</span>
    </div>`;
  const tocar = ({ target, currentTarget }: Event) => {
    const { firstElementChild } = currentTarget as HTMLElement;
    if (!(target as Element).closest('button')) acciones.tocar(firstElementChild as HTMLElement);
  };
  return html`<div class="linea tocable" @click=${tocar}>
    <div class="producto" role="button" tabindex="0" aria-expanded="false" @keydown=${teclaComoToque}>${datos}</div>
    <dl>${precios}</dl>
    <button class="secundario cantidad" @click=${acciones.pedirCantidad}>${cantidad}</button>
  </div>`;
}

const cantidad = (numero: unknown, { unidad }: Renglon, rotulo: unknown = 'Cantidad') =>
  html`<span class="etiqueta">${rotulo}</span> <b>${numero}</b> ${unidad}`;

/** Draws each under its code, so that what was opened below one never stands under another. */
const porCodigo = <R extends Renglon>(unos: R[], fila: (uno: R) => TemplateResult) =>
  repeat(unos, ({ codigo }) => codigo, fila);

export const lineas = (unas: order_item[], acciones?: (linea: order_item) => AccionesLinea): unknown =>
  porCodigo(unas, (una) =>
    dibujar(
      una,
      {
        destacado: html`<b class="importe">${divisas(una.valor ?? Number.NaN)}</b>`,
        precios: precios(una),
        cantidad: cantidad(una.cantidad, una),
      },
      acciones?.(una),
    ),
  );

export const lineasGratis = <R extends Renglon>(
  unas: R[],
  gratis: (una: R) => unknown,
  acciones?: (una: R) => AccionesLinea,
): unknown =>
  porCodigo(unas, (una) =>
    dibujar(
      una,
      {
        destacado: html`<b class="importe regalo">Promoción Gratis</b>`,
        precios: precioUnitario(una, html`<span class="regalo">${icono(Gift)}</span>`),
        cantidad: cantidad(gratis(una), una, html`Cantidad <span class="regalo">Gratis</span>`),
      },
      acciones?.(una),
    ),
  );
