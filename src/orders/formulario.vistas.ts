import { html, type TemplateResult } from 'lit-html';
import {
  CalendarDays,
  Camera,
  ChevronRight,
  EllipsisVertical,
  type IconNode,
  PackagePlus,
  PenLine,
  ScanLine,
  Send,
} from 'lucide';
import { enDispositivo } from '../platform/dispositivo.ts';
import { icono } from '../shell/iconos.ts';
import { hayLectorCamara } from '../shell/lector.ts';
import { type IdsPestanas, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { dato } from '../shell/vistas.ts';
import { modo } from './modo.ts';
import type { Codigo } from './pedidos.tipos.ts';

/** What the form's controls do. */
export interface AccionesFormulario {
  atras(): void;
  tabs(pagina: number): void;
  cliente(): void;
  fecha(div: string): void;
  escribirDescuento(): void;
  dejarDescuento(): void;
  agregar_item(): void;
  buscar_item(): void;
  confirmar(): void;
  droplist(): void;
  /** The device's help: a picture, a signature, a scanned code. */
  imagen_nueva(): void;
  firma(): void;
  codigo_barras(): void;
  icons(numero: number): void;
}

export const idsFormulario: IdsPestanas = { contenido: 'pn_contenido', pagina: 'pn_pestana', boton: 'tab' };

const campo = (etiqueta: unknown, control: unknown) =>
  html`<label class="campo"><span>${etiqueta}</span>${control}</label>`;

const eleccion = (id: string, clase = 'moneda') => html`<select id=${id} class=${clase}></select>`;

const fecha = (id: string, a: AccionesFormulario) => html`
  <span class="campo-fecha">
    <input id=${id} readonly placeholder="dd/mm/aaaa" @click=${() => a.fecha(id)} />${icono(CalendarDays)}
  </span>
`;

type Ayuda = [nombre: string, dibujo: IconNode, hacer: () => void];

/** The device's help with a document, as far as the device has it. */
const ayudas = (a: AccionesFormulario): Ayuda[] => [
  ...(enDispositivo ? [['Agregar imagen', Camera, a.imagen_nueva] satisfies Ayuda] : []),
  ['Firmar', PenLine, a.firma],
  ...(hayLectorCamara ? [['Escanear producto', ScanLine, a.codigo_barras] satisfies Ayuda] : []),
];

const encabezado = (a: AccionesFormulario): TemplateResult => html`
  <div class="formulario">
    ${campo(
      'Cliente',
      html`<button id="pn_cliente" type="button" class="elegir" @click=${a.cliente}>
        <span id="pn_cliente_nombre"></span>${icono(ChevronRight)}
      </button>`,
    )}
    ${campo('Contacto', html`<input id="pn_contacto" autocomplete="off" />`)}
    ${campo('Vendedor', eleccion('pn_vendedor', ''))}
    <div class="pareja">
      ${campo(html`<span id="tit_fecha">${modo.fecha}</span>`, fecha('pn_fecha_pedido', a))}
      ${campo('Fecha entrega', fecha('pn_fecha_entrega', a))}
    </div>
    <div class="pareja" style="grid-template-columns: 2fr 3fr">
      ${campo('Moneda', eleccion('pn_moneda'))} ${campo('Bodega', eleccion('pn_bodega'))}
    </div>
    <div class="pareja" style="grid-template-columns: 3fr 2fr">
      ${campo('Transporte', eleccion('pn_transporte'))}
      ${campo(
        'Descuento %',
        html`<input
          id="pn_descuento_porc"
          type="text"
          inputmode="decimal"
          autocomplete="off"
          @input=${a.escribirDescuento}
          @blur=${a.dejarDescuento}
        />`,
      )}
    </div>
    ${campo('Observaciones', html`<textarea id="pn_observaciones" class="auto" rows="2"></textarea>`)}
    <div id="pn_icons" class="ayudas">
      ${ayudas(a).map(
        ([nombre, dibujo, hacer], n) => html`<button
          type="button"
          class="secundario"
          @click=${() => {
            a.icons(n);
            hacer();
          }}
        >
          ${icono(dibujo)}${nombre}
        </button>`,
      )}
    </div>
    <section id="pn_adjuntos" class="adjuntos" hidden>
      <h2 class="titulo-seccion">Adjuntos</h2>
      <p class="suave">Se quedan en esta pantalla; no se envían con el documento.</p>
    </section>
  </div>
`;

const lineas = (a: AccionesFormulario): TemplateResult => html`
  <form
    class="agregar"
    role="search"
    @submit=${(envio: Event) => {
      envio.preventDefault();
      a.buscar_item();
    }}
  >
    <input
      id="var_items_busq"
      type="search"
      enterkeyhint="search"
      autocomplete="off"
      placeholder="Buscar..."
      aria-label="Buscar producto"
    />
    <button type="button" @click=${a.agregar_item}>${icono(PackagePlus)}Agregar</button>
  </form>
  <div id="pn_productos" class="lineas"></div>
  <div id="pn_productos_promo" class="lineas promociones"></div>
  <p id="pn_p_subtotal" class="subtotal"></p>
`;

const resumen = (a: AccionesFormulario): TemplateResult => html`
  <p class="gran-total"><span>Total</span><strong id="pn_fact_9"></strong> <span id="pn_moneda2" class="moneda"></span></p>
  <div class="importes">${seccion('Detalles', html`${dato('Artículos', '', 'pn_articulos')} ${dato('Piezas', '', 'pn_piezas')}`)}
  ${seccion(
    'Totales',
    html`${dato('Subtotal', '', 'pn_fact_5')} ${dato('Descuento %', '', 'pn_fact_desc')}
      ${dato('Descuento', '', 'pn_fact_6')} ${dato('Subtotal con descuento', '', 'pn_fact_7')}
      ${dato('Impuestos', '', 'pn_fact_8')}`,
  )}</div>
  <button id="pn_confirmar" class="enviar" @click=${a.confirmar}>${icono(Send)}Enviar ${modo.documento.toLowerCase()}</button>
`;

export const vistaFormulario = (a: AccionesFormulario): TemplateResult =>
  vistaDetalle({
    id: 'v_pedido_nuevo',
    idTitulo: 'tit_nuevo',
    titulo: modo.formulario,
    volver: a.atras,
    controles: html`
      <button id="pn_toggle" class="simple" aria-label="Acciones" @click=${a.droplist}>${icono(EllipsisVertical)}</button>
      <div id="pn_droplist" class="droplist">
        ${ayudas(a).map(([nombre, dibujo, hacer]) => html`<button @click=${hacer}>${icono(dibujo)}${nombre}</button>`)}
      </div>
    `,
    ids: idsFormulario,
    pestanas: [
      [modo.documento, encabezado(a)],
      ['Productos', lineas(a)],
      ['Resumen', resumen(a)],
    ],
    alElegir: a.tabs,
  });

export const opciones = (codigos: Codigo[]): TemplateResult =>
  html`${codigos.map(({ id, nombre }) => html`<option value=${id}>${nombre}</option>`)}`;
