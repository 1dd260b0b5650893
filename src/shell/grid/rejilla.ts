import './rejilla.css';
import { html, nothing, render, type TemplateResult } from 'lit-html';
import { Directive, type DirectiveResult, directive } from 'lit-html/directive.js';
import { elemento } from '../fragmento.ts';
import { agrupar } from '../listas.ts';
import { divisas, sumar } from '../numeros.ts';
import { mensajeLista } from '../vistas.ts';

export interface ColumnaRejilla<F> {
  /** Where no column has one, there is no header. */
  titulo?: string | TemplateResult;
  /** What the column shows, is sorted and added by. */
  valor?(fila: F): string | number;
  /** How its numbers are written: as money, unless another way is given. */
  escribir?(numero: number): string;
  /** Draws the cell where it shows more than a value. */
  celda?(fila: F): unknown;
  /** In px, or in % of what is in sight. Without it a value has room for its longest text, and a drawn cell takes the rest. */
  ancho?: `${number}${'px' | '%'}` | `min(${number}px, ${number}%)`;
  /** As wide as its longest text, and never narrower than this. */
  minimo?: `${number}${'px' | '%'}`;
  /** Stays in sight while the others move sideways; without one it is the first. */
  fija?: boolean;
  /** Numbers stand on the right, all else on the left. */
  alinear?: 'izquierda' | 'centro' | 'derecha';
  /** What the bar below says of the column. */
  total?: 'suma' | 'cuenta';
}

export interface FormaRejilla<F> {
  columnas: ColumnaRejilla<F>[];
  /** Gathers rows under a heading. Groups stand in the order of their first rows. */
  grupo?: { de(fila: F): string; encabezado(clave: string, filas: F[]): unknown };
  /** A tap on a title sorts by it: upwards, downwards, and as the rows came. */
  ordenable?: boolean;
  /** Fills its box and scrolls in it, with titles and totals always in sight. */
  llena?: boolean;
  /** What a double tap on a row does, and one tap on what bears `data-abrir` in it. */
  alAbrir?(fila: F): void;
  /** Whether a row can be opened; all can when it's left out. */
  abre?(fila: F): boolean;
}

/** An even number: the shading goes on from one part to the next. */
const porParte = 24;
const dobleToque = 500;

const comparador = new Intl.Collator('es', { numeric: true });

function comparar(a: string | number, b: string | number): number {
  if (typeof a !== 'number' || typeof b !== 'number') return comparador.compare(String(a), String(b));
  // What can't be read stands last.
  return Number.isNaN(a) || Number.isNaN(b) ? Number(Number.isNaN(a)) - Number(Number.isNaN(b)) : a - b;
}

const texto = <F>({ valor, escribir = divisas }: ColumnaRejilla<F>, fila: F): string => {
  const uno = valor?.(fila) ?? '';
  return typeof uno === 'number' ? escribir(uno) : uno;
};

function total<F>({ total: clase, valor, escribir = divisas }: ColumnaRejilla<F>, filas: F[]): string {
  if (!clase) return '';
  if (clase === 'cuenta') return String(filas.length);
  return escribir(sumar(...filas.map((fila) => Number(valor?.(fila)))));
}

/** How many digits wide a text is: letters are wider than digits, above all capital ones. */
const enCifras = (texto: string): number => texto.length * (/[^\d.,\s%-]/.test(texto) ? 1.15 : 1);

/** The table of one place on a page. Rows are drawn when they come near the screen, so thousands open like a few. */
class Rejilla<F> {
  readonly vista = elemento(html`<div class="rejilla" role="table"></div>`);
  #forma: FormaRejilla<F> = { columnas: [] };
  #filas: F[] = [];
  #orden: { columna: ColumnaRejilla<F>; sentido: 1 | -1 } | undefined;
  #pendientes = new Map<Element, F[]>();
  #vigia: IntersectionObserver | undefined;
  #tocada: { fila: Element; cuando: number } | undefined;

  constructor() {
    this.vista.addEventListener('click', (toque) => this.#tocar(toque));
    this.vista.addEventListener('keydown', (tecla) => {
      const fila = tecla.target as HTMLElement;
      if (tecla.key === 'Enter' && fila.matches('.fila')) this.#abrir(fila);
    });
  }

  mostrar(forma: FormaRejilla<F>, filas: F[]): void {
    if (forma === this.#forma && filas === this.#filas) return;
    if (forma !== this.#forma) this.#orden = undefined;
    const otras = filas !== this.#filas;
    this.#forma = forma;
    this.#filas = filas;
    this.#dibujar();
    // Other columns leave the user at the row that he is looking at.
    if (otras) this.vista.scrollTo(0, 0);
  }

  #dibujar(): void {
    const { columnas, llena = false } = this.#forma;
    const filas = this.#ordenadas();
    this.#pendientes.clear();
    this.vista.classList.toggle('llena', llena);
    this.#medir(filas);
    const partes = this.#partes(filas);
    const conTitulos = columnas.some(({ titulo }) => titulo !== undefined);
    const conTotales = filas.length > 0 && columnas.some((una) => una.total);
    render(
      html`
        ${conTitulos ? html`<div class="titulos" role="row">${columnas.map((una) => this.#titulo(una))}</div>` : nothing}
        ${filas.length ? partes : mensajeLista('Sin registros')}
        ${
          conTotales
            ? html`<div class="totales" role="row">
                ${columnas.map((una) => this.#celda(una, total(una, filas), typeof una.valor?.(filas[0] as F) === 'number'))}
              </div>`
            : nothing
        }
      `,
      this.vista,
    );
    // The place on the page, and with it what scrolls, is known once the whole view is drawn.
    queueMicrotask(() => this.#vigilar());
  }

  #ordenadas(): F[] {
    const { columna, sentido = 1 } = this.#orden ?? {};
    const valor = columna?.valor;
    return valor ? [...this.#filas].sort((a, b) => sentido * comparar(valor(a), valor(b))) : this.#filas;
  }

  /** Every row has the same columns, whatever stands in it. */
  #medir(filas: F[]): void {
    const { columnas } = this.#forma;
    const anchos = columnas.map((una) => {
      if (una.ancho) return una.ancho.replace('%', 'cqi');
      if (una.celda || !una.valor) return undefined;
      const titulo = typeof una.titulo === 'string' ? una.titulo : '';
      const textos = [titulo, total(una, filas), ...filas.map((fila) => texto(una, fila))];
      const propio = `${textos.reduce((mayor, uno) => (uno.length * 1.15 > mayor ? Math.max(mayor, enCifras(uno)) : mayor), 0) + 1}ch + 20px`;
      return una.minimo ? `max(${una.minimo.replace('%', 'cqi')}, ${propio})` : propio;
    });
    const suma = anchos.every(Boolean) && anchos.length ? `max(100%, ${anchos.join(' + ')})` : '100%';
    const { style } = this.vista;
    style.setProperty('--columnas', anchos.map((uno) => (uno ? `calc(${uno})` : 'minmax(0, 1fr)')).join(' '));
    style.setProperty('--ancho', suma);
  }

  #titulo(columna: ColumnaRejilla<F>): TemplateResult {
    const { titulo = '' } = columna;
    if (!this.#forma.ordenable || !columna.valor)
      return html`<div class="celda ${this.#fija(columna)}" role="columnheader">${titulo}</div>`;
    const sentido = this.#orden?.columna === columna ? this.#orden.sentido : 0;
    const orden = ['descending', 'none', 'ascending'][sentido + 1];
    return html`<div class="celda ${this.#fija(columna)}" role="columnheader" aria-sort=${orden}>
      <button class="simple" @click=${() => this.#ordenar(columna)}>${titulo}</button>
    </div>`;
  }

  #ordenar(columna: ColumnaRejilla<F>): void {
    const anterior = this.#orden?.columna === columna ? this.#orden.sentido : 0;
    this.#orden = anterior === -1 ? undefined : { columna, sentido: anterior === 1 ? -1 : 1 };
    this.#dibujar();
    this.vista.scrollTo({ top: 0 });
  }

  /** The boxes of all rows, each with its heading where it begins a group. The first has its rows at once. */
  #partes(filas: F[]): HTMLElement[] {
    const { grupo } = this.#forma;
    const partes: HTMLElement[] = [];
    for (const [clave, suyas] of agrupar(filas, (fila) => grupo?.de(fila) ?? '')) {
      if (grupo) partes.push(elemento(html`<div class="grupo">${grupo.encabezado(clave, suyas)}</div>`));
      for (let desde = 0; desde < suyas.length; desde += porParte) {
        const parte = document.createElement('div');
        parte.className = 'parte';
        parte.setAttribute('role', 'rowgroup');
        const deParte = suyas.slice(desde, desde + porParte);
        parte.style.setProperty('--filas', String(deParte.length));
        this.#pendientes.set(parte, deParte);
        if (this.#pendientes.size === 1) this.#llenar(parte);
        partes.push(parte);
      }
    }
    return partes;
  }

  #vigilar(): void {
    this.#vigia?.disconnect();
    const root = this.#forma.llena ? this.vista : this.vista.closest('.contenido');
    this.#vigia = new IntersectionObserver(
      (vistas) => {
        for (const { isIntersecting, target, boundingClientRect } of vistas) {
          if (!isIntersecting) continue;
          const filas = target.childElementCount;
          // What is still empty has the height that its rows will need, or the page would jump while it scrolls.
          if (filas) this.vista.style.setProperty('--alto', `${boundingClientRect.height / filas}px`);
          this.#llenar(target);
        }
      },
      { root, rootMargin: '1000px 0px' },
    );
    for (const parte of this.vista.querySelectorAll('.parte')) this.#vigia.observe(parte);
  }

  #llenar(parte: Element): void {
    const filas = this.#pendientes.get(parte);
    if (!filas || parte.childElementCount) return;
    render(html`${filas.map((fila) => this.#fila(fila))}`, parte as HTMLElement);
  }

  #abre(fila: F): boolean {
    const { alAbrir, abre } = this.#forma;
    return alAbrir !== undefined && (abre?.(fila) ?? true);
  }

  #fila(fila: F): TemplateResult {
    const contenido = (una: ColumnaRejilla<F>) => (una.celda ? una.celda(fila) : texto(una, fila));
    return html`<div class="fila" role="row" tabindex=${this.#abre(fila) ? 0 : nothing} .datos=${fila}>
      ${this.#forma.columnas.map((una) => this.#celda(una, contenido(una), typeof una.valor?.(fila) === 'number'))}
    </div>`;
  }

  #celda(columna: ColumnaRejilla<F>, contenido: unknown, numero: boolean): TemplateResult {
    const lado = columna.alinear ?? (numero ? 'derecha' : '');
    return html`<div class="celda ${lado} ${this.#fija(columna)}" role="cell">${contenido}</div>`;
  }

  #fija(columna: ColumnaRejilla<F>): string {
    const { columnas } = this.#forma;
    return columna === (columnas.find(({ fija }) => fija) ?? columnas[0]) ? 'fija' : '';
  }

  #tocar({ target, timeStamp }: Event): void {
    const fila = (target as Element).closest('.fila');
    if (!fila) return;
    const segunda = this.#tocada?.fila === fila && timeStamp - this.#tocada.cuando < dobleToque;
    const abrir = segunda || (target as Element).closest('[data-abrir]') !== null;
    this.#tocada = abrir ? undefined : { fila, cuando: timeStamp };
    if (abrir) this.#abrir(fila);
  }

  #abrir(fila: Element): void {
    const { datos } = fila as Element & { datos: F };
    if (this.#abre(datos)) this.#forma.alAbrir?.(datos);
  }
}

const enPlantilla = directive(
  class extends Directive {
    readonly #rejilla = new Rejilla<never>();

    render(forma: FormaRejilla<never>, filas: never[]): HTMLElement {
      this.#rejilla.mostrar(forma, filas);
      return this.#rejilla.vista;
    }
  },
);

/**
 * A table for a template. It is drawn anew when its form or its list of rows is another one, so both are kept between
 * two drawings of the view.
 */
export const rejilla = <F>(forma: FormaRejilla<F>, filas: F[]): DirectiveResult =>
  enPlantilla(forma, filas as never[]);
