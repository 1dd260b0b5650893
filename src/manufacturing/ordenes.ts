import { html, nothing } from 'lit-html';
import { Pencil } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { enListado, Listado } from '../shell/list/listado.ts';
import { conmutador, renglon } from '../shell/list/listado.vistas.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { cifra } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { puedeDejarse, renderitem } from './detalle.ts';
import { buscarOrdenes, type FilaOrden, ordenesDe } from './ordenes.datos.ts';
import { type Rango, rangos } from './ordenes.reglas.ts';

const ficha = ({ id, producto, codigo, cliente, ingreso }: FilaOrden, edicion: boolean) => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon('ID:', cifra(id))} ${renglon('Producto:', html`<strong>${producto}</strong>`)}
      ${renglon('Cód. Producto:', codigo)} ${renglon('Cliente:', cliente)}
      ${renglon('Fecha Ingreso:', ingreso)}
    </dl>
    ${edicion ? icono(Pencil) : nothing}
  </div>
`;

/**
 * Starts a page of the plant's open orders, by the days that they are due on. With `edicion` they can be changed, and a
 * pencil at each says so.
 */
export function paginaOrdenes(edicion: boolean): void {
  let elegido: Rango = 'Todas';
  /** The range that the rows on show belong to; none after a search. */
  let mostrado: Rango | undefined;

  const listado = new Listado<FilaOrden>({
    ids: {
      vista: 'ordenes_principal',
      buscador: 'variableb',
      cuenta: 'ordenes_num',
      lista: 'g_items',
      indices: 'ordenes_indices',
    },
    titulo: 'Órdenes - Todas',
    marcador: 'Buscar órdenes...',
    sinCuenta: '0',
    aspectos: [enListado((orden) => ficha(orden, edicion))],
    filtro: conmutador({
      id: 'ordenes_rango',
      nombre: 'Fecha requerida',
      opciones: rangos,
      alElegir: (cual) => [ordenes_todas, ordenes_hoy, ordenes_manana, ordenes_mes][cual]?.(),
    }),
    acciones: { actualizar: () => mostrar() },
    async buscar(texto) {
      const filas = await buscarOrdenes(texto);
      if (filas) mostrado = undefined;
      return filas;
    },
    alTocar: ({ datos }) => renderitem(datos.id, edicion, datos.codigo),
  });

  /** Shows the orders of a range, in place of what was searched for. */
  function mostrar(rango = elegido): void {
    // What stays on show without an answer would be taken for orders of this range.
    if (rango !== mostrado) listado.vaciar();
    elegido = mostrado = rango;
    listado.buscador.value = '';
    listado.abrirComo('pantalla', `Órdenes - ${rango}`);
    listado.cargar(() => ordenesDe(rango));
  }

  const ordenes_todas = () => mostrar('Todas');
  const ordenes_hoy = () => mostrar('Hoy');
  const ordenes_manana = () => mostrar('Mañana');
  const ordenes_mes = () => mostrar('Mes');

  pantalla(html`${listado.vista}`, () => {
    ordenes_todas();
    if (edicion) alSalir(puedeDejarse);
  });
}
