import './ubicaciones.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { conmutador } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import type { Marca } from '../shell/map/mapa.ts';
import { campo } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import { teclaComoToque } from '../shell/toque.ts';
import { vacia } from '../shell/vistas.ts';
import { kmh, textoVelocidad } from './actividades.reglas.ts';
import type { Dispositivo } from './dispositivos.ts';
import {
  aparato,
  bateria,
  botonUsuarios,
  fechaHora,
  filtroLugares,
  paginaConMapa,
} from './lugares.vistas.ts';

type Opcion = 'semana' | 'mes' | 'periodo';

export interface Ubicaciones {
  pestana: number;
  /** What is in force: today's places, or those of a longer time. */
  ventana: 'hoy' | Opcion;
  /** The user is about to choose a longer time. */
  eligiendo?: Opcion | undefined;
  desde: string;
  hasta: string;
  dispositivos: Dispositivo[];
  lugar: string[];
  filtrados: Dispositivo[];
  /** The only one that is shown, once it was chosen. */
  elegido?: Dispositivo | undefined;
  /** The first answer has come. */
  leido: boolean;
}

interface Acciones {
  tabs(cual: number): void;
  filtrar_ubic(hoy: boolean): void;
  radio_ub(opcion: Opcion): void;
  okcambio(): void;
  cancelcambio(): void;
  ir_fechas(cual: 'desde' | 'hasta'): void;
  filtrar(lugar: string[]): void;
  usuarios(): void;
  actualizar(): void;
  centrar(): void;
  verEnMapa(dispositivo: Dispositivo): void;
}

/** The devices that are shown, the last seen first. */
export const mostrados = ({ elegido, filtrados }: Ubicaciones): Dispositivo[] =>
  elegido ? [elegido] : [...filtrados].sort((a, b) => b.momento.getTime() - a.momento.getTime() || 0);

const opciones: [Opcion, string][] = [
  ['semana', 'Semana'],
  ['mes', 'Mes'],
  ['periodo', 'Periodo'],
];

export const vistaUbicaciones = (uno: Ubicaciones, a: Acciones): TemplateResult =>
  paginaConMapa(
    {
      id: 'ubicacion',
      titulo: 'Ubicación actual',
      verTodo: 'Ver todos',
      pestana: uno.pestana,
      pestanas: [
        [
          'Usuarios',
          html`
          <div class="formulario">
            ${ventana(uno, a)} ${filtroLugares(uno.dispositivos, uno.lugar, a.filtrar)}
            ${botonUsuarios(textoUsuarios(uno), !uno.filtrados.length, a.usuarios)}
          </div>
          <div id="datos_tabla" class="tarjetas">
            ${uno.filtrados.length ? mostrados(uno).map((cual) => tarjeta(cual, a)) : uno.leido ? vacia('Sin registros') : nothing}
          </div>
        `,
        ],
        ['Mapa', html`<div id="mapa_div" class="mapa"></div>`],
      ],
    },
    a,
  );

function textoUsuarios({ filtrados, elegido }: Ubicaciones): string {
  if (elegido) return elegido.nombre;
  return filtrados.length ? `Todos los usuarios (${filtrados.length})` : 'Sin registros';
}

const ventana = (uno: Ubicaciones, a: Acciones) => html`
  ${campo({
    id: 'hoy_bol',
    etiqueta: 'Solo hoy',
    forma: 'bandera',
    valor: uno.ventana === 'hoy' && !uno.eligiendo,
    escribir: a.filtrar_ubic,
  })}
  ${uno.eligiendo ? eleccion(uno.eligiendo, a) : uno.ventana === 'hoy' ? nothing : periodos(uno, a)}
`;

const eleccion = (elegida: Opcion, a: Acciones) => html`
  <div id="opciones_ub">
    ${conmutador({
      id: 'radio_ub',
      nombre: 'Última ubicación de',
      opciones: opciones.map(([, nombre]) => nombre),
      elegida: opciones.findIndex(([una]) => una === elegida),
      alElegir: (n) => a.radio_ub(opciones[n]?.[0] ?? 'semana'),
    })}
    <div class="botones">
      <button class="secundario" @click=${a.cancelcambio}>Cancelar</button>
      <button @click=${a.okcambio}>Aceptar</button>
    </div>
  </div>
`;

const periodos = ({ ventana, desde, hasta }: Ubicaciones, a: Acciones) => html`
  <div id="periodos">
    ${
      ventana === 'periodo'
        ? html`<div id="table_periodos" class="pareja">
            ${fechaDe('fecha_1', 'Desde', desde, () => a.ir_fechas('desde'))}
            ${fechaDe('fecha_2', 'Hasta', hasta, () => a.ir_fechas('hasta'))}
          </div>`
        : html`<p id="det_filtro">${`Filtro por ${ventana === 'mes' ? 'Mes' : 'Semanas'} \n Última Ubicación`}</p>`
    }
  </div>
`;

const fechaDe = (id: string, etiqueta: string, valor: string, abrir: () => void) =>
  campo({ id, etiqueta, forma: 'fecha', valor, escribir: () => {}, abrir });

const tarjeta = (uno: Dispositivo, a: Acciones) => html`
  <div class="ficha tarjeta" role="button" tabindex="0" @click=${() => a.verEnMapa(uno)} @keydown=${teclaComoToque}>
    ${celdaMiniatura('User_FP', String(uno.codigo))}
    <div class="datos">
      <p><strong>${uno.nombre}</strong> - ${uno.cargo}</p>
      <p>${uno.nombreDispositivo}</p>
      <p class="suave">${aparato(uno)}</p>
      <p>${fechaHora(uno.momento)}</p>
      <p class="marcha"><span>${textoVelocidad(uno.ultimo.velocidad)}</span>${bateria(uno.ultimo)}</p>
      <p class="suave">${uno.direccion}</p>
    </div>
  </div>
`;

/** The user's face over the place. What was not seen today is grey. */
export const marcaDe = (uno: Dispositivo): Marca => ({
  dibujo: celdaMiniatura('User_FP', String(uno.codigo)),
  clase: `persona-mapa ${tiempo.hoy(uno.momento) ? '' : 'antigua'}`,
  medida: [52, 62],
  titulo: uno.nombre,
  globo: () => html`
    <strong>${uno.nombre}</strong>
    <p>${fechaHora(uno.momento)}</p>
    <p>${uno.ultimo.velocidad > 0 ? `En movimiento (${kmh(uno.ultimo.velocidad)} km/h)` : 'En área (Estático)'}</p>
  `,
});
