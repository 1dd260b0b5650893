import './listado.css';
import { html, type TemplateResult } from 'lit-html';
import { LayoutList, List } from 'lucide';
import { apertura } from '../apertura.ts';
import { hojaAcciones } from '../dialogs/dialogos.ts';
import { conEspera } from '../espera.ts';
import { elemento, fragmento } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import { indiceDe, letra_posicion } from '../listas.ts';
import { sesion } from '../sesion.ts';
import { porTandas } from '../tandas.ts';
import { type AccionesListado, type IdsListado, mensajeLista, vistaListado } from './listado.vistas.ts';
import { miniaturasAlVer, type OpcionesMiniaturas } from './miniaturas.ts';

/** A row of a list, filed under the letter of its name. */
export interface FilaListada {
  indice: string;
}

/** The drawn row: whoever gets it finds the record in `datos`. */
export type ElementoFila<F> = HTMLElement & { datos: F };

type ClaveAspecto = Parameters<typeof sesion.leer>[0];

export interface OpcionesListado<F> {
  ids: IdsListado;
  titulo: string;
  marcador: string;
  acciones: Omit<AccionesListado, 'elegirAspecto'>;
  /**
   * Draws a row as one element. Several looks are offered to the user; the chosen one is remembered under
   * `claveAspecto`, or as long as the page is open.
   */
  aspectos: ((fila: F) => TemplateResult)[];
  claveAspecto?: ClaveAspecto;
  /** Place of the look that files the rows under letters; without one the whole list does. */
  aspectoIndice?: number;
  /** Stands for the count while there are no rows. */
  sinCuenta?: string;
  /** Said above the rows. */
  franja?: string;
  /** The pictures of the rows, in the looks that have them. */
  miniaturas?: OpcionesMiniaturas;
  alTocar(fila: ElementoFila<F>): void;
  /** Runs when the last row stands on the page. */
  alDibujar?(): void;
}

const nombresAspecto = ['Listado', 'Indice ABC', 'Miniaturas'];
const letras = [...'ABCDEFGHIJKLMNÑOPQRSTUVWXYZ', '#'];
const indiceDeLetra = (letra: string) => (letra === '#' ? 'OTROS' : letra);

/** Gives every row its letter and sorts them by name, by character codes: names that begin with Ñ follow Z. */
export function ordenarPorNombre<F extends object>(
  filas: F[],
  nombre: (fila: F) => string,
): (F & FilaListada)[] {
  return filas
    .map((fila) => ({ fila, clave: nombre(fila).toUpperCase() }))
    .sort((a, b) => (a.clave < b.clave ? -1 : a.clave > b.clave ? 1 : 0))
    .map(({ fila }) => Object.assign(fila, { indice: indiceDe(nombre(fila)) }));
}

/**
 * The list that every search of the app shows: a box to search in, the count, the rows in one of several looks,
 * and the bar of letters beside them. A long list shows its first screenful at once; the rest follows in slices
 * so short that the page always answers.
 */
export class Listado<F extends FilaListada> {
  readonly vista: HTMLElement;
  readonly buscador: HTMLInputElement;
  readonly titulo: HTMLElement;
  readonly #lista: HTMLElement & { datos?: F[] };
  readonly #cuenta: HTMLElement;
  readonly #indices: HTMLElement;
  readonly #opciones: OpcionesListado<F>;
  readonly #miniaturas: ReturnType<typeof miniaturasAlVer> | undefined;
  readonly #dibujo = apertura();
  readonly #carga = apertura();
  #terminado: Promise<void> = Promise.resolve();
  #aspecto = 1;

  constructor(opciones: OpcionesListado<F>) {
    const { ids, acciones, aspectos } = opciones;
    this.#opciones = opciones;
    this.vista = elemento(
      vistaListado(ids, opciones.titulo, opciones.marcador, {
        ...acciones,
        ...(aspectos.length > 1 && { elegirAspecto: () => this.elegirAspecto() }),
      }),
    );
    const parte = <E extends HTMLElement>(selector: string) => this.vista.querySelector(selector) as E;
    this.buscador = parte(`#${ids.buscador}`);
    this.titulo = parte('h1');
    this.#lista = parte(`#${ids.lista}`);
    this.#cuenta = parte(`#${ids.cuenta}`);
    this.#cuenta.textContent = opciones.sinCuenta ?? '--';
    this.#indices = parte(`#${ids.indices}`);
    this.#indices.append(
      fragmento(
        html`${letras.map((letra) => html`<button hidden @click=${() => this.#saltar(letra)}>${letra}</button>`)}`,
      ),
    );
    this.#mostrarAspecto();
    this.#miniaturas = opciones.miniaturas && miniaturasAlVer(this.#lista, opciones.miniaturas);
    this.#lista.addEventListener('click', (toque) => this.#tocar(toque));
    this.#lista.addEventListener('keydown', (tecla) => {
      if (tecla.key === 'Enter' && tecla.target instanceof HTMLElement && 'datos' in tecla.target)
        this.#tocar(tecla);
    });
  }

  /** The rows of the last search; a look that is chosen later draws them again. */
  get filas(): F[] | undefined {
    return this.#lista.datos;
  }

  set filas(filas: F[] | undefined) {
    this.#lista.datos = filas;
  }

  /** The chosen look, counted from 1. */
  get aspecto(): number {
    const { claveAspecto, aspectos } = this.#opciones;
    if (!claveAspecto) return this.#aspecto;
    // Lists that share the key don't all have the same looks.
    const guardado = Number(sesion.leer(claveAspecto));
    return aspectos[guardado - 1] ? guardado : aspectos.length;
  }

  /** Changes the look and draws the rows it already has. */
  cambiarAspecto(aspecto: number): void {
    const { claveAspecto } = this.#opciones;
    if (aspecto === this.aspecto) return;
    if (claveAspecto) sesion.escribir(claveAspecto, String(aspecto));
    this.#aspecto = aspecto;
    this.#mostrarAspecto();
    if (this.filas) this.dibujar();
  }

  /** Where there are only two looks, the button changes them and shows which one is on. */
  #mostrarAspecto(): void {
    if (this.#opciones.aspectos.length === 2)
      this.vista
        .querySelector('[aria-label=Vistas]')
        ?.replaceChildren(icono(this.aspecto === 1 ? List : LayoutList));
  }

  async elegirAspecto(): Promise<void> {
    if (this.#opciones.aspectos.length === 2) return this.cambiarAspecto(3 - this.aspecto);
    const elegido = await hojaAcciones(
      'Vistas',
      nombresAspecto.slice(0, this.#opciones.aspectos.length),
      this.aspecto - 1,
    );
    if (elegido !== undefined) this.cambiarAspecto(elegido + 1);
  }

  /** A picker has a way back where a screen of its own has the side menu. */
  abrirComo(modo: 'pantalla' | 'selector', titulo: string): void {
    const [menu, volver] = this.vista.querySelectorAll<HTMLElement>('.cabecera > button');
    if (menu) menu.hidden = modo === 'selector';
    if (volver) volver.hidden = modo === 'pantalla';
    this.titulo.textContent = titulo;
  }

  /** What the user wants to find; nothing after telling that three characters are the least. */
  textoBuscado(): string | undefined {
    if (this.buscador.value.length > 2) return this.buscador.value;
    this.mensaje('Las búsquedas deben ser de más de 2 caracteres');
    return undefined;
  }

  /**
   * Loads the rows of a search and draws them by name. The result is nothing when none came, or when a newer search
   * or another caller has taken the list over.
   */
  async cargar(
    pedido: () => Promise<Omit<F, 'indice'>[] | undefined>,
    nombre: (fila: Omit<F, 'indice'>) => string,
  ): Promise<F[] | undefined> {
    // A phone's keyboard would cover the rows.
    this.buscador.blur();
    const vigente = this.#carga.abrir();
    const filas = await conEspera(pedido);
    if (!filas || !vigente()) return undefined;
    this.filas = ordenarPorNombre(filas, nombre) as unknown as F[];
    this.dibujar();
    return this.filas;
  }

  /** Shows a text where the rows would be. The rows of the last search are kept. */
  mensaje(texto: string): void {
    this.#dibujo.cerrar();
    this.#cuenta.textContent = this.#opciones.sinCuenta ?? '--';
    this.#indices.hidden = true;
    this.#lista.replaceChildren(fragmento(mensajeLista(texto)));
  }

  /** Starts afresh for another caller; a look that is chosen before the next search still has the last rows. */
  vaciar(): void {
    this.#carga.cerrar();
    this.mensaje('');
    this.buscador.value = '';
  }

  /** Draws the rows, or only some of them that a filter left. */
  dibujar(filas: F[] = this.filas ?? []): void {
    if (!filas.length) return this.mensaje('Sin registros');
    // Asked before anything is changed, and done with the drawing, it costs no layout of its own.
    if (this.#lista.scrollTop) requestAnimationFrame(() => this.#lista.scrollTo(0, 0));
    const { aspectos, aspectoIndice = aspectos.length === 1 ? 1 : 2, franja } = this.#opciones;
    const conIndice = this.aspecto === aspectoIndice;
    this.#cuenta.textContent = String(filas.length);
    this.#indices.hidden = !conIndice;
    this.#miniaturas?.olvidar();
    if (conIndice) this.#mostrarLetras(filas);
    this.#lista.replaceChildren(...(franja ? [fragmento(html`<p class="franja">${franja}</p>`)] : []));
    this.#terminado = this.#dibujarPorTandas(filas, conIndice);
  }

  async #dibujarPorTandas(filas: F[], conIndice: boolean): Promise<void> {
    const agregar = (desde: number, hasta: number) =>
      this.#lista.append(this.#tanda(filas, desde, hasta, conIndice));
    const primeras = conIndice ? 14 : 6;
    if (await porTandas(filas.length, agregar, this.#dibujo.abrir(), primeras)) this.#opciones.alDibujar?.();
  }

  /** Some rows, in groups that the browser leaves out while they are out of sight. Each letter begins a new one. */
  #tanda(filas: F[], desde: number, hasta: number, conIndice: boolean): DocumentFragment {
    const nodos = document.createDocumentFragment();
    const fila = this.#opciones.aspectos[this.aspecto - 1];
    if (!fila) return nodos;
    const dibujadas = fragmento(html`${filas.slice(desde, hasta).map((datos) => fila(datos))}`);
    let grupo: HTMLElement | undefined;
    ([...dibujadas.children] as ElementoFila<F>[]).forEach((dibujada, n) => {
      const datos = filas[desde + n] as F;
      dibujada.datos = datos;
      dibujada.tabIndex = 0;
      const otraLetra = conIndice && datos.indice !== filas[desde + n - 1]?.indice;
      if (otraLetra) nodos.append(encabezado(datos.indice));
      if (otraLetra || !grupo) grupo = nodos.appendChild(elemento(html`<div class="tanda"></div>`));
      grupo.append(dibujada);
    });
    for (const uno of nodos.children) this.#miniaturas?.vigilar(uno);
    return nodos;
  }

  #mostrarLetras(filas: F[]): void {
    const presentes = new Set(filas.map(({ indice }) => letra_posicion(indice)));
    [...this.#indices.children].forEach((entrada, n) => {
      (entrada as HTMLElement).hidden = !presentes.has(n);
    });
  }

  async #saltar(letra: string): Promise<void> {
    // The letter may stand in a slice that isn't drawn yet.
    await this.#terminado;
    // The header itself sticks to the top once it is passed, so the way leads to the row below it.
    this.#lista.querySelector(`[data-indice="${indiceDeLetra(letra)}"] + .tanda > *`)?.scrollIntoView();
  }

  #tocar({ target }: Event): void {
    let tocado = target as HTMLElement | null;
    while (tocado && tocado !== this.#lista && !('datos' in tocado)) tocado = tocado.parentElement;
    if (tocado && tocado !== this.#lista) this.#opciones.alTocar(tocado as ElementoFila<F>);
  }
}

const encabezado = (indice: string) =>
  elemento(html`<h2 class="letra" data-indice=${indice}>${indice === 'OTROS' ? '#' : indice}</h2>`);
