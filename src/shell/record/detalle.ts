import './detalle.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { LoaderCircle, MapPin } from 'lucide';
import { porId } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import type { Abierta } from '../vista.ts';
import { cabecera, mensajeLista, vacia } from '../vistas.ts';

/** Ids of a view with tabs: of the area that scrolls, and what those of its pages and buttons begin with. */
export interface IdsPestanas {
  contenido: string;
  pagina: string;
  boton: string;
}

interface Detalle {
  id: string;
  /** Id of the bar's title, which the record's name goes into. */
  idTitulo: string;
  titulo?: string;
  /** A page's own view has the side menu in its place. */
  volver?(): void;
  controles?: unknown;
  ids: IdsPestanas;
  /** Stands above every page and scrolls with it. */
  encima?: unknown;
  /** Each page has its button at the foot; a single page needs none. */
  pestanas: [titulo: string, pagina: TemplateResult][];
  /** Stands below every page and doesn't scroll: the main button of a form. */
  pie?: unknown;
  /** The page in sight, where the view is drawn from its state. Others change it with `elegirPestana`. */
  pestana?: number;
  /** Pages that have no button now. */
  sinBoton?: readonly number[];
  /** Pages that can't be opened yet. */
  inactivas?: readonly number[];
  /** What a button does, when it is more than to show its page. */
  alElegir?(numero: number): void;
}

/** The view of one record, over the list it was chosen from. */
export const vistaDetalle = (detalle: Detalle): TemplateResult => {
  const {
    id,
    idTitulo,
    titulo = '',
    volver,
    controles,
    ids,
    encima = nothing,
    pie = nothing,
    pestanas,
    pestana = 0,
    sinBoton = [],
    inactivas = [],
  } = detalle;
  const { alElegir = (numero) => elegirPestana(ids, numero) } = detalle;
  const elegir = (n: number) => {
    // Before: who refuses the page brings into sight what it lacks.
    porId(ids.contenido)?.scrollTo(0, 0);
    alElegir(n);
  };
  const boton = (titulo: string, n: number) => html`
    <button id="${ids.boton}${n}" role="tab" aria-selected=${n === pestana} ?hidden=${sinBoton.includes(n)} ?disabled=${inactivas.includes(n)} @click=${() => elegir(n)}>${titulo}</button>
  `;
  const varias = pestanas.length > 1;
  const pagina = (contenido: TemplateResult, n: number) => html`
    <div id="${ids.pagina}${n}" role=${varias ? 'tabpanel' : nothing} aria-labelledby="${ids.boton}${n}" ?hidden=${n !== pestana}>
      ${contenido}
    </div>
  `;
  return html`
    <section id=${id} class="vista" hidden>
      ${cabecera(titulo, { volver, id: idTitulo, controles })}
      <main id=${ids.contenido} class="contenido">
        ${encima} ${pestanas.map(([, contenido], n) => pagina(contenido, n))}
      </main>
      ${pie}
      ${
        varias
          ? html`<nav class="pestanas" role="tablist">${pestanas.map(([titulo], n) => boton(titulo, n))}</nav>`
          : nothing
      }
    </section>
  `;
};

/** Shows one page of a view from its top, and marks its button; views whose buttons do more may mark another. */
export function elegirPestana(
  { contenido, pagina, boton }: IdsPestanas,
  numero: number,
  marcado = numero,
): void {
  // A view that has no such page keeps the one in sight.
  if (!porId(pagina + numero)) return;
  for (let n = 0, una = porId(pagina + n); una; n++, una = porId(pagina + n)) {
    una.hidden = n !== numero;
    porId(boton + n)?.setAttribute('aria-selected', String(n === marcado));
  }
  porId(contenido)?.scrollTo(0, 0);
}

/** A titled part of a record. */
export const apartado = (titulo: unknown, contenido: unknown): TemplateResult => html`
  <section class="seccion">
    <h2 class="titulo-seccion">${titulo}</h2>
    ${contenido}
  </section>
`;

/** A titled group of a record's values. */
export const seccion = (titulo: unknown, valores: unknown): TemplateResult =>
  apartado(titulo, html`<dl class="datos-registro">${valores}</dl>`);

/** What belongs to a record, on a card each. */
export const tarjetas = (unas: TemplateResult[]): TemplateResult =>
  unas.length ? html`<div class="tarjetas">${unas}</div>` : vacia('Sin registros');

/**
 * Loads a record on show. It's there when its own lines are: names, small pictures and lists follow, and hold nobody up.
 * `propio` gives nothing when the record didn't come; then nobody waits for the rest.
 */
export async function cargarDetalle<E extends { leido: boolean }>(
  una: Abierta<E>,
  propio: Promise<unknown>,
  ...demas: Promise<unknown>[]
): Promise<void> {
  if ((await una.esperar(propio)) !== undefined) await Promise.all(demas);
  una.poner({ leido: true } as Partial<E>);
}

/** Stands where something will be that is on its way, or would be if the server had told it. */
export const noCargado = (leido: boolean, reintentar: () => void): TemplateResult =>
  leido
    ? mensajeLista('No se pudo cargar', reintentar)
    : html`<p class="en-camino" role="status" aria-label="Cargando">${icono(LoaderCircle, 'girando')}</p>`;

/** An address that a tap shows on the map. */
export const enMapa = (direccion: string, verMapa: (direccion: string) => void): unknown =>
  direccion &&
  html`<button type="button" class="enlace" aria-label="Ver ${direccion} en el mapa" @click=${() => verMapa(direccion)}>
    ${direccion}${icono(MapPin)}
  </button>`;
