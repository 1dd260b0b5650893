import { html, nothing, type TemplateResult } from 'lit-html';
import { live } from 'lit-html/directives/live.js';
import { Printer, ScanBarcode, ScanSearch, X } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { conmutador, renglon } from '../shell/list/listado.vistas.ts';
import { cifra, number_format, toFixedDown } from '../shell/numeros.ts';
import { cabecera, dato, valorVisible } from '../shell/vistas.ts';
import type { Caja, Calidad, TipoDoc } from './caja.datos.ts';
import type { Packing } from './monitor.datos.ts';
import { type CajaCargada, conEtiquetaCliente, type Faltante, productosDe } from './monitor.reglas.ts';

/** What follows when a box is found: what the settings say, its labels, or only the note that it was read. */
export type Accion = '' | '01' | '02';

export interface Monitor {
  titulo: string;
  /** Boxes are only looked up by their own labels. */
  consulta: boolean;
  tipo: TipoDoc;
  /** The packing that the next box is looked for in. */
  packing: string;
  empresa: string;
  plantilla: string;
  masiva: string;
  pestana: number;
  accion: Accion;
  /** The last code that was read. */
  leido: string;
  /** The box that is being looked for. */
  buscada: string;
  cargada?: CajaCargada;
  calidad: Calidad;
  /** Whether the buttons look as if they did something. */
  activos: boolean;
  /** The last box that was found. */
  resumen?: Caja;
  /** The packing numbers whose labels stand for boxes of this packing. */
  numeros: number[];
  /** Other ones that the user was asked about. */
  ajenos: number[];
  faltantes: Faltante[];
  /** What was written about boxes and isn't stored, by their numbers. */
  escritas: Record<string, Partial<Calidad>>;
}

interface Acciones {
  atras?: () => void;
  tabs(pestana: number): void;
  check_modo_barcode(): void;
  parseCodBarras(): void;
  elegirTipo(tipo: TipoDoc): void;
  elegirAccion(accion: Accion): void;
  calculator(celda: 'caja' | 'temperatura' | 'pesoVerificado'): void;
  calculator_calif(): void;
  comentar(comentario: string): void;
  confirmar(): void;
  botones(cual: 0 | 1 | 2): void;
  printer_data_masivo(): void;
  repetir(uno: Faltante): void;
  quitar(uno: Faltante): void;
  ver(caja: string): void;
  olvidar(caja: string): void;
}

export const tipos: [tipo: TipoDoc, nombre: string][] = [
  ['OC', 'Orden de compra'],
  ['MA', 'Movimiento de inventario'],
];

/** The two kinds of documents, of which one is chosen. */
export const filtroTipo = (alElegir: (tipo: TipoDoc) => void, actual: TipoDoc = 'OC'): TemplateResult =>
  conmutador({
    id: 'moni_tipo',
    nombre: 'Tipo de documento',
    opciones: tipos.map(([, nombre]) => nombre),
    elegida: tipos.findIndex(([tipo]) => tipo === actual),
    alElegir: (n) => alElegir(tipos[n]?.[0] ?? actual),
  });

export const filaPacking = (uno: Packing): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('Packing', html`<strong>${uno.packing}</strong>`)}
      ${Number(uno.movimiento) === 0 || uno.movimiento === uno.packing ? nothing : renglon('Movimiento', html`<strong>${uno.movimiento}</strong>`)}
      ${renglon('Proveedor', uno.proveedor)}
      ${renglon('Empresa', uno.empresa)} ${renglon('Fecha', uno.fecha)} ${renglon('Cajas', number_format(uno.cajas))}
    </dl>
  </div>
`;

/** What was read, with the choice of what the codes hold and a look into the last one. */
export const barraLectura = (
  leido: string,
  a: Pick<Acciones, 'check_modo_barcode' | 'parseCodBarras'>,
): TemplateResult => html`
  <div class="barra-lectura">
    <button class="simple" aria-label="Modo de escaneo" @click=${a.check_modo_barcode}>${icono(ScanBarcode)}</button>
    <output id="caja_det_cod_barras" class=${leido ? '' : 'suave'}>${leido || 'Escanea una caja'}</output>
    <button class="simple" aria-label="Ver contenido del código" @click=${a.parseCodBarras}>${icono(ScanSearch)}</button>
  </div>
`;

/** Long numbers are written smaller, so that they stay in one line. */
const escrito = (valor: unknown) =>
  html`<b class=${typeof valor === 'string' && valor.length > 6 ? 'largo' : ''}>${valorVisible(valor)}</b>`;

export const celda = (rotulo: string, valor: unknown, clase = ''): TemplateResult =>
  html`<div class="celda ${clase}"><span>${rotulo}</span>${escrito(valor)}</div>`;

/** One that a tap fills. */
export const tecla = (id: string, rotulo: string, valor: string, alTocar: () => void, clase = '') => html`
  <button id=${id} type="button" class="celda tecla ${clase}" @click=${alTocar}><span>${rotulo}</span>${escrito(valor)}</button>
`;

export const peso = (libras?: number): string =>
  libras === undefined ? '' : Number.isNaN(libras) ? '—' : `${toFixedDown(libras, 2)}`;

function infoCaja({ cargada, buscada, consulta }: Monitor, a: Acciones) {
  const { registro } = cargada ?? {};
  const numero = buscada || cargada?.caja || '';
  return html`
    <h2 class="titulo-seccion">Info Caja</h2>
    <div class="celdas">
      ${
        consulta
          ? celda('Caja #', numero, 'grande tercio')
          : tecla('moni_caja', 'Caja #', numero, () => a.calculator('caja'), 'grande tercio')
      }
      ${celda('Peso Neto', peso(registro?.pesoNeto), 'grande tercio')}
      ${celda('Peso Bruto', registro && cifra(registro.pesoBruto), 'grande tercio')}
      ${celda('Producto', registro?.producto, 'ancha')}
      ${celda('Pedido Cliente', registro && [registro.pedido, registro.cliente].filter(Boolean).join('\n'))}
      ${celda('Transporte', registro?.transporte)}
    </div>
  `;
}

const infoCalidad = ({ calidad, consulta, cargada }: Monitor, a: Acciones) => html`
  <h2 class="titulo-seccion">Info Calidad</h2>
  <div class="celdas">
    ${
      consulta
        ? html`${celda('Temperatura', calidad.temperatura, 'tercio')} ${celda('Calificación', calidad.calificacion, 'tercio')}
          ${celda('Peso Verificado', calidad.pesoVerificado, 'tercio')}`
        : html`${tecla('moni_temperatura', 'Temperatura', calidad.temperatura, () => a.calculator('temperatura'), 'tercio')}
          ${tecla('moni_calificacion', 'Calificación', calidad.calificacion, a.calculator_calif, 'tercio')}
          ${tecla('moni_peso', 'Peso Verificado', calidad.pesoVerificado, () => a.calculator('pesoVerificado'), 'tercio')}`
    }
  </div>
  <label class="comentario">
    <span>Comentarios</span>
    <textarea
      id="moni_comentario"
      rows="2"
      ?disabled=${consulta || !cargada}
      .value=${live(calidad.comentario)}
      @input=${({ target }: Event) => a.comentar((target as HTMLTextAreaElement).value)}
    ></textarea>
  </label>
`;

const masiva = ({ masiva }: Monitor, a: Acciones) => html`
  <h2 class="titulo-seccion">Todas las cajas</h2>
  <div class="masiva">
    <button id="moni_printer_masiv" class="secundario" ?disabled=${!masiva} @click=${a.printer_data_masivo}>
      ${icono(Printer)} Imprimir todas
    </button>
    ${masiva ? html`<b class="bien">${productosDe(masiva)} Productos</b>` : html`<b class="error">No disponible</b>`}
  </div>
`;

const alLeer: [accion: Accion, texto: string][] = [
  ['', 'Según Ajustes'],
  ['01', 'Escanear e imprimir'],
  ['02', 'Solo escanear'],
];

const selectorAccion = ({ accion }: Monitor, a: Acciones) => html`
  <label class="al-leer">
    <span>Al leer una caja</span>
    <select id="scan_modo" @change=${({ target }: Event) => a.elegirAccion((target as HTMLSelectElement).value as Accion)}>
      ${alLeer.map(([valor, texto]) => html`<option value=${valor} .selected=${live(valor === accion)}>${texto}</option>`)}
    </select>
  </label>
`;

/** The labels of the box, and the storing of what was written about it, always under the thumb. */
function botones({ cargada, activos, consulta }: Monitor, a: Acciones) {
  const delCliente = activos && cargada !== undefined && conEtiquetaCliente(cargada.registro);
  return html`
    <div class="botones-caja" role="group" aria-label="Etiquetas">
      <button id="moni_prov_btn" class=${activos ? 'proveedor' : 'apagado'} @click=${() => a.botones(0)}>Proveedor</button>
      <button id="moni_clnt_btn" class=${delCliente ? 'cliente' : 'apagado'} ?disabled=${!delCliente} @click=${() => a.botones(1)}>Cliente</button>
      <button id="moni_ambos_btn" class=${delCliente ? 'cliente' : 'apagado'} ?disabled=${!delCliente} @click=${() => a.botones(2)}>Ambos</button>
      ${consulta ? nothing : html`<button id="moni_grabar" @click=${a.confirmar}>Grabar</button>`}
    </div>
  `;
}

const resumen = ({ resumen: caja }: Monitor) => html`
  <dl class="datos-registro">
    ${dato('Producto', caja?.producto)} ${dato('Peso Neto', caja && cifra(caja.pesoNeto))}
    ${dato('Peso Bruto', caja && cifra(caja.pesoBruto))} ${dato('Calificación', caja?.calificacion)}
  </dl>
`;

/** Something that is still to be done with a box. */
export interface PorHacer {
  nombre: string;
  motivo: string;
  alTocar(): void;
  alQuitar(): void;
}

/** The boxes that aren't done with: nobody at the line has to remember them. */
export const porHacer = (cosas: PorHacer[]): TemplateResult | typeof nothing =>
  cosas.length
    ? html`<details class="por-hacer">
        <summary>Cajas por terminar: ${cosas.length}</summary>
        <p>Toca una para seguir con ella.</p>
        <ul>
          ${cosas.map(
            ({ nombre, motivo, alTocar, alQuitar }) => html`<li>
              <button class="simple" @click=${alTocar}><b>${nombre}</b><small>${motivo}</small></button>
              <button class="simple" aria-label="Quitar ${nombre}" @click=${alQuitar}>${icono(X)}</button>
            </li>`,
          )}
        </ul>
      </details>`
    : nothing;

const pendientes = ({ faltantes, escritas, cargada }: Monitor, a: Acciones) =>
  porHacer([
    ...faltantes
      .filter(({ motivo }) => motivo)
      .map((uno) => ({
        nombre: `Caja #${uno.caja}`,
        motivo: uno.motivo,
        alTocar: () => a.repetir(uno),
        alQuitar: () => a.quitar(uno),
      })),
    ...Object.keys(escritas)
      .filter((caja) => caja !== cargada?.caja)
      .map((caja) => ({
        nombre: `Caja #${caja}`,
        motivo: 'Su calidad está escrita, pero no grabada',
        alTocar: () => a.ver(caja),
        alQuitar: () => a.olvidar(caja),
      })),
  ]);

const pestanas = ['Monitor', 'Resumen'];

export const vistaMonitor = (uno: Monitor, a: Acciones): TemplateResult => html`
  <section id="moni_detalle" class="vista" hidden>
    ${cabecera(uno.consulta && uno.cargada ? `${uno.titulo} # ${uno.cargada.caja}` : uno.titulo, { volver: a.atras, id: 'moni_titulo' })}
    ${barraLectura(uno.leido, a)}
    ${pendientes(uno, a)}
    <main class="contenido">
      <div id="moni_pestana0" ?hidden=${uno.pestana !== 0}>
        ${uno.consulta ? filtroTipo(a.elegirTipo, uno.tipo) : nothing} ${infoCaja(uno, a)} ${infoCalidad(uno, a)}
        ${uno.consulta ? nothing : html`${selectorAccion(uno, a)} ${masiva(uno, a)}`}
      </div>
      <div id="moni_pestana1" ?hidden=${uno.pestana !== 1}>${resumen(uno)}</div>
    </main>
    ${botones(uno, a)}
    ${
      uno.consulta
        ? nothing
        : html`<nav class="pestanas" role="tablist">
            ${pestanas.map(
              (titulo, n) =>
                html`<button id="moni_tab${n}" role="tab" aria-selected=${n === uno.pestana} @click=${() => a.tabs(n)}>${titulo}</button>`,
            )}
          </nav>`
    }
  </section>
`;
