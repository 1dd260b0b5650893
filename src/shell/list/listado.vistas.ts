import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { ArrowLeft, LayoutList, Menu, RefreshCw, ScanLine, Search } from 'lucide';
import { icono } from '../iconos.ts';
import { modmenu } from '../menu/modmenu.ts';
import { valorVisible } from '../vistas.ts';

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

/** Of the lists of customers, expenses, reports and budgets, of which a page has one. */
export const idsModcli: IdsListado = {
  vista: 'modclibusq',
  buscador: 'modcli_bus',
  cuenta: 'modcli_num',
  lista: 'modcli_clientes',
  indices: 'modcli_indices',
  todos: 'modcli_icon_todos',
};

export interface AccionesListado {
  buscar(): void;
  /** Lists everything. */
  listar?(): void;
  /** Loads the rows anew; the text of the search box stays. */
  actualizar?(): void;
  /** Reads a code with the camera. */
  escanear?(): void;
  volver?(): void;
}

interface Mandos extends AccionesListado {
  /** Stands between the search and the rows, whatever they are. */
  filtro?: TemplateResult;
  /** Stands beside the search box. */
  junto?: unknown;
  elegirAspecto?(): void;
}

export const signo = (indice: string) => (indice === 'OTROS' ? '#' : indice);

/** The box to search in, with the count of what was found and the controls that fetch more. */
export const barraBuscador = (
  ids: Pick<IdsListado, 'buscador' | 'cuenta' | 'todos'>,
  marcador: string,
  a: AccionesListado & Pick<Mandos, 'junto'>,
  cuenta: unknown = nothing,
): TemplateResult => html`
  <form
    class="buscador"
    role="search"
    @submit=${(envio: Event) => {
      envio.preventDefault();
      a.buscar();
    }}
  >
    <div class="caja-buscador">
      <button class="simple" aria-label="Buscar">${icono(Search)}</button>
      <input
        id=${ids.buscador}
        type="search"
        enterkeyhint="search"
        autocomplete="off"
        autocorrect="off"
        placeholder=${marcador}
        aria-label=${marcador.replace(/\.+$/, '')}
      />
      <output id=${ids.cuenta}>${cuenta}</output>
    </div>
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
            Todos
          </button>`
        : nothing
    }
    ${
      a.actualizar
        ? html`<button type="button" class="simple" aria-label="Actualizar" @click=${a.actualizar}>${icono(RefreshCw)}</button>`
        : nothing
    }
    ${a.junto ?? nothing}
  </form>
`;

/** What the bar of letters holds: each leads to its rows. */
export const botonesLetras = (
  indices: readonly string[],
  saltar: (indice: string) => void,
): TemplateResult[] =>
  indices.map(
    (indice) =>
      html`<button aria-label=${indice === 'OTROS' ? 'Otros' : nothing} @click=${() => saltar(indice)}>${signo(indice)}</button>`,
  );

const cabeceraListado = (ids: IdsListado, titulo: string, a: Mandos) => html`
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
`;

// The bar of letters stands before the rows, so that the keyboard reaches it without passing thousands of them.
export const vistaListado = (
  ids: IdsListado,
  titulo: string | undefined,
  marcador: string,
  a: Mandos,
): TemplateResult => html`
  <section id=${ids.vista} class="vista">
    ${titulo === undefined ? nothing : cabeceraListado(ids, titulo, a)}
    ${barraBuscador(ids, marcador, a)}
    ${a.filtro ?? nothing}
    <main class="listado">
      <nav id=${ids.indices} class="indices" aria-label="Índice" hidden></nav>
      <div id=${ids.lista} class="contenido filas"></div>
    </main>
  </section>
`;

/** The header of the rows that are filed under a letter. */
export const encabezado = (indice: string): TemplateResult =>
  html`<h2 class="letra" data-indice=${indice}>${signo(indice)}</h2>`;

/** Stands over rows that may be only the first of many. */
export const puedeHaberMas = html`<p class="franja">Puede haber más. Busca por nombre lo que no veas aquí.</p>`;

/** A line of a row that shows its record as label and value, in a list of class `renglones`. */
export const renglon = (etiqueta: unknown, valor: unknown): TemplateResult =>
  html`<dt>${etiqueta}</dt><dd>${valorVisible(valor)}</dd>`;

interface Conmutador {
  id: string;
  nombre: string;
  opciones: readonly string[];
  /** The place of the one that is in force. */
  elegida?: number;
  alElegir(cual: number): void;
}

/** Lets the user choose one of a few, all of them in sight. The chosen one again leads back to it, such as from a search. */
export const conmutador = ({
  id,
  nombre,
  opciones,
  elegida = 0,
  alElegir,
}: Conmutador): TemplateResult => html`
  <div id=${id} class="conmutador" role="radiogroup" aria-label=${nombre}>
    ${opciones.map(
      (texto, n) =>
        html`<label><input type="radio" name=${id} .checked=${live(n === elegida)} @click=${() => alElegir(n)} />${texto}</label>`,
    )}
  </div>
`;
