import './navegador.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { ChevronLeft, ChevronRight, Hand, LoaderCircle, ScanLine, Search, Tag, X } from 'lucide';
import { oido } from '../platform/voz.ts';
import { botonAsistente } from '../shell/assistant/asistente.vistas.ts';
import { uxa } from '../shell/assistant/uxa.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { icono } from '../shell/iconos.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { logo } from '../shell/marca.ts';
import { importe } from '../shell/numeros.ts';
import { cabe, valorVisible } from '../shell/vistas.ts';
import type { Articulo, Grupo } from './navegador.datos.ts';

export interface Kiosko {
  /** Missing until they have come, `null` when they didn't. */
  grupos?: Grupo[] | null;
  subgrupos: Grupo[];
  /** Codes of the ones chosen last. */
  cod_group: string;
  cod_sub_gropu: string;
  /** What the carousel holds. */
  articulos: Articulo[];
  buscando: boolean;
  /** Why there is nothing to show. */
  mensaje: string;
  /** Pictures of the start area. */
  portadas: string[];
  /** The product in front, with what has come of it. */
  centrado?: Articulo | undefined;
  fotos: string[];
  marca: string;
  /** The picture that is shown large. */
  ampliada?: { foto?: string; promocion?: boolean } | undefined;
}

export interface Mandos {
  cargar(): void;
  listado(codigo: string, tipo: 0 | 1, nombre: string): void;
  image_zoom(codigo: string, posicion?: number, promocion?: boolean): void;
  cerrarFoto(): void;
  search(): void;
  barras(): void;
  nuevo(): void;
  next(): void;
  prev(): void;
}

const cinta = html`<span class="cinta">En Promoción</span>`;

export const portada = (
  { codigo, promocion }: Articulo,
  ampliar: (codigo: string, posicion: number, promocion: boolean) => void,
): TemplateResult => html`
  <div id=${codigo} class="portada" @click=${() => ampliar(codigo, 1, promocion)}>
    ${celdaMiniatura('I', codigo, '', 180)} ${promocion ? cinta : nothing}
  </div>
`;

const inicio = ({ mensaje, portadas }: Kiosko) =>
  mensaje
    ? html`<p class="mensaje">${mensaje}</p>`
    : html`
        <div class="portadas">
          ${[0, 1, 2].map((n) => html`<div id="image_${n}">${portadas[n] ? html`<img alt="" src=${portadas[n]} />` : nothing}</div>`)}
        </div>
        <p class="mensaje">Toca una categoría, o busca tu producto</p>
      `;

const subgrupos = ({ subgrupos, cod_sub_gropu }: Kiosko, listado: Mandos['listado']) => {
  const mover = (pasos: number) => (toque: Event) => {
    const tira = (toque.currentTarget as Element).parentElement?.querySelector('#sub_grupos');
    tira?.scrollBy({ left: pasos * tira.clientWidth, behavior: 'smooth' });
  };
  return html`
    <nav class="subgrupos" aria-label="Subcategorías" ?hidden=${!subgrupos.length}>
      <button class="simple" aria-label="Subcategorías anteriores" @click=${mover(-1)}>${icono(ChevronLeft)}</button>
      <div id="sub_grupos">
        ${subgrupos.map(
          ({ codigo, nombre }) =>
            html`<button aria-pressed=${codigo === cod_sub_gropu} @click=${() => listado(codigo, 1, nombre)}>${nombre}</button>`,
        )}
      </div>
      <button class="simple" aria-label="Subcategorías siguientes" @click=${mover(1)}>${icono(ChevronRight)}</button>
    </nav>
  `;
};

const tabla = (id: string, celdas: [titulo: string, valor: string][]) => html`
  <table id=${id}>
    <tr>${celdas.map(([titulo]) => html`<th>${titulo}</th>`)}</tr>
    <tr>${celdas.map(([, valor]) => html`<td>${valorVisible(valor)}</td>`)}</tr>
  </table>
`;

const ficha = ({ centrado: uno, fotos, marca }: Kiosko, ampliar: Mandos['image_zoom']) => html`
  <article class="tarjeta" ?hidden=${!uno}><div class="sigue">
    <header>
    <span id="codigo_prod">${uno?.codigo}</span>
    <strong id="precio_prod">
      ${uno && Number.isFinite(uno.precio) ? cabe(importe(uno.precio)) : nothing}
      ${uno?.conEtiqueta ? html`<span role="img" aria-label="Precio especial">${icono(Tag)}</span>` : nothing}
    </strong>
    </header>
    <h2 id="nombre_prod">${uno?.nombre}</h2>
    <p id="desc_prod">${uno?.descripcion}</p>
    <div class="fotos">
      ${[2, 3].map((posicion) => {
        const foto = fotos[posicion - 2];
        return html`<div id="img${posicion - 1}" ?hidden=${!foto}>
          ${
            foto
              ? html`<button class="simple" aria-label="Ver imagen ${posicion}" @click=${() => uno && ampliar(uno.codigo, posicion)}>
                  <img alt="" src=${foto} />
                </button>`
              : nothing
          }
        </div>`;
      })}
    </div>
    <div class="detalles">${tabla('detalle_prod', [
      ['Unidad', uno?.unidad ?? ''],
      ['Marca', marca],
    ])}
    ${tabla('detalle_prod2', [
      ['Presentación', uno?.presentacion ?? ''],
      ['Categoría', uno?.categoria ?? ''],
    ])}</div>
  </div></article>
`;

const ampliada = ({ ampliada }: Kiosko, cerrar: () => void) => html`
  <div id="myModal" role="dialog" aria-label="Imagen" ?hidden=${!ampliada}>
    <button class="simple" aria-label="Volver a los productos" @click=${cerrar}>${icono(X)}</button>
    <div id="uxa_content">
      ${ampliada?.foto ? html`<img alt="" src=${ampliada.foto} />` : ampliada && logo(edicionActual().segundaMarca === true)}
      ${ampliada?.promocion ? cinta : nothing}
    </div>
  </div>
`;

const grupos = ({ grupos, cod_group }: Kiosko, { cargar, listado }: Mandos) => html`
  <nav id="grupos" class="sigue" aria-label="Categorías">
    ${
      grupos === null
        ? html`<p>No se pudo cargar</p>
            <button @click=${cargar}>Reintentar</button>`
        : grupos?.map(
            ({ codigo, nombre }) =>
              html`<button aria-pressed=${codigo === cod_group} @click=${() => listado(codigo, 0, nombre)}>${nombre}</button>`,
          )
    }
  </nav>
`;

/** A tablet on a stand: what is chosen from stands at the left, what it shows beside it, and what one can do below. */
export const vistaKiosko = (uno: Kiosko, logoEmpresa: string, mandos: Mandos): TemplateResult => {
  const mostrando = uno.buscando || uno.articulos.length > 0;
  return html`
    <section id="v_kiosko" class="vista">
      <header class="logos">
        <img id="emp_logo" alt="" src=${logoEmpresa || nothing} ?hidden=${!logoEmpresa} />
        <button id="producto_logo" class="simple" aria-label="Ver logotipo" @click=${() => mandos.image_zoom('prod_logo')}>
          ${logo(edicionActual().segundaMarca === true)}
        </button>
      </header>
      <div class="cuerpo">
        ${grupos(uno, mandos)}
        <main>
          ${subgrupos(uno, mandos.listado)}
          <div id="inicio" ?hidden=${mostrando}>${inicio(uno)}</div>
          <div id="cuerpo_detalles" ?hidden=${!mostrando}>
            <div id="carrousel_img">
              <div id="modinv_b_items" ?hidden=${uno.buscando}></div>
              ${uno.buscando ? html`<div class="buscando" role="status" aria-label="Buscando">${icono(LoaderCircle, 'girando')}</div>` : nothing}
              <button class="simple" aria-label="Producto anterior" ?hidden=${uno.articulos.length < 2} @click=${mandos.prev}>${icono(ChevronLeft)}</button>
              <button class="simple" aria-label="Producto siguiente" ?hidden=${uno.articulos.length < 2} @click=${mandos.next}>${icono(ChevronRight)}</button>
            </div>
            ${ficha(uno, mandos.image_zoom)}
          </div>
        </main>
      </div>
      ${oido ? html`<p id="asit_uxa">Di «ayuda» para saber qué puedes pedir</p>` : nothing}
      <footer id="tabs_buttons">
        <button @click=${mandos.search}>${icono(Search)}Buscar</button>
        <button @click=${mandos.barras}>${icono(ScanLine)}Escanear</button>
        ${botonAsistente(uxa)}
        <button class="simple" aria-label="Gestos" @click=${mandos.nuevo}>${icono(Hand)}</button>
      </footer>
      ${ampliada(uno, mandos.cerrarFoto)}
    </section>
  `;
};

/** What the shopper may say. */
export const ayuda = html`
  <ul>
    <li>Código de barras</li>
    <li>Siguiente, anterior</li>
    <li>Imagen uno, imagen dos, imagen tres</li>
    <li>Cerrar</li>
  </ul>
`;
