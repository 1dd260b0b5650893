import { html } from 'lit-html';
import { enListado, Listado } from '../shell/list/listado.ts';
import { conmutador, renglon } from '../shell/list/listado.vistas.ts';
import { cifra } from '../shell/numeros.ts';
import { verVista } from '../shell/pila.ts';
import { buscarOrdenes, type FilaOrden, ordenesDe } from './ordenes.datos.ts';
import { type Rango, rangos } from './ordenes.reglas.ts';

const ficha = ({ id, producto, codigo, cliente, ingreso, buscada }: FilaOrden) => html`
  <div class="ficha">
    <dl class="renglones">
      ${renglon(buscada ? 'ID:' : 'Id:', cifra(id))} ${renglon('Producto:', html`<strong>${producto}</strong>`)}
      ${renglon(buscada ? 'Cod. Producto:' : 'cod. Producto:', codigo)} ${renglon('Cliente:', cliente)}
      ${renglon('Fecha Ingreso:', ingreso)}
    </dl>
  </div>
`;

/** The open orders of the plant, by the days that they are due on. */
export function crearOrdenes(alTocar: (id: number) => void) {
  let elegido: Rango = 'Todas';

  const listado = new Listado<FilaOrden>({
    ids: {
      vista: 'ordenes_principal',
      buscador: 'variableb',
      cuenta: 'ordenes_num',
      lista: 'g_items',
      indices: 'ordenes_indices',
    },
    titulo: 'Ordenes - Todas',
    marcador: 'Buscar órdenes...',
    sinCuenta: '0',
    aspectos: [enListado(ficha)],
    filtro: conmutador({
      id: 'ordenes_rango',
      nombre: 'Fecha requerida',
      opciones: rangos,
      alElegir: (cual) => [ordenes_todas, ordenes_hoy, ordenes_manana, ordenes_mes][cual]?.(),
    }),
    acciones: { actualizar: () => mostrar() },
    buscar: buscarOrdenes,
    alTocar: ({ datos }) => alTocar(datos.id),
  });

  /** Shows the orders of a range, in place of what was searched for. */
  async function mostrar(rango = elegido): Promise<void> {
    elegido = rango;
    listado.buscador.value = '';
    listado.abrirComo('pantalla', `Ordenes - ${rango}`);
    await listado.cargar(() => ordenesDe(rango));
  }

  const ordenes_todas = () => mostrar('Todas');
  const ordenes_hoy = () => mostrar('Hoy');
  const ordenes_manana = () => mostrar('Mañana');
  const ordenes_mes = () => mostrar('Mes');

  return {
    vista: listado.vista,

    iniciar(): void {
      verVista('ordenes_principal');
      ordenes_todas();
    },
  };
}
