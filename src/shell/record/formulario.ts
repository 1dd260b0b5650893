import '../mandos.css';
import './formulario.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { ChevronRight, Save, X } from 'lucide';
import { campoFecha } from '../dialogs/calendario.ts';
import { avisarFaltas } from '../dialogs/campos.ts';
import { icono } from '../iconos.ts';
import type { Abierta } from '../vista.ts';

export type Opcion = [codigo: string, texto: string];

/** What a record has stays on offer where the company's list lacks it. */
export const conPropia = (opciones: Opcion[], codigo: string, nombre = codigo): Opcion[] =>
  !codigo || opciones.some(([otro]) => otro === codigo) ? opciones : [...opciones, [codigo, nombre]];

/** What is typed or chosen in the field itself. Numbers stay as they are typed until someone reads them. */
interface Escrito {
  forma?: 'linea' | 'numero' | 'tel' | 'email' | 'hora' | 'parrafo' | 'fecha';
  valor: string;
  marcador?: string;
  escribir(valor: string): void;
  /** For a date: what a tap does, where the form has more to say of it. */
  abrir?: () => void;
}

interface Lista {
  forma: 'lista';
  valor: string;
  /** Missing while nobody knows them. */
  opciones: readonly Opcion[] | undefined;
  /** Stands there until something is chosen. */
  marcador?: string;
  escribir(valor: string): void;
}

interface Bandera {
  forma: 'bandera';
  valor: boolean;
  escribir(valor: boolean): void;
}

/** What another view, a dialog or the camera gives: a customer, a file, a photo. */
interface Traido {
  forma: 'traido';
  /** Its name; empty without one. */
  valor: string;
  marcador: string;
  /** Address of a picture of it. */
  imagen?: string;
  abrir(): void;
  /** Drops it again. */
  quitar?(): void;
}

export type Campo = (Escrito | Lista | Bandera | Traido) & {
  id: string;
  etiqueta: unknown;
  /** It can't be changed now. */
  bloqueado?: boolean;
  /** It holds something else than at the beginning. */
  cambiado?: boolean;
  /** The last attempt to go on stopped at it. */
  falta?: boolean;
  /** What is wrong with a value that is there but can't be taken. */
  motivo?: string;
  /** Stands below it. */
  nota?: unknown;
};

const escritoEn = ({ target }: Event): string => (target as HTMLInputElement).value;

/** Which keyboard a phone shows. Fields of type `email` would change what was typed: "ñandú.mx", or a blank. */
const teclados: Partial<Record<string, string>> = { numero: 'decimal', tel: 'tel', email: 'email' };

/** Without what phones put around an address that they propose, or into a number that was copied from their contacts. */
const sinAdornos = (texto: string) => texto.replace(/[\u202a-\u202e]/g, '').trim();

/** Fields of one line leave line breaks out, and the words beside them would become one. */
const enUnaLinea = (texto: string) => texto.replace(/[\r\n]+/g, ' ');

/** A long text with the line breaks that it came with. Its field gives back others, and what is as it was would count as changed. */
const conSaltosDe = (antes: string, texto: string) =>
  antes.includes('\r\n') ? texto.replaceAll('\n', '\r\n') : texto;

/** About as many as a phone shows of a long text; newer browsers make its field fit by themselves. */
const renglones = (texto: string) => Math.min(6, Math.ceil(texto.length / 26) || 1);

function lista(
  { id, valor, opciones = [], marcador = 'Elegir', escribir, bloqueado }: Lista & Campo,
  invalido: boolean,
) {
  const elegida = opciones.some(([codigo]) => codigo === valor);
  return html`<select id=${id} class=${elegida || valor ? '' : 'vacio'} ?disabled=${bloqueado} aria-invalid=${invalido} @change=${(cambio: Event) => escribir(escritoEn(cambio))}>
    ${elegida ? nothing : html`<option value=${valor} hidden selected>${valor || marcador}</option>`}
    ${opciones.map(([codigo, texto]) => html`<option value=${codigo} .selected=${live(codigo === valor)}>${texto}</option>`)}
  </select>`;
}

const bandera = ({ id, valor, escribir, bloqueado }: Bandera & Campo) => html`<input
  id=${id}
  type="checkbox"
  role="switch"
  class="interruptor"
  ?disabled=${bloqueado}
  .checked=${live(valor)}
  @change=${({ target }: Event) => escribir((target as HTMLInputElement).checked)}
/>`;

const traido = (
  { id, valor, marcador, imagen, abrir, quitar, bloqueado }: Traido & Campo,
  invalido: boolean,
) => html`
  <span class="traido">
    <button id=${id} type="button" class="elegir ${valor ? '' : 'vacio'}" ?disabled=${bloqueado} aria-invalid=${invalido} @click=${abrir}>
      ${imagen ? html`<img alt="" src=${imagen} />` : nothing}<span>${valor || marcador}</span>${icono(ChevronRight)}
    </button>
    ${
      valor && quitar && !bloqueado
        ? html`<button type="button" class="simple" aria-label="Quitar ${valor}" @click=${quitar}>${icono(X)}</button>`
        : nothing
    }
  </span>
`;

function control(campo: Campo, invalido: boolean): TemplateResult {
  if (campo.forma === 'lista') return lista(campo, invalido);
  if (campo.forma === 'bandera') return bandera(campo);
  if (campo.forma === 'traido') return traido(campo, invalido);
  const { id, forma = 'linea', valor, marcador, escribir, abrir, bloqueado } = campo;
  const leer = (cambio: Event) => escribir(escritoEn(cambio));
  const limpiar = (cambio: Event) => escribir(sinAdornos(escritoEn(cambio)));
  if (forma === 'fecha')
    return html`<span @change=${leer}>${campoFecha(id, valor, { bloqueado, invalido, abrir })}</span>`;
  if (forma === 'parrafo')
    return html`<textarea id=${id} rows=${renglones(valor)} placeholder=${marcador ?? nothing} ?disabled=${bloqueado}
      aria-invalid=${invalido} .value=${live(valor.replaceAll('\r\n', '\n'))} @input=${(cambio: Event) => escribir(conSaltosDe(valor, escritoEn(cambio)))}></textarea>`;
  return html`<input id=${id} type=${forma === 'hora' ? 'time' : 'text'} inputmode=${teclados[forma] ?? nothing} placeholder=${marcador ?? nothing} autocomplete="off"
    autocapitalize=${forma === 'email' ? 'none' : nothing} ?disabled=${bloqueado}
    aria-invalid=${invalido} .value=${live(enUnaLinea(valor))} @input=${leer} @change=${forma === 'tel' || forma === 'email' ? limpiar : nothing} />`;
}

/**
 * A field of a form, under its name. While it is missing its colour says so, and the word "Falta" until it is filled; a list
 * without entries says "Nada que elegir". Fields stand in an element of class `formulario`, two short ones side by side in
 * one of class `pareja`.
 */
export function campo(uno: Campo): TemplateResult {
  const { etiqueta, falta = false, cambiado = false, motivo, nota, valor } = uno;
  const sinOpciones = uno.forma === 'lista' && uno.opciones?.length === 0;
  const aviso = falta && (valor ? motivo : sinOpciones ? 'Nada que elegir' : 'Falta');
  const clases = ['campo', uno.forma === 'bandera' && 'de-bandera', falta && 'falta', cambiado && 'cambiado'];
  return html`
    <label class=${clases.filter(Boolean).join(' ')}>
      <span class="nombre">${etiqueta} ${aviso ? html`<b>${aviso}</b>` : nothing}</span>
      ${control(uno, Boolean(aviso))} ${nota ? html`<small>${nota}</small>` : nothing}
    </label>
  `;
}

/**
 * The main button of a form, always at the thumb. It stands below what scrolls: after the view's `contenido`, or as the
 * `pie` of a detail.
 */
export const barraEnviar = (nombre: string, alTocar: () => void, dibujo = Save): TemplateResult => html`
  <div class="barra-enviar"><button type="button" class="enviar" @click=${alTocar}>${icono(dibujo)}${nombre}</button></div>
`;

/** What the state of a form keeps for its fields: the names of those that its last check stopped at. */
export interface ConFaltas {
  faltas?: readonly string[];
}

/** Ties a field to a value of the form's state, by whose name it goes unless it's given an id. Writing takes its mark away. */
export const ligado = <E extends ConFaltas, N extends keyof E & string>(una: Abierta<E>, nombre: N) => ({
  id: nombre,
  valor: una.estado[nombre],
  falta: una.estado.faltas?.includes(nombre) ?? false,
  escribir: (valor: E[N]): void =>
    una.poner({
      [nombre]: valor,
      faltas: una.estado.faltas?.filter((otra) => otra !== nombre),
    } as Partial<E>),
});

const hay = (valor: unknown): boolean => valor === 0 || Boolean(valor);

/**
 * Whether a form can go on. Each field that must be filled is named with its value, or with whether that can be taken;
 * those that are missing are marked, and the first one comes into sight.
 */
export function exigir<E extends ConFaltas>(
  una: Abierta<E>,
  requisitos: { [N in keyof E]?: unknown },
): boolean {
  const faltas = Object.entries(requisitos).flatMap(([nombre, valor]) => (hay(valor) ? [] : [nombre]));
  una.poner({ faltas } as unknown as Partial<E>);
  const marcados = document.querySelectorAll<HTMLElement>('.campo.falta');
  avisarFaltas(...[...marcados].filter((uno) => uno.checkVisibility()));
  return !faltas.length;
}
