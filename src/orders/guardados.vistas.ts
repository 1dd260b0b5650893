import { html, nothing, type TemplateResult } from 'lit-html';
import { divisas } from '../shell/numeros.ts';
import { seccion } from '../shell/record/detalle.ts';
import type { Guardado } from '../shell/sending/guardados.datos.ts';
import type { Renglones } from '../shell/sending/guardados.vistas.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { leerRegistros } from './guardados.datos.ts';
import { lineaGratis, lineaProducto, moneda } from './lineas.vistas.ts';
import { modo } from './modo.ts';
import type { order_item } from './pedidos.tipos.ts';

/** A document that was kept without prices has words in place of its total. */
const total = (fila: Guardado) =>
  /\d/.test(String(fila.total))
    ? html`${fila.total} ${moneda(leerRegistros(fila).moneda.nombre)}`
    : fila.total;

/** What a document shows in its list: a waiting one when it was made, an accepted one its number. */
export const renglonesGuardado = (fila: Guardado, realizado: boolean): Renglones => [
  ...(realizado ? ([[modo.documento, fila.id_pedido]] satisfies Renglones) : []),
  ['Cliente', leerRegistros(fila).cliente.nombre],
  ...(realizado ? [] : ([[modo.fecha, fila.fecha_pedido]] satisfies Renglones)),
  ['Fecha entrega', fila.fecha_entrega],
  ['Total', total(fila)],
];

const datos = (fila: Guardado, realizado: boolean): TemplateResult => {
  const { cliente, vendedor, moneda: divisa, bodega, transp } = leerRegistros(fila);
  return seccion(
    modo.documento,
    html`
      ${realizado ? dato(html`<span id="pd_pr_html">${modo.documento}</span>`, fila.id_pedido, 'pd_pr') : nothing}
      ${dato('Cliente', cliente.nombre)} ${dato('Contacto', fila.contacto)} ${dato('Vendedor', vendedor.nombre)}
      ${dato('Geolocalización', '', 'pd_geo')}
      ${dato(html`<span id="pd_fecha_pedido_html">${modo.fecha}</span>`, fila.fecha_pedido)}
      ${dato('Fecha entrega', fila.fecha_entrega)} ${dato('Moneda', moneda(divisa.nombre))}
      ${dato('Bodega', moneda(bodega.nombre))} ${dato('Transporte', moneda(transp.nombre))}
      ${dato('Observaciones', fila.observaciones)}
    `,
  );
};

const subtotalDe = (lineas: order_item[]) => lineas.reduce((suma, { valor }) => suma + (valor ?? 0), 0);

const productos = (fila: Guardado): TemplateResult => {
  const { productos: lineas } = leerRegistros(fila);
  const gratis = lineas.filter(({ prom_cod }) => prom_cod);
  return html`
    <h2 class="titulo-seccion">Productos</h2>
    <div class="lineas">${lineas.map((una) => html`<div class="ficha">${lineaProducto(una)}</div>`)}</div>
    ${
      gratis.length
        ? html`<h2 class="titulo-seccion">Promociones</h2>
            <div class="lineas">
              ${gratis.map((una) => html`<div class="ficha">${lineaGratis(una, una.gratis)}</div>`)}
            </div>`
        : nothing
    }
    ${lineas.length ? html`<p class="subtotal">Subtotal: ${divisas(subtotalDe(lineas))}</p>` : vacia('Sin registros')}
  `;
};

const resumen = (fila: Guardado): TemplateResult => {
  const { productos: lineas, moneda: divisa } = leerRegistros(fila);
  const descuento = Number(fila.descuento) || 0;
  const subtotal = subtotalDe(lineas);
  const rebaja = (subtotal * descuento) / 100;
  const piezas = lineas.reduce((suma, { cantidad }) => suma + Math.trunc(Number(cantidad)), 0);
  return html`<div class="importes">
    ${seccion(
      'Detalles',
      html`${dato('Artículos', lineas.length)} ${dato('Piezas', piezas)} ${dato('Moneda', moneda(divisa.nombre))}`,
    )}
    ${seccion(
      'Totales',
      html`${dato('Subtotal', divisas(subtotal))} ${dato('Descuento %', descuento)}
        ${dato('Descuento', divisas(rebaja))} ${dato('Subtotal con descuento', divisas(subtotal - rebaja))}
        ${dato('Impuestos', fila.iva)} ${dato('Total', html`<strong class="total">${fila.total}</strong>`)}`,
    )}
  </div>`;
};

/** The captions of a document's pages, and the pages. */
export const paginasGuardado = [modo.documento, 'Productos', 'Resumen'];

export const detalleGuardado = (fila: Guardado, realizado: boolean): TemplateResult[] => [
  datos(fila, realizado),
  productos(fila),
  resumen(fila),
];
