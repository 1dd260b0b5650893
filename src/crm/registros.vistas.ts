import { html, nothing, type TemplateResult } from 'lit-html';
import { Plus } from 'lucide';
import { type ExternoConCaja, tarjetaExterno } from '../shell/files/externos.vistas.ts';
import { puedeHaberMas, renglon } from '../shell/list/listado.vistas.ts';
import { noCargado, tarjetas, vistaDetalle } from '../shell/record/detalle.ts';
import { barraEnviar } from '../shell/record/formulario.ts';
import { dato, vacia } from '../shell/vistas.ts';
import { diaYek, momentoYek, nombreCompleto } from '../shell/yek.acceso.ts';
import type { Comentario, Registro } from './registros.datos.ts';

export const filaListado = ({ id, nombre, registrado }: Registro): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('ID', id)} ${renglon('Nombre prospecto', html`<strong>${nombre}</strong>`)}
      ${renglon('Fecha registro', diaYek(registrado))}
    </dl>
  </div>
`;

export const filaIndice = ({ nombre }: Registro): TemplateResult =>
  html`<div class="ficha nombre"><div class="datos">${nombre}</div></div>`;

/** Stands over prospects that may go on: the server gives 300 at most. */
export const avisoLimite = (filas: readonly unknown[] = []): unknown =>
  filas.length === 300 ? puedeHaberMas : nothing;

export interface ConNombre {
  nombre: string;
}

/** The record that the detail shows, as far as the server has told it. */
export interface Detalle<F extends ConNombre> {
  registro: Registro;
  /** Missing until the server has answered; `null` when it has no such record. */
  ficha?: F | null;
  /** What the record's codes stand for, as it becomes known. */
  textos: Record<string, string | undefined>;
  comentarios?: Comentario[];
  /** The comments have come, or won't. */
  comentado: boolean;
  archivos?: ExternoConCaja[];
  /** The record and its files have come, or won't. */
  leido: boolean;
  pestana: number;
}

interface Acciones<F> {
  volver(): void;
  reintentar(): void;
  elegir(pestana: number): void;
  comentar?(): void;
  adjuntar?(): void;
  /** Names of the first page, and of a record without one. */
  textos: { principal?: string; sinNombre?: string };
  /** The groups of the record's values. */
  secciones(ficha: F): unknown;
}

export function vistaRegistro<F extends ConNombre>(uno: Detalle<F>, a: Acciones<F>): TemplateResult {
  const { registro, ficha, comentarios, comentado, archivos, leido, pestana } = uno;
  const agregar = (nombre: string, alTocar?: () => void) => alTocar && barraEnviar(nombre, alTocar, Plus);
  return vistaDetalle({
    id: 'modclidetal',
    idTitulo: 'modcrm_titulo',
    titulo: ficha?.nombre || (ficha && a.textos.sinNombre) || registro.nombre || registro.id,
    volver: a.volver,
    pie:
      ficha && ['', agregar('Nuevo comentario', a.comentar), agregar('Agregar archivo', a.adjuntar)][pestana],
    ids: { contenido: 'modcrm_pestanas', pagina: 'modcrm_pestana', boton: 'modcrm_tab' },
    pestana,
    alElegir: a.elegir,
    pestanas: [
      [
        a.textos.principal ?? 'Información',
        ficha === null
          ? vacia('Sin registros')
          : html`<div class="secciones">${ficha ? a.secciones(ficha) : noCargado(leido, a.reintentar)}</div>`,
      ],
      [
        'Comentarios',
        comentarios ? tarjetas(comentarios.map(tarjetaComentario)) : noCargado(comentado, a.reintentar),
      ],
      ['Documentos', archivos ? tarjetas(archivos.map(tarjetaExterno)) : noCargado(leido, a.reintentar)],
    ],
  });
}

const tarjetaComentario = (uno: Comentario) => html`
  <dl class="tarjeta">
    ${dato('Asunto:', uno.asunto)} ${dato('Comentario:', uno.texto)}
    ${dato('Fecha:', momentoYek(uno.fecha, uno.hora))}
    ${nombreCompleto(uno) && dato('Usuario:', nombreCompleto(uno))}
  </dl>
`;
