import './preparacion.css';
import { html, type TemplateResult } from 'lit-html';
import { repeat } from 'lit-html/directives/repeat.js';
import { Calculator, Search } from 'lucide';
import { sinCambios, tarjeta } from '../shell/dispatch/lineas.vistas.ts';
import type { Pedido } from '../shell/dispatch/pedidos.datos.ts';
import { diasDesde } from '../shell/dispatch/pedidos.vistas.ts';
import { icono } from '../shell/iconos.ts';
import { conmutador, renglon } from '../shell/list/listado.vistas.ts';
import { cifra } from '../shell/numeros.ts';
import { noCargado, vistaDetalle } from '../shell/record/detalle.ts';
import type { Abierta } from '../shell/vista.ts';
import { vacia, valorVisible } from '../shell/vistas.ts';
import type { ConLecturas } from './lecturas.ts';
import { type Linea, type Orden, totales } from './preparacion.reglas.ts';

/** An order that is being picked. */
export interface Preparacion extends ConLecturas {
  pedido: Pedido;
  lineas?: Linea[] | undefined;
  /** The products have come, or won't. */
  leido: boolean;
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
    <div class="sobre">${renglon('Fecha pedido', html`<span id="prep_fe_ped">${fecha}</span>`)}</div>
    <div class="sobre">${renglon('Fecha entrega', html`<span id="prep_fe_entr">${valorVisible(entrega)}</span>`)}</div>
    <div class="sobre">${renglon('Días desde el pedido', html`<span id="prep_dias">${diasDesde(fecha)}</span>`)}</div>
    <div class="sobre">${renglon('Transporte', html`<span id="prep_transp">${valorVisible(transporte)}</span>`)}</div>
  </dl>
`;

function productos(uno: Preparacion, lineas: Linea[], a: Acciones): TemplateResult {
  const suma = totales(lineas);
  const esLeida = ({ barras }: Linea) => uno.leida !== '' && barras === uno.leida;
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
              (linea) => sinCambios(linea, esLeida(linea), (leida) => producto(linea, leida, a)),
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
  const lugar = html`Ubicación: ${valorVisible(ubicacion)}`;
  const teclear = () => a.cantidades(linea);
  return tarjeta({
    codigo,
    nombre,
    leida,
    datos: html`<p>UM: ${unidad}</p>`,
    nota: nota
      ? html`<button class="simple ubicacion" @click=${() => a.tabla_det(nota)}>${lugar}</button>`
      : html`<p class="ubicacion">${lugar}</p>`,
    cuentas: [
      { rotulo: 'Por despachar:', valor: cifra(cantidad) },
      { rotulo: 'Preparado:', valor: preparada ?? icono(Calculator), alTocar: teclear },
    ],
    opciones: [
      { nombre: 'Ver producto', icono: Search, alTocar: () => a.producto_detalle(codigo) },
      { nombre: 'Cantidad', icono: Calculator, alTocar: teclear },
    ],
  });
}
