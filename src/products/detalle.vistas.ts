import { html, nothing, type TemplateResult } from 'lit-html';
import { keyed } from 'lit-html/directives/keyed.js';
import { Camera, Save } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { boleanos } from '../shell/listas.ts';
import { cifra } from '../shell/numeros.ts';
import { type IdsPestanas, noCargado, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { direccionFoto } from '../shell/record/imagenes.ts';
import { sesion } from '../shell/sesion.ts';
import { teclaComoToque } from '../shell/toque.ts';
import { dato, mensajeLista, vacia } from '../shell/vistas.ts';
import type { Buscado, Existencia, Ficha, Logistica, Relacionado } from './detalle.datos.ts';
import { calcu, facilidad, type PorSucursal } from './detalle.reglas.ts';
import { nombre, precio } from './lista.vistas.ts';
import { textoExistencia } from './productos.datos.ts';

/** One of the three places that a product has for photos, in base64. */
export interface Foto {
  posicion: 1 | 2 | 3;
  /** What the server has here. */
  almacenada?: string;
  /** Taken and not stored yet. */
  nueva?: string;
}

/** What the server tells by itself: missing until it comes, `null` when it doesn't. */
type Parte<T> = T | null | undefined;

/** The detail of one product, as far as the server has told it. */
export interface Detalle extends Buscado {
  /** The view it was opened over. */
  desde: string;
  pestana: number;
  /** On the page where photos are kept up there is nothing else. */
  soloFotos: boolean;
  conCamara: boolean;
  fotos: Foto[];
  /** Whether the stored photos are known; missing while they are on their way. */
  leidas?: boolean;
  /** None for a code that the company doesn't have. */
  fichas?: Parte<Ficha[]>;
  /** Names of the groups. */
  grupo?: string;
  subgrupo?: string;
  logisticas?: Parte<Logistica[]>;
  existencias?: Parte<PorSucursal>;
  alternativos?: Parte<Relacionado[]>;
  complementarios?: Parte<Relacionado[]>;
  archivos?: Parte<TemplateResult>;
}

interface Acciones {
  volver(): void;
  elegir(pestana: number): void;
  tomarFoto(): void;
  guardarFotos(): void;
  cargarFotos(): void;
  /** Asks once more for what didn't come. */
  reintentar(): void;
  /** A related product was tapped, whose row has it in `datos`. */
  tocar(toque: Event): void;
}

export const idsDetalle: IdsPestanas = {
  contenido: 'modinv_scroll',
  pagina: 'modinv_d_pest',
  boton: 'modinv_tab',
};

const control = (id: string, nombre: string, dibujo: typeof Camera, visible: boolean, accion: () => void) =>
  html`<button id=${id} class="simple" aria-label=${nombre} ?hidden=${!visible} @click=${accion}>${icono(dibujo)}</button>`;

const lista = (titulo: string, id: string, contenido: unknown) => html`
  <h2 class="titulo-seccion">${titulo}</h2>
  <div id=${id} class="relacionados">${contenido}</div>
`;

export function vistaProducto(uno: Detalle, a: Acciones): TemplateResult {
  const [ficha] = uno.fichas ?? [];
  const parte = <T>(datos: Parte<T>, dibujar: (datos: T) => unknown): unknown =>
    datos ? dibujar(datos) : noCargado(datos === null, a.reintentar);
  /** Without the product nothing else of it comes. */
  const delProducto = (contenido: TemplateResult) => {
    if (ficha || uno.fichas === undefined) return contenido;
    return uno.fichas ? vacia('Este producto no existe.') : noCargado(true, a.reintentar);
  };
  const nueva = uno.fotos.some((foto) => foto.nueva);
  const relacionados = (filas: Parte<Relacionado[]>, sinFilas: string) =>
    parte(filas, (todas) =>
      todas.length ? todas.map((una) => filaRelacionado(una, a.tocar)) : vacia(sinFilas),
    );
  return vistaDetalle({
    id: 'modinv_detalles',
    idTitulo: 'modinv_d_titulo',
    titulo: ficha?.nombre || uno.codigo,
    volver: a.volver,
    controles: [
      control('almacen_camara', 'Cambiar foto', Camera, uno.conCamara, a.tomarFoto),
      control('almacen_save', 'Guardar fotos', Save, uno.conCamara && nueva, a.guardarFotos),
    ],
    ids: idsDetalle,
    pestana: uno.pestana,
    alElegir: a.elegir,
    pestanas: [
      [
        uno.soloFotos ? 'Foto 1' : 'Producto',
        html`${fotos(uno, nueva, a.cargarFotos)}
          <div id="info_almacen" ?hidden=${uno.soloFotos}>
            ${delProducto(html`
              ${parte(ficha, (una) => seccion('Datos', datosFicha(uno, una)))}
              ${parte(uno.logisticas, ([una]) => una && seccion('Medidas y empaque', datosLogistica(una)))}
            `)}
          </div>`,
      ],
      [
        uno.soloFotos ? 'Foto 2' : 'Relacionados',
        delProducto(html`${lista('Productos alternativos', 'modinv_d_alternativos', relacionados(uno.alternativos, 'Sin productos alternativos'))}
          ${lista('Productos complementarios', 'modinv_d_complementarios', relacionados(uno.complementarios, 'Sin productos complementarios'))}
          ${lista(
            'Archivos digitales',
            'modinv_d_archivos',
            parte(uno.archivos, (archivos) => archivos),
          )}`),
      ],
      [
        uno.soloFotos ? 'Foto 3' : 'Existencias',
        delProducto(lista(uno.codigo, 'modinv_d_existencias', parte(uno.existencias, tablaExistencias))),
      ],
    ],
  });
}

const dibujoSinFoto = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 225 225" width="225" height="225"><rect width="225" height="225" fill="#e1effb"/><g fill="none" stroke="#9db4c6" stroke-width="8" stroke-linejoin="round"><path d="M95 66h35l14 18h26a10 10 0 0 1 10 10v54a10 10 0 0 1-10 10H55a10 10 0 0 1-10-10V94a10 10 0 0 1 10-10h26z"/><circle cx="112" cy="120" r="20"/></g></svg>`,
)}`;

/** The photos; a new one shows at once, whether or not the others have come. */
function fotos({ fotos, leidas, conCamara }: Detalle, nueva: boolean, cargar: () => void): TemplateResult {
  // Where photos can be taken, each place that has none offers itself.
  const visibles = fotos.filter(({ nueva, almacenada }) => nueva || almacenada || conCamara);
  const laminas = leidas || nueva ? visibles : [];
  const sinLaminas =
    leidas === undefined
      ? html`<div id="modinv_d_anillo"></div>`
      : leidas || mensajeLista('No se pudieron cargar las fotos.', cargar);
  return html`
    <h2 class="titulo-seccion" ?hidden=${leidas && !laminas.length}>Fotos</h2>
    <div id="modinv_d_img" ?hidden=${leidas && !laminas.length}>
      ${
        laminas.length
          ? keyed(
              laminas.map(({ posicion }) => posicion).join(),
              html`<div class="slider fotos">${laminas.map((una) => lamina(una, leidas))}</div>`,
            )
          : sinLaminas
      }
    </div>
  `;
}

function lamina({ posicion, nueva, almacenada }: Foto, leidas?: boolean): TemplateResult {
  const foto = nueva ?? almacenada;
  const sinFoto = leidas ? `Sin foto ${posicion}` : `Foto ${posicion} sin cargar`;
  return html`<figure>
    <img
      id="camera_${posicion - 1}"
      alt=${foto ? `Foto ${posicion}` : sinFoto}
      src=${foto ? direccionFoto(foto) : dibujoSinFoto}
    />
  </figure>`;
}

const datosFicha = ({ codigo, grupo, subgrupo }: Detalle, ficha: Ficha) => html`
  ${dato('Código', codigo)} ${dato('Nombre', ficha.nombre)} ${dato('Segundo nombre', ficha.segundoNombre)}
  ${dato('Tercer nombre', ficha.tercerNombre)} ${dato('Descripción', ficha.descripcion)}
  ${dato('Código de barras', ficha.barras)} ${dato('Unidad de medida', ficha.unidad)}
  ${dato('Presentación', ficha.presentacion)} ${dato('Tipo', ficha.tipo)}
  ${dato('Grupo', grupo ?? ficha.grupo, 'modinv_d_grupo')}
  ${dato('Subgrupo', ficha.subgrupo ? subgrupo : 'Todos', 'modinv_d_subgrupo')}
  ${dato('Categoría', ficha.categoria)} ${dato('Tipo de origen', ficha.origen)}
  ${dato('Facilidad de venta', facilidad(ficha.facilidad))} ${dato('Bloqueado', boleanos(ficha.bloqueado))}
  ${dato('Motivo del estatus', ficha.motivo)} ${dato('Inactivo', boleanos(ficha.inactivo))}
`;

const datosLogistica = (l: Logistica) => html`
  ${dato('Largo', cifra(l.largo))} ${dato('Ancho', cifra(l.ancho))} ${dato('Altura', cifra(l.altura))}
  ${dato('Volumen', cifra(l.volumen))} ${dato('Peso neto', cifra(l.pesoNeto))}
  ${dato('Peso bruto', cifra(l.pesoBruto))} ${dato('Peso aproximado en balanzas', boleanos(l.pesoAproximado))}
  ${dato('Porcentaje hacia arriba', cifra(l.porcentajeArriba))}
  ${dato('Porcentaje hacia abajo', cifra(l.porcentajeAbajo))} ${dato('Código de tara', l.tara)}
  ${dato('Peso de tara', cifra(l.pesoTara))} ${dato('Restar tara', boleanos(l.restarTara))}
  ${dato('No modificar tara', boleanos(l.taraFija))} ${dato('Unidades por empaque', cifra(l.porEmpaque))}
  ${dato('Facturar empaques enteros', boleanos(l.empaquesEnteros))}
  ${dato('Unidades por pallet', cifra(l.porPallet))}
  ${dato('Unidad de control de producción', l.unidadProduccion)}
  ${dato('Calculadora de cantidad', calcu(l.calculadora))}
`;

const filaRelacionado = (producto: Relacionado, tocar: (toque: Event) => void) => html`
  <div class="producto ficha" role="button" tabindex="0" .datos=${producto} @click=${tocar} @keydown=${teclaComoToque}>
    ${celdaMiniatura('I', producto.codigo, 'grande')}
    <div class="datos">
      <strong>${producto.codigo}</strong>
      <p>${nombre(producto)}</p>
      <p class="suave">${textoExistencia(producto)}</p>
      <p>${precio({ ...producto, moneda: producto.moneda || sesion.leer('QS_MON') || 'MN' })}</p>
      ${producto.nota ? html`<p class="nota">${producto.nota}</p>` : nothing}
    </div>
  </div>
`;

const tablaExistencias = ({ lineas, total }: PorSucursal): TemplateResult => {
  if (!lineas.length) return vacia('Sin registros');
  const cifras = ({ hay, asignado, disponible }: Existencia) =>
    [hay, asignado, disponible].map((una) => html`<td>${cifra(una)}</td>`);
  return html`
    <table class="existencias">
      <thead>
        <tr><th>Sucursal</th><th>Existencias</th><th>Asignado</th><th>Disponible</th></tr>
      </thead>
      <tbody>
        ${lineas.map((linea) => html`<tr><th scope="row">${linea.sucursal}</th>${cifras(linea)}</tr>`)}
      </tbody>
      <tfoot>
        <tr><td></td>${cifras(total)}</tr>
      </tfoot>
    </table>
  `;
};
