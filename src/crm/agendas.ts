import { html, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { type Agenda, leerAgendas, leerNombres } from './calendario.datos.ts';

/** One list for both choices. What the choice of attendees marks is marked when the calendars are chosen next. */
let agendas: (Agenda & { tocada: boolean })[] = [];
let propia = '';
let nombres = new Map<string, string>();

/** Loads who has a calendar. The result is the user's own key, empty when he has none, or nothing without an answer. */
export async function cargarAgendas(): Promise<string | undefined> {
  const [personas, leidas] = await Promise.all([leerNombres(), leerAgendas()]);
  if (!personas || !leidas) return undefined;
  nombres = personas;
  propia = leidas[0]?.clave ?? '';
  agendas = leidas
    .map((una) => ({ ...una, tocada: una.marcada }))
    .sort((a, b) => (a.nombre < b.nombre ? -1 : a.nombre > b.nombre ? 1 : 0));
  return propia;
}

/** The user's own key, for an event that has nobody else yet. */
export const soloPropia = (): string => propia;

/** The names behind keys that are separated by commas. */
export const nombreslista = (claves: string): string[] =>
  claves.split(',').map((clave) => nombres.get(clave.trim()) ?? '');

type Marca = 'marcada' | 'tocada';

const clavesDe = (marca: Marca) =>
  agendas
    .filter((una) => una[marca])
    .map(({ clave }) => clave)
    .join(',');

interface Eleccion {
  /** Takes the chosen keys. */
  aceptar(claves: string): void;
}

/** A view that chooses among those who have a calendar. */
function crearEleccion(id: string, idTitulo: string, titulo: string, marca: Marca, exigida?: string) {
  const eleccion = crearVista<Eleccion>(id, (una) => {
    const fila = (agenda: (typeof agendas)[number]): TemplateResult => {
      const marcar = ({ target }: Event) => {
        agenda[marca] = (target as HTMLInputElement).checked;
        una.poner({});
      };
      // A colour of the server's stays a colour.
      const color = /^#?\w+$/.test(agenda.color) ? `accent-color: ${agenda.color}` : '';
      return html`<label class="agenda-elegible">
        <input type="checkbox" style=${color} .checked=${live(agenda[marca])} @change=${marcar} />${agenda.nombre}
      </label>`;
    };
    const grupo = (nombre: string, elegidas: boolean) => html`
      <h2 class="titulo-seccion">${nombre}</h2>
      <div class="agendas-elegibles">${agendas.filter((agenda) => agenda[marca] === elegidas).map(fila)}</div>
    `;
    const aceptar = () => {
      const claves = clavesDe(marca);
      if (!claves && exigida) return alerta(exigida);
      eleccion.cerrar();
      return una.estado.aceptar(claves);
    };
    return html`
      <section id=${id} class="vista" hidden>
        ${cabecera(titulo, { id: idTitulo, volver: () => eleccion.cerrar() })}
        <div class="contenido">
          ${grupo('Seleccionados', true)} ${grupo('No Seleccionados', false)}
          <div class="barra-enviar"><button class="enviar" @click=${aceptar}>Aceptar</button></div>
        </div>
      </section>
    `;
  });
  return eleccion;
}

const deCalendario = crearEleccion('vistaagenda', 'pestanaagenda', 'Agendas', 'tocada');
const deEvento = crearEleccion(
  'vistanuevo',
  'pestananuevo',
  'Asistentes',
  'marcada',
  'Seleccione un usuario',
);

/** Lets the user choose whose events he sees. */
export function elegirAgendas(aceptar: Eleccion['aceptar']): void {
  for (const una of agendas) una.tocada = una.marcada;
  deCalendario.abrir({
    aceptar(claves) {
      for (const una of agendas) una.marcada = una.tocada;
      aceptar(claves);
    },
  });
}

/** Lets the user choose who attends an event, at least one. */
export function elegirAsistentes(claves: string, aceptar: Eleccion['aceptar']): void {
  const actuales = claves.split(',');
  for (const una of agendas) una.marcada = actuales.includes(una.clave);
  deEvento.abrir({ aceptar });
}
