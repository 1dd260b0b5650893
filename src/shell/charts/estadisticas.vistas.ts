import './estadisticas.css';
import { html, type TemplateResult } from 'lit-html';
import { cabecera } from '../vistas.ts';
import type { Puesto } from './estadisticas.reglas.ts';

export const vistaGraficos = (hoy: string, semana: string, volver: () => void): TemplateResult => html`
  <section id="v_graficos" class="vista" hidden>
    ${cabecera('Gráficos', { volver })}
    <main class="contenido graficos">
      ${[
        ['titulo_hoy', hoy, 'grafico_hoy'],
        ['titulo_semana', semana, 'grafico_semana'],
      ].map(
        ([idTitulo, titulo, id]) => html`
          <section class="tarjeta">
            <h2 id=${idTitulo} class="titulo-seccion">${titulo}</h2>
            <div id=${id} class="grafico"></div>
          </section>
        `,
      )}
    </main>
  </section>
`;

interface Clasificacion {
  vista: string;
  titulo: string;
  seccion: string;
  /** Heads of the second and third column. */
  columnas: [que: string, cuanto: string];
  tabla: string;
  volver(): void;
}

/** The ten largest of something, counted on the device alone. */
export const vistaClasificacion = (una: Clasificacion): TemplateResult => html`
  <section id=${una.vista} class="vista" hidden>
    ${cabecera(una.titulo, { volver: una.volver })}
    <main class="contenido">
      <p class="aviso-local">
        Los datos que se muestran, son unicamente del almacenamiento Movil y no datos del KIV3
      </p>
      <h2 class="titulo-seccion">${una.seccion}</h2>
      <table class="clasificacion">
        <thead>
          <tr><th>#</th>${una.columnas.map((columna) => html`<th>${columna}</th>`)}</tr>
        </thead>
        <tbody id=${una.tabla}></tbody>
      </table>
    </main>
  </section>
`;

/** The rows of a ranking; `alTocar` gets the code of a row. */
export const filasClasificacion = (puestos: Puesto[], alTocar?: (id: string) => void): TemplateResult =>
  puestos.length
    ? html`${puestos.map(
        ({ id, nombre, cantidad }, n) => html`
          <tr class=${alTocar ? 'tocable' : ''} @click=${() => alTocar?.(id)}>
            <td>${n + 1}</td>
            <td><strong>${id}</strong><br />${nombre}</td>
            <td>${cantidad}</td>
          </tr>
        `,
      )}`
    : html`<tr><td colspan="3" class="vacia">Sin registros</td></tr>`;
