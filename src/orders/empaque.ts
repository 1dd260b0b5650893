import { html, type TemplateResult } from 'lit-html';
import { Calculator, Minus, PackagePlus, Pencil, Printer } from 'lucide';
import type { Producto } from '../products/producto.reglas.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { teclearTexto } from '../shell/dialogs/modnumerico.ts';
import { esEtiquetas } from '../shell/ediciones.ts';
import { icono } from '../shell/iconos.ts';
import { cerrarOpciones, filaConOpciones } from '../shell/list/opciones.ts';
import { sumar } from '../shell/numeros.ts';
import { campo } from '../shell/record/formulario.ts';
import { esRepetido } from '../shell/toque.ts';
import { vacia } from '../shell/vistas.ts';
import type { Abierto } from './estado.ts';

interface Caja {
  box: number;
  /** Name of what is in it. */
  producto: string;
  /** As it was typed. */
  peso: string;
}

/** What has been packed since the page was opened, whatever became of the documents meanwhile. */
const empaque = {
  list_cajas: [] as Caja[],
  /** The next box. Its number is missing until the user has typed the first one. */
  caja: undefined as number | undefined,
  peso: '',
  producto: undefined as { codigo: string; nombre: string } | undefined,
};

export const hayCajas = (): boolean => empaque.list_cajas.length > 0;

/** In the edition for labels a picked product is only packed, and is no line of the document. */
export function empacar({ codigo, nombre }: Producto): boolean {
  if (esEtiquetas()) empaque.producto = { codigo, nombre };
  return esEtiquetas();
}

/** What goes into the next box: one of the document's products, the last one until the user says otherwise. */
function productoActual({ estado: { lineas } }: Abierto): typeof empaque.producto {
  const { producto } = empaque;
  return esEtiquetas()
    ? producto
    : (lineas.find(({ codigo }) => codigo === producto?.codigo) ?? lineas.at(-1));
}

/** Asks for the number of the box, or for its weight. */
async function cantidades(una: Abierto, inicio: string | number, unidad: 'Caja' | 'Peso'): Promise<void> {
  const escrito = await teclearTexto({
    inicio,
    unidad,
    modo: 'cont_fisico',
    vacio: 'El valor ingresado no puede estar vacío',
    nombre: productoActual(una)?.nombre,
  });
  if (escrito === undefined) return;
  if (unidad === 'Peso') empaque.peso = escrito;
  else empaque.caja = Math.trunc(Number(escrito));
  una.poner({});
}

function add_item_box(una: Abierto): void {
  const { caja, peso, list_cajas } = empaque;
  if (caja === undefined) return void alerta('No ha ingresado una Caja', 'Ok', 'error');
  poner(una, [...list_cajas, { box: caja, producto: productoActual(una)?.nombre ?? '', peso }]);
}

function eliminar(una: Abierto, posicion: number): void {
  poner(
    una,
    empaque.list_cajas.filter((_, n) => n !== posicion),
  );
}

/** The next box has the number that the list ends with, and a weight of its own. */
function poner(una: Abierto, list_cajas: Caja[]): void {
  cerrarOpciones();
  Object.assign(empaque, { list_cajas, caja: list_cajas.length, peso: '' });
  una.poner({});
}

const tecleado = (id: string, nombre: string, valor: string | number, teclear: () => void) => html`
  <label class="campo">
    <span class="nombre">${nombre}</span>
    <button id=${id} type="button" class="elegir" @click=${teclear}><span>${valor}</span>${icono(Calculator)}</button>
  </label>
`;

/** The boxes of the form's document, and what goes into the next one. */
export function vistaEmpaque(
  una: Abierto,
  elegirProducto: () => void,
  verCliente: () => void,
): TemplateResult {
  const { list_cajas, caja: siguiente = '', peso } = empaque;
  const producto = productoActual(una);
  return html`
    <div class="formulario">
      ${
        esEtiquetas() || !producto
          ? campo({
              id: 'pk_producto',
              forma: 'traido',
              etiqueta: 'Producto',
              valor: producto?.nombre ?? '',
              marcador: 'Elegir producto',
              abrir: elegirProducto,
            })
          : campo({
              id: 'pk_producto',
              forma: 'lista',
              etiqueta: 'Producto',
              valor: producto.codigo,
              opciones: una.estado.lineas.map(({ codigo, nombre }) => [codigo, nombre]),
              escribir(elegido) {
                empaque.producto = una.estado.lineas.find(({ codigo }) => codigo === elegido);
                una.poner({});
              },
            })
      }
      <div class="pareja">
        ${tecleado('pk_caja', 'Caja', siguiente, () => cantidades(una, siguiente, 'Caja'))}
        ${tecleado('pk_peso', 'Peso', peso, () => cantidades(una, peso, 'Peso'))}
      </div>
      <button type="button" @click=${(toque: MouseEvent) => esRepetido(toque) || add_item_box(una)}>${icono(PackagePlus)}Agregar caja</button>
    </div>
    <div id="list_cajas" class="cajas">
      <p class="caja-empacada"><span>Caja</span><span>Producto</span><span>Peso</span></p>
      ${list_cajas.length ? list_cajas.map((caja, n) => fila(caja, () => eliminar(una, n), verCliente)) : vacia('Sin registros')}
    </div>
    <p class="caja-empacada">
      <b>${list_cajas.length}</b><b>Total: ${list_cajas.length}</b>
      <b>${sumar(...list_cajas.map(({ peso: suyo }) => Number(suyo)))}</b>
    </p>
  `;
}

const fila = ({ box, producto, peso }: Caja, quitar: () => void, verCliente: () => void) =>
  filaConOpciones(
    'caja-empacada',
    [
      { nombre: 'Quitar', icono: Minus, alTocar: quitar },
      { nombre: 'Ver cliente', icono: Pencil, alTocar: verCliente },
      { nombre: 'Ver cliente', icono: Printer, alTocar: verCliente },
    ],
    html`<span>${box}</span><span>${producto}</span><span>${peso}</span>`,
  );
