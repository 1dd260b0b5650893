import { html, nothing, type TemplateResult } from 'lit-html';
import { Camera, CameraOff, LoaderCircle, Save } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { boleanos } from '../shell/listas.ts';
import { divisas } from '../shell/numeros.ts';
import { elegirPestana, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { direccionFoto } from '../shell/record/imagenes.ts';
import { dato, vacia } from '../shell/vistas.ts';
import type { Existencia, Ficha, Logistica, Relacionado } from './detalle.datos.ts';
import { calcu, cifra, facilidad } from './detalle.reglas.ts';
import { textoExistencia } from './productos.datos.ts';

export interface AccionesDetalle {
  atras_detalle(): void;
  tabs(pestana: number): void;
  camara_almacen(): void;
  save_imagen(): void;
}

const ids = { contenido: 'modinv_scroll', pagina: 'modinv_d_pest', boton: 'modinv_tab' };

export const verPagina = (pagina: number, boton: number): void => elegirPestana(ids, pagina, boton);

const control = (id: string, nombre: string, dibujo: typeof Camera, accion: () => void) =>
  html`<button id=${id} class="simple" aria-label=${nombre} hidden @click=${accion}>${icono(dibujo)}</button>`;

const lista = (titulo: string, id: string) => html`
  <h2 class="titulo-seccion">${titulo}</h2>
  <div id=${id} class="relacionados"></div>
`;

/** The view of one product, empty until the answers come. */
export const detalleVacio = (codigo: string, soloFotos: boolean, a: AccionesDetalle): TemplateResult =>
  vistaDetalle({
    id: 'modinv_detalles',
    idTitulo: 'modinv_d_titulo',
    volver: a.atras_detalle,
    controles: [
      control('almacen_camara', 'Cambiar foto', Camera, a.camara_almacen),
      control('almacen_save', 'Guardar fotos', Save, a.save_imagen),
    ],
    ids,
    alElegir: a.tabs,
    pestanas: [
      [
        soloFotos ? 'Foto1' : 'Producto',
        html`<h2 class="titulo-seccion">Fotos</h2>
          <div id="modinv_d_img"></div>
          <div id="info_almacen"></div>`,
      ],
      [
        soloFotos ? 'Foto2' : 'Relacionados',
        html`${lista('Productos alternativos', 'modinv_d_alternativos')}
          ${lista('Productos complementarios', 'modinv_d_complementarios')}
          ${lista('Archivos digitales', 'modinv_d_archivos')}`,
      ],
      [soloFotos ? 'Foto3' : 'Existencias', lista(codigo, 'modinv_d_existencias')],
    ],
  });

export const vistaFicha = (codigo: string, ficha: Ficha): TemplateResult => html`
  ${seccion('Datos', datosFicha(codigo, ficha))}
  <div id="modinv_d_logistica"></div>
`;

const datosFicha = (codigo: string, ficha: Ficha) => html`
  ${dato('Código', codigo)} ${dato('Nombre', ficha.c12)} ${dato('Segundo nombre', ficha.c8)}
  ${dato('Tercer nombre', ficha.c9)} ${dato('Descripción', ficha.c10)} ${dato('Código de barras', ficha.c11)}
  ${dato('Unidad de medida', ficha.c13)} ${dato('Presentación', ficha.c3)} ${dato('Tipo', ficha.c15)}
  ${dato('Grupo', ficha.c16, 'modinv_d_grupo')}
  ${dato('Subgrupo', ficha.c17 ? html`` : 'Todos', 'modinv_d_subgrupo')} ${dato('Categoría', ficha.c1)}
  ${dato('Tipo de origen', ficha.c2)} ${dato('Facilidad de venta', facilidad(ficha.c7))}
  ${dato('Bloqueado', boleanos(ficha.c4))} ${dato('Motivo del estatus', ficha.c5)}
  ${dato('Inactivo', boleanos(ficha.c6))}
`;

export const vistaLogistica = (l: Logistica): TemplateResult =>
  seccion('Medidas y empaque', datosLogistica(l));

const datosLogistica = (l: Logistica) => html`
  ${dato('Largo', cifra(l.c1))} ${dato('Ancho', cifra(l.c2))} ${dato('Altura', cifra(l.c3))}
  ${dato('Volumen', cifra(l.c4))} ${dato('Peso neto', cifra(l.c5))} ${dato('Peso bruto', cifra(l.c6))}
  ${dato('Peso aproximado en balanzas', boleanos(l.c7))} ${dato('Porcentaje hacia arriba', cifra(l.c8))}
  ${dato('Porcentaje hacia abajo', cifra(l.c9))} ${dato('Código de tara', l.c10)}
  ${dato('Peso de tara', cifra(l.c11))} ${dato('Restar tara', boleanos(l.c12))}
  ${dato('No modificar tara', boleanos(l.c13))} ${dato('Unidades por empaque', cifra(l.c14))}
  ${dato('Facturar empaques enteros', boleanos(l.c15))} ${dato('Unidades por pallet', cifra(l.c16))}
  ${dato('Unidad de control de producción', l.c17)} ${dato('Calculadora de cantidad', calcu(l.c18))}
`;

export const filaRelacionado = (
  producto: Relacionado,
  alTocar: (toque: Event) => void,
): TemplateResult => html`
  <div class="producto ficha" .datos=${producto} @click=${alTocar}>
      <div class="miniatura grande con-foto">${icono(LoaderCircle, 'girando')}</div>
      <div class="datos">
        <strong>${producto.c1}</strong>
        <p>${producto.c2}</p>
        <p class="suave">${textoExistencia(producto)}</p>
        <p><span class="precio">${divisas(producto.c10)} <small>MN</small></span></p>
        ${producto.nota ? html`<p class="nota">${producto.nota}</p>` : nothing}
      </div>
  </div>
`;

/** The product's thumbnail, or the sign that it has none. */
export const miniatura = (foto?: string): TemplateResult =>
  foto ? html`<img alt="" src=${direccionFoto(foto)} />` : html`${icono(CameraOff)}`;

export const tablaExistencias = ({
  lineas,
  total,
}: {
  lineas: Existencia[];
  total: Existencia;
}): TemplateResult => {
  if (!lineas.length) return vacia('Sin registros');
  const cifras = ({ c2, c3, c4 }: Existencia) => [c2, c3, c4].map((uno) => html`<td>${cifra(uno)}</td>`);
  return html`
    <table class="existencias">
      <thead>
        <tr><th>Sucursal</th><th>Existencias</th><th>Asignado</th><th>Disponible</th></tr>
      </thead>
      <tbody>
        ${lineas.map((linea) => html`<tr><th scope="row">${linea.c1}</th>${cifras(linea)}</tr>`)}
      </tbody>
      <tfoot>
        <tr><td></td>${cifras(total)}</tr>
      </tfoot>
    </table>
  `;
};

const dibujoSinFoto = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 225 225" width="225" height="225"><rect width="225" height="225" fill="#e1effb"/><g fill="none" stroke="#9db4c6" stroke-width="8" stroke-linejoin="round"><path d="M95 66h35l14 18h26a10 10 0 0 1 10 10v54a10 10 0 0 1-10 10H55a10 10 0 0 1-10-10V94a10 10 0 0 1 10-10h26z"/><circle cx="112" cy="120" r="20"/></g></svg>`,
)}`;

/** One slide for each position that has a picture, or that could get one. */
export const laminas = (fotos: { posicion: number; foto?: string }[]): TemplateResult => html`
  <div class="slider fotos">
    ${fotos.map(
      ({ posicion, foto }) => html`<figure>
        <img
          id="camera_${posicion - 1}"
          alt=${foto ? `Foto ${posicion}` : `Sin foto ${posicion}`}
          src=${foto ? direccionFoto(foto) : dibujoSinFoto}
        />
      </figure>`,
    )}
  </div>
`;
