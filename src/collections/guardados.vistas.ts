import { html, nothing, type TemplateResult } from 'lit-html';
import { lugarDocumento } from '../shell/map/lugar_documento.ts';
import { divisas } from '../shell/numeros.ts';
import { seccion } from '../shell/record/detalle.ts';
import type { Detalle } from '../shell/sending/guardados.ts';
import type { Renglones } from '../shell/sending/guardados.vistas.ts';
import { cabe, dato } from '../shell/vistas.ts';
import { numeroVisible } from './envio.reglas.ts';
import { type CodigoForma, camposPago, formaDe } from './formas.ts';
import { factura } from './formulario.vistas.ts';
import { type CobroGuardado, esPropio, leerCobro, sinTarjeta } from './guardados.datos.ts';

const conMoneda = (importe: string, nombre: string) =>
  html`${cabe(importe)} <span class="moneda">${nombre}</span>`;

export function renglonesCobro(fila: CobroGuardado, realizado: boolean): Renglones {
  const { cliente, cobrador, moneda } = leerCobro(fila);
  return [
    ...(realizado ? ([['Cobro', numeroVisible(fila)]] satisfies Renglones) : []),
    ...(realizado || esPropio(fila)
      ? []
      : ([['Cobrador', cobrador.nombre.trim() || 'Otra persona']] satisfies Renglones)),
    ['Cliente', cliente.nombre],
    ['Fecha cobro', fila.fecha_cobro],
    ['Saldo', conMoneda(fila.saldo, moneda.nombre)],
    ['Total cobro', conMoneda(divisas(fila.valor), moneda.nombre)],
  ];
}

/** How a detail is called where it has another name than on the form. */
const rotulos: Partial<Record<CodigoForma, Record<string, string>>> = {
  TC: { fecha: 'Fecha voucher', tipo: 'Tarjeta tipo' },
  TD: { fecha: 'Fecha', tipo: 'Tarjeta tipo' },
};

/** What the form of payment tells. Cash tells nothing, not even who paid. */
function pago(fila: CobroGuardado, forma: CodigoForma, detalle: Record<string, string>): unknown {
  if (forma === 'EF') return nothing;
  const campos = Object.entries(formaDe(forma).detalle);
  return html`
    ${dato('Nombre', fila.nombre)} ${dato('Cédula', fila.cedula)} ${dato('Teléfono', fila.telefono)}
    ${campos.map(([nombre, campo]) => dato(rotulos[forma]?.[nombre] ?? camposPago[campo].etiqueta, detalle[nombre]))}
  `;
}

/** The captions of a collection's pages. */
export const paginasCobro = ['Cobro', 'Facturas', 'Resumen'];

export function detalleCobro(fila: CobroGuardado, { realizado, lugar }: Detalle<never>): TemplateResult[] {
  const { tarj_cred, tarj_deb } = fila;
  // Whoever doesn't send it needs no card number.
  const tarjetas = !esPropio(fila) && { tarj_cred: sinTarjeta(tarj_cred), tarj_deb: sinTarjeta(tarj_deb) };
  const { cliente, cobrador, moneda, form_pago, form_pago1, forma, detalle, facturas } = leerCobro({
    ...fila,
    ...tarjetas,
  });
  const total = html`<strong class="total">${cabe(divisas(fila.valor))}</strong>`;
  return [
    seccion(
      'Cobro',
      html`
        ${realizado ? dato('Cobro', numeroVisible(fila), 'pd_pr') : nothing} ${dato('Cliente', cliente.nombre)}
        ${dato('Cobrador', cobrador.nombre.trim())}
        ${dato('Geolocalización', lugarDocumento(fila.geo_inicio, lugar), 'pd_geo')}
        ${dato('Saldo', fila.saldo)} ${dato('Valor', html`<strong>${divisas(fila.valor)}</strong>`)}
        ${dato('Fecha cobro', fila.fecha_cobro)} ${dato('Moneda', html`<span class="moneda">${moneda.nombre}</span>`)}
        ${dato('Forma de Cobro', form_pago.nombre)} ${dato('Subtipo de Cobro', form_pago1.nombre)}
        ${pago(fila, forma, detalle)} ${dato('Observaciones', fila.observaciones)}
      `,
    ),
    html`
      <div class="facturas">
        ${facturas.map(
          (una) =>
            html`<div class="factura">${factura(una, ['Nuevo saldo', conMoneda(una.saldo, una.moneda)])}</div>`,
        )}
      </div>
      <div class="importes">
        ${seccion(
          'Totales',
          html`${dato('Valor', divisas(fila.valor))} ${dato('Diferencia', '0.00')} ${dato('Total a pagar', total)}`,
        )}
      </div>
    `,
    html`<div class="importes">
      ${seccion(
        'Detalles',
        html`${dato('Total facturas', facturas.length)}
          ${dato('Moneda', html`<span class="moneda">${moneda.nombre}</span>`)}`,
      )}
      ${seccion('Factura', dato('Total', total))}
    </div>`,
  ];
}
