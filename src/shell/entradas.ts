import './entradas.css';
import { html, nothing } from 'lit-html';
import { ChevronRight, type IconNode } from 'lucide';
import { icono } from './iconos.ts';

/** A row of a page's own menu. Rows stand in an element of class `entradas`. */
export interface Entrada {
  texto: string;
  dibujo: IconNode;
  alTocar(): void;
  /** What holds now, in a line below. */
  detalle?: string;
  /** Ids of the text and of the number beside it. */
  id?: string;
  cuenta?: string;
  /** What the page is for. */
  principal?: boolean;
}

export const entrada = ({ texto, dibujo, alTocar, detalle, id, cuenta, principal }: Entrada) => html`
  <button class=${principal ? 'principal' : ''} @click=${alTocar}>
    ${icono(dibujo)}
    <span id=${id ?? nothing} class="texto">${texto}${detalle ? html`<small>${detalle}</small>` : nothing}</span>
    ${cuenta ? html`<span id=${cuenta} class="cuenta"></span>` : nothing} ${icono(ChevronRight, 'flecha')}
  </button>
`;
