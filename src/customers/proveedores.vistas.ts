import { html, type TemplateResult } from 'lit-html';
import { email, telefono } from '../shell/dialogs/campos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { boleanos } from '../shell/listas.ts';
import { enMapa, type IdsPestanas, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { dato } from '../shell/vistas.ts';
import { localizaciones } from './cliente.campos.ts';
import { campos, type FilaProveedor, type NombreCampo, type Proveedor } from './proveedores.datos.ts';

export const filaListado = ({ c1, c2, c3 }: FilaProveedor): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('ID', c1)} ${renglon('Nombre', html`<strong>${c2}</strong>`)} ${renglon('Fiscal', c3)}
    </dl>
  </div>
`;

export const filaIndice = ({ c2 }: FilaProveedor): TemplateResult =>
  html`<div class="ficha nombre"><div class="datos">${c2}</div></div>`;

export const pestanasDetalle: IdsPestanas = {
  contenido: 'detalles_scroll',
  pagina: 'detalles_pestana',
  boton: 'detalles_tab',
};

export const detalleVacio = (volver: () => void): TemplateResult =>
  vistaDetalle({
    id: 'detalles',
    idTitulo: 'detalles_titulo',
    volver,
    ids: pestanasDetalle,
    pestanas: [
      ['Información', html`${retrato('Foto', 'd_imagen')}<div id="d_informacion" class="secciones"></div>`],
      ['Dirección', html`<div id="d_direccion" class="secciones"></div>`],
      ['Contactos', html`<div id="detalles_contactos"></div>`],
    ],
  });

type Mapa = (direccion: string) => void;

function valorDe(nombre: NombreCampo, valor: string, verMapa: Mapa): unknown {
  if (['d_control', 'd_inac', 'd_susp'].includes(nombre)) return boleanos(valor);
  if (nombre === 'd_localizacion') return localizaciones[valor] ?? valor;
  if (nombre === 'd_tel1' || nombre === 'd_tel2') return telefono(valor);
  if (nombre === 'd_email') return email(valor);
  return /^d_dir/.test(nombre) ? enMapa(valor, verMapa) : valor;
}

const grupo = (proveedor: Proveedor, titulo: string, nombres: NombreCampo[], verMapa: Mapa = () => {}) =>
  seccion(
    titulo,
    html`${nombres.map((nombre) => dato(campos[nombre].etiqueta, valorDe(nombre, proveedor[nombre], verMapa), nombre))}`,
  );

export const informacion = (proveedor: Proveedor): TemplateResult => html`
  ${grupo(proveedor, 'Proveedor', ['d_cod', 'd_nom', 'd_rfc', 'd_razon'])}
  ${grupo(proveedor, 'Clasificación', ['d_tipo', 'd_localizacion', 'd_suc', 'd_reg'])}
  ${grupo(proveedor, 'Control', ['d_fecha', 'd_control', 'd_inac', 'd_susp', 'd_notas'])}
`;

export const direccion = (proveedor: Proveedor, verMapa: Mapa): TemplateResult => html`
  ${grupo(proveedor, 'Contacto', ['d_cont', 'd_tel1', 'd_tel2', 'd_fax', 'd_email'])}
  ${grupo(proveedor, 'Direcciones', ['d_pais', 'd_estado', 'd_ciudad', 'd_sector', 'd_zona', 'd_colonia', 'd_localidad', 'd_dir1', 'd_dir2', 'd_nint', 'd_next', 'd_postal'], verMapa)}
`;
