import './rastreo.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { type FormaRejilla, rejilla } from '../shell/grid/rejilla.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { campo } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';
import type { Abierta } from '../shell/vista.ts';
import { vacia } from '../shell/vistas.ts';
import type { Punto } from './actividades.datos.ts';
import { textoVelocidad } from './actividades.reglas.ts';
import type { Dispositivo } from './dispositivos.ts';
import {
  aparato,
  bateria,
  botonUsuarios,
  fechaHora,
  filtroLugares,
  paginaConMapa,
} from './lugares.vistas.ts';

export type PuntoDia = Punto & { momento: Date };

export interface Recorrido {
  pestana: number;
  fecha: string;
  /** The devices of the day that a place leaves. */
  filtrados: Dispositivo[];
  /** What the places are chosen from. */
  conocidos: Dispositivo[];
  lugar: string[];
  elegido?: Dispositivo;
  /** The day that the points are of; another one may have been chosen since. */
  diaPuntos?: string;
  /** The chosen device's day, the newest first. */
  puntos?: PuntoDia[];
}

interface Acciones {
  tabs(cual: number): void;
  ir_fechas(): void;
  actualizar(): void;
  centrar(): void;
  filtrar(lugar: string[]): void;
  ir_usuarios(): void;
}

export const vistaRecorrido = (
  { estado: uno }: Abierta<Recorrido>,
  tabla: FormaRejilla<PuntoDia>,
  a: Acciones,
): TemplateResult =>
  paginaConMapa(
    {
      id: 'rastreos',
      titulo: 'Recorridos',
      verTodo: 'Ver todo el recorrido',
      pestana: uno.pestana,
      pestanas: [
        [
          'Usuario',
          html`
          <div class="formulario">
            ${campo({
              id: 'fecha_1',
              etiqueta: 'Fecha',
              forma: 'fecha',
              valor: uno.fecha,
              escribir: () => {},
              abrir: a.ir_fechas,
            })}
            ${filtroLugares(uno.conocidos, uno.lugar, a.filtrar)}
          ${botonUsuarios(
            uno.filtrados.length ? `Selecciona un usuario (${uno.filtrados.length})` : 'Sin registros',
            !uno.filtrados.length,
            a.ir_usuarios,
          )}
            <div id="ficha_dispositivo">${uno.elegido && ficha(uno.elegido, uno.diaPuntos)}</div>
          </div>
        `,
        ],
        [
          'Mapa',
          html`
          <div id="mapa_div" class="mapa"></div>
          ${uno.puntos?.length ? leyenda(uno.puntos) : nothing}
        `,
        ],
        [
          'Puntos',
          uno.puntos?.length
            ? html`<div id="si_reg" class="llenar"><div id="tabla_total" class="llenar">${rejilla(tabla, uno.puntos)}</div></div>`
            : html`<div id="no_reg">
              ${vacia(uno.elegido ? 'Este dispositivo no tiene puntos en la fecha.' : 'Selecciona un usuario para ver sus puntos.')}
            </div>`,
        ],
      ],
    },
    a,
  );

const ficha = (uno: Dispositivo, dia = '') => html`
  <div class="ficha tarjeta">
    ${celdaMiniatura('User_FP', String(uno.codigo))}
    <div class="datos">
      <p><strong>${uno.nombre}</strong> - ${uno.cargo}</p>
      <p>${uno.nombreDispositivo}</p>
      <p class="suave">${aparato(uno)}</p>
      <p>Recorrido del ${dia}</p>
    </div>
  </div>
`;

const extremo = (punto?: PuntoDia) =>
  punto && !Number.isNaN(punto.momento.getTime()) ? tiempo.momento(punto.momento) : '—';

const leyenda = (puntos: PuntoDia[]) => html`
  <p id="slider_cont" class="leyenda">
    <span id="slider_date1">A : ${extremo(puntos.at(-1))}</span>
    <span id="slider_date2">B : ${extremo(puntos[0])}</span>
    <span id="slider_p">${puntos.length}p.</span>
  </p>
`;

export const velocidadPunto = ({ velocidad }: PuntoDia): string => textoVelocidad(velocidad);

/** A tap anywhere on a row of the table shows its point on the map. */
export const tablaPuntos = (alAbrir: (punto: PuntoDia) => void): FormaRejilla<PuntoDia> => {
  const celda = (dibujar: (punto: PuntoDia) => unknown) => (punto: PuntoDia) =>
    html`<span data-abrir>${dibujar(punto)}</span>`;
  return {
    llena: true,
    alAbrir,
    columnas: [
      {
        titulo: 'Fecha y hora',
        ancho: '46%',
        alinear: 'centro',
        celda: celda(({ momento }) => fechaHora(momento)),
      },
      { titulo: 'Velocidad', ancho: '30%', alinear: 'centro', celda: celda(velocidadPunto) },
      { titulo: 'Batería', ancho: '24%', alinear: 'centro', celda: celda(bateria) },
    ],
  };
};
