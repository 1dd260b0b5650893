import './pedidos.css';
import { html, type TemplateResult } from 'lit-html';
import {
  Box,
  CalendarDays,
  Circle,
  Cog,
  type IconNode,
  Info,
  Printer,
  RefreshCw,
  TriangleAlert,
  Truck,
  Users,
} from 'lucide';
import { icono } from '../iconos.ts';
import { renglon } from '../list/listado.vistas.ts';
import { cifra } from '../numeros.ts';
import { restaFechas, tiempo } from '../tiempo.ts';
import type { Pedido } from './pedidos.datos.ts';

type Luz = [encendida: boolean, dibujo: IconNode, color: string, nombre: string];

/** Lights that say something of an order. One that is off keeps its place. */
const luces = (...unas: Luz[]) =>
  unas.map(
    ([encendida, dibujo, color, nombre]) =>
      html`<span class="luz-pedido ${color} ${encendida ? '' : 'apagada'}" role="img" aria-label=${nombre} aria-hidden=${!encendida}>${icono(dibujo)}</span>`,
  );

const estados = ([aviso, transporte, embarque, cambio]: string): Luz[] => [
  [
    aviso === '1' || aviso === '2',
    TriangleAlert,
    aviso === '2' ? 'roja' : 'amarilla',
    aviso === '2' ? 'Advertencia grave' : 'Advertencia',
  ],
  [transporte === '1', Truck, 'roja', 'Transporte'],
  [embarque === '1', CalendarDays, 'gris', 'Fecha de embarque'],
  [cambio === '1', RefreshCw, 'morada', 'Pedido cambiado'],
];

const mensajes = (uno: Pedido): Luz[] => [
  [Boolean(uno.mensaje1 || uno.mensaje2), Box, 'naranja', 'Mensaje de bodega'],
  [Boolean(uno.mensaje3), Truck, 'roja', 'Mensaje de transporte'],
  [Boolean(uno.mensaje4), Users, 'roja', 'Otro mensaje'],
  [Boolean(uno.mensaje5), Cog, 'gris', 'Mensaje de producción'],
  [Boolean(uno.mensaje6), Info, 'azul', 'Información del pedido'],
];

/** Whole days since a date, below 0 before it. One that was never set is empty, or written in zeros. */
export const diasDesde = (fecha: string): string =>
  cifra(/[1-9]/.test(fecha) ? restaFechas(fecha, tiempo.fecha(new Date())) : Number.NaN);

/** An open order in a list. */
export const filaPedido = (uno: Pedido): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones en-pares">
      <div class="entero">${renglon('Pedido #', html`<strong>${cifra(uno.numero)}</strong>`)}</div>
      <div class="entero">${renglon('Cliente', html`<strong>${uno.cliente}</strong>`)}</div>
      <div class="sobre">${renglon('Fecha pedido', uno.fecha)}</div>
      <div class="sobre">${renglon(html`<b>Fecha entrega</b>`, uno.entrega)}</div>
      <div class="sobre">${renglon('Días desde la entrega', diasDesde(uno.entrega))}</div>
      <div class="sobre">${renglon(html`<b>Mensajes</b>`, luces(...mensajes(uno)))}</div>
      <div class="entero">${renglon('Transporte', uno.transporte)}</div>
      <div>
        ${renglon('Prep', html`${luces([uno.impreso, Printer, 'verde', 'Hoja impresa'])} # ${cifra(uno.preparacion)}`)}
      </div>
      <div>${renglon(html`<b>Listo</b>`, luces([uno.listo, Circle, 'verde llena', 'Listo']))}</div>
      <div class="entero">${renglon(html`<b>Estatus</b>`, luces(...estados(uno.estado)))}</div>
    </dl>
  </div>
`;
