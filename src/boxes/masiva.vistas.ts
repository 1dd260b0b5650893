import { html, nothing, type TemplateResult } from 'lit-html';
import { Printer } from 'lucide';
import { icono } from '../shell/iconos.ts';

/** A box of the run. What isn't "OK" hasn't come out, as far as anybody knows. */
export interface FilaMasiva {
  caja: string;
  /** The packing number on its label. */
  packing: string;
  estado: 'ERROR' | 'OK';
  /** Why it has no label, or what else is to be known of it. */
  nota: string;
  /** Nobody answered whether its label came out. */
  dudosa: boolean;
  marcada: boolean;
}

export interface Corrida {
  /** Names the packing on this device. */
  clave: string;
  titulo: string;
  filas: FilaMasiva[];
  /** How many boxes are to be looked up now, and how many are; the table follows when all are. */
  porBuscar: number;
  buscadas: number;
  enCurso: boolean;
}

/** What would be printed again: the boxes that the user chose, or else those without a label. */
export function pendientes({ filas }: Corrida): FilaMasiva[] {
  const marcadas = filas.filter(({ marcada }) => marcada);
  return marcadas.length ? marcadas : filas.filter(({ estado }) => estado !== 'OK');
}

/** What may be out: the boxes that the user ticked because he has found their labels, or else those that got no answer. */
export function porHallar({ filas }: Corrida): FilaMasiva[] {
  const marcadas = filas.some(({ marcada }) => marcada);
  return filas.filter(({ estado, marcada, dudosa }) => estado !== 'OK' && (marcadas ? marcada : dudosa));
}

const notaDe = ({ estado, nota, dudosa }: FilaMasiva, enCurso: boolean) => {
  if (estado === 'OK') return '';
  return dudosa && !enCurso ? 'Sin respuesta: revisa si salió' : nota;
};

const fila = (una: FilaMasiva, n: number, enCurso: boolean, alMarcar: () => void) => html`
  <tr>
    <td><label for="box_${una.caja}">${n + 1}) ${una.caja} <small>${notaDe(una, enCurso)}</small></label></td>
    <td id="icon_${una.caja}" class=${una.estado === 'OK' ? 'bien' : 'error'} aria-label=${una.estado === 'OK' ? 'Impresa' : 'Sin imprimir'}>
      ${icono(Printer)}
    </td>
    <td>
      <input
        id="box_${una.caja}"
        type="checkbox"
        value="pint_${una.caja}"
        aria-label="Marcar la caja ${una.caja}"
        .checked=${una.marcada}
        @change=${({ target }: Event) => {
          una.marcada = (target as HTMLInputElement).checked;
          alMarcar();
        }}
      />
    </td>
  </tr>
`;

function situacion({ filas, porBuscar, buscadas, enCurso }: Corrida): string {
  if (buscadas < porBuscar) return `Buscando cajas: ${buscadas} de ${porBuscar}`;
  const impresas = filas.filter(({ estado }) => estado === 'OK').length;
  return `${enCurso ? 'Imprimiendo' : 'Terminado'}: ${impresas} de ${filas.length}`;
}

export const vistaMasiva = (
  corrida: Corrida,
  a: { imprimir(): void; todas(): void; hallar(): void; alMarcar(): void },
): TemplateResult => {
  const { titulo, filas, porBuscar, buscadas, enCurso } = corrida;
  const otras = pendientes(corrida);
  const cuales = otras[0]?.marcada ? 'las marcadas' : 'las que faltan';
  const halladas = porHallar(corrida).length;
  return html`
    <h2>${titulo}</h2>
    <p role="status">${situacion(corrida)}</p>
    <div class="tabla-corrida">
      <table id="table_status_printer">
        ${buscadas === porBuscar ? filas.map((una, n) => fila(una, n, enCurso, a.alMarcar)) : nothing}
      </table>
    </div>
    <div class="botones">
      <button value="">Cerrar</button>
      ${
        enCurso || !otras.length
          ? nothing
          : html`${
              otras.length < filas.length
                ? html`<button type="button" class="secundario" @click=${a.todas}>Imprimir todas</button>`
                : nothing
            }${
              halladas
                ? html`<button type="button" class="hacer" @click=${a.hallar}>Ya salieron (${halladas})</button>`
                : nothing
            }<button type="button" class="hacer" @click=${a.imprimir}>Imprimir ${cuales} (${otras.length})</button>`
      }
    </div>
  `;
};
