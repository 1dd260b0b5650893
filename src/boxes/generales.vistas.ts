import { html, nothing, type TemplateResult } from 'lit-html';
import { Check, ListFilter, RefreshCw, TriangleAlert, User } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { filaConOpciones } from '../shell/list/opciones.ts';
import { number_format } from '../shell/numeros.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { teclaComoToque } from '../shell/toque.ts';
import { cabecera, vacia } from '../shell/vistas.ts';
import type { Caja, TipoDoc } from './caja.datos.ts';
import type { Candidata, Lectura, Pedido, ProductoPedido } from './generales.datos.ts';
import { barraLectura, celda, type PorHacer, peso, porHacer, tecla } from './monitor.vistas.ts';

export const filaPedido = (uno: Pedido): TemplateResult => html`
  <div class="pedido-cajas">
    <h3>${icono(User)} ${uno.cliente}</h3>
    <dl class="renglones">
      ${renglon('Pedido #', uno.numero)} ${renglon('Cajas #', html`<strong>${number_format(uno.cajas)}</strong>`)}
      ${renglon('Empresa', uno.empresa)} ${renglon('Fecha entrega', uno.entrega)} ${renglon('Transporte', uno.transporte)}
    </dl>
  </div>
`;

const cuentas = ({ asignadas, porAsignar }: ProductoPedido) => html`
  <p>Cajas asignadas: <b>${number_format(asignadas)}</b></p>
  <p>Cajas por asignar: <b>${number_format(porAsignar)}</b></p>
`;

/** A product with its picture, and what is to be known of it. */
const ficha = ({ codigo, nombre }: ProductoPedido, datos: unknown, clase = '') =>
  html`${celdaMiniatura('I', codigo, clase)}
    <div class="datos"><strong>${codigo}</strong><p>${nombre}</p>${datos}</div>`;

const filaProducto = (uno: ProductoPedido, alTocar: () => void) => html`
  <div class="ficha" role="button" tabindex="0" @click=${alTocar} @keydown=${teclaComoToque}>
    ${ficha(uno, cuentas(uno), 'grande')}
  </div>
`;

export interface Productos {
  pedido: Pedido;
  /** Missing until they have come. */
  productos?: ProductoPedido[];
  leido: boolean;
}

export const vistaProductos = (
  { pedido, productos, leido }: Productos,
  a: { volver(): void; reintentar(): void; elegir(producto: ProductoPedido): void },
): TemplateResult => html`
  <section id="modcajas_detal" class="vista" hidden>
    ${cabecera(pedido.cliente, { volver: a.volver })}
    <main class="contenido">
      <h2 class="titulo-seccion">Cajas</h2>
      <div class="tanda">
        ${productos?.map((uno) => filaProducto(uno, () => a.elegir(uno))) ?? noCargado(leido, a.reintentar)}
        ${productos?.length === 0 ? vacia('Sin registros') : nothing}
      </div>
    </main>
  </section>
`;

/** A box that the server has checked for the order. */
export interface Verificada {
  lectura: Lectura;
  registro: Caja;
  /** Its key, where the user picked it from several. */
  elegida?: string;
}

export interface CajaGeneral {
  pedido: Pedido;
  /** Whether the order asks for no other product. */
  unico: boolean;
  producto: ProductoPedido;
  tipo: TipoDoc;
  leido: string;
  /** What the user typed. */
  caja: string;
  peso: string;
  verificada?: Verificada;
  /** Whether the box can be given to the order now. */
  asignable: boolean;
  /** The last box that was checked; its status stays until the next one. */
  ultima?: Caja;
}

interface Acciones {
  atras(): void;
  actualizar_page(): void;
  filtrar(): void;
  check_modo_barcode(): void;
  parseCodBarras(): void;
  calculator(celda: 'caja' | 'peso'): void;
  buscar(): void;
  asignar_caja(): void;
  /** What other boxes lack. */
  porHacer: PorHacer[];
}

const estatus = (caja?: Caja) =>
  caja?.estatus &&
  html`${caja.estatus} <span class=${caja.disponible ? 'disponible' : 'error'}>${icono(TriangleAlert)}${caja.disponible ? '' : ' No\xa0disponible'}</span>`;

export const vistaCajaGeneral = (una: CajaGeneral, a: Acciones): TemplateResult => {
  const { registro } = una.verificada ?? {};
  return html`
    <section id="modcajas_gen" class="vista" hidden>
      ${cabecera(una.producto.nombre, {
        volver: a.atras,
        controles: html`<button class="simple" aria-label="Actualizar" @click=${a.actualizar_page}>${icono(RefreshCw)}</button>
          <button class="simple" aria-label="Filtrar" @click=${a.filtrar}>${icono(ListFilter)}</button>`,
      })}
      ${barraLectura(una.leido, a)} ${porHacer(a.porHacer)}
      <main class="contenido">
        <div class="ficha">${ficha(una.producto, cuentas(una.producto))}</div>
        <div class="celdas">
          ${tecla('gen_caja', 'Caja', una.caja, () => a.calculator('caja'), 'tercio')}
          ${tecla('gen_peso', 'Peso', una.peso, () => a.calculator('peso'), 'tercio')}
          <button id="gen_buscar" @click=${a.buscar}>Buscar</button>
        </div>
        <h2 class="titulo-seccion">Info Caja</h2>
        <div class="celdas">
          ${celda('Caja #', registro?.numero, 'grande tercio')}
          ${celda('Peso Neto', peso(registro?.pesoNeto), 'grande tercio')}
          ${celda('Peso Bruto', peso(registro?.pesoBruto), 'grande tercio')}
          ${celda('Producto', registro?.producto, 'ancha')}
          ${celda('Pedido Cliente', registro?.cliente)} ${celda('Transporte', registro?.transporte)}
        </div>
        <h2 class="titulo-seccion">Info Calidad y Estatus</h2>
        <div class="celdas">
          ${celda('Calificación', registro?.calificacion)} ${celda('Estatus', estatus(una.ultima))}
        </div>
      </main>
      <div class="botones-caja">
        <button id="gen_asignar" class=${una.asignable ? 'asignar' : 'apagado'} ?disabled=${!una.asignable} @click=${a.asignar_caja}>
          Asignar caja
        </button>
      </div>
    </section>
  `;
};

export interface Candidatas {
  producto: ProductoPedido;
  cajas: Candidata[];
}

export const vistaCandidatas = (
  { producto, cajas }: Candidatas,
  a: { volver(): void; elegir(caja: Candidata): void },
): TemplateResult => html`
  <section id="modal_list_cajas" class="vista" hidden>
    ${cabecera('Listado Cajas', { volver: a.volver })}
    <main class="contenido">
      <h2 class="titulo-seccion">Cajas</h2>
      <div class="tanda">
        ${cajas.map((una) =>
          filaConOpciones(
            'ficha',
            [{ nombre: 'Elegir', icono: Check, alTocar: () => a.elegir(una) }],
            ficha(
              producto,
              html`<dl class="renglones">
                ${renglon('Documento #:', una.documento)} ${renglon('Fecha ingreso:', una.ingreso)}
                ${renglon('Cajas #:', una.caja)} ${renglon('Peso #:', peso(una.peso))}
              </dl>`,
            ),
          ),
        )}
      </div>
    </main>
  </section>
`;
