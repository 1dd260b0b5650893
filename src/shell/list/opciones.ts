import './opciones.css';
import { html } from 'lit-html';
import type { IconNode } from 'lucide';
import { elemento } from '../fragmento.ts';
import { icono } from '../iconos.ts';

export interface Opcion {
  nombre: string;
  icono: IconNode;
  alTocar(): void;
}

/** The strip of each row that was tapped. */
const tiras = new WeakMap<HTMLElement, HTMLElement>();

/** Closes the open options strip, if there is one. */
export function cerrarOpciones(): void {
  for (const abierta of document.querySelectorAll('.row_active')) {
    abierta.classList.remove('row_active');
    abierta.previousElementSibling?.setAttribute('aria-expanded', 'false');
  }
}

/**
 * What a tap on a list row does where the row offers several actions: it opens a strip of buttons below the row, which
 * is made at the first tap, or closes it again. One strip is open in the page at a time. It isn't part of the row,
 * because a screen reader takes a row for one button and would pass over those in it.
 */
export function alternarOpciones(fila: HTMLElement, opciones: Opcion[]): void {
  const tira = tiras.get(fila) ?? crearTira(opciones);
  tiras.set(fila, tira);
  fila.after(tira);
  const abrir = !tira.classList.contains('row_active');
  cerrarOpciones();
  tira.classList.toggle('row_active', abrir);
  fila.setAttribute('aria-expanded', String(abrir));
  if (abrir) tira.scrollIntoView({ block: 'nearest' });
}

const crearTira = (opciones: Opcion[]) =>
  elemento(html`
    <div class="row_options">
      ${opciones.map(
        ({ nombre, icono: dibujo, alTocar }) =>
          html`<button @click=${alTocar}>${icono(dibujo)}<span>${nombre}</span></button>`,
      )}
    </div>
  `);
