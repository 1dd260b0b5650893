import { html, nothing, type TemplateResult } from 'lit-html';
import {
  Folder,
  type IconNode,
  ListFilter,
  Mail,
  MessageCircleMore,
  Pencil,
  Plus,
  Star,
  UserRoundPen,
  ZoomIn,
  ZoomOut,
} from 'lucide';
import { nombreCopia } from '../shell/files/copias.ts';
import { nombreVisible } from '../shell/files/documentos.vistas.ts';
import { icono } from '../shell/iconos.ts';
import { conmutador, renglon } from '../shell/list/listado.vistas.ts';
import { cuantos } from '../shell/numeros.ts';
import { noCargado, tarjetas, vistaDetalle } from '../shell/record/detalle.ts';
import { barraEnviar, type ConFaltas, campo, ligado } from '../shell/record/formulario.ts';
import type { Abierta } from '../shell/vista.ts';
import { cabecera, dato } from '../shell/vistas.ts';
import type { Caso, Comentario, Documento, Entrada } from './casos.datos.ts';
import { edad } from './casos.reglas.ts';

const fila = (caso: Caso, antiguedad: string, renglones: unknown) => html`
  <div class="ficha caso">
    <div class="resumen-caso">
      <strong>${caso.id}</strong>
      <small>Prioridad ${caso.prioridad}</small>
      ${antiguedad ? html`<small>${antiguedad} abierto</small>` : nothing}
      <i class=${caso.abierto === 'Si' ? 'abierto' : ''} role="img" aria-label=${caso.abierto === 'Si' ? 'Abierto' : 'Cerrado'}></i>
    </div>
    <dl class="renglones">${renglones}</dl>
  </div>
`;

export const filaCaso = (caso: Caso): TemplateResult =>
  fila(
    caso,
    edad(caso.dias),
    html`${renglon('Empresa:', caso.nombreEmpresa)} ${renglon('Sucursal:', caso.sucursal)}
      ${renglon('Contacto:', caso.contacto)} ${renglon('Asunto:', caso.asunto)} ${renglon('Estado:', caso.estado)}`,
  );

export const filaConsulta = (caso: Caso): TemplateResult =>
  fila(
    caso,
    Number(caso.dias) ? cuantos(Number(Number(caso.dias).toFixed(1)), 'Día') : '',
    html`${renglon('Empresa:', caso.empresa)} ${renglon('Contacto:', caso.contacto)}
      ${renglon('Asunto:', caso.asunto)} ${renglon('Estado:', caso.estado)}`,
  );

/** With the box that downloads and opens its file, where it has one. */
type ConCaja<T> = T & { caja?: HTMLElement };

export interface Detalle {
  caso: Caso;
  /** Place of the filter that its history was asked for with. */
  filtro: number;
  /** Missing until they come. */
  historia?: ConCaja<Entrada>[];
  comentarios?: Comentario[];
  documentos?: ConCaja<Documento>[];
  /** The history has come, or won't. */
  recorrido: boolean;
  /** So have comments and documents. */
  leido: boolean;
  pestana: number;
  /** The history has the whole screen. */
  ampliada: boolean;
  /** Which of the ticket's papers the last page shows. */
  papeles: 'comentarios' | 'documentos';
}

interface Acciones {
  volver(): void;
  reintentar(): void;
  elegir(pestana: number): void;
  editar(): void;
  comentar(): void;
  filtrar(): void;
  ampliar(ampliada: boolean): void;
  verPapeles(cuales: Detalle['papeles']): void;
}

/** Whether the user may change a ticket: it's open, and he manages it. */
export const editable = ({ abierto, gerente }: Caso, usuario: string): boolean =>
  abierto !== 'No' && gerente !== '' && gerente === usuario;

export function vistaCaso(uno: Detalle, usuario: string, a: Acciones): TemplateResult {
  const { caso, historia, comentarios, documentos, recorrido, leido, pestana, ampliada, papeles } = uno;
  const control = (
    id: string,
    nombre: string,
    dibujo: IconNode,
    visible: boolean,
    alTocar: () => void,
  ) => html`
    <button id=${id} class="simple" aria-label=${nombre} ?hidden=${!visible} @click=${alTocar}>${icono(dibujo)}</button>
  `;
  const enHistoria = pestana === 1;
  return vistaDetalle({
    id: 'detalles',
    idTitulo: 'detalles_titulo',
    titulo: caso.id,
    volver: a.volver,
    controles: html`
      ${control('ecaso', 'Editar', Pencil, pestana === 0 && editable(caso, usuario), a.editar)}
      ${control('bfiltrer_timeli', 'Filtrar', ListFilter, enHistoria, a.filtrar)}
      ${control('bzoom', 'Ampliar', ZoomIn, enHistoria && !ampliada, () => a.ampliar(true))}
      ${control('bminus_zoom', 'Reducir', ZoomOut, enHistoria && ampliada, () => a.ampliar(false))}
    `,
    pie:
      pestana === 2 && papeles === 'comentarios'
        ? barraEnviar('Nuevo comentario', a.comentar, Plus)
        : nothing,
    ids: { contenido: 'detalles_contenido', pagina: 'detalles_pagina', boton: 'detalles_tab' },
    pestana,
    sinBoton: ampliada ? [0, 1, 2] : [],
    alElegir: a.elegir,
    pestanas: [
      ['Detalle', html`<dl class="datos-registro">${datosCaso(caso)}</dl>`],
      [
        'Timeline',
        historia ? html`<ol class="historia">${historia.map(hito)}</ol>` : noCargado(recorrido, a.reintentar),
      ],
      [
        '+ Opciones',
        html`${conmutador({
          id: 'papeles_caso',
          nombre: 'Mostrar',
          opciones: ['Comentarios', 'Documentos'],
          elegida: papeles === 'comentarios' ? 0 : 1,
          alElegir: (cual) => a.verPapeles(cual ? 'documentos' : 'comentarios'),
        })}
        ${
          papeles === 'documentos'
            ? documentos
              ? tarjetas(documentos.map(tarjetaDocumento))
              : noCargado(leido, a.reintentar)
            : comentarios
              ? tarjetas(comentarios.map(tarjetaComentario))
              : noCargado(leido, a.reintentar)
        }`,
      ],
    ],
  });
}

const datosCaso = (caso: Caso) => html`
  ${dato('ID', caso.id)} ${dato('Contacto', caso.contacto)} ${dato('Asunto', caso.asunto)}
  ${dato('Estado', caso.estado)} ${dato('Abierto', caso.abierto === 'Si' ? 'Sí' : caso.abierto)} ${dato('Producto', caso.producto)}
  ${dato('Módulo', caso.modulo)} ${dato('Versión', caso.version)} ${dato('Fecha de solicitud', caso.solicitado)}
  ${dato('Tipo', caso.tipo)} ${dato('Descripción', caso.descripcion)} ${dato('Patrón', caso.patron)}
  ${dato('Pasos de reproducción', caso.pasos)} ${dato('Sistema operativo', caso.sistema)}
  ${dato('Compilación', caso.compilacion)} ${dato('Empresa', caso.empresa)}
`;

const tarjetaComentario = ({ texto, usuario, fecha }: Comentario) => html`
  <article class="tarjeta de-caso">
    <p>${texto}</p>
    <dl class="renglones">${renglon('Usuario:', usuario)} ${renglon('Fecha y hora:', fecha)}</dl>
  </article>
`;

const tarjetaDocumento = ({ caja, ...uno }: ConCaja<Documento>) => html`
  <article class="tarjeta de-caso">
    ${caja}
    <dl class="renglones">
      ${renglon('Nombre:', html`<strong>${nombreVisible(uno.nombre)}</strong>`)}
      ${renglon('Alias:', nombreCopia({ clave: uno.id, nombre: uno.nombre }))} ${renglon('Tamaño:', uno.tamano)}
      ${renglon('Observación:', uno.observacion)} ${renglon('Fecha y hora:', uno.fecha)}
    </dl>
  </article>
`;

interface Clase {
  dibujo: IconNode;
  titulo: string;
  /** It stands further in than the others. */
  sangrada?: boolean;
  /** It's for everyone, or only for those who work on the ticket. */
  conPublico?: boolean;
}

const clases: Record<string, Clase> = {
  asun: { dibujo: Star, titulo: 'Asunto:' },
  desc: { dibujo: Star, titulo: 'Descripción:' },
  com: { dibujo: MessageCircleMore, titulo: 'Comentario:', conPublico: true },
  arc: { dibujo: Folder, titulo: 'Archivo externo:', conPublico: true, sangrada: true },
  corr: { dibujo: Mail, titulo: 'Correo:', sangrada: true },
  user: { dibujo: UserRoundPen, titulo: 'Cambio de Usuario:', sangrada: true },
};

/** What kind an entry is; nothing for one that this app doesn't know. */
function claseDe({ tipo, subtipo, publico }: Entrada): Clase | undefined {
  const clase = Object.hasOwn(clases, tipo) ? clases[tipo] : undefined;
  const conocida = ['1', '2'].includes(subtipo) && ['0', '1'].includes(publico);
  return clase?.conPublico && !conocida ? undefined : clase;
}

export const esArchivo = (entrada: Entrada): boolean => claseDe(entrada) === clases.arc;

function hito({ caja, ...uno }: ConCaja<Entrada>): TemplateResult {
  const clase = claseDe(uno);
  const publico = uno.publico === '1';
  return html`
    <li class=${clase?.sangrada ? 'sangrada' : ''}>
      <div class="cuando">${uno.fecha}<br />${uno.usuario}</div>
      <details class="tarjeta" open>
        <summary aria-label=${clase ? nothing : 'Otro'}>
          ${clase && html`${icono(clase.dibujo)}<span>${clase.titulo}</span>`}
          ${clase?.conPublico ? html`<b class=${publico ? 'publico' : ''}>${publico ? 'Público' : 'Privado'}</b>` : nothing}
        </summary>
        <p>${clase === clases.arc ? nombreVisible(uno.texto) : uno.texto}</p>
        ${caja}
      </details>
    </li>
  `;
}

/** A comment that is being written. */
export interface Nuevo extends ConFaltas {
  de: Abierta<Detalle>;
  texto: string;
  /** It was sent. Even without an answer the server may have it. */
  enviado?: boolean;
  /** When it was begun. */
  formulario: number;
}

export const vistaComentario = (
  una: Abierta<Nuevo>,
  a: Record<'volver' | 'guardar', () => void>,
): TemplateResult => html`
  <section id="comentario" class="vista" hidden>
    ${cabecera('Comentario privado', { volver: a.volver })}
    <main class="contenido">
      <form class="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
        ${campo({
          ...ligado(una, 'texto'),
          id: 'comentario_texto',
          forma: 'parrafo',
          etiqueta: 'Comentario',
          marcador: 'Escribe un comentario... ',
        })}
      </form>
    </main>
    ${barraEnviar('Guardar', a.guardar)}
  </section>
`;
