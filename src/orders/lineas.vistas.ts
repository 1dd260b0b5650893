import { html, nothing, type TemplateResult } from 'lit-html';
import { Gift } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { divisas, number_format } from '../shell/numeros.ts';
import { conSolicitud } from './lineas.reglas.ts';
import type { order_item } from './pedidos.tipos.ts';

const renglon = (etiqueta: unknown, valor: unknown) => html`<dt>${etiqueta}</dt><dd>${valor}</dd>`;

export const moneda = (nombre: string) => html`<span class="moneda">${nombre}</span>`;
const precio = ({ pu, moneda: nombre }: Pick<order_item, 'pu' | 'moneda'>) =>
  html`${divisas(pu)} ${moneda(nombre)}`;

/** The code, and at the other end of its line what stands out. */
const cabeza = (id: string, destacado: TemplateResult) =>
  renglon('ID', html`<span class="cabeza"><span>${id}</span>${destacado}</span>`);

/** A line of a document, with its value beside it. */
export const lineaProducto = (linea: order_item): TemplateResult => {
  const conDescuento = Number(linea.pr_dsctolineagp ?? 0) !== 0;
  return html`
    <dl class="renglones">
      ${cabeza(linea.id, html`<strong class="importe">${divisas(linea.valor ?? 0)}</strong>`)}
      ${renglon('Nombre', html`<strong>${linea.nombre}</strong>`)}
      ${
        conDescuento
          ? html`${renglon('Precio Cliente', html`${linea.pr_preciovta_orig} ${moneda(linea.moneda)}`)}
              ${renglon('Descuento', `${linea.pr_dsctolineagp} %`)}`
          : nothing
      }
      ${renglon('Precio unitario', precio(linea))} ${renglon('Cantidad', html`<b>${linea.cantidad}</b> ${linea.c3}`)}
      ${
        conSolicitud(linea)
          ? html`${renglon('Precio solicitado', number_format(linea.precio_sol ?? 0, 2))}
              ${renglon('Descuento solicitado', (linea.precio_descto ?? 0).toFixed(2))}`
          : nothing
      }
    </dl>
  `;
};

/** The free units of a promotion. */
export const lineaGratis = (
  linea: Pick<order_item, 'id' | 'nombre' | 'c3' | 'pu' | 'moneda'>,
  gratis: unknown,
): TemplateResult => html`
  <dl class="renglones">
    ${cabeza(linea.id, html`<span class="importe de-regalo">Promoción Gratis</span>`)}
    ${renglon('Nombre', html`<strong>${linea.nombre}</strong>`)}
    ${renglon('Precio unitario', html`${precio(linea)} <span class="regalo">${icono(Gift)}</span>`)}
    ${renglon(html`Cantidad <span class="regalo">Gratis</span>`, html`<b>${gratis}</b> ${linea.c3}`)}
  </dl>
`;
