import './opciones.css';
import { html, type TemplateResult } from 'lit-html';
import type { IconNode } from 'lucide';
import { elemento } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import { teclaComoToque } from '../toque.ts';

export interface Opcion {
  nombre: string;
  icono: IconNode;
  alTocar(): void;
}

/** Closes the open options strip, if there is one. */
export function cerrarOpciones(): void {
  for (const abierta of document.querySelectorAll('.row_active')) {
    abierta.previousElementSibling?.setAttribute('aria-expanded', 'false');
    abierta.remove();
  }
}

/** An option that closes the strip, because it changes the row or leads elsewhere. */
export const cerrando = ({ alTocar, ...opcion }: Opcion): Opcion => ({
  ...opcion,
  alTocar: () => {
    cerrarOpciones();
    alTocar();
  },
});

/**
 * What a tap on a list row does where the row offers several actions: it opens a strip of buttons below the row, or
 * closes it again. One strip is open in the page at a time. It isn't part of the row, because a screen reader takes a
 * row for one button and would pass over those in it.
 */
export function alternarOpciones(fila: HTMLElement, opciones: Opcion[]): void {
  const abierta = fila.nextElementSibling?.classList.contains('row_active');
  cerrarOpciones();
  if (abierta) return;
  const tira = crearTira(opciones);
  // Where rows stand side by side, the others make room for it under its own.
  tira.style.gridColumn = String(Math.round(fila.offsetLeft / fila.offsetWidth) + 1);
  fila.after(tira);
  fila.setAttribute('aria-expanded', 'true');
  tira.scrollIntoView({ block: 'nearest' });
}

const crearTira = (opciones: Opcion[]) =>
  elemento(html`
    <div class="row_options row_active">
      ${opciones.map(
        ({ nombre, icono: dibujo, alTocar }) =>
          html`<button @click=${alTocar}>${icono(dibujo)}<span>${nombre}</span></button>`,
      )}
    </div>
  `);

/** A row outside of a `Listado` whose tap opens its buttons below it. Without any it is only to be read. */
export const filaConOpciones = (
  clase: string,
  opciones: Opcion[] | undefined,
  contenido: unknown,
): TemplateResult =>
  opciones
    ? html`<div
        class=${clase}
        role="button"
        tabindex="0"
        aria-expanded="false"
        @click=${({ currentTarget }: Event) => alternarOpciones(currentTarget as HTMLElement, opciones.map(cerrando))}
        @keydown=${teclaComoToque}
      >${contenido}</div>`
    : html`<div class=${clase}>${contenido}</div>`;
