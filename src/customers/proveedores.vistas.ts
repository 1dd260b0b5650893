import { html, type TemplateResult } from 'lit-html';
import { email, telefono } from '../shell/dialogs/campos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { boleanos } from '../shell/listas.ts';
import { type Contacto, tarjetasContacto } from '../shell/record/contactos.ts';
import { enMapa, noCargado, seccion, vistaDetalle } from '../shell/record/detalle.ts';
import { retrato } from '../shell/record/retrato.ts';
import { dato, vacia } from '../shell/vistas.ts';
import type { Textos } from './fichas.ts';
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

/** The supplier that the detail shows, as far as the server has told it. */
export interface Proveedor {
  codigo: string;
  /** Missing until the server has answered; `null` when the company has no such supplier. */
  ficha?: Ficha | null;
  textos: Textos<NombreCampo>;
  contactos?: Contacto[];
  pestana: number;
  /** The record and its contacts have come, or won't. */
  leido: boolean;
}

interface Acciones {
  volver(): void;
  reintentar(): void;
  elegir(pestana: number): void;
  verMapa(direccion: string): void;
}

export const vistaProveedor = (uno: Proveedor, a: Acciones): TemplateResult =>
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
          <div class="secciones">${uno.ficha === null ? vacia('Sin registros') : grupos(uno, informacion, a)}</div>`,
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

function valor({ textos }: Proveedor, ficha: Ficha, nombre: NombreCampo, { verMapa }: Acciones): unknown {
  const guardado = ficha[nombre];
  if (typeof guardado === 'boolean') return boleanos(guardado);
  if (nombre === 'tel1' || nombre === 'tel2') return telefono(guardado);
  if (nombre === 'email') return email(guardado);
  if (nombre === 'dir1' || nombre === 'dir2') return enMapa(guardado, verMapa);
  return textos[nombre] || guardado;
}

const grupos = (uno: Proveedor, cuales: Grupos, a: Acciones) => {
  const { ficha } = uno;
  if (!ficha) return noCargado(uno.leido, a.reintentar);
  return Object.entries(cuales).map(([titulo, nombres]) =>
    seccion(
      titulo,
      html`${nombres.map((nombre) => dato(campos[nombre].etiqueta, valor(uno, ficha, nombre, a), `d_${nombre}`))}`,
    ),
  );
};
