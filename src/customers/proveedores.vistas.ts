import { html, type TemplateResult } from 'lit-html';
import { renglon } from '../shell/list/listado.vistas.ts';
import { type Contacto, tarjetasContacto } from '../shell/record/contactos.ts';
import { noCargado, vistaDetalle } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import type { FichaAbierta } from './fichas.ts';
import { type AccionesFicha, gruposFicha } from './fichas.vistas.ts';
import { campos, type Ficha, type FilaProveedor, type NombreCampo } from './proveedores.datos.ts';

export const filaListado = ({ codigo, nombre, fiscal }: FilaProveedor): TemplateResult => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('ID', codigo)} ${renglon('Nombre', html`<strong>${nombre}</strong>`)} ${renglon('Fiscal', fiscal)}
    </dl>
  </div>
`;

export const filaIndice = ({ nombre }: FilaProveedor): TemplateResult =>
  html`<div class="ficha nombre"><div class="datos">${nombre}</div></div>`;

/** The supplier that the detail shows. */
export interface Proveedor extends FichaAbierta<NombreCampo, Ficha> {
  contactos?: Contacto[];
}

export const vistaProveedor = (uno: Proveedor, a: AccionesFicha): TemplateResult =>
  vistaDetalle({
    id: 'detalles',
    idTitulo: 'detalles_titulo',
    titulo: uno.ficha?.nom || uno.codigo,
    volver: a.volver,
    ids: { contenido: 'detalles_scroll', pagina: 'detalles_pestana', boton: 'detalles_tab' },
    pestana: uno.pestana,
    alElegir: a.elegir,
    pestanas: [
      [
        'Información',
        html`${retrato('Foto', 'd_imagen')}
          <div class="secciones">${grupos(uno, informacion, a)}</div>`,
      ],
      ['Dirección', html`<div class="secciones">${grupos(uno, direccion, a)}</div>`],
      [
        'Contactos',
        html`<div id="detalles_contactos">${uno.contactos ? tarjetasContacto(uno.contactos) : noCargado(uno.leido, a.reintentar)}</div>`,
      ],
    ],
  });

type Grupos = Record<string, NombreCampo[]>;

const informacion: Grupos = {
  Proveedor: ['cod', 'nom', 'rfc', 'razon'],
  Clasificación: ['tipo', 'localizacion', 'suc', 'reg'],
  Control: ['fecha', 'control', 'inac', 'susp', 'notas'],
};

const direccion: Grupos = {
  Contacto: ['cont', 'tel1', 'tel2', 'fax', 'email'],
  Direcciones: [
    'pais',
    'estado',
    'ciudad',
    'sector',
    'zona',
    'colonia',
    'localidad',
    'dir1',
    'dir2',
    'nint',
    'next',
    'postal',
  ],
};

const grupos = (uno: Proveedor, cuales: Grupos, a: AccionesFicha) =>
  gruposFicha(
    uno,
    cuales,
    { campos, id: 'd_', texto: (ficha, nombre) => uno.textos[nombre] || ficha[nombre] },
    a,
  );
