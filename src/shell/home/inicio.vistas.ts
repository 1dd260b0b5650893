import { html, nothing, type TemplateResult } from 'lit-html';
import {
  Bell,
  CalendarDays,
  ChevronRight,
  ClipboardCheck,
  type IconNode,
  Ticket as IconoTicket,
  TriangleAlert,
  X,
} from 'lucide';
import { icono } from '../iconos.ts';
import { tiempo } from '../tiempo.ts';
import { cabecera } from '../vistas.ts';
import type { Cita, Panel, Ticket } from './inicio.datos.ts';

export interface Tarjeta {
  id: string;
  titulo: string;
  dibujo: IconNode;
}

export const tarjetas = {
  tickets: { id: 'tickets', titulo: 'Tickets abiertos', dibujo: IconoTicket },
  eventos: { id: 'eventos', titulo: 'Próximos eventos', dibujo: CalendarDays },
  tareas: { id: 'tareas', titulo: 'Tareas pendientes', dibujo: ClipboardCheck },
} satisfies Record<string, Tarjeta>;

const tarjeta = ({ id, titulo, dibujo }: Tarjeta) => html`
  <section id="inicio_${id}" class="tarjeta agenda">
    <h2>${icono(dibujo)}${titulo}<span id="num_${id}" class="cuenta"></span></h2>
    <div id="lista_${id}"></div>
  </section>
`;

export const vistaInicio = (abrirAvisos: () => void) => html`
  ${cabecera('Inicio', {
    controles: html`<button id="campana" class="simple campana" aria-label="Avisos" hidden @click=${abrirAvisos}>
      ${icono(Bell)}<span id="num_avisos" class="insignia"></span>
    </button>`,
  })}
  <main class="contenido inicio">
    <section class="quien">
      <img id="logo_empresa" alt="" hidden />
      <div>
        <h2 id="nombre_empresa"></h2>
        <p id="nombre_sucursal"></p>
        <p id="fecha_hoy" class="suave"></p>
      </div>
    </section>
    <div class="advanced tarjetas">${Object.values(tarjetas).map(tarjeta)}</div>
  </main>
  <aside id="panel_avisos" class="capa" hidden>
    <div class="caja">
      <header>
        <h2>Avisos</h2>
        <button
          class="simple"
          aria-label="Cerrar avisos"
          @click=${(toque: Event) => {
            ((toque.currentTarget as Element).closest('aside') as HTMLElement).hidden = true;
          }}
        >
          ${icono(X)}
        </button>
      </header>
      <div id="lista_avisos"></div>
    </div>
  </aside>
`;

export const pie = (texto: string, abrir: () => void): TemplateResult =>
  html`<button class="pie" @click=${abrir}>${texto}${icono(ChevronRight)}</button>`;

export const vistaTicket = ({ c1, c2, c3, c4, c5 }: Ticket) => html`
  <table>
    ${[
      ['ID', c1],
      ['Estado', c3],
      ['Contacto', `${c4} ${c5}`],
      ['Asunto', c2],
    ].map(([nombre, valor]) => html`<tr><th>${nombre}</th><td>${valor}</td></tr>`)}
  </table>
`;

function dia(cuando: Date): string {
  if (tiempo.hoy(cuando)) return 'Hoy';
  return tiempo.manana(cuando) ? 'Mañana' : tiempo.larga(cuando);
}

export function vistaCita({ start_date, end_date, asun, relacion, text }: Cita): TemplateResult {
  const [inicio, fin] = [new Date(start_date), new Date(end_date)];
  const horas = inicio.getHours() === 0 ? 'Todo el día' : `De ${tiempo.horas(inicio)} a ${tiempo.horas(fin)}`;
  return html`
    <article class="cita">
      <h3>${dia(inicio)}</h3>
      <p class="suave">${horas}</p>
      <p>Asunto: ${asun}</p>
      ${relacion ? html`<p>Relacion: ${relacion}</p>` : nothing}
      ${text ? html`<p>Descripción: ${text}</p>` : nothing}
    </article>
  `;
}

export const vistaAviso = ({ c2, c4 }: Pick<Panel, 'c2' | 'c4'>) => html`
  <article class="aviso">
    ${icono(TriangleAlert)}
    <div>${c2 ? html`<h3>${c2}</h3>` : nothing}<p>${c4}</p></div>
  </article>
`;
