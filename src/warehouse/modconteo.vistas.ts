import './modconteo.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { guard } from 'lit-html/directives/guard.js';
import { repeat } from 'lit-html/directives/repeat.js';
import { Barcode, Calculator, Check, MessageSquareText, Pencil, ScanLine, Search, Star } from 'lucide';
import { sinCambios, tarjeta } from '../shell/dispatch/lineas.vistas.ts';
import { icono } from '../shell/iconos.ts';
import { hayLectorCamara } from '../shell/lector.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { filaConOpciones } from '../shell/list/opciones.ts';
import { cifra } from '../shell/numeros.ts';
import { noCargado, seccion } from '../shell/record/detalle.ts';
import { sesion } from '../shell/sesion.ts';
import { esRepetido } from '../shell/toque.ts';
import { cabecera, dato, vacia, valorVisible } from '../shell/vistas.ts';
import type { ConLecturas } from './lecturas.ts';
import type { Conteo } from './modconteo.datos.ts';
import {
  conteoDe,
  type Entrada,
  halladas,
  nombreControl,
  type Producto,
  porPiezas,
} from './modconteo.reglas.ts';

export const filaConteo = ({
  documento,
  conteo,
  bodega,
  fecha,
  observaciones,
}: Conteo): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('Invt. Físico #', html`<strong>${documento}</strong>`)} ${renglon('Conteo #', conteo || '—')}
      ${renglon('Bodega', bodega)} ${renglon('Fecha toma', fecha)} ${renglon('Observaciones', observaciones)}
    </dl>
  </div>
`;

/** The count that is being taken. */
export interface Abierto extends ConLecturas {
  conteo: Conteo;
  /** Place of the product whose serials, boxes or lots are open: codes are for it. */
  abierto?: number | undefined;
  /** Missing until they have come. */
  productos?: Producto[];
  leido: boolean;
  /** The button at the foot that was touched last. */
  pestana: number;
  /** Something was counted that isn't kept among the finished counts. */
  cambiado: boolean;
}

interface Acciones {
  atras(): void;
  reintentar(): void;
  tabs(pestana: number): void;
  windows_info(producto: number): void;
  teclear(producto: number): void;
  add_observ(producto: number): void;
  producto_detalle(codigo: string): void;
}

/** What the server's form has of the place, and nobody fills in here. */
const lugar = [
  'Bodega',
  'Área',
  'Fila',
  'Anaquel',
  'Nivel',
  'Gaveta',
  'Definible 1',
  'Definible 2',
  'Fecha corte',
];

export function vistaConteo(uno: Abierto, a: Acciones): TemplateResult {
  const { conteo, productos, leido, pestana } = uno;
  const boton = (texto: string, n: number) =>
    html`<button id="modconteo_tab${n}" role="tab" aria-selected=${n === pestana} @click=${() => a.tabs(n)}>${texto}</button>`;
  return html`
    <section id="modconteodetal" class="vista" hidden>
      ${cabecera(`Inventario # ${conteo.documento}`, { volver: a.atras, id: 'modconteo_titulo' })}
      <main class="contenido">
        ${seccion(
          'Info Conteos',
          html`${dato('Conteo #', conteo.conteo)}
            ${dato('Usuario', `${sesion.leer('id_kiv')}\u00a0\u00a0${sesion.leer('nombres_kiv')}`)}
            ${dato('Memo', conteo.memo)}`,
        )}
        <details class="plegada">
          <summary class="titulo-seccion">Info Conteo Físico</summary>
          <dl class="datos-registro">
            ${lugar.map((nombre) => dato(nombre, ''))} ${dato('Observaciones', conteo.observaciones)}
          </dl>
        </details>
        <h2 class="titulo-seccion">Productos</h2>
        ${productos ? nothing : noCargado(leido, a.reintentar)}
        <div id="modconteo_productos" class="tarjetas-linea">${productos?.map((producto, n) => sinCambios(producto, false, () => fila(producto, n, a)))}</div>
      </main>
      <nav class="pestanas" role="tablist">${boton('Iniciar Conteo', 0)} ${boton('Finalizar Conteo', 1)}</nav>
    </section>
  `;
}

const conteoVisible = (producto: Producto): string => {
  const conteo = conteoDe(producto);
  return conteo === undefined ? '' : cifra(conteo);
};

function fila(producto: Producto, n: number, a: Acciones): TemplateResult {
  const { codigo, nombre, existencia, ubicacion, control } = producto;
  const ventana = nombreControl[control];
  return tarjeta({
    codigo,
    nombre,
    datos: html`<p>Ubicación: ${valorVisible(ubicacion)}</p>`,
    cuentas: [
      { rotulo: 'Existencia:', valor: Number(existencia) ? cifra(Number(existencia)) : existencia },
      {
        rotulo: html`Conteo: <span class="control">${control}</span>`,
        valor: conteoVisible(producto) || icono(porPiezas(producto) ? Barcode : Calculator),
        alTocar: () => (porPiezas(producto) ? a.windows_info(n) : a.teclear(n)),
      },
    ],
    opciones: [
      ...(ventana ? [{ nombre: ventana, icono: Barcode, alTocar: () => a.windows_info(n) }] : []),
      { nombre: porPiezas(producto) ? 'No hay' : 'Cantidad', icono: Calculator, alTocar: () => a.teclear(n) },
      { nombre: 'Anotar', icono: Pencil, alTocar: () => a.add_observ(n) },
      { nombre: 'Ver producto', icono: Search, alTocar: () => a.producto_detalle(codigo) },
    ],
  });
}

/** How far the serials, boxes or lots are drawn. */
export interface Avance {
  /** They have come, or won't. */
  leido: boolean;
  /** The one whose code was read last. */
  leida?: number | undefined;
  /** How many of them stand on the page. There may be thousands, and every code that is read changes their order. */
  visibles: number;
}

interface AccionesControl {
  /** Draws more of them. */
  mas(): void;
  atras(): void;
  reintentar(): void;
  escanear(): void;
  check(pos: number): void;
  teclear(): void;
  status(pos: number): void;
  add_observ(pos?: number): void;
}

/** The serials, boxes or lots of a product. */
export function vistaControl(
  producto: Producto,
  { leido, leida, visibles }: Avance,
  a: AccionesControl,
): TemplateResult {
  const { codigo, nombre, ubicacion, control, obs, entradas } = producto;
  const titulo = nombreControl[control] ?? '';
  const conPiezas = porPiezas(producto);
  const seguir = ({ currentTarget }: Event) => {
    const { scrollHeight, scrollTop, clientHeight } = currentTarget as HTMLElement;
    if (visibles < (entradas?.length ?? 0) && scrollHeight - scrollTop < 2 * clientHeight) a.mas();
  };
  return html`
    <section id="modconteocontrol" class="vista" hidden>
      ${cabecera(`Control ${titulo}`, {
        volver: a.atras,
        controles:
          conPiezas && hayLectorCamara
            ? html`<button class="simple" aria-label="Escanear código" @click=${a.escanear}>${icono(ScanLine)}</button>`
            : nothing,
      })}
      <main class="contenido" @scroll=${seguir}>
        <h2 class="titulo-seccion">Producto</h2>
        <div class="datos-registro">
          <div class="ficha">
            ${celdaMiniatura('I', codigo)}
            <div class="datos"><strong>${codigo}</strong><p>${nombre}</p><p>Ubicación: ${valorVisible(ubicacion)}</p></div>
          </div>
          <button class="observaciones" @click=${() => a.add_observ()}>
            <span class="suave">Observaciones</span><span>${obs}</span>${icono(MessageSquareText)}
          </button>
        </div>
        <h2 class="titulo-seccion">${titulo}</h2>
        ${entradas ? nothing : noCargado(leido, a.reintentar)} ${entradas?.length === 0 ? vacia('Sin registros') : nothing}
        <div id="modconteo_entradas" class="datos-registro">
          ${repeat(
            entradas?.slice(0, visibles) ?? [],
            ({ pos }) => pos,
            (una) => guard([una, una.pos === leida], () => entrada(una, control, una.pos === leida, a)),
          )}
        </div>
      </main>
      <footer class="totales">${conPiezas ? totales(entradas) : pieTecleado(producto, a)}</footer>
    </section>
  `;
}

const totales = (entradas?: Entrada[]) => {
  const contador = halladas(entradas).length;
  return html`<span>Total Faltantes: ${entradas && entradas.length - contador}</span>
    <span>Total Contador: ${entradas && contador}</span>`;
};

const pieTecleado = (producto: Producto, a: AccionesControl) =>
  html`<button class="secundario" @click=${a.teclear}>${icono(Calculator)}Conteo: ${conteoVisible(producto)}</button>`;

const dibujos: Record<Entrada['lectura'], unknown> = {
  M: icono(Check),
  A: icono(Barcode),
  '': nothing,
};

const hecho = { M: 'Marcada', A: 'Leída', '': 'Marcar' };

function entrada(una: Entrada, control: string, leida: boolean, a: AccionesControl): TemplateResult {
  const { codigo, cantidad, packing, pos, lectura, estatus, obs } = una;
  const esCaja = control === 'C';
  // Every packing numbers its boxes from the beginning.
  const nombre = esCaja ? `${codigo} / ${packing}` : codigo;
  const seMarca = porPiezas({ control });
  const opciones = [
    { nombre: 'Estatus', icono: Pencil, alTocar: () => a.status(pos) },
    { nombre: 'Anotar', icono: MessageSquareText, alTocar: () => a.add_observ(pos) },
  ];
  // What is marked moves up: a second tap would mark for good what took its place.
  const marcar = (toque: MouseEvent) => esRepetido(toque) || a.check(pos);
  return html`
    <div class="entrada ${leida ? 'leida' : ''}">
      ${filaConOpciones(
        'codigo',
        seMarca ? opciones : undefined,
        html`<small>
            ${{ C: 'Caja:', L: 'Lote:' }[control] ?? 'Serie:'}
            ${estatus ? html`<span role="img" aria-label="Con estatus">${icono(Star)}</span>` : nothing}
            ${obs ? html`<span role="img" aria-label="Con observación">${icono(MessageSquareText)}</span>` : nothing}
          </small>
          <b>${nombre}</b>`,
      )}
      <p><small>${{ C: 'Peso:', L: 'Existencia:' }[control] ?? 'Conteo:'}</small>${cifra(cantidad)}</p>
      ${
        seMarca
          ? html`<button class="marca ${lectura ? 'hecha' : ''}" aria-label="${hecho[lectura]} ${nombre}" @click=${marcar}>
              ${dibujos[lectura]}
            </button>`
          : nothing
      }
    </div>
  `;
}
