import './reporte.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { type Ejes, graficoEjes } from '../shell/charts/graficos.ts';
import { type FormaRejilla, rejilla } from '../shell/grid/rejilla.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import type { Punto } from './reportes.datos.ts';

/** What has come of a report. Missing is what hasn't yet, or what couldn't be read once all is `leido`. */
export interface Reporte<F> {
  titulo: string;
  enTabla: boolean;
  leido: boolean;
  puntos?: Punto[] | undefined;
  tabla?: { forma: FormaRejilla<F>; filas: F[] } | undefined;
}

interface Partes {
  id: string;
  /** Ids of the title, of both pages, and of what stands in them. */
  ids: { titulo: string; graficos: string; grafico: string; tablas: string; tabla: string };
  volver(): void;
  reintentar(): void;
  /** What is said of the report above its figures. */
  encima: unknown;
  botones: [texto: string, elegido: boolean, alTocar: () => void][];
}

/** One report: its chart or its table, whichever the user chose. */
export const vistaReporte = <F>(
  { titulo, enTabla, leido, puntos, tabla }: Reporte<F>,
  { id, ids, volver, reintentar, encima, botones }: Partes,
): TemplateResult => html`
  <section id=${id} class="vista reporte" hidden>
    ${cabecera(titulo, { volver, id: ids.titulo })} ${encima}
    <div id=${ids.graficos} class="hoja" role="tabpanel" ?hidden=${enTabla}>
      <div id=${ids.grafico} class="grafico-reporte" ?hidden=${!puntos?.length}></div>
      ${puntos ? (puntos.length ? nothing : vacia('Sin registros')) : noCargado(leido, reintentar)}
    </div>
    <div id=${ids.tablas} class="hoja" role="tabpanel" ?hidden=${!enTabla}>
      <div id=${ids.tabla} class="hoja">
        ${tabla ? rejilla(tabla.forma, tabla.filas) : noCargado(leido, reintentar)}
      </div>
    </div>
    <nav class="pestanas" role="tablist">
      ${botones.map(
        ([texto, elegido, alTocar]) =>
          html`<button role="tab" aria-selected=${elegido} @click=${alTocar}>${texto}</button>`,
      )}
    </nav>
  </section>
`;

/** Draws the chart of a report: one column for each of its points. */
export const graficarPuntos = (
  id: string,
  puntos: Punto[],
  color: string,
  resto: Partial<Ejes> = {},
): Promise<void> =>
  graficoEjes(id, {
    etiquetas: puntos.map(({ etiqueta }) => etiqueta),
    series: [
      {
        nombre: 'Valor',
        tipo: 'columna',
        color,
        valores: puntos.map(({ valor }) => valor),
      },
    ],
    ...resto,
  });
