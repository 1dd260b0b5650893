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

/** Closes the open options strip, if there is one. */
export function cerrarOpciones(): void {
  for (const abierta of document.querySelectorAll('.row_active')) abierta.classList.remove('row_active');
}

/**
 * What a tap on a list row does where the row offers several actions: it opens the row's strip of buttons, which
 * is made at the first tap, or closes it again. One strip is open in the page at a time.
 */
export function alternarOpciones(fila: HTMLElement, opciones: Opcion[]): void {
  const tira = fila.querySelector(':scope > .row_options') ?? fila.appendChild(crearTira(opciones));
  fila.classList.add('con-opciones');
  const abrir = !tira.classList.contains('row_active');
  cerrarOpciones();
  tira.classList.toggle('row_active', abrir);
  if (abrir) tira.scrollIntoView({ block: 'nearest' });
}

const crearTira = (opciones: Opcion[]) =>
  elemento(html`
    <div class="row_options" @click=${(toque: Event) => toque.stopPropagation()}>
      ${opciones.map(
        ({ nombre, icono: dibujo, alTocar }) =>
          html`<button @click=${alTocar}>${icono(dibujo)}<span>${nombre}</span></button>`,
      )}
    </div>
  `);
