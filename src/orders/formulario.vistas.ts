import '../shell/mandos.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Camera, EllipsisVertical, type IconNode, PenLine, ScanLine, Send } from 'lucide';
import { enDispositivo } from '../platform/dispositivo.ts';
import { buscarProducto } from '../products/agregar.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { vistaImagenes } from '../shell/files/imagenes.ts';
import { icono } from '../shell/iconos.ts';
import { hayLectorCamara } from '../shell/lector.ts';
import { divisas, sumar } from '../shell/numeros.ts';
import { type IdsPestanas, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { campo, ligado } from '../shell/record/formulario.ts';
import { cabe, dato } from '../shell/vistas.ts';
import { elegido, porcentaje } from './documento.reglas.ts';
import { type Abierto, type Formulario, type Lista, type Pagina, vars } from './estado.ts';
import { type free_goods_entry, Prod_Promociones, subtotal, type Totales, valorar } from './lineas.reglas.ts';
import { type AccionesLinea, lineas, lineasGratis } from './lineas.vistas.ts';
import { esCotizacion, modo } from './modo.ts';
import type { order_item } from './pedidos.tipos.ts';

/** What the form's controls do. */
export interface AccionesFormulario {
  atras(): void;
  tabs(pagina: number): void;
  cliente(): void;
  fecha(div: string): void;
  elegir(lista: Lista, codigo: string): void;
  escribirDescuento(texto: string): void;
  dejarDescuento(): void;
  buscar_item(): void;
  linea(linea: order_item): AccionesLinea;
  gratis(una: free_goods_entry): AccionesLinea;
  confirmar(): void;
  droplist(): void;
  /** The device's help: a picture, a signature, a scanned code. */
  imagen_nueva(): void;
  firma(): void;
  codigo_barras(): void;
  icons(numero: number): void;
}

export const idsFormulario: IdsPestanas = { contenido: 'pn_contenido', pagina: 'pn_pestana', boton: 'tab' };

type Ayuda = [nombre: string, dibujo: IconNode, hacer: () => void];

/** The device's help with a document, as far as the device has it. */
const ayudas = (a: AccionesFormulario): Ayuda[] => [
  ...(enDispositivo ? [['Agregar imagen', Camera, a.imagen_nueva] satisfies Ayuda] : []),
  ['Firmar', PenLine, a.firma],
  ...(hayLectorCamara ? [['Escanear producto', ScanLine, a.codigo_barras] satisfies Ayuda] : []),
];

/** The fields of the head. What the lines are priced by is locked while there are any. */
function encabezado(una: Abierto, a: AccionesFormulario): TemplateResult {
  const uno = una.estado;
  const conLineas = uno.lineas.length > 0;
  /** Here a mark outlives the writing. */
  const fijo = <N extends 'contacto' | 'observaciones' | Lista>(nombre: N) => ({
    ...ligado(una, nombre),
    id: `pn_${nombre}`,
    escribir: (valor: string) => una.poner({ [nombre]: valor }),
  });
  const lista = (nombre: Lista, etiqueta: string, bloqueado = false) =>
    campo({
      ...fijo(nombre),
      forma: 'lista',
      etiqueta,
      opciones: uno.listas[nombre]?.map((codigo) => [codigo.id, codigo.nombre]),
      escribir: (codigo) => a.elegir(nombre, codigo),
      bloqueado,
    });
  const fecha = (nombre: 'fecha_pedido' | 'fecha_entrega', etiqueta: unknown) =>
    campo({
      ...ligado(una, nombre),
      id: `pn_${nombre}`,
      forma: 'fecha',
      etiqueta,
      abrir: () => a.fecha(`pn_${nombre}`),
    });
  return html`
    <div class="formulario marcas-fijas">
      ${campo({
        id: 'pn_cliente',
        forma: 'traido',
        etiqueta: 'Cliente',
        valor: uno.cliente?.nombre ?? '',
        falta: ligado(una, 'cliente').falta,
        marcador: 'Elegir cliente',
        abrir: a.cliente,
      })}
      ${campo({ ...fijo('contacto'), etiqueta: 'Contacto', bloqueado: conLineas })}
      ${lista('vendedor', 'Vendedor', true)}
      <div class="pareja">
        ${fecha('fecha_pedido', html`<span id="tit_fecha">${modo.fecha}</span>`)}
        ${fecha('fecha_entrega', 'Fecha entrega')}
      </div>
      <div class="pareja nombres">
        ${lista('moneda', 'Moneda', conLineas)} ${lista('bodega', 'Bodega', conLineas)}
      </div>
      <div class="pareja nombres" @focusout=${a.dejarDescuento}>
        ${lista('transporte', 'Transporte')}
        ${campo({
          id: 'pn_descuento_porc',
          forma: 'numero',
          etiqueta: 'Descuento %',
          valor: uno.descuento,
          escribir: a.escribirDescuento,
          // A quotation leaves without one: its customer would never see it.
          bloqueado: esCotizacion || !uno.descuentoMaximo,
        })}
      </div>
      ${campo({ ...fijo('observaciones'), forma: 'parrafo', etiqueta: 'Observaciones' })}
      <div id="pn_icons" class="ayudas">
        ${ayudas(a).map(
          ([nombre, dibujo, hacer], n) => html`<button
            type="button"
            class="secundario ${uno.icono === n ? 'activo' : ''}"
            @click=${() => {
              a.icons(n);
              hacer();
            }}
          >
            ${icono(dibujo)}${nombre}
          </button>`,
        )}
      </div>
      ${vistaImagenes(uno.adjuntos, (adjuntos) => una.poner({ adjuntos }))}
    </div>
  `;
}

/** Said while its prices aren't those of today. */
const notaPrecios = ({ lineas, preciosDe }: Formulario) =>
  lineas.length && preciosDe ? html`<p class="de-otro-dia">Precios del ${preciosDe}</p>` : nothing;

function productos(una: Abierto, a: AccionesFormulario): TemplateResult {
  const uno = una.estado;
  const valoradas = valorar(uno.lineas);
  return html`
    ${buscarProducto(uno.buscado, (buscado) => una.poner({ buscado }), a.buscar_item)}
    ${notaPrecios(uno)}
    <div id="pn_productos" class="lineas">${lineas(valoradas, a.linea)}</div>
    <div id="pn_productos_promo" class="lineas">
      ${lineasGratis(Prod_Promociones(uno.lineas), ({ cantidad }) => cantidad, a.gratis)}
    </div>
    <p id="pn_p_subtotal" class="subtotal">Subtotal: ${divisas(subtotal(valoradas))}</p>
  `;
}

/** The totals are missing while nobody knows them. */
function resumen(uno: Formulario, a: AccionesFormulario, totales?: Totales): TemplateResult {
  const importe = (total: keyof Totales) => (totales ? divisas(totales[total]) : sinCalcular);
  const piezas = sumar(...uno.lineas.map(({ cantidad }) => cantidad));
  return html`
    <p class="gran-total">
      <span>Total</span><strong id="pn_fact_9">${cabe(importe('tot_fin'))}</strong>
      <span id="pn_moneda2" class="moneda">${elegido(uno, 'moneda').nombre}</span>
    </p>
    ${notaPrecios(uno)}
    <div class="importes">
      ${seccion(
        'Detalles',
        html`${dato('Artículos', uno.lineas.length, 'pn_articulos')} ${dato('Piezas', piezas, 'pn_piezas')}`,
      )}
      ${seccion(
        'Totales',
        html`${dato('Subtotal', importe('sub_tot_1'), 'pn_fact_5')}
          ${dato('Descuento %', porcentaje(uno.descuento), 'pn_fact_desc')}
          ${dato('Descuento', importe('val_descuen'), 'pn_fact_6')}
          ${dato('Subtotal con descuento', importe('sub_tot_2'), 'pn_fact_7')}
          ${dato('Impuestos', importe('tot_impuesto'), 'pn_fact_8')}`,
      )}
    </div>
    <div class="barra-enviar">
      <button id="pn_confirmar" class="enviar" @click=${a.confirmar}>
        ${icono(Send)}Enviar ${modo.documento.toLowerCase()}
      </button>
    </div>
  `;
}

/** What stands in place of an amount that the server hasn't calculated, in the summary and in the kept document. */
export const sinCalcular = 'Sin calcular';

export function vistaFormulario(una: Abierto, a: AccionesFormulario, totales?: Totales): TemplateResult {
  const propias: Pagina[] = [
    [modo.documento, encabezado(una, a)],
    ['Productos', productos(una, a)],
    ['Resumen', resumen(una.estado, a, totales)],
  ];
  return vistaDetalle({
    id: 'v_pedido_nuevo',
    idTitulo: 'tit_nuevo',
    titulo: modo.formulario,
    volver: a.atras,
    controles: html`
      <button id="pn_toggle" class="simple" aria-label="Acciones" ?hidden=${edicionActual().edicion !== 'full'} @click=${a.droplist}>
        ${icono(EllipsisVertical)}
      </button>
      <div id="pn_droplist" class="droplist">
        ${ayudas(a).map(([nombre, dibujo, hacer]) => html`<button @click=${hacer}>${icono(dibujo)}${nombre}</button>`)}
      </div>
    `,
    ids: idsFormulario,
    pestanas: vars.opciones.paginas?.(una, propias) ?? propias,
    alElegir: a.tabs,
  });
}
