import './lugares.css';
import { html, type TemplateResult } from 'lit-html';
import { ChevronRight, Maximize, Plug, RefreshCw, Zap } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { cifra } from '../shell/numeros.ts';
import { vistaDetalle } from '../shell/record/detalle.ts';
import { campo } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import type { Punto } from './actividades.datos.ts';
import { cuartosBateria, lugaresEn } from './actividades.reglas.ts';
import type { Dispositivo } from './dispositivos.ts';

interface PaginaConMapa {
  id: string;
  titulo: string;
  pestana: number;
  /** The second one holds the map. */
  pestanas: [titulo: string, pagina: TemplateResult][];
  /** Name of the button that fits the map to all that is drawn on it. */
  verTodo: string;
}

interface AccionesMapa {
  tabs(cual: number): void;
  actualizar(): void;
  centrar(): void;
}

/** A page that lists devices and shows them on a map. */
export const paginaConMapa = (
  { id, titulo, pestana, pestanas, verTodo }: PaginaConMapa,
  a: AccionesMapa,
): TemplateResult =>
  vistaDetalle({
    id,
    idTitulo: `${id}_titulo`,
    titulo,
    controles: html`
      <button id="btn_1" class="simple" aria-label="Actualizar" ?hidden=${pestana !== 0} @click=${a.actualizar}>
        ${icono(RefreshCw)}
      </button>
      <button id="btn_2" class="simple" aria-label=${verTodo} ?hidden=${pestana !== 1} @click=${a.centrar}>
        ${icono(Maximize)}
      </button>
    `,
    ids: { contenido: 'pestanas', pagina: 'pestana', boton: 'tab' },
    pestana,
    alElegir: a.tabs,
    pestanas,
  });

/** What leads to the list of devices. */
export const botonUsuarios = (texto: string, vacio: boolean, abrir: () => void): TemplateResult => html`
  <button id="user_select" class="secundario elegir-usuario" ?disabled=${vacio} @click=${abrir}>
    <span>${texto}</span>${icono(ChevronRight)}
  </button>
`;

const niveles = [
  ['pais', 'País', 'Todos'],
  ['region', 'Región', 'Todas'],
  ['ciudad', 'Ciudad', 'Todas'],
] as const;

/**
 * Narrows devices to a country, a region and a city. `elegidos` are those that were chosen, from the country down; a new
 * choice drops what lay below the old one.
 */
export const filtroLugares = (
  dispositivos: Dispositivo[],
  elegidos: string[],
  elegir: (elegidos: string[]) => void,
): TemplateResult => html`
  <div class="lugares">
    ${niveles.map(([id, etiqueta, todos], n) => {
      const padres = elegidos.slice(0, n);
      const nombres = padres.length === n ? lugaresEn(dispositivos, ...padres) : [];
      return campo({
        id,
        etiqueta,
        forma: 'lista',
        valor: elegidos[n] ?? 'todos',
        opciones: [['todos', todos], ...nombres.map((nombre) => [nombre, nombre] as [string, string])],
        escribir: (nombre) => elegir(nombre === 'todos' ? padres : [...padres, nombre]),
      });
    })}
  </div>
`;

export const fechaHora = (momento: Date): string =>
  Number.isNaN(momento.getTime()) ? '—' : `${tiempo.fecha(momento)} ${tiempo.horas(momento, 2)}`;

/** How much charge is left; the drawing has as many quarters. */
export function bateria({ bateria: carga, cargando }: Pick<Punto, 'bateria' | 'cargando'>): unknown {
  if (carga === -100)
    return html`<span role="img" aria-label="Conectado a la corriente">${icono(Plug)}</span>`;
  const cuartos = cuartosBateria(carga);
  return html`<span class="bateria">
    ${cifra(carga)}%
    ${cuartos === undefined ? '' : html`<i class="pila" style="--cuartos: ${cuartos}" data-cuartos=${cuartos}></i>`}
    ${cargando ? html`<span role="img" aria-label="Cargando">${icono(Zap)}</span>` : ''}
  </span>`;
}

const inicial = (texto: string) => texto.toLowerCase().replace(/(^|\s)\S/g, (letra) => letra.toUpperCase());

export const aparato = ({ fabricante, modelo }: Dispositivo): string =>
  inicial(`${fabricante} ${modelo}`.trim());

/** A device in the list that one is chosen from. */
export const filaDispositivo = (uno: Dispositivo): TemplateResult => html`
  ${celdaMiniatura('User_FP', String(uno.codigo))}
  <div class="datos">
    <strong>${uno.nombre}</strong>
    <p class="suave">${uno.cargo}</p>
    ${uno.fabricante && html`<p class="suave">${uno.fabricante} ${uno.modelo}</p>`}
    <p class="suave">${uno.nombreDispositivo}</p>
  </div>
`;
