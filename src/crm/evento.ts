import { html } from 'lit-html';
import { Pencil } from 'lucide';
import { alRetomar } from '../shell/borrador.ts';
import { dejarCambios } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import { cambiosDe, type Editado, sinEnviar, valoresDe } from '../shell/record/edicion.reglas.ts';
import { crearEdicion, enviarValores } from '../shell/record/edicion.ts';
import {
  barraEnviar,
  type ConFaltas,
  campo,
  exigir,
  ligado,
  type Opcion,
} from '../shell/record/formulario.ts';
import { padNmb, tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera, dato } from '../shell/vistas.ts';
import { nombreslista, nuevo } from './agendas.ts';
import { type Cambio, type Evento, guardarEvento, leerMes } from './calendario.datos.ts';
import { aMedianoche, enISO, finDe, finMovido, llenaDia } from './calendario.reglas.ts';

/** Runs when the server has another event, or may have one. One that it surely has is told. */
type AlCambiar = (guardado?: Pick<Evento, 'inicio' | 'asistentes'>) => void;

const momento = (cuando: Date, entero: boolean) =>
  Number.isNaN(+cuando) ? '' : `${tiempo.larga(cuando)}${entero ? '' : `, ${tiempo.horas(cuando)}`}`;

interface Detalle {
  evento: Evento;
  alCambiar: AlCambiar;
}

const detalle = crearVista<Detalle>('modevento', (una) => {
  const { evento } = una.estado;
  const { inicio, fin } = evento;
  const entero = llenaDia(evento, aMedianoche(inicio));
  return html`
    <section id="modevento" class="vista" hidden>
      ${cabecera('Evento', {
        volver: () => detalle.cerrar(),
        controles: html`<button class="simple" aria-label="Editar evento" ?hidden=${!evento.editable || !evento.id} @click=${() => editar(una)}>
          ${icono(Pencil)}
        </button>`,
      })}
      <main class="contenido">
        <dl class="datos-registro">
          ${dato('Asunto', evento.asunto)} ${dato('Inicio', momento(inicio, entero))}
          ${dato('Fin', momento(fin, entero))} ${dato('Asistentes', nombreslista(evento.asistentes).join('\n'))}
          ${dato('Descripción', evento.texto)} ${dato('Relación', evento.relacion)}
        </dl>
      </main>
    </section>
  `;
});

/** Shows an event over the calendar. */
export function verEvento(evento: Evento, alCambiar: AlCambiar): void {
  detalle.abrir({ evento, alCambiar });
}

/** What the user enters. Days and times stand apart, as he chooses them. */
interface Entradas {
  asunto: string;
  texto: string;
  dia: string;
  hora: string;
  diaFin: string;
  horaFin: string;
  asistentes: string;
}

interface Formulario extends Entradas, Editado<Entradas>, ConFaltas, Pick<Cambio, 'id' | 'recor'> {
  /** When it was begun. */
  formulario: number;
  /** What it said when it was first sent. */
  primero?: string;
  alCambiar: AlCambiar;
}

type Abierto = Abierta<Formulario>;

const enEntradas = (inicio: Date, fin: Date) => ({
  dia: tiempo.fecha(inicio),
  hora: tiempo.horas(inicio),
  diaFin: tiempo.fecha(fin),
  horaFin: tiempo.horas(fin),
});

const leer = (dia: string, hora: string): Date => new Date(`${enISO(dia)}T${hora}`);

/** Events take place from 7 to 20 o'clock. One that has another time keeps it until it's given one of these. */
const horas: Opcion[] = Array.from({ length: 14 * 12 }, (_, n) => {
  const hora = `${padNmb(7 + Math.floor(n / 12), 2)}:${padNmb((n % 12) * 5, 2)}`;
  return [hora, hora];
});

const formulario = crearVista<Formulario>('modeventoedicion', (una) => {
  const { id, asistentes } = una.estado;
  const de = <N extends keyof Entradas>(nombre: N) => {
    const atado = ligado(una, nombre);
    const escribir = (valor: string) => {
      const { dia, hora, diaFin, horaFin } = una.estado;
      atado.escribir(valor);
      // Whoever moves an event doesn't mean to make it shorter.
      if (nombre !== 'dia' && nombre !== 'hora') return;
      const fin = finMovido({ dia, hora }, una.estado, { dia: diaFin, hora: horaFin });
      if (fin) una.poner({ diaFin: fin.dia, horaFin: fin.hora });
    };
    return { ...atado, id: `evento_${nombre}`, escribir };
  };
  return html`
    <section id="modeventoedicion" class="vista" hidden>
      ${cabecera(id ? 'Editar evento' : 'Nuevo evento', { volver: () => formaDe(una.estado).salir(una) })}
      <main class="contenido">
        <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
          ${campo({ ...de('asunto'), etiqueta: 'Asunto' })}
          <div class="pareja">
            ${campo({ ...de('dia'), forma: 'fecha', etiqueta: 'Inicio' })}
            ${campo({ ...de('hora'), forma: 'lista', etiqueta: 'Hora de inicio', opciones: horas })}
          </div>
          <div class="pareja">
            ${campo({ ...de('diaFin'), forma: 'fecha', etiqueta: 'Fin' })}
            ${campo({ ...de('horaFin'), forma: 'lista', etiqueta: 'Hora de fin', opciones: horas, motivo: 'Antes del inicio' })}
          </div>
          ${campo({
            ...de('asistentes'),
            forma: 'traido',
            etiqueta: 'Asistentes',
            valor: nombreslista(asistentes).join(', '),
            marcador: 'Elegir asistentes',
            abrir: () => nuevo.mostrar(asistentes, de('asistentes').escribir),
          })}
          ${campo({ ...de('texto'), forma: 'parrafo', etiqueta: 'Descripción' })}
        </form>
      </main>
      ${barraEnviar('Guardar', () => guardar(una))}
    </section>
  `;
});

const comun = {
  pregunta: () => dejarCambios(),
  refrescar({ alCambiar, inciertos, guardado: { dia, hora, asistentes } }: Formulario) {
    // What it shows may be another event by now.
    detalle.cerrar();
    alCambiar(inciertos.length ? undefined : { inicio: leer(dia, hora), asistentes });
  },
};

const edicion = crearEdicion(formulario, {
  ...comun,
  nombre: 'evento',
  formulario: ({ id, guardado }) => ({ registro: id, titulo: `Evento ${guardado.asunto || 'sin asunto'}` }),
  cambios(estado) {
    const cambios = cambiosDe(estado);
    if (!Object.keys(cambios).length) return {};
    const { dia, hora, diaFin, horaFin, formulario } = estado;
    const momentos = { dia, hora, diaFin, horaFin };
    // With one of them and the others of a colleague it would be an event of nobody's.
    const otraHora = Object.keys(momentos).some((nombre) => nombre in cambios);
    return { ...cambios, ...(otraHora && momentos), formulario };
  },
});

const nombreNuevos = 'evento nuevo';

/** Each new event is kept apart from the others, and with the day and hour that it was begun for. */
const alta = crearEdicion(formulario, {
  ...comun,
  nombre: nombreNuevos,
  formulario: ({ formulario }) => ({ registro: String(formulario), titulo: 'Evento nuevo' }),
  cambios(estado) {
    const { asunto, texto, asistentes } = cambiosDe(estado);
    // A day and an hour alone are soon chosen again.
    if (asunto === undefined && texto === undefined && asistentes === undefined) return {};
    const { formulario, primero } = estado;
    return { ...valoresDe(estado), formulario, ...(primero && { primero }) };
  },
});

const formaDe = ({ id }: Pick<Formulario, 'id'>) => (id ? edicion : alta);

function abrir(evento: Cambio, alCambiar: AlCambiar, formulario = Date.now()): void {
  const { id, recor, asunto, texto, asistentes, inicio } = evento;
  const entradas = { asunto, texto, asistentes, ...enEntradas(inicio, finDe(evento)) };
  formaDe(evento).abrir({ id, recor, ...entradas, ...sinEnviar, guardado: entradas, formulario, alCambiar });
}

/** A save writes all of the event, so the form begins with what colleagues have made of it. */
async function editar(una: Abierta<Detalle>): Promise<void> {
  const { evento, alCambiar } = una.estado;
  const eventos = await una.esperar(leerMes(evento.asistentes, evento.inicio, { callada: true }));
  if (una.visible()) abrir(eventos?.find(({ id }) => id === evento.id) ?? evento, alCambiar);
}

/**
 * Opens the form for a new event of an hour. Its author is the only one who attends, until he chooses others. `formulario`
 * is when it was begun, for one that was left unfinished.
 */
export function nuevoEvento(inicio: Date, alCambiar: AlCambiar, formulario?: number): void {
  const fin = new Date(+inicio + 3_600_000);
  const vacio = { id: '', recor: '', asunto: '', texto: '', asistentes: nuevo.limpiar(), inicio, fin };
  abrir(vacio, alCambiar, formulario);
}

/** Leads back to new events that were left unfinished. `abrir` opens the form that was begun at that moment. */
export const alRetomarEvento = (abrir: (formulario: number) => void): unknown =>
  alRetomar<Entradas & { formulario: number }>(nombreNuevos, {
    titulo: ({ asunto, dia, hora }) => `${asunto || 'Evento sin asunto'}, ${dia} ${hora}`,
    abrir: ({ formulario }) => abrir(formulario),
  });

async function guardar(una: Abierto): Promise<void> {
  const { id, asunto, dia, hora, diaFin, horaFin, asistentes } = una.estado;
  const [inicio, fin] = [leer(dia, hora), leer(diaFin, horaFin)];
  // One that came without a subject may stay so.
  if (!exigir(una, { ...(!id && { asunto }), horaFin: fin >= inicio, asistentes })) return;
  const entradas = valoresDe(una.estado);
  const { primero = JSON.stringify(entradas) } = una.estado;
  una.poner({ primero });
  const enviar = () => guardarEvento({ ...una.estado, primero, inicio, fin });
  if (await una.guardar(() => enviarValores(una, entradas, enviar))) formaDe(una.estado).cerrar(una);
}
