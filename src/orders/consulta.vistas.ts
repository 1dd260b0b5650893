import { html, nothing, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { keyed } from 'lit-html/directives/keyed.js';
import { ChevronRight, Search } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { divisas } from '../shell/numeros.ts';
import { type IdsPestanas, noCargado, seccion, tarjetas, vistaDetalle } from '../shell/record/detalle.ts';
import { type ConFaltas, campo, ligado } from '../shell/record/formulario.ts';
import { teclaComoToque } from '../shell/toque.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabe, dato, vacia, valorVisible } from '../shell/vistas.ts';
import type {
  ClienteConsulta,
  DocumentoPedido,
  Encabezado,
  LineaEnviada,
  PedidoEnviado,
} from './consulta.datos.ts';
import { totalesEnviado } from './consulta.reglas.ts';

/** What the server tells: missing while it's on its way, `null` when it didn't come. */
type Leido<T> = T | null | undefined;

/** The order that is open. What comes late is written into the one that asked. */
export interface PedidoAbierto {
  fila: PedidoEnviado;
  /** Empty when the server doesn't show it. */
  encabezado?: Leido<Encabezado[]>;
  sucursal?: string | undefined;
  lineas?: Leido<LineaEnviada[]>;
  /** A text when the server doesn't know the order. */
  trazabilidad?: Leido<DocumentoPedido[] | string>;
}

export interface Consulta extends ConFaltas {
  /** 0 filter, 1 list, 2 the open order, 3 what followed it. */
  pestana: number;
  titulo: string;
  fecha1: string;
  fecha2: string;
  cliente?: ClienteConsulta;
  num_ped: string;
  /** The orders that were found, in the parts that they are drawn in. */
  pedidos?: Leido<PedidoEnviado[][]>;
  cuenta: string;
  /** Missing while orders are only searched for. */
  abierto?: PedidoAbierto | undefined;
}

interface AccionesConsulta {
  tabs(pestana: number): void;
  usuarios(): void;
  detalles(fila: PedidoEnviado): void;
  pedirLineas(abierto: PedidoAbierto): void;
  atras_2(): void;
}

export const idsConsulta: IdsPestanas = {
  contenido: 'consulta_contenido',
  pagina: 'consulta_pagina',
  boton: 'consulta_tab',
};

export const vistaConsulta = (una: Abierta<Consulta>, a: AccionesConsulta): TemplateResult => {
  const { pestana, titulo, cuenta, abierto } = una.estado;
  return vistaDetalle({
    id: 'consulta',
    idTitulo: 'consulta_titulo',
    titulo,
    volver: abierto && a.atras_2,
    controles: html`<output id="consulta_num" ?hidden=${pestana !== 1}>${cuenta}</output>`,
    ids: idsConsulta,
    pestana,
    sinBoton: abierto ? [0] : [2, 3],
    alElegir: a.tabs,
    pestanas: [
      ['Filtro', filtro(una, a)],
      ['Pedidos', lista(una.estado, a)],
      ['Detalle', abierto ? detalle(abierto, a) : html``],
      ['Trazabilidad', abierto ? trazabilidad(abierto, a) : html``],
    ],
  });
};

export const filaCliente = ({ codigo, nombre }: ClienteConsulta): TemplateResult => html`
  <div class="ficha">
    ${celdaMiniatura('C', codigo)}
    <div class="datos"><strong>${codigo}</strong><p>${nombre}</p></div>
  </div>
`;

function filtro(una: Abierta<Consulta>, a: AccionesConsulta): TemplateResult {
  const { cliente } = una.estado;
  const buscar = (envio: Event) => {
    envio.preventDefault();
    a.tabs(1);
  };
  return html`
    <form class="formulario" @submit=${buscar}>
      <p class="suave">Busca por fecha, por cliente o por número de pedido.</p>
      <div class="campo">
        <span class="nombre">Cliente</span>
        <button id="id_cliente" type="button" class="elegir ${cliente ? '' : 'vacio'}" @click=${a.usuarios}>
          ${cliente ? keyed(cliente, filaCliente(cliente)) : html`<span>Elegir cliente</span>`}${icono(ChevronRight)}
        </button>
      </div>
      <div class="pareja">
        ${campo({ ...ligado(una, 'fecha1'), forma: 'fecha', etiqueta: 'Desde' })}
        ${campo({ ...ligado(una, 'fecha2'), forma: 'fecha', etiqueta: 'Hasta' })}
      </div>
      ${campo({ ...ligado(una, 'num_ped'), forma: 'numero', etiqueta: 'Número de pedido' })}
      <button>${icono(Search)}Buscar pedidos</button>
    </form>
  `;
}

const estados: Record<string, string> = {
  Ro: 'Pedido cerrado',
  Az: 'Pedido sin asignación',
  Am: 'Pedido con asignación parcial',
  Ve: 'Pedido asignado totalmente',
};

/** An order in a state that the app doesn't know takes part in the count alone. */
function tarjeta(fila: PedidoEnviado, a: AccionesConsulta) {
  const { cliente, numero, nombre, fecha, descripcion, estado } = fila;
  const texto = estados[estado];
  return texto
    ? html`<div class="ficha" role="button" tabindex="0" @click=${() => a.detalles(fila)} @keydown=${teclaComoToque}>
        <dl class="renglones">
          ${renglon('ID', cliente)} ${renglon('Pedido N°.', html`<strong>${numero}</strong>`)}
          ${renglon('Cliente', html`<strong>${nombre}</strong>`)} ${renglon('Fecha', fecha)}
          ${renglon('Estatus', descripcion)} ${renglon('Estatus', html`<i class="bola ${estado}"></i>${texto}`)}
        </dl>
      </div>`
    : nothing;
}

const lista = ({ pedidos }: Consulta, a: AccionesConsulta) =>
  html`<div id="consulta_pedidos">
    ${cargado(
      pedidos,
      () => a.tabs(1),
      (tandas) =>
        tandas.length
          ? tandas.map((tanda) =>
              guard([tanda], () => html`<div class="tanda">${tanda.map((fila) => tarjeta(fila, a))}</div>`),
            )
          : vacia('Sin registros'),
    )}
  </div>`;

const cargado = <T>(leido: Leido<T>, reintentar: () => void, dibujar: (leido: T) => unknown): unknown =>
  leido ? dibujar(leido) : noCargado(leido === null, reintentar);

const detalle = (abierto: PedidoAbierto, a: AccionesConsulta) =>
  html`${cargado(
    abierto.encabezado,
    () => a.detalles(abierto.fila),
    ([uno]) =>
      uno
        ? html`<div class="secciones">${datosPedido(uno, abierto.sucursal)}</div>
            <h2 class="titulo-seccion">Productos</h2>
            <div id="consulta_lineas">${cargado(abierto.lineas, () => a.pedirLineas(abierto), productos)}</div>`
        : vacia('Este pedido no está confirmado, o fue anulado.'),
  )}`;

const datosPedido = (uno: Encabezado, sucursal: unknown) => html`
  ${seccion(
    'Pedido',
    html`${dato('Pedido N°.', uno.numero)} ${dato('Fecha pedido', uno.fecha)}
      ${dato('Válido desde', uno.desde, 'fecha2_ped')} ${dato('Válido hasta', uno.hasta, 'fecha_val')}
      ${dato('Moneda', uno.moneda === 'MN' ? 'Pesos' : 'Dólares')} ${dato('Vendedor', uno.vendedor)}
      ${dato('Medio de captura', 'Ninguno')}`,
  )}
  ${seccion(
    'Cliente',
    html`${dato('Cliente', uno.nombre)} ${dato('RFC', uno.fiscal)}
      ${dato('Ciudad', [uno.ciudad, uno.estado].filter(Boolean).join(' / '))} ${dato('Solicitante', uno.solicitante)}`,
  )}
  ${seccion(
    'Entrega',
    html`${dato('Sucursal', sucursal)} ${dato('Bodega', uno.bodega)} ${dato('Transporte', uno.transporte)}
      ${dato('Cajas', 0)}`,
  )}
  ${seccion(
    'Referencias',
    html`${dato('Pedido manual', uno.manual, 'ped_manual')} ${dato('Contrato', uno.contrato, 'contrato')}
      ${dato('Orden de compra', uno.ordenCliente)} ${dato('Cotización de origen', uno.cotizacion || '', 'cotiza_org')}
      ${dato('Memo', uno.memo)}`,
  )}
`;

const celda = (etiqueta: string, valor: unknown) =>
  html`<div><dt>${etiqueta}</dt><dd>${valorVisible(valor)}</dd></div>`;

function productos(lineas: LineaEnviada[]) {
  const { subtotal, impuestos, total } = totalesEnviado(lineas);
  return html`
    ${tarjetas(lineas.map(producto))}
    <dl class="datos-registro importes">
      ${dato('Subtotal', divisas(subtotal), 'consulta_subtotal')}
      ${dato('Impuestos', divisas(impuestos), 'consulta_impuestos')}
      ${dato('Total', html`<strong>${cabe(divisas(total))}</strong>`, 'consulta_total')}
    </dl>
  `;
}

const producto = (una: LineaEnviada) => html`
  <dl class="tarjeta celdas">
    ${celda('Código', una.codigo)} ${celda('Nombre', html`<strong>${una.nombre}</strong>`)}
    ${celda('Cantidad', una.cantidad)} ${celda('Precio Unitario', divisas(una.precio))}
    ${celda('Total', divisas(una.total))} ${celda('Descuento', divisas(una.descuento))}
    ${celda('UM', una.unidad)} ${celda('Impuesto 1', divisas(una.impuesto1))}
    ${celda('Impuesto 2', divisas(una.impuesto2))}
  </dl>
`;

const documento = (uno: DocumentoPedido) => html`
  <dl class="tarjeta">
    ${dato('Tipo Documento', uno.tipo)} ${dato('N° Documento', uno.numero)} ${dato('Fecha', uno.fecha)}
    ${dato('Hora', uno.hora)} ${dato('Usuario', uno.usuario)}
  </dl>
`;

const trazabilidad = ({ fila, trazabilidad }: PedidoAbierto, a: AccionesConsulta) => html`
  ${seccion('Pedido', html`${dato('Pedido N°.', fila.numero, 'num_orden')} ${dato('Cliente', fila.nombre, 'cliente_nomb')}`)}
  <h2 class="titulo-seccion">Documentos</h2>
  <div id="consulta_documentos">
    ${cargado(
      trazabilidad,
      () => a.tabs(3),
      (leida) =>
        typeof leida !== 'string' && leida.length
          ? html`<div class="tarjetas">${leida.map(documento)}</div>`
          : vacia(leida.length ? String(leida) : 'Sin registros'),
    )}
  </div>
`;
