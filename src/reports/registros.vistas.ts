import './registros.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Plus, Trash2 } from 'lucide';
import { type Catalogo, tipoDe } from '../expenses/catalogo.datos.ts';
import type { Gasto } from '../expenses/gastos.datos.ts';
import { categoriaVisible, libre, renglonesGasto } from '../expenses/registros.vistas.ts';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { importe } from '../shell/numeros.ts';
import { vacia } from '../shell/vistas.ts';
import type { Linea } from './registros.datos.ts';

interface Tarjeta {
  titulo?: string;
  contenido: unknown;
  /** What it's called by whoever takes it out. */
  nombre?: string;
  quitar?: (() => void) | undefined;
}

/** One of the things that a record gathers. */
export const tarjetaReunida = ({ titulo, contenido, nombre = '', quitar }: Tarjeta): TemplateResult => html`
  <article class="reunida">
    ${
      titulo
        ? html`<header>
            <h3>${titulo}</h3>
            ${
              quitar
                ? html`<button type="button" class="simple" aria-label="Quitar ${nombre}" @click=${quitar}>${icono(Trash2)}</button>`
                : nothing
            }
          </header>`
        : nothing
    }
    ${contenido}
  </article>
`;

/** Adds to what a form gathers, above or below it. */
export const agregar = (nombre: string, alTocar: () => void): TemplateResult => html`
  <div class="agregar"><button type="button" class="secundario" @click=${alTocar}>${icono(Plus)}${nombre}</button></div>
`;

export const renglones = (contenido: unknown): TemplateResult =>
  html`<dl class="renglones">${contenido}</dl>`;

/** A row in large letters for a sum. */
export const filaTotal = (nombre: string, valor: unknown, id?: string, clase = ''): TemplateResult => html`
  <p class="fila-total ${clase}"><span>${nombre}</span><strong id=${id ?? nothing}>${valor}</strong></p>
`;

/** The expenses that a record holds. */
export const gastosReunidos = (
  gastos: readonly Gasto[],
  catalogo: Catalogo | undefined,
  quitar?: (gasto: Gasto) => void,
): TemplateResult =>
  gastos.length
    ? html`<div class="reunidas">
        ${gastos.map((gasto) =>
          tarjetaReunida({
            ...(quitar && { titulo: 'Detalle de Gastos', nombre: gasto.codigo, quitar: () => quitar(gasto) }),
            contenido: renglones(renglonesGasto(gasto, catalogo)),
          }),
        )}
      </div>`
    : vacia('Sin registros');

/** The free expenses that a form is to gather, each with a way out. */
export const gastosPorReunir = (
  gastos: readonly Gasto[],
  catalogo: Catalogo | undefined,
  titulo: string,
  quitar: (gasto: Gasto) => void,
): TemplateResult => html`
  <div class="reunidas">
    ${gastos.map((gasto) =>
      tarjetaReunida({
        titulo,
        nombre: gasto.codigo,
        quitar: () => quitar(gasto),
        contenido: renglones(
          renglonesGasto(gasto, catalogo, {
            categoria: 'Categoría de gasto',
            conFecha: false,
            estatus: libre,
          }),
        ),
      }),
    )}
  </div>
`;

/** The lines of a budget, as they were planned. */
export const lineasPlaneadas = (lineas: readonly Linea[], catalogo: Catalogo | undefined): TemplateResult =>
  lineas.length
    ? html`<div class="reunidas">
        ${lineas.map(({ categoria, tipo, comentario, valor }) =>
          tarjetaReunida({
            contenido: renglones(html`
              ${renglon('Categoría', categoriaVisible(catalogo, categoria))}
              ${renglon('Tipo Gasto', catalogo ? tipoDe(catalogo, categoria, tipo)?.nombre : tipo)}
              ${renglon('Comentario', comentario)} ${renglon('Valor', html`<strong>${importe(valor)}</strong>`)}
            `),
          }),
        )}
      </div>`
    : vacia('Sin registros');
