import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { Check } from 'lucide';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { sortJSON } from '../shell/listas.ts';
import { barraEnviar } from '../shell/record/formulario.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { type Agenda, leerAgendas, leerNombres } from './calendario.datos.ts';

/** `check` is what was accepted, `check2` what is marked until then. */
type Marca = 'check' | 'check2';

/** One list for both choices. What the choice of attendees marks is marked when the calendars are chosen next. */
let datos: (Agenda & { check2: boolean })[] = [];
/** The user's own key. */
let usuario = '';
let listadonombres = new Map<string, string>();

/** Loads who has a calendar. The result is the user's own key, empty when he has none, or nothing without an answer. */
export async function cargarAgendas(): Promise<string | undefined> {
  const [personas, agendas] = await Promise.all([leerNombres(), leerAgendas()]);
  if (!personas || !agendas) return undefined;
  listadonombres = personas;
  usuario = agendas[0]?.clave ?? '';
  const elegibles = agendas.map((una) => ({ ...una, check2: una.check }));
  datos = sortJSON(elegibles, 'nombre', 'ASC');
  return usuario;
}

/** The names behind keys that are separated by commas. Someone whom the server has forgotten is still somebody. */
export const nombreslista = (claves: string): string[] =>
  claves
    .split(',')
    .filter(Boolean)
    .map((clave) => listadonombres.get(clave.trim()) || `Usuario ${clave.trim()}`);

interface Eleccion {
  /** Those who were chosen but have no calendar, by their names. */
  sinAgenda?: string[];
  /** Takes the chosen keys, separated by commas. */
  alAceptar(claves: string): void;
}

interface Forma {
  id: string;
  idTitulo: string;
  titulo: string;
  marca: Marca;
  /** Said to a user who chose nobody, where that isn't possible. */
  exigencia?: string;
}

/** A view that chooses among those who have a calendar. */
function crearEleccion({ id, idTitulo, titulo, marca, exigencia }: Forma) {
  const atras = () => eleccion.cerrar();

  function aceptar({ alAceptar }: Eleccion): void {
    const elegidas = datos.filter((una) => una[marca]);
    if (!elegidas.length && exigencia) return void alerta(exigencia);
    atras();
    alAceptar(elegidas.map(({ clave }) => clave).join(','));
  }

  const eleccion = crearVista<Eleccion>(id, (una) => {
    function click(agenda: (typeof datos)[number], marcada: boolean): void {
      agenda[marca] = marcada;
      una.poner({});
    }
    const fila = (agenda: (typeof datos)[number]): TemplateResult => {
      // A colour of the server's stays a colour.
      const color = /^#?\w+$/.test(agenda.color) ? `accent-color: ${agenda.color}` : '';
      return html`<label class="agenda-elegible">
        <input
          type="checkbox"
          style=${color}
          .checked=${live(agenda[marca])}
          @change=${({ target }: Event) => click(agenda, (target as HTMLInputElement).checked)}
        />${agenda.nombre}
      </label>`;
    };
    const grupo = (nombre: string, marcadas: boolean) => html`
      <h2 class="titulo-seccion">${nombre}</h2>
      <div class="agendas-elegibles">${datos.filter((agenda) => agenda[marca] === marcadas).map(fila)}</div>
    `;
    return html`
      <section id=${id} class="vista" hidden>
        ${cabecera(titulo, { id: idTitulo, volver: atras })}
        <main class="contenido">
          ${
            una.estado.sinAgenda?.length
              ? html`<p class="aviso-agendas">Sin agenda, y fuera del evento si aceptas: ${una.estado.sinAgenda.join(', ')}</p>`
              : nothing
          }
          ${grupo('Seleccionados', true)} ${grupo('No Seleccionados', false)}
        </main>
        ${barraEnviar('Aceptar', () => aceptar(una.estado), Check)}
      </section>
    `;
  });
  return eleccion;
}

const agendas = crearEleccion({
  id: 'vistaagenda',
  idTitulo: 'pestanaagenda',
  titulo: 'Agendas',
  marca: 'check2',
});
const asistentes = crearEleccion({
  id: 'vistanuevo',
  idTitulo: 'pestananuevo',
  titulo: 'Asistentes',
  marca: 'check',
  exigencia: 'Seleccione un usuario',
});

/** Whose events the calendar shows. */
export const calendario = {
  mostrar(alAceptar: Eleccion['alAceptar']): void {
    for (const una of datos) una.check2 = una.check;
    agendas.abrir({
      alAceptar(claves) {
        for (const una of datos) una.check = una.check2;
        alAceptar(claves);
      },
    });
  },
};

/** Who attends an event. */
export const nuevo = {
  /** A new event has its author only. */
  limpiar: (): string => usuario,

  mostrar(claves: string, alAceptar: Eleccion['alAceptar']): void {
    const actuales = claves.split(',');
    for (const una of datos) una.check = actuales.includes(una.clave);
    const sinAgenda = actuales.filter((clave) => !datos.some((una) => una.clave === clave));
    asistentes.abrir({ sinAgenda: nombreslista(sinAgenda.join()), alAceptar });
  },
};
