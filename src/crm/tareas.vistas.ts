import { html, nothing, type TemplateResult } from 'lit-html';
import { LoaderCircle } from 'lucide';
import { type FormaRejilla, rejilla } from '../shell/grid/rejilla.ts';
import { icono } from '../shell/iconos.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { tiempo } from '../shell/tiempo.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import { type Cita, diaHablado } from '../shell/yek.agenda.ts';

export interface Pendientes {
  /** Missing until the server has told them. */
  tareas?: Cita[];
  /** The tasks have come, or won't. */
  leido: boolean;
  /** The login didn't learn who the user is there. */
  sinUsuario?: boolean;
}

const linea = (nombre: string, valor: string) => (valor ? html`<p><b>${nombre}:</b> ${valor}</p>` : nothing);

const hora = (cuando: Date) => (Number.isNaN(+cuando) ? '—' : tiempo.horas(cuando));

function horario({ inicio, fin }: Cita): unknown {
  if (Number.isNaN(+inicio)) return nothing;
  if (inicio.getHours() === 0) return html`<p><b>Todo el día</b></p>`;
  return html`<p><b>De </b>${hora(inicio)}<b> a </b>${hora(fin)}</p>`;
}

function rendertareas(una: Cita): TemplateResult {
  const { inicio, fin, asunto, relacion, texto } = una;
  const otroDia = !Number.isNaN(+fin) && inicio.toDateString() !== fin.toDateString();
  return html`
    <p><b>Asunto:</b> ${asunto}</p>
    ${linea('Relación', relacion)} ${linea('Descripción', texto)}
    ${otroDia ? html`<p><b>Fin:</b> ${tiempo.larga(fin)}</p>` : nothing} ${horario(una)}
  `;
}

const porDias: FormaRejilla<Cita> = {
  llena: true,
  columnas: [{ celda: rendertareas }],
  grupo: { de: ({ inicio }) => diaHablado(inicio), encabezado: (dia) => dia },
};

export const vistaTareas = (
  { tareas, leido, sinUsuario }: Pendientes,
  reintentar: () => void,
): TemplateResult => html`
  <section id="tareas" class="vista" hidden>
    ${cabecera('Tareas pendientes', {
      controles: html`${leido ? nothing : icono(LoaderCircle, 'girando')}
        <output class="cuenta-tareas" aria-label="Tareas">${tareas?.length || '--'}</output>`,
    })}
    <main class="listado">${
      tareas?.length
        ? rejilla(porDias, tareas)
        : html`<div class="contenido">
            ${sinUsuario ? vacia('Usuario YEK sin configurar.') : tareas ? html`<p class="vacia"><b>Sin tareas pendientes</b></p>` : noCargado(leido, reintentar)}
          </div>`
    }</main>
  </section>
`;
