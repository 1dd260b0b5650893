import './preparacion.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import {
  Box,
  Calculator,
  CalendarDays,
  Circle,
  Cog,
  type IconNode,
  Info,
  Printer,
  RefreshCw,
  Search,
  TriangleAlert,
  Truck,
  Users,
} from 'lucide';
import { icono } from '../shell/iconos.ts';
import { conmutador, renglon } from '../shell/list/listado.vistas.ts';
import { cifra } from '../shell/numeros.ts';
import { noCargado, vistaDetalle } from '../shell/record/detalle.ts';
import { restaFechas, tiempo } from '../shell/tiempo.ts';
import type { Abierta } from '../shell/vista.ts';
import { vacia } from '../shell/vistas.ts';
import { sinCambios, tarjeta } from './lineas.vistas.ts';
import type { Pedido } from './preparacion.datos.ts';
import { type Linea, type Orden, totales } from './preparacion.reglas.ts';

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

/** Whole days since a date, below 0 before it. */
const dias = (fecha: string): string =>
  cifra(fecha ? restaFechas(fecha, tiempo.fecha(new Date())) : Number.NaN);

export const filaPedido = (uno: Pedido): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones en-pares">
      <div class="entero">${renglon('Pedido #', html`<strong>${cifra(uno.numero)}</strong>`)}</div>
      <div class="entero">${renglon('Cliente', html`<strong>${uno.cliente}</strong>`)}</div>
      <div>${renglon('Fecha pedido', uno.fecha)}</div>
      <div>${renglon(html`<b>Fecha entrega</b>`, uno.entrega)}</div>
      <div>${renglon('Dias', dias(uno.entrega))}</div>
      <div>${renglon(html`<b>Mensajes</b>`, luces(...mensajes(uno)))}</div>
      <div class="entero">${renglon('Transporte', uno.transporte)}</div>
      <div>
        ${renglon('Prep', html`${luces([uno.impreso, Printer, 'verde', 'Hoja impresa'])} # ${cifra(uno.preparacion)}`)}
      </div>
      <div>${renglon(html`<b>Listo</b>`, luces([uno.listo, Circle, 'verde llena', 'Listo']))}</div>
      <div class="entero">${renglon(html`<b>Status</b>`, luces(...estados(uno.estado)))}</div>
    </dl>
  </div>
`;

/** An order that is being picked. */
export interface Preparacion {
  pedido: Pedido;
  lineas?: Linea[] | undefined;
  /** The products have come, or won't. */
  leido: boolean;
  /** Codes that were read before the products came. */
  porContar: readonly string[];
  /** The code that was read last, while its products are marked. */
  leida: string;
  orden: Orden;
  /** What a code does besides showing its product. */
  suma: boolean;
}

interface Acciones {
  atras(): void;
  reintentar(): void;
  ordenar(orden: Orden): void;
  elegirModo(suma: boolean): void;
  cantidades(linea: Linea): void;
  producto_detalle(codigo: string): void;
  tabla_det(nota: string): void;
}

const ordenes: [Orden, string][] = [
  ['codigo', 'Código'],
  ['nombre', 'Nombre'],
  ['ubicacion', 'Ubicación'],
];

export const vistaPreparacion = ({ estado: uno }: Abierta<Preparacion>, a: Acciones): TemplateResult =>
  vistaDetalle({
    id: 'modprepdetal',
    idTitulo: 'modpreplabel',
    titulo: `Pedido # ${cifra(uno.pedido.numero)}`,
    volver: a.atras,
    ids: { contenido: 'modpreppestanas', pagina: 'modclipesta', boton: 'modcont' },
    pestanas: [
      [
        'Pedido',
        html`${encabezado(uno.pedido)} ${uno.lineas ? productos(uno, uno.lineas, a) : noCargado(uno.leido, a.reintentar)}`,
      ],
    ],
  });

const encabezado = ({ cliente, fecha, entrega, transporte }: Pedido) => html`
  <dl class="renglones en-pares encabezado">
    <div class="entero">${renglon('Cliente', html`<strong id="prep_clnt">${cliente}</strong>`)}</div>
    <div>${renglon('Fecha pedido', html`<span id="prep_fe_ped">${fecha}</span>`)}</div>
    <div>${renglon('Fecha entrega', html`<span id="prep_fe_entr">${entrega}</span>`)}</div>
    <div>${renglon('Dias', html`<span id="prep_dias">${dias(fecha)}</span>`)}</div>
    <div>${renglon('Transporte', html`<span id="prep_transp">${transporte}</span>`)}</div>
  </dl>
`;

function productos(uno: Preparacion, lineas: Linea[], a: Acciones): TemplateResult {
  const suma = totales(lineas);
  return html`
    ${conmutador({
      id: 'prep_scan',
      nombre: 'Al leer un código',
      opciones: ['Buscar producto', 'Sumar uno'],
      elegida: uno.suma ? 1 : 0,
      alElegir: (n) => a.elegirModo(n === 1),
    })}
    ${conmutador({
      id: 'prep_orden',
      nombre: 'Ordenar por',
      opciones: ordenes.map(([, nombre]) => nombre),
      elegida: ordenes.findIndex(([orden]) => orden === uno.orden),
      alElegir: (n) => a.ordenar(ordenes[n]?.[0] ?? 'codigo'),
    })}
    <div id="prepa_productos" class="tarjetas-linea">
      ${
        lineas.length
          ? repeat(
              lineas,
              ({ lugar }) => lugar,
              (linea) => sinCambios(linea, linea.barras === uno.leida, (leida) => producto(linea, leida, a)),
            )
          : vacia('Sin registros')
      }
    </div>
    <div class="totales-linea">
      <p id="total_productos">Productos: \u00a0\u00a0${suma.productos}</p>
      <p>Preparadas: ${suma.preparados}</p>
      <p id="total_unidades">Total Unidades: ${cifra(suma.unidades)}</p>
      <p>Total Unidades: ${suma.unidadesPreparadas}</p>
    </div>
  `;
}

function producto(linea: Linea, leida: boolean, a: Acciones): TemplateResult {
  const { codigo, nombre, unidad, ubicacion, nota, cantidad, preparada } = linea;
  const lugar = html`Ubicación : ${ubicacion}`;
  const teclear = () => a.cantidades(linea);
  return tarjeta({
    codigo,
    nombre,
    leida,
    datos: html`<p>UM : ${unidad}</p>`,
    nota: nota
      ? html`<button class="simple ubicacion" @click=${() => a.tabla_det(nota)}>${lugar}</button>`
      : html`<p class="ubicacion">${lugar}</p>`,
    cuentas: [
      { rotulo: 'x Despachar : ', valor: cifra(cantidad) },
      { rotulo: 'Preparado:', valor: preparada ?? nothing, alTocar: teclear },
    ],
    opciones: [
      { nombre: 'Ver producto', icono: Search, alTocar: () => a.producto_detalle(codigo) },
      { nombre: 'Cantidad', icono: Calculator, alTocar: teclear },
    ],
  });
}
