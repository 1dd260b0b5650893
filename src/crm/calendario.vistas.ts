import { html, nothing, type TemplateResult } from 'lit-html';
import { ChevronLeft, ChevronRight, LoaderCircle, Plus, Users } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { conmutador } from '../shell/list/listado.vistas.ts';
import { cuantos } from '../shell/numeros.ts';
import { tiempo } from '../shell/tiempo.ts';
import { cabecera, mensajeLista } from '../shell/vistas.ts';
import type { Evento } from './calendario.datos.ts';
import {
  diasEnVista,
  eventosDe,
  horasDe,
  llenaDia,
  type Modo,
  modos,
  repartir,
} from './calendario.reglas.ts';

export interface Calendario {
  modo: Modo;
  /** The chosen day; the week or month around it is in sight. */
  dia: Date;
  /** What is known of the days in sight. */
  eventos: Evento[];
  /** Someone waits for more of them. */
  cargando: boolean;
  /** Some of them didn't come. */
  fallo: boolean;
  /** There is a calendar to write in. */
  listo: boolean;
}

interface Acciones {
  cambiar(cambios: { modo?: Modo; dia?: Date }): void;
  avanzar(pasos: number): void;
  reintentar(): void;
  elegirAgendas(): void;
  ver(evento: Evento): void;
  crear(inicio: Date): void;
}

const titulos: Record<Modo, (dia: Date) => string> = {
  Día: tiempo.larga,
  Semana(dia) {
    const dias = diasEnVista('Semana', dia);
    const extremo = (uno = dia) => `${uno.getDate()} ${tiempo.mes_min[uno.getMonth()]}`;
    return `${extremo(dias[0])} – ${extremo(dias[6])} ${dias[6]?.getFullYear()}`;
  },
  Mes: (dia) => `${tiempo.mes[dia.getMonth()]} de ${dia.getFullYear()}`,
};

const asunto = (uno: Evento) => uno.asunto || 'Sin asunto';

const aLas = (dia: Date, hora: number) => new Date(dia.getFullYear(), dia.getMonth(), dia.getDate(), hora);

/** An event as a line of its own, under its day. */
function lineaEvento(evento: Evento, dia: Date, { ver }: Acciones): TemplateResult {
  const desde = evento.inicio >= dia ? tiempo.horas(evento.inicio) : '…';
  return html`<button class="evento" @click=${() => ver(evento)}>
    <time>${llenaDia(evento, dia) ? 'Todo el día' : desde}</time>${asunto(evento)}
  </button>`;
}

function vistaDia({ eventos, dia }: Calendario, a: Acciones): TemplateResult {
  const suyos = eventosDe(eventos, dia);
  const enteros = suyos.filter((uno) => llenaDia(uno, dia));
  const bloques = repartir(
    suyos.filter((uno) => !llenaDia(uno, dia)),
    dia,
  );
  const horas = horasDe(bloques);
  const lugar = ({ desde, hasta, columna, columnas }: (typeof bloques)[number]) =>
    `--desde: ${horas.indexOf(Math.floor(desde / 60)) + (desde % 60) / 60}; --dura: ${(hasta - desde) / 60}; --columna: ${columna}; --columnas: ${columnas}`;
  return html`
    <div class="eventos-enteros">${enteros.map((uno) => lineaEvento(uno, dia, a))}</div>
    <div class="horas">
      ${horas.map(
        (
          hora,
          n,
        ) => html`<button class="hora ${hora - (horas[n - 1] ?? hora) > 1 ? 'tras-noche' : ''}" aria-label="Nuevo evento a las ${hora}:00" @click=${() => a.crear(aLas(dia, hora))}>
          ${hora}:00
        </button>`,
      )}
      <div class="bloques">
        ${bloques.map(
          (uno) => html`<button class="evento" style=${lugar(uno)} @click=${() => a.ver(uno.evento)}>
            <span>${asunto(uno.evento)} <time>${tiempo.horas(uno.evento.inicio)}</time></span>
          </button>`,
        )}
      </div>
    </div>
  `;
}

/** Seven days below each other, so that a phone has room for what they hold; side by side on a tablet. */
const vistaSemana = ({ eventos, dia }: Calendario, a: Acciones): TemplateResult => html`
  <div class="semana-agenda">
    ${diasEnVista('Semana', dia).map(
      (uno) => html`<section class=${tiempo.hoy(uno) ? 'hoy' : ''}>
        <button class="simple dia" aria-label=${tiempo.larga(uno)} @click=${() => a.cambiar({ modo: 'Día', dia: uno })}>
          <span>${tiempo.dia_mid[uno.getDay()]}</span><b>${uno.getDate()}</b>
        </button>
        <div>${eventosDe(eventos, uno).map((evento) => lineaEvento(evento, uno, a))}</div>
      </section>`,
    )}
  </div>
`;

/** A month with what its days hold; the chosen day tells it in full below. */
function vistaMes({ eventos, dia }: Calendario, a: Acciones): TemplateResult {
  const celda = (uno: Date, n: number) => {
    const suyos = eventosDe(eventos, uno);
    const nombre = `${tiempo.larga(uno)}, ${cuantos(suyos.length, 'evento')}`;
    return html`<button
      class="dia ${tiempo.hoy(uno) ? 'hoy' : ''}"
      style=${n === 0 ? `grid-column: ${((uno.getDay() + 6) % 7) + 1}` : ''}
      aria-label=${nombre}
      aria-pressed=${uno.getDate() === dia.getDate()}
      @click=${() => a.cambiar({ dia: uno })}
    >
      <b>${uno.getDate()}</b>${suyos.slice(0, 3).map((evento) => html`<span>${asunto(evento)}</span>`)}
    </button>`;
  };
  const suyos = eventosDe(eventos, dia);
  return html`
    <div class="mes-agenda">
      ${[1, 2, 3, 4, 5, 6, 0].map((n) => html`<span aria-hidden="true">${tiempo.dia_min[n]}</span>`)}
      ${diasEnVista('Mes', dia).map(celda)}
    </div>
    <h2 class="titulo-seccion">${tiempo.larga(dia)}</h2>
    <div class="eventos-enteros">
      ${suyos.length ? suyos.map((uno) => lineaEvento(uno, dia, a)) : html`<p class="suave">Sin eventos</p>`}
    </div>
  `;
}

const vistas = { Día: vistaDia, Semana: vistaSemana, Mes: vistaMes };

/** What is tapped again and again stands at the foot, where a thumb reaches it. */
export function vistaCalendario(uno: Calendario, a: Acciones): TemplateResult {
  const { modo, dia, cargando, fallo, listo } = uno;
  const flecha = (nombre: string, dibujo: typeof Plus, pasos: number) =>
    html`<button class="simple" aria-label=${nombre} @click=${() => a.avanzar(pasos)}>${icono(dibujo)}</button>`;
  const crear = () => {
    const ahora = new Date();
    a.crear(aLas(dia, tiempo.hoy(dia) ? Math.min(Math.max(ahora.getHours() + 1, 7), 20) : 9));
  };
  return html`
    <section id="calendario" class="vista" hidden>
      ${cabecera('Calendario', {
        controles: html`
          ${cargando ? icono(LoaderCircle, 'girando') : nothing}
          <button class="simple" aria-label="Elegir agendas" ?hidden=${!listo} @click=${a.elegirAgendas}>${icono(Users)}</button>
        `,
      })}
      <h2 class="periodo" aria-live="polite">${titulos[modo](dia)}</h2>
      <main class="contenido">
        ${fallo ? mensajeLista('No se pudo cargar', a.reintentar) : nothing} ${listo ? vistas[modo](uno, a) : nothing}
      </main>
      <footer class="pie-calendario" ?hidden=${!listo}>
        <button class="crear" aria-label="Nuevo evento" @click=${crear}>${icono(Plus)}</button>
        <div class="pasos">
          ${flecha('Anterior', ChevronLeft, -1)}
          <button class="simple" @click=${() => a.cambiar({ dia: new Date() })}>Hoy</button>
          ${flecha('Siguiente', ChevronRight, 1)}
        </div>
        ${conmutador({
          id: 'modo_calendario',
          nombre: 'Vista',
          opciones: modos,
          elegida: modos.indexOf(modo),
          alElegir: (cual) => a.cambiar({ modo: modos[cual] ?? 'Día' }),
        })}
      </footer>
    </section>
  `;
}
