import { html, nothing, type TemplateResult } from 'lit-html';
import { ArrowLeft, LayoutList, Menu, ScanLine, Search } from 'lucide';
import { icono } from '../iconos.ts';
import { modmenu } from '../menu/modmenu.ts';

/** Element ids of a list's view; other modules reach its parts by them. */
export interface IdsListado {
  vista: string;
  buscador: string;
  cuenta: string;
  lista: string;
  indices: string;
  /** The buttons that list everything and that change the look. */
  todos?: string;
  aspecto?: string;
}

export interface AccionesListado {
  buscar(): void;
  /** Lists everything. */
  listar?(): void;
  /** Reads a code with the camera. */
  escanear?(): void;
  volver?(): void;
  elegirAspecto?(): void;
}

export const vistaListado = (
  ids: IdsListado,
  titulo: string,
  marcador: string,
  a: AccionesListado,
): TemplateResult => html`
  <section id=${ids.vista} class="vista">
    <header class="cabecera">
      <button class="simple" aria-label="Menú" @click=${modmenu.fn.menu}>${icono(Menu)}</button>
      <button class="simple" aria-label="Volver" hidden @click=${a.volver}>${icono(ArrowLeft)}</button>
      <h1>${titulo}</h1>
      ${
        a.elegirAspecto
          ? html`<button id=${ids.aspecto ?? nothing} class="simple" aria-label="Vistas" @click=${a.elegirAspecto}>${icono(LayoutList)}</button>`
          : nothing
      }
    </header>
    <form
      class="buscador"
      role="search"
      @submit=${(envio: Event) => {
        envio.preventDefault();
        a.buscar();
      }}
    >
      <label>
        ${icono(Search)}
        <input id=${ids.buscador} type="search" enterkeyhint="search" autocomplete="off" placeholder=${marcador} />
        <output id=${ids.cuenta}></output>
      </label>
      ${
        a.escanear
          ? html`<button type="button" class="simple" aria-label="Escanear código" @click=${a.escanear}>
              ${icono(ScanLine)}
            </button>`
          : nothing
      }
      ${
        a.listar
          ? html`<button id=${ids.todos ?? nothing} type="button" class="simple todos" aria-label="Listar todos" @click=${a.listar}>
              T
            </button>`
          : nothing
      }
    </form>
    <div class="listado">
      <div id=${ids.lista} class="contenido filas"></div>
      <nav id=${ids.indices} class="indices" aria-label="Índice" hidden></nav>
    </div>
  </section>
`;

export const mensajeLista = (texto: string): TemplateResult => html`<p class="mensaje">${texto}</p>`;

/** A line of a row that shows its record as label and value, in a list of class `renglones`. */
export const renglon = (etiqueta: string, valor: unknown): TemplateResult =>
  html`<dt>${etiqueta}</dt><dd>${valor}</dd>`;
