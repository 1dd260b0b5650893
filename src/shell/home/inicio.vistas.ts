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
import { enLinea } from '../listas.ts';
import { tiempo } from '../tiempo.ts';
import { cabecera, vacia } from '../vistas.ts';
import { type Cita, diaHablado } from '../yek.agenda.ts';
import type { Ticket } from './inicio.datos.ts';
import { proximas } from './inicio.reglas.ts';

/** What a card shows: rows, or why there are none. */
type Contenido<T> = T[] | 'cargando' | 'fallo' | 'sin servidor' | 'de otra edición';

interface Aviso {
  titulo: string;
  texto: string;
}

export interface Inicio {
  empresa: string;
  sucursal: string;
  /** The company's logo; nothing when none was ever loaded. */
  logo?: string;
  ahora: Date;
  tickets: Contenido<Ticket>;
  eventos: Contenido<Cita>;
  tareas: Contenido<Cita>;
  avisos: Aviso[];
  avisosAbiertos: boolean;
}

interface Acciones {
  list_notific(): void;
  cerrarAvisos(): void;
  abrir(pagina: string): void;
}

interface Tarjeta<T> {
  id: string;
  titulo: string;
  dibujo: IconNode;
  /** The second-server slot that feeds it. */
  ranura: 1 | 2;
  contenido: Contenido<T>;
  /** How many there are and which of them are shown. */
  resumir(filas: T[]): { cuenta: number; mostradas: TemplateResult[] };
  vacio: string;
  /** So many rows are shown; for more there is a way to their own page. */
  caben: number;
  mas: [texto: string, pagina: string];
}

const motivos = (ranura: 1 | 2) => ({
  cargando: 'Cargando...',
  fallo: 'No se pudo cargar',
  'sin servidor': `YEK${ranura} desactivado, actívelo para acceder a esta funcionalidad`,
  'de otra edición': '',
});

function tarjeta<T>(una: Tarjeta<T>, abrir: Acciones['abrir']): TemplateResult {
  const { id, titulo, dibujo, ranura, contenido, vacio, caben } = una;
  const [texto, pagina] = una.mas;
  const filas = Array.isArray(contenido) ? contenido : undefined;
  const { cuenta, mostradas } = una.resumir(filas ?? []);
  const motivo = Array.isArray(contenido) ? vacio : motivos(ranura)[contenido];
  return html`
    <section
      id="inicio_${id}"
      class="tarjeta agenda"
      ?hidden=${contenido === 'sin servidor' || contenido === 'de otra edición'}
    >
      <h2>${icono(dibujo)}${titulo}<span id="num_${id}" class="cuenta">${filas && cuenta}</span></h2>
      <div id="lista_${id}">
        ${filas?.length ? mostradas : vacia(motivo)}
        ${
          filas && filas.length > caben
            ? html`<button class="pie" @click=${() => abrir(pagina)}>${texto}${icono(ChevronRight)}</button>`
            : nothing
        }
      </div>
    </section>
  `;
}

const deAgenda = (ahora: Date) => (citas: Cita[]) => {
  const { mostradas, cuenta } = proximas(citas, ahora);
  return { cuenta, mostradas: mostradas.map(vistaCita) };
};

export const vistaInicio = (una: Inicio, a: Acciones): TemplateResult => html`
  <section id="inicio" class="vista" hidden>
    ${cabecera('Inicio', {
      controles: html`<button
        id="campana"
        class="simple campana"
        aria-label="Avisos"
        ?hidden=${!una.avisos.length}
        @click=${a.list_notific}
      >
        ${icono(Bell)}<span id="num_avisos" class="insignia">${una.avisos.length}</span>
      </button>`,
    })}
    <main class="contenido inicio">
      <section class="quien">
        <img id="logo_empresa" alt="" ?hidden=${una.logo === undefined} src=${una.logo ?? ''} />
        <div>
          <h2 id="nombre_empresa">${una.empresa}</h2>
          <p id="nombre_sucursal">${una.sucursal}</p>
          <p id="fecha_hoy" class="suave">${tiempo.larga(una.ahora)}</p>
        </div>
      </section>
      <div class="advanced agendas">
        ${tarjeta(
          {
            id: 'tickets',
            titulo: 'Mis tickets abiertos',
            dibujo: IconoTicket,
            ranura: 2,
            contenido: una.tickets,
            resumir: (filas) => ({ cuenta: filas.length, mostradas: filas.slice(0, 4).map(vistaTicket) }),
            vacio: 'Sin tickets nuevos',
            caben: 4,
            mas: ['Ver más tickets', 'casos?_CASOS_ABIERTOS'],
          },
          a.abrir,
        )}
        ${tarjeta(
          {
            id: 'eventos',
            titulo: 'Próximos eventos',
            dibujo: CalendarDays,
            ranura: 1,
            contenido: una.eventos,
            resumir: deAgenda(una.ahora),
            vacio: 'Sin eventos nuevos',
            caben: 3,
            mas: ['Ver más eventos', 'calendario'],
          },
          a.abrir,
        )}
        ${tarjeta(
          {
            id: 'tareas',
            titulo: 'Próximas tareas',
            dibujo: ClipboardCheck,
            ranura: 1,
            contenido: una.tareas,
            resumir: deAgenda(una.ahora),
            vacio: 'Sin tareas nuevas',
            caben: 3,
            mas: ['Ver más tareas', 'tareas'],
          },
          a.abrir,
        )}
      </div>
    </main>
    <aside id="panel_avisos" class="capa" ?hidden=${!una.avisosAbiertos}>
      <div class="caja">
        <header>
          <h2>Avisos</h2>
          <button class="simple" aria-label="Cerrar avisos" @click=${a.cerrarAvisos}>${icono(X)}</button>
        </header>
        <div id="lista_avisos">${una.avisos.map(vistaAviso)}</div>
      </div>
    </aside>
  </section>
`;

const vistaTicket = ({ numero, asunto, estado, nombres, apellidos }: Ticket) => html`
  <table>
    ${[
      ['ID', Number.isNaN(numero) ? '—' : numero],
      ['Estado', estado],
      ['Contacto', enLinea(nombres, apellidos)],
      ['Asunto', asunto],
    ].map(([nombre, valor]) => html`<tr><th>${nombre}</th><td>${valor}</td></tr>`)}
  </table>
`;

function vistaCita({ inicio, fin, asunto, relacion, texto }: Cita): TemplateResult {
  const hasta = Number.isNaN(+fin) ? '' : ` a ${tiempo.horas(fin)}`;
  const horas = inicio.getHours() === 0 ? 'Todo el día' : `De ${tiempo.horas(inicio)}${hasta}`;
  return html`
    <article class="cita">
      <h3>${diaHablado(inicio)}</h3>
      ${Number.isNaN(+inicio) ? nothing : html`<p class="suave">${horas}</p>`}
      <p>Asunto: ${asunto}</p>
      ${relacion ? html`<p>Relación: ${relacion}</p>` : nothing}
      ${texto ? html`<p>Descripción: ${texto}</p>` : nothing}
    </article>
  `;
}

const vistaAviso = ({ titulo, texto }: Aviso) => html`
  <article class="aviso">
    ${icono(TriangleAlert)}
    <div>${titulo ? html`<h3>${titulo}</h3>` : nothing}<p>${texto}</p></div>
  </article>
`;
