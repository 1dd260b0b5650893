import './calendario.css';
import { html, type TemplateResult } from 'lit-html';
import { CalendarDays, ChevronLeft, ChevronRight } from 'lucide';
import { elemento, fragmento } from '../fragmento.ts';
import { icono } from '../iconos.ts';
import { tiempo } from '../tiempo.ts';
import { teclaComoToque } from '../toque.ts';
import { dialogo } from './dialogos.ts';

/** The date of a dd/mm/yyyy text; today when it is none. */
function leerFecha(texto: string): Date {
  const [dia = 0, mes = 0, año = 0] = texto.split('/').map(Number);
  const fecha = new Date(año, mes - 1, dia);
  return tiempo.fecha(fecha) === texto ? fecha : new Date();
}

const sumarDias = (fecha: Date, dias: number) =>
  new Date(fecha.getFullYear(), fecha.getMonth(), fecha.getDate() + dias);

/** The same day of another month, or the last one of a month that is shorter. */
function enMes(fecha: Date, año: number, mes: number): Date {
  const ultimo = new Date(año, mes + 1, 0);
  return fecha.getDate() > ultimo.getDate() ? ultimo : new Date(año, mes, fecha.getDate());
}

const sumarMeses = (fecha: Date, meses: number) =>
  enMes(fecha, fecha.getFullYear(), fecha.getMonth() + meses);

const movimientos: Record<string, (fecha: Date) => Date> = {
  ArrowLeft: (fecha) => sumarDias(fecha, -1),
  ArrowRight: (fecha) => sumarDias(fecha, 1),
  ArrowUp: (fecha) => sumarDias(fecha, -7),
  ArrowDown: (fecha) => sumarDias(fecha, 7),
  PageUp: (fecha) => sumarMeses(fecha, -1),
  PageDown: (fecha) => sumarMeses(fecha, 1),
};

const columna = (fecha: Date) => ((fecha.getDay() + 6) % 7) + 1;

function diasDelMes(elegida: Date, alTocar: (fecha: Date) => void): TemplateResult[] {
  const ultimo = new Date(elegida.getFullYear(), elegida.getMonth() + 1, 0).getDate();
  return Array.from({ length: ultimo }, (_, n) => {
    const fecha = new Date(elegida.getFullYear(), elegida.getMonth(), n + 1);
    const esElegida = n + 1 === elegida.getDate();
    return html`<button
      type="button"
      style=${n === 0 ? `grid-column: ${columna(fecha)}` : ''}
      tabindex=${esElegida ? 0 : -1}
      aria-pressed=${esElegida}
      aria-current=${tiempo.hoy(fecha) ? 'date' : 'false'}
      @click=${() => alTocar(fecha)}
    >
      ${n + 1}
    </button>`;
  });
}

const lista = (nombre: string, opciones: [valor: number, texto: string][]) =>
  elemento<HTMLSelectElement>(html`
    <select aria-label=${nombre}>
      ${opciones.map(([valor, texto]) => html`<option value=${valor}>${texto}</option>`)}
    </select>
  `);

/** A month on show, always with a chosen day. */
class Calendario {
  elegida = new Date();
  readonly #resumen = elemento(html`<p class="elegida" aria-live="polite"></p>`);
  readonly #mes = lista(
    'Mes',
    tiempo.mes_min.map((nombre, n) => [n, nombre]),
  );
  readonly #ano = lista(
    'Año',
    Array.from({ length: 201 }, (_, n) => [1900 + n, String(1900 + n)]),
  );
  readonly #dias = elemento(
    html`<div id="mod_fecha" class="dias" @keydown=${(tecla: KeyboardEvent) => this.#mover(tecla)}></div>`,
  );

  mostrar(fecha: Date): void {
    this.elegida = fecha;
    this.#mes.value = String(fecha.getMonth());
    this.#ano.value = String(fecha.getFullYear());
    this.#resumen.textContent = `${tiempo.dia_mid[fecha.getDay()]} ${tiempo.fecha(fecha)}`;
    this.#dias.replaceChildren(fragmento(html`${diasDelMes(fecha, (dia) => this.#tocar(dia))}`));
  }

  enfocar(): void {
    this.#dias.querySelector<HTMLElement>('[aria-pressed="true"]')?.focus();
  }

  vista(): TemplateResult {
    const flecha = (nombre: string, dibujo: typeof ChevronLeft, meses: number) => html`
      <button
        type="button"
        class="simple"
        aria-label=${nombre}
        @click=${() => this.mostrar(sumarMeses(this.elegida, meses))}
      >
        ${icono(dibujo)}
      </button>
    `;
    const saltar = () => this.mostrar(enMes(this.elegida, Number(this.#ano.value), Number(this.#mes.value)));
    return html`
      ${this.#resumen}
      <div class="mes" @change=${saltar}>
        ${flecha('Mes anterior', ChevronLeft, -1)} ${this.#mes} ${this.#ano}
        ${flecha('Mes siguiente', ChevronRight, 1)}
      </div>
      <div class="semana" aria-hidden="true">
        ${[1, 2, 3, 4, 5, 6, 0].map((dia) => html`<span>${tiempo.dia_min[dia]}</span>`)}
      </div>
      ${this.#dias}
    `;
  }

  /** The first tap chooses a day, and a second one on the same day takes it. */
  #tocar(dia: Date): void {
    if (dia.getDate() === this.elegida.getDate()) return this.#dias.closest('dialog')?.close('si');
    this.mostrar(dia);
    this.enfocar();
  }

  #mover(tecla: KeyboardEvent): void {
    const movimiento = movimientos[tecla.key];
    if (!movimiento) return;
    tecla.preventDefault();
    this.mostrar(movimiento(this.elegida));
    this.enfocar();
  }
}

/**
 * Lets the user pick a day, beginning at the one of a dd/mm/yyyy text or at today. Gives the day in the same
 * form, or nothing when the user went back.
 */
export async function elegirFecha(
  actual: string,
  titulo = 'Selecciona la fecha',
): Promise<string | undefined> {
  const calendario = new Calendario();
  calendario.mostrar(leerFecha(actual));
  const respuesta = dialogo(
    html`<h2 id="til_fechas">${titulo}</h2>
      ${calendario.vista()}
      <div class="botones"><button value="">Cancelar</button><button value="si">Aceptar</button></div>`,
    'calendario',
    { id: 'v_fechas' },
  );
  calendario.enfocar();
  return (await respuesta) === 'si' ? tiempo.fecha(calendario.elegida) : undefined;
}

async function abrirDesde(campo: HTMLInputElement): Promise<void> {
  const fecha = await elegirFecha(campo.value);
  if (fecha === undefined || fecha === campo.value) return;
  campo.value = fecha;
  campo.dispatchEvent(new Event('change', { bubbles: true }));
}

interface OpcionesFecha {
  bloqueado?: boolean;
  invalido?: boolean;
  /** What a tap does, for a form that has more to say of its dates; it takes the new day itself. */
  abrir?: (() => void) | undefined;
}

/** A form's field for a date: it opens the date view instead of a keyboard and tells a new day as `change`. */
export const campoFecha = (
  id: string,
  valor = '',
  { bloqueado = false, invalido = false, abrir }: OpcionesFecha = {},
): TemplateResult => html`
  <span class="campo-fecha">
    <input
      id=${id}
      readonly
      ?disabled=${bloqueado}
      aria-invalid=${invalido}
      .value=${tiempo.completa(valor)}
      placeholder="Elegir"
      @click=${({ currentTarget }: Event) => (abrir ? abrir() : abrirDesde(currentTarget as HTMLInputElement))}
      @keydown=${teclaComoToque}
    />
    ${icono(CalendarDays)}
  </span>
`;
