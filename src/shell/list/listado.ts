import './listado.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { LayoutList, List } from 'lucide';
import { puente } from '../../platform/puente.ts';
import { apertura } from '../apertura.ts';
import { hojaAcciones } from '../dialogs/dialogos.ts';
import { conEspera, esperaVisible } from '../espera.ts';
import { elemento, fragmento } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import { buscado, indiceDe } from '../listas.ts';
import { type ClaveSesion, sesion } from '../sesion.ts';
import { porTandas } from '../tandas.ts';
import { teclaComoToque } from '../toque.ts';
import { mensajeLista } from '../vistas.ts';
import {
  type AccionesListado,
  botonesLetras,
  encabezado,
  type IdsListado,
  puedeHaberMas,
  vistaListado,
} from './listado.vistas.ts';
import { vigilarMiniaturas } from './miniaturas.ts';
import { modcache } from './modcache.ts';

/** The drawn row: whoever gets it finds the record in `datos`. */
export type ElementoFila<F> = HTMLElement & { datos: F };

/** A look of a list: how it draws a row, as one element. */
export interface Aspecto<F> {
  /** What the user's choice is remembered as. Lists that share its key don't all have the same looks. */
  numero: number;
  nombre: string;
  /** Files the rows under the letters of their names, with the bar that leads to each. */
  porLetras?: boolean;
  /** The rows have pictures. */
  conFotos?: boolean;
  fila(fila: F): TemplateResult;
  /** Shows all rows as one piece, such as a table, which looks after its own taps. */
  juntas?(filas: F[]): TemplateResult;
}

type Dibujo<F> = Aspecto<F>['fila'];

export const enListado = <F>(fila: Dibujo<F>): Aspecto<F> => ({ numero: 1, nombre: 'Listado', fila });
export const enIndice = <F>(fila: Dibujo<F>): Aspecto<F> => ({
  numero: 2,
  nombre: 'Índice ABC',
  porLetras: true,
  fila,
});
export const enMiniaturas = <F>(fila: Dibujo<F>): Aspecto<F> => ({
  numero: 3,
  nombre: 'Miniaturas',
  conFotos: true,
  fila,
});

/** Where rows come from; nothing after the user has been told why there are none. */
export type Fuente<F> = () => Promise<F[] | undefined>;

interface OpcionesListado<F> {
  ids: IdsListado;
  /** A list that is a part of another view has none, and no bar on top. */
  titulo?: string;
  /** What the search box asks for. */
  marcador: string;
  /** Several are offered to the user. */
  aspectos: Aspecto<F>[];
  /** Number of the look that stands in for a remembered one that this list lacks; without it, the last. */
  aspectoSupletorio?: number;
  /** Remembers the chosen look. Without it the first one shows, and a choice holds while the page is open. */
  claveAspecto?: ClaveSesion;
  /** Sorts the rows. Without it they keep the server's order, and can't be filed under letters. */
  nombre?(fila: F): string;
  /** The rows come in the order in which they are shown; their names only file them. */
  ordenadas?: boolean;
  /** Finds rows on the server by a text of three characters or more. */
  buscar?(texto: string): ReturnType<Fuente<F>>;
  listar?: Fuente<F>;
  /** Whether a typed text leaves the row. With it the search box narrows the rows that are there while one types. */
  coincide?(fila: F, texto: string): boolean;
  /** What the controls do where that is more than to load rows, and those that a list doesn't have by itself. */
  acciones?: Partial<AccionesListado>;
  /** Controls that stand beside the search box. */
  junto?: unknown;
  /** How to find something, while nobody has looked for it. */
  pista?: string;
  /** Said when nothing was found. */
  vacia?: string;
  /** Stands for the count while there are no rows. */
  sinCuenta?: string;
  /** Chooses which rows the server is asked for. It stays while the rows change. */
  filtro?: TemplateResult;
  /** The server may hold back some of a long list; then it is said above the rows. */
  recortada?: boolean;
  /** Stands above the rows and scrolls with them. */
  sobreFilas?(filas: F[]): unknown;
  /** Without it the rows are only read. */
  alTocar?(fila: ElementoFila<F>): void;
  /** Runs when the last row stands on the page. */
  alDibujar?(): void;
}

/** The shortest list that may be only the beginning of a longer one. */
const muchas = 250;

/** So many rows fill whole lines of one, two, three or four columns. */
const porGrupo = 24;

/** Sorts rows by name, by character codes: names that begin with Ñ follow Z. */
export function ordenarPorNombre<F>(filas: F[], nombre: (fila: F) => string): F[] {
  return filas
    .map((fila) => ({ fila, clave: nombre(fila).toUpperCase() }))
    .sort((a, b) => (a.clave < b.clave ? -1 : a.clave > b.clave ? 1 : 0))
    .map(({ fila }) => fila);
}

/**
 * The list that every search of the app shows: a box to search in, the count, the rows in one of several looks,
 * and the bar of letters beside them. A long list shows its first screenful at once; the rest follows in slices
 * so short that the page always answers.
 */
export class Listado<F extends object> {
  readonly vista: HTMLElement;
  readonly buscador: HTMLInputElement;
  readonly #lista: HTMLElement & { datos?: F[] };
  readonly #cuenta: HTMLElement;
  readonly #indices: HTMLElement;
  readonly #opciones: OpcionesListado<F>;
  readonly #dibujo = apertura();
  readonly #carga = apertura();
  #fuente: Fuente<F> | undefined;
  #terminado: Promise<void> = Promise.resolve();
  #numero: number | undefined;
  #condicion: ((fila: F) => boolean) | undefined;

  constructor(opciones: OpcionesListado<F>) {
    const { ids, aspectos, buscar, listar, coincide, filtro, junto } = opciones;
    this.#opciones = opciones;
    this.#numero = aspectos[0]?.numero;
    this.vista = elemento(
      vistaListado(ids, opciones.titulo, opciones.marcador, {
        buscar: () => (buscar ? this.buscar() : this.buscador.blur()),
        listar: listar && (() => this.listar()),
        elegirAspecto: aspectos.length > 1 ? () => this.#elegirAspecto() : undefined,
        ...opciones.acciones,
        filtro,
        junto,
      }),
    );
    const parte = <E extends HTMLElement>(selector: string) => this.vista.querySelector(selector) as E;
    this.buscador = parte(`#${ids.buscador}`);
    this.#lista = parte(`#${ids.lista}`);
    this.#cuenta = parte(`#${ids.cuenta}`);
    this.#indices = parte(`#${ids.indices}`);
    this.#mostrarAspecto();
    this.#lista.addEventListener('click', (toque) => this.#tocar(toque));
    this.#lista.addEventListener('keydown', (tecla) => this.#teclear(tecla));
    // Whoever taps here is about to ask for rows; the device finds its pictures meanwhile.
    parte('.buscador').addEventListener('click', () => this.#despertarFotos());
    if (coincide) this.buscador.addEventListener('input', () => this.filas && this.dibujar());
    this.#invitar();
  }

  #despertarFotos(): void {
    if (this.#aspecto.conFotos) modcache.despertar();
  }

  /** The rows of the last search, of which a filter may show only some. */
  get filas(): F[] | undefined {
    return this.#lista.datos;
  }

  set filas(filas: F[] | undefined) {
    this.#lista.datos = filas;
  }

  get #aspecto(): Aspecto<F> {
    const { claveAspecto, aspectos, aspectoSupletorio } = this.#opciones;
    const elegido = claveAspecto ? Number(sesion.leer(claveAspecto)) : this.#numero;
    const deNumero = (numero?: number) => aspectos.find((uno) => uno.numero === numero);
    return deNumero(elegido) ?? deNumero(aspectoSupletorio) ?? (aspectos.at(-1) as Aspecto<F>);
  }

  /** Changes the look, by its number, and draws the rows that are there. */
  cambiarAspecto(numero: number): void {
    const { claveAspecto } = this.#opciones;
    if (numero === this.#aspecto.numero) return;
    if (claveAspecto) sesion.escribir(claveAspecto, String(numero));
    this.#numero = numero;
    this.#mostrarAspecto();
    if (this.filas) this.dibujar();
  }

  /** Where there are only two looks, the button changes them and shows which one is on. */
  #mostrarAspecto(): void {
    const { aspectos } = this.#opciones;
    if (aspectos.length === 2)
      this.vista
        .querySelector('[aria-label=Vistas]')
        ?.replaceChildren(fragmento(html`${icono(this.#aspecto === aspectos[0] ? List : LayoutList)}`));
  }

  async #elegirAspecto(): Promise<void> {
    const { aspectos } = this.#opciones;
    const actual = aspectos.indexOf(this.#aspecto);
    const elegido =
      aspectos.length === 2
        ? 1 - actual
        : await hojaAcciones(
            'Vistas',
            aspectos.map(({ nombre }) => nombre),
            actual,
          );
    const aspecto = aspectos[elegido ?? actual];
    if (aspecto) this.cambiarAspecto(aspecto.numero);
  }

  /** A picker has a way back where a screen of its own has the side menu, and waits for the text to search. */
  abrirComo(modo: 'pantalla' | 'selector', titulo: string): void {
    const [menu, volver] = this.vista.querySelectorAll<HTMLElement>('.cabecera > button');
    if (menu) menu.hidden = modo === 'selector';
    if (volver) volver.hidden = modo === 'pantalla';
    const lugar = this.vista.querySelector('h1');
    if (lugar) lugar.textContent = titulo;
    // A handheld's reader brings the text without a keyboard, and rows that are on their way need none. The view shows
    // only after this.
    if (modo === 'selector' && !this.filas?.length && this.#pista() && !puente?.lector)
      requestAnimationFrame(() => esperaVisible() || this.buscador.focus());
  }

  /** What is written in the search box. */
  get escrito(): string {
    return buscado(this.buscador.value);
  }

  /** What the user wants to find; nothing after telling that three characters are the least. */
  textoBuscado(): string | undefined {
    if (this.buscador.value.length > 2) return this.escrito;
    this.#invitar('Las búsquedas deben ser de más de 2 caracteres');
    return undefined;
  }

  /** Searches for the text of the search box. */
  async buscar(): Promise<F[] | undefined> {
    const texto = this.textoBuscado();
    return texto === undefined ? undefined : this.cargar(async () => this.#opciones.buscar?.(texto));
  }

  /** Lists everything. */
  async listar(): Promise<F[] | undefined> {
    this.buscador.value = '';
    return this.cargar(async () => this.#opciones.listar?.());
  }

  /**
   * Loads rows and draws them. The result is nothing when none came, or when a newer search or another caller has taken
   * the list over. Rows that are there stay when their successors don't come.
   */
  async cargar(fuente: Fuente<F>): Promise<F[] | undefined> {
    // A phone's keyboard would cover the rows.
    this.buscador.blur();
    this.#despertarFotos();
    this.#fuente = fuente;
    const vigente = this.#carga.abrir();
    let filas: F[] | undefined;
    try {
      filas = await conEspera(fuente);
    } catch (error) {
      reportError(error);
      if (vigente()) this.filas = undefined;
    }
    if (!vigente()) return undefined;
    if (filas) this.poner(this.#enOrden(filas));
    else if (!this.filas?.length) this.mensaje('No se pudo cargar', () => this.cargar(fuente));
    return filas && this.filas;
  }

  /**
   * Loads anew what was asked for last, while its user looks at one of the records. Without an answer the rows stay, and
   * with the same records each stays where it is: he finds his place again, or has it under his finger by now. `clave`
   * tells a record from the others.
   */
  async releer(clave: (fila: F) => string): Promise<void> {
    const vigente = this.#carga.abrir();
    const filas = await this.#fuente?.();
    if (!filas || !vigente()) return;
    const { filas: antes = [] } = this;
    const { juntas } = this.#aspecto;
    const nuevas = new Map(filas.map((fila) => [clave(fila), fila]));
    if (juntas || nuevas.size !== antes.length || !antes.every((fila) => nuevas.has(clave(fila))))
      return this.poner(this.#enOrden(filas));
    const cambiadas = new Set<F>();
    for (const fila of antes) {
      const nueva = nuevas.get(clave(fila));
      if (JSON.stringify(nueva) !== JSON.stringify(fila)) cambiadas.add(Object.assign(fila, nueva));
    }
    this.redibujar(cambiadas);
  }

  /** Draws the rows of changed records anew, each in its place. */
  redibujar(cambiadas: Set<F>): void {
    const { fila: dibujar } = this.#aspecto;
    for (const dibujada of this.#lista.querySelectorAll<ElementoFila<F>>('.tanda > *')) {
      if (!cambiadas.has(dibujada.datos)) continue;
      const otra = elemento(dibujar(dibujada.datos));
      dibujada.className = otra.className;
      dibujada.replaceChildren(...otra.childNodes);
      vigilarMiniaturas(dibujada.parentElement as Element);
    }
  }

  #enOrden(filas: F[]): F[] {
    const { nombre, ordenadas } = this.#opciones;
    return nombre && !ordenadas ? ordenarPorNombre(filas, nombre) : filas;
  }

  /** Takes rows that a caller has, in his order, and draws them. */
  poner(filas: F[]): void {
    this.#carga.cerrar();
    this.filas = filas;
    this.dibujar();
  }

  /** Shows only the rows that the condition holds for, now and after each load, until another one takes its place. */
  filtrar(condicion?: (fila: F) => boolean): void {
    this.#condicion = condicion;
    if (this.filas) this.dibujar();
  }

  #filtradas(): F[] {
    const { coincide } = this.#opciones;
    const { escrito } = this;
    // What was stored from an iPhone has its quotes.
    const textos = [...new Set([escrito, this.buscador.value.trim() || escrito])];
    const pasa = (fila: F) =>
      (!this.#condicion || this.#condicion(fila)) &&
      (!coincide || !escrito || textos.some((texto) => coincide(fila, texto)));
    return (this.filas ?? []).filter(pasa);
  }

  /** Shows a text where the rows would be, with a way to go on, such as to try again what failed. The rows are kept. */
  mensaje(texto: string, seguir?: () => void, nombre?: string): void {
    this.#dibujo.cerrar();
    this.#cuenta.textContent = this.#opciones.sinCuenta ?? '--';
    this.#indices.hidden = true;
    this.#lista.replaceChildren(fragmento(mensajeLista(texto, seguir, nombre)));
  }

  /** How to find something in a list that is still empty. */
  #pista(): string {
    const { buscar, acciones, pista } = this.#opciones;
    return pista ?? (buscar || acciones?.buscar ? 'Escribe 3 letras y pulsa Buscar' : '');
  }

  /** Offers the ways to the rows, while there are none. */
  #invitar(texto = this.#pista()): void {
    const { listar, acciones } = this.#opciones;
    const todos = acciones?.listar ?? (listar && (() => void this.listar()));
    this.mensaje(texto, todos, 'Ver todos');
  }

  /** Starts afresh for another caller: nothing of the last one can come back. */
  vaciar(): void {
    this.#carga.cerrar();
    this.#fuente = undefined;
    this.filas = undefined;
    this.buscador.value = '';
    this.#invitar();
  }

  /** Draws the rows that the filters leave. */
  dibujar(): void {
    const filas = this.#filtradas();
    if (!filas.length) return this.mensaje(this.#opciones.vacia ?? 'Sin registros');
    // Asked before anything is changed, and done with the drawing, it costs no layout of its own.
    if (this.#lista.scrollTop) requestAnimationFrame(() => this.#lista.scrollTo(0, 0));
    const { recortada, sobreFilas } = this.#opciones;
    const conFranja = recortada && (this.filas?.length ?? 0) >= muchas;
    const { porLetras } = this.#aspecto;
    this.#cuenta.textContent = String(filas.length);
    this.#indices.hidden = !porLetras;
    if (porLetras) this.#mostrarLetras(filas);
    this.#lista.replaceChildren(
      fragmento(html`${conFranja ? puedeHaberMas : nothing}${sobreFilas?.(filas)}`),
    );
    const { juntas } = this.#aspecto;
    if (juntas) {
      this.#dibujo.cerrar();
      this.#lista.append(fragmento(juntas(filas)));
      return;
    }
    this.#terminado = this.#dibujarPorTandas(filas);
  }

  async #dibujarPorTandas(filas: F[]): Promise<void> {
    const aspecto = this.#aspecto;
    const letra = (fila?: F) => (aspecto.porLetras && fila ? this.#letraDe(fila) : undefined);
    let grupo: HTMLElement | undefined;
    // Groups that the browser leaves out while they are out of sight. Each letter begins a new one.
    const agregar = (desde: number, hasta: number) => {
      const nuevos = document.createDocumentFragment();
      const tocados = new Set<HTMLElement>();
      const dibujadas = fragmento(html`${filas.slice(desde, hasta).map((datos) => aspecto.fila(datos))}`);
      ([...dibujadas.children] as ElementoFila<F>[]).forEach((dibujada, n) => {
        const datos = filas[desde + n] as F;
        const propia = letra(datos);
        const otraLetra = propia !== letra(filas[desde + n - 1]);
        if (otraLetra && propia) nuevos.append(elemento(encabezado(propia)));
        if (!grupo || otraLetra || grupo.childElementCount === porGrupo)
          grupo = nuevos.appendChild(elemento(html`<div class="tanda"></div>`));
        grupo.append(this.#preparar(dibujada, datos));
        tocados.add(grupo);
      });
      this.#lista.append(nuevos);
      for (const uno of tocados) vigilarMiniaturas(uno);
    };
    const primeras = matchMedia('(min-width: 900px)').matches ? porGrupo : aspecto.porLetras ? 14 : 6;
    if (await porTandas(filas.length, agregar, this.#dibujo.abrir(), primeras)) this.#opciones.alDibujar?.();
  }

  #preparar(dibujada: ElementoFila<F>, datos: F): HTMLElement {
    dibujada.datos = datos;
    if (this.#opciones.alTocar) {
      dibujada.tabIndex = 0;
      dibujada.setAttribute('role', 'button');
    }
    return dibujada;
  }

  #letraDe(fila: F): string {
    return indiceDe(this.#opciones.nombre?.(fila) ?? '');
  }

  /** The letters stand in the order of the list. */
  #mostrarLetras(filas: F[]): void {
    const presentes = [...new Set(filas.map((fila) => this.#letraDe(fila)))];
    this.#indices.replaceChildren(
      fragmento(html`${botonesLetras(presentes, (letra) => this.#saltar(letra))}`),
    );
  }

  async #saltar(letra: string): Promise<void> {
    // The letter may stand in a slice that isn't drawn yet.
    await this.#terminado;
    // The header itself sticks to the top once it is passed, so the way leads to the row below it.
    const fila = this.#lista.querySelector<HTMLElement>(`[data-indice="${letra}"] + .tanda > *`);
    fila?.scrollIntoView();
    fila?.focus({ preventScroll: true });
  }

  #tocar({ target }: Event): void {
    if (this.#aspecto.juntas) return;
    let tocado = target as HTMLElement | null;
    while (tocado && tocado !== this.#lista && !('datos' in tocado)) tocado = tocado.parentElement;
    if (tocado && tocado !== this.#lista) this.#opciones.alTocar?.(tocado as ElementoFila<F>);
  }

  /** The arrows lead from a row to its neighbours. */
  #teclear(tecla: KeyboardEvent): void {
    const fila = tecla.target as HTMLElement;
    // The list itself scrolls by them, where its rows are only read.
    if (fila === this.#lista || !('datos' in fila)) return;
    teclaComoToque(tecla);
    const paso = { ArrowDown: 1, ArrowUp: -1 }[tecla.key];
    if (!paso) return;
    tecla.preventDefault();
    const filas = [...this.#lista.querySelectorAll<HTMLElement>('.tanda > [role=button]')];
    filas[filas.indexOf(fila) + paso]?.focus();
  }
}
