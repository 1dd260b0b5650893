import '../mandos.css';
import './gantt.css';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { Directive, type DirectiveResult, directive } from 'lit-html/directive.js';
import { live } from 'lit-html/directives/live.js';
import { Columns3 } from 'lucide';
import { elemento } from '../fragmento.ts';
import { type ColumnaRejilla, type FormaRejilla, rejilla } from '../grid/rejilla.ts';
import { icono } from '../iconos.ts';
import { mensajeLista } from '../vistas.ts';
import { arbolDe, type Escala, escalaDe, plazoDe, type Rama, type TareaGantt } from './gantt.reglas.ts';

export type { TareaGantt } from './gantt.reglas.ts';

interface ColumnaGantt<T> {
  /** What it is shown and hidden by. */
  campo: string;
  titulo: string;
  /** In px. */
  ancho: number;
  /** The user has to switch it on. */
  oculta?: boolean;
  alinear?: ColumnaRejilla<T>['alinear'];
  celda(tarea: T): unknown;
}

export interface FormaGantt<T> {
  columnas: ColumnaGantt<T>[];
  /** The column that names the tasks. It shows what is part of what, and stays in sight. */
  nombre: string;
}

/** Gradient with a thin line where each mark ends: it costs less than a thousand rows with lines of their own. */
function lineas({ marcas }: Escala): string {
  const finales = (marcas.at(-1) ?? []).map(({ desde, ancho }) => desde + ancho);
  const trazos = finales.map(
    (x) => `transparent ${x - 1}px, var(--linea) ${x - 1}px, var(--linea) ${x}px, transparent ${x}px`,
  );
  return `linear-gradient(to right, ${trazos.join(', ')})`;
}

const titulosEscala = ({ marcas }: Escala) => html`
  <div class="escala">
    ${marcas.map(
      (linea) =>
        html`<div>${linea.map(({ nombre, ancho }) => html`<span style="width: ${ancho}px"><b>${nombre}</b></span>`)}</div>`,
    )}
  </div>
`;

function barra(tarea: TareaGantt, { lugar }: Escala): unknown {
  const plazo = plazoDe(tarea);
  if (!plazo) return nothing;
  const [desde, hasta] = plazo.map(lugar) as [number, number];
  const hecho = Math.round(100 * Math.min(1, Math.max(0, tarea.avance || 0)));
  const color = tarea.color ? `--color: ${tarea.color}` : '';
  return html`<div class="barra" style="left: ${desde}px; width: ${hasta - desde}px; ${color}">
    <div style="width: ${hecho}%"></div>
    <span>${hecho}%</span>
  </div>`;
}

/** The chart of one place on a page. */
class Gantt<T extends TareaGantt> {
  readonly vista = elemento(html`<div id="mygantt" class="gantt"></div>`);
  #forma: FormaGantt<T> = { columnas: [], nombre: '' };
  #tareas: T[] = [];
  #ramas: Rama<T>[] = [];
  #escala: Escala = escalaDe([[0, 0]]);
  #visibles = new Set<string>();
  #tabla: FormaRejilla<Rama<T>> = { columnas: [] };
  #eligiendo = false;

  constructor() {
    this.vista.addEventListener('click', (toque) => this.#buscarBarra(toque));
  }

  /** Any tap closes the list of columns, those on its switches included: a switch that is gone too soon changes nothing. */
  readonly #cerrar = (): void => {
    setTimeout(() => this.#eligiendo && this.droplist());
  };

  mostrar(forma: FormaGantt<T>, tareas: T[]): void {
    if (forma === this.#forma && tareas === this.#tareas) return;
    this.#forma = forma;
    this.#tareas = tareas;
    this.#visibles = new Set(forma.columnas.filter(({ oculta }) => !oculta).map(({ campo }) => campo));
    this.#ramas = arbolDe(tareas);
    const plazos = tareas.map(plazoDe).filter((uno) => uno !== undefined);
    const ahora = Date.now();
    this.#escala = escalaDe(plazos.length ? plazos : [[ahora, ahora]]);
    const ancho = forma.columnas.find(({ campo }) => campo === forma.nombre)?.ancho ?? 0;
    this.vista.style.setProperty('--nombre', `${ancho}px`);
    this.vista.style.setProperty('--lineas', lineas(this.#escala));
    this.#armar();
  }

  /** Shows or hides a column by its name. */
  radio_check(campo: string, visible: boolean): void {
    if (visible) this.#visibles.add(campo);
    else this.#visibles.delete(campo);
    this.#armar();
    // It stands before the bars, where the user may not be.
    if (visible) this.vista.querySelector('.rejilla')?.scrollTo({ left: 0 });
  }

  /** Opens or closes the list of columns. */
  droplist(): void {
    this.#eligiendo = !this.#eligiendo;
    this.#dibujar();
    // The tap that opens it is still on its way to the page.
    if (this.#eligiendo) setTimeout(() => document.addEventListener('click', this.#cerrar));
    else document.removeEventListener('click', this.#cerrar);
  }

  #armar(): void {
    const { columnas } = this.#forma;
    const escala = this.#escala;
    this.#tabla = {
      llena: true,
      columnas: [
        ...columnas.filter(({ campo }) => this.#visibles.has(campo)).map((una) => this.#columna(una)),
        {
          titulo: titulosEscala(escala),
          ancho: `${escala.ancho}px`,
          celda: ({ tarea }) => barra(tarea, escala),
        },
      ],
    };
    this.#dibujar();
  }

  #columna({ campo, titulo, ancho, alinear, celda }: ColumnaGantt<T>): ColumnaRejilla<Rama<T>> {
    if (campo !== this.#forma.nombre)
      return { titulo, ancho: `${ancho}px`, ...(alinear && { alinear }), celda: ({ tarea }) => celda(tarea) };
    return {
      // Bars need the larger part of a phone.
      ancho: `min(${ancho}px, 45%)`,
      fija: true,
      titulo: html`<span>${titulo}</span>
        <button id="proy_toggle" class="simple" aria-label="Columnas" @click=${() => this.droplist()}>${icono(Columns3)}</button>`,
      celda: ({ tarea, nivel }) =>
        html`<div class="nombre" style="--nivel: ${nivel}"><span>${celda(tarea)}</span></div>`,
    };
  }

  #dibujar(): void {
    render(
      this.#tareas.length
        ? html`${rejilla(this.#tabla, this.#ramas)} ${this.#eligiendo ? this.#lista() : nothing}`
        : mensajeLista('Sin registros'),
      this.vista,
    );
  }

  #lista(): TemplateResult {
    return html`<div id="activos_droplist" class="droplist">
      ${this.#forma.columnas
        .filter(({ campo }) => campo !== this.#forma.nombre)
        .map(
          ({ campo, titulo }) => html`<label>
            <input
              type="checkbox"
              role="switch"
              class="interruptor"
              .checked=${live(this.#visibles.has(campo))}
              @change=${({ target }: Event) => this.radio_check(campo, (target as HTMLInputElement).checked)}
            />${titulo}
          </label>`,
        )}
    </div>`;
  }

  /** A task's bar may lie months away from what is in sight; a tap on the task leads there. */
  #buscarBarra({ target }: Event): void {
    const fila = (target as Element).closest('.fila');
    const marca = fila?.querySelector<HTMLElement>('.barra');
    const nombre = fila?.querySelector<HTMLElement>('.fija');
    const tabla = fila?.closest('.rejilla');
    if (!marca || !nombre || !tabla) return;
    const lugar = marca.getBoundingClientRect().left - nombre.getBoundingClientRect().right;
    tabla.scrollBy({ left: lugar - 24, behavior: 'smooth' });
  }
}

const enPlantilla = directive(
  class extends Directive {
    readonly #gantt = new Gantt<never>();

    render(forma: FormaGantt<never>, tareas: never[]): HTMLElement {
      this.#gantt.mostrar(forma, tareas);
      return this.#gantt.vista;
    }
  },
);

/**
 * Tasks as bars along the time, beside a table that names them, for a template. The chart is built anew when its form or
 * its list of tasks is another one, so both are kept between two drawings of the view.
 */
export const gantt = <T extends TareaGantt>(forma: FormaGantt<T>, tareas: T[]): DirectiveResult =>
  enPlantilla(forma as FormaGantt<never>, tareas as never[]);
