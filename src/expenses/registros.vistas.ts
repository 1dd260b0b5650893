import './registros.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import {
  Bed,
  Bus,
  Car,
  Circle,
  Coffee,
  Fuel,
  type IconNode,
  MapPinned,
  Phone,
  Plane,
  Receipt,
  TrainFront,
  Utensils,
  Wrench,
} from 'lucide';
import { icono } from '../shell/iconos.ts';
import { renglon } from '../shell/list/listado.vistas.ts';
import { celdaMiniatura } from '../shell/list/modcache.ts';
import { importe } from '../shell/numeros.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { cabe, vacia } from '../shell/vistas.ts';
import { type Catalogo, type Concepto, categoriaDe } from './catalogo.datos.ts';
import type { Gasto } from './gastos.datos.ts';
import { enInforme } from './gastos.reglas.ts';

/** Servers name the icons of their categories as a class: "fa-plane", "car". */
const dibujos: Record<string, IconNode> = {
  bed: Bed,
  bus: Bus,
  car: Car,
  coffee: Coffee,
  cutlery: Utensils,
  fuel: Fuel,
  hotel: Bed,
  map: MapPinned,
  phone: Phone,
  plane: Plane,
  receipt: Receipt,
  taxi: Car,
  train: TrainFront,
  utensils: Utensils,
  wrench: Wrench,
};

/** The name of a category or type with its icon. */
export function concepto(uno: Concepto | undefined): unknown {
  if (!uno) return '';
  const dibujo = uno.icono.split(/[^a-z]+/i).find((palabra) => palabra in dibujos);
  return html`<span class="concepto">${uno.nombre}${dibujo ? icono(dibujos[dibujo] as IconNode) : nothing}</span>`;
}

/** What a category's code stands for; the code itself where the names didn't come. */
export const categoriaVisible = (catalogo: Catalogo | undefined, codigo: string): unknown =>
  catalogo ? concepto(categoriaDe(catalogo, codigo)) : codigo;

/** A dot that says at a glance whether an expense is free. */
export const estado = (color: 'verde' | 'amarillo', texto: string): TemplateResult =>
  html`<span class="estado ${color}">${icono(Circle)}${texto}</span>`;

export const libre = renglon('Estatus', estado('verde', 'Libre'));

/** The same for every report and budget. */
export const registrado = renglon('Estatus', estado('verde', 'Registrado'));

/** Where an expense belongs to. */
function enlaceVisible(gasto: Gasto): TemplateResult {
  if (!gasto.enlace) return gasto.liquidado ? renglon('Estatus', estado('amarillo', 'Liquidado')) : libre;
  const etiqueta = enInforme(gasto) ? 'Cód. Informe' : 'Cód. Presupuesto';
  return renglon(etiqueta, estado('amarillo', gasto.enlace));
}

interface OpcionesRenglones {
  categoria?: string;
  conFecha?: boolean;
  /** The last line. */
  estatus?: TemplateResult;
}

/** The lines of an expense, in a list or in the record that holds it. */
export const renglonesGasto = (
  gasto: Gasto,
  catalogo: Catalogo | undefined,
  { categoria = 'Categoría Gasto', conFecha = true, estatus = enlaceVisible(gasto) }: OpcionesRenglones = {},
): TemplateResult => html`
  ${renglon('Cód. Gasto', gasto.codigo)} ${renglon(categoria, categoriaVisible(catalogo, gasto.categoria))}
  ${renglon('Valor', html`<strong>${cabe(importe(gasto.valor))}</strong>`)}
  ${conFecha ? renglon('Fecha Registro', gasto.fecha) : nothing} ${estatus}
`;

export const tarjeta = (contenido: unknown): TemplateResult => html`
  <div class="ficha"><dl class="renglones">${contenido}</dl></div>
`;

/** A record with its picture and what tells it from the others. */
export const tarjetaConFoto = (codigo: string, ...[titulo, ...lineas]: unknown[]): TemplateResult => html`
  <div class="ficha">
    ${celdaMiniatura('G', codigo, 'grande')}
    <div class="datos"><strong>${titulo}</strong>${lineas.map((linea) => html`<p>${linea}</p>`)}</div>
  </div>
`;

/** A small picture of a record, as the server describes it. */
export interface Anexo {
  texto: string;
  foto: string;
}

/** The pictures of a record; a tap shows them in full. */
export function anexos(
  unos: Anexo[] | undefined,
  leido: boolean,
  reintentar: () => void,
  lineas: (uno: Anexo) => unknown[],
  ver?: () => void,
): unknown {
  if (!unos) return noCargado(leido, reintentar);
  if (!unos.length) return vacia('Sin registros');
  return unos.map((uno) => {
    const [titulo, ...otras] = lineas(uno);
    const contenido = html`
      <img class="miniatura grande" alt="" src="data:image/png;base64,${uno.foto}" />
      <span class="datos"><strong>${titulo}</strong>${otras.map((linea) => html`<span>${linea}</span>`)}</span>
    `;
    return ver
      ? html`<button class="ficha anexo" title="Ver imagen" @click=${ver}>${contenido}</button>`
      : html`<div class="ficha anexo">${contenido}</div>`;
  });
}
