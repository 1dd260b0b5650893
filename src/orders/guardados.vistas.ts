import { html, nothing, type TemplateResult } from 'lit-html';
import { lugarDocumento } from '../shell/map/lugar_documento.ts';
import { divisas } from '../shell/numeros.ts';
import { seccion } from '../shell/record/detalle.ts';
import type { Detalle } from '../shell/sending/guardados.ts';
import type { Renglones } from '../shell/sending/guardados.vistas.ts';
import { cabe, dato, vacia } from '../shell/vistas.ts';
import {
  leerCliente,
  leerDocumento,
  leerMoneda,
  type PedidoGuardado,
  seGuardoValorado,
} from './guardados.datos.ts';
import { subtotal } from './lineas.reglas.ts';
import { lineas, lineasGratis, moneda } from './lineas.vistas.ts';
import { modo } from './modo.ts';
import type { Documento } from './pedidos.tipos.ts';

const total = (fila: PedidoGuardado) =>
  seGuardoValorado(fila) ? html`${cabe(fila.total)} ${moneda(leerMoneda(fila).nombre)}` : fila.total;

/** One that its user found on the server has none. */
const numero = ({ id_pedido }: PedidoGuardado) => id_pedido || 'Sin número';

/** What a document shows in its list: a waiting one when it was made, an accepted one its number. */
export const renglonesGuardado = (fila: PedidoGuardado, realizado: boolean): Renglones => [
  ...(realizado ? ([[modo.documento, numero(fila)]] satisfies Renglones) : []),
  ['Cliente', leerCliente(fila).nombre],
  ...(realizado ? [] : ([[modo.fecha, fila.fecha_pedido]] satisfies Renglones)),
  ['Fecha entrega', fila.fecha_entrega],
  ['Total', total(fila)],
];

const datos = (
  fila: PedidoGuardado,
  { cliente, vendedor, moneda: divisa, bodega, transp }: Documento,
  { realizado, lugar }: Detalle<never>,
): TemplateResult =>
  seccion(
    modo.documento,
    html`
      ${realizado ? dato(html`<span id="pd_pr_html">${modo.documento}</span>`, numero(fila), 'pd_pr') : nothing}
      ${dato('Cliente', cliente.nombre)} ${dato('Contacto', fila.contacto)} ${dato('Vendedor', vendedor.nombre)}
      ${dato('Geolocalización', lugarDocumento(fila.geo_inicio, lugar), 'pd_geo')}
      ${dato(html`<span id="pd_fecha_pedido_html">${modo.fecha}</span>`, fila.fecha_pedido)}
      ${dato('Fecha entrega', fila.fecha_entrega)} ${dato('Moneda', moneda(divisa.nombre))}
      ${dato('Bodega', moneda(bodega.nombre))} ${dato('Transporte', moneda(transp.nombre))}
      ${dato('Observaciones', fila.observaciones)}
    `,
  );

function productos({ productos: todas }: Documento): TemplateResult {
  const conPromocion = todas.filter(({ prom_cod }) => prom_cod);
  return html`
    <h2 class="titulo-seccion">Productos</h2>
    <div class="lineas">${lineas(todas)}</div>
    ${
      conPromocion.length
        ? html`<h2 class="titulo-seccion">Promociones</h2>
            <div class="lineas">${lineasGratis(conPromocion, ({ gratis }) => gratis)}</div>`
        : nothing
    }
    ${todas.length ? html`<p class="subtotal">Subtotal: ${divisas(subtotal(todas))}</p>` : vacia('Sin registros')}
  `;
}

function resumen(fila: PedidoGuardado, { productos: todas, moneda: divisa }: Documento): TemplateResult {
  const descuento = Number(fila.descuento) || 0;
  const suma = subtotal(todas);
  const rebaja = (suma * descuento) / 100;
  const piezas = todas.reduce((cuenta, { cantidad }) => cuenta + Math.trunc(cantidad), 0);
  return html`<div class="importes">
    ${seccion(
      'Detalles',
      html`${dato('Artículos', todas.length)} ${dato('Piezas', piezas)} ${dato('Moneda', moneda(divisa.nombre))}`,
    )}
    ${seccion(
      'Totales',
      html`${dato('Subtotal', divisas(suma))} ${dato('Descuento %', descuento)}
        ${dato('Descuento', divisas(rebaja))} ${dato('Subtotal con descuento', divisas(suma - rebaja))}
        ${dato('Impuestos', fila.iva)} ${dato('Total', html`<strong class="total">${cabe(fila.total)}</strong>`)}`,
    )}
  </div>`;
}

/** The captions of a document's pages, and the pages. */
export const paginasGuardado = [modo.documento, 'Productos', 'Resumen'];

export function detalleGuardado(fila: PedidoGuardado, uno: Detalle<never>): TemplateResult[] {
  const documento = leerDocumento(fila);
  return [datos(fila, documento, uno), productos(documento), resumen(fila, documento)];
}
