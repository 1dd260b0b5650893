import './estadisticas.css';
import { html, type TemplateResult } from 'lit-html';
import { teclaComoToque } from '../toque.ts';
import { cabecera, vacia } from '../vistas.ts';
import type { Puesto } from './estadisticas.reglas.ts';

/** A chart's place: its title, under an id, and the element that the chart is drawn into, unless there is nothing to draw. */
interface LugarGrafico {
  idTitulo: string;
  titulo: string;
  id: string;
  vacio: boolean;
}

export const vistaGraficos = (lugares: LugarGrafico[], volver: () => void): TemplateResult => html`
  <section id="v_graficos" class="vista" hidden>
    ${cabecera('Gráficos', { volver })}
    <main class="contenido graficos">
      ${lugares.map(
        ({ idTitulo, titulo, id, vacio }) => html`
          <section class="tarjeta">
            <h2 id=${idTitulo} class="titulo-seccion">${titulo}</h2>
            ${vacio ? vacia('Sin registros') : html`<div id=${id} class="grafico"></div>`}
          </section>
        `,
      )}
    </main>
  </section>
`;

export interface Clasificacion {
  vista: string;
  titulo: string;
  seccion: string;
  /** Heads of the second and third column. */
  columnas: [que: string, cuanto: string];
  tabla: string;
  /** What a tap on a row does with its code. */
  alTocar?(id: string): void;
}

/** The ten largest of something, counted on the device alone. */
export const vistaClasificacion = (
  una: Clasificacion,
  volver: () => void,
  puestos?: Puesto[],
): TemplateResult => html`
  <section id=${una.vista} class="vista" hidden>
    ${cabecera(una.titulo, { volver })}
    <main class="contenido">
      <p class="aviso-local">
        Los datos que se muestran son únicamente del almacenamiento Móvil y no datos del KIV3
      </p>
      <h2 class="titulo-seccion">${una.seccion}</h2>
      <table class="clasificacion">
        <thead>
          <tr><th>#</th>${una.columnas.map((columna) => html`<th>${columna}</th>`)}</tr>
        </thead>
        <tbody id=${una.tabla}>
          ${
            puestos?.length
              ? puestos.map((puesto, n) => fila(puesto, n + 1, una.alTocar))
              : puestos && html`<tr><td colspan="3" class="vacia">Sin registros</td></tr>`
          }
        </tbody>
      </table>
    </main>
  </section>
`;

const fila = ({ id, nombre, cantidad }: Puesto, lugar: number, alTocar?: (id: string) => void) => {
  const celdas = html`<td>${lugar}</td><td><strong>${id}</strong><br />${nombre}</td><td>${cantidad}</td>`;
  return alTocar
    ? html`<tr class="tocable" tabindex="0" @click=${() => alTocar(id)} @keydown=${teclaComoToque}>${celdas}</tr>`
    : html`<tr>${celdas}</tr>`;
};
