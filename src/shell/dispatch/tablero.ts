import { enListado, Listado } from '../list/listado.ts';
import { conmutador } from '../list/listado.vistas.ts';
import type { Pedido } from './pedidos.datos.ts';
import { filaPedido } from './pedidos.vistas.ts';

interface OpcionesTablero<F extends Pedido> {
  titulo: string;
  /** How it opens: with the orders whose picking sheet is printed, or with all. */
  soloImpresos: boolean;
  leer(soloImpresos: boolean): Promise<F[] | undefined>;
  buscar(texto: string, soloImpresos: boolean): Promise<F[] | undefined>;
  alTocar(pedido: F): void;
}

/** The board of the branch's open orders. */
export function crearTablero<F extends Pedido>(opciones: OpcionesTablero<F>): Listado<F> {
  let { soloImpresos } = opciones;

  const tablero = new Listado<F>({
    ids: {
      vista: 'modprepbusq',
      buscador: 'modconteo_bus',
      cuenta: 'modconteo_num',
      lista: 'modprep_pedidos',
      indices: 'modprep_indices',
    },
    titulo: opciones.titulo,
    marcador: 'Buscar pedido...',
    aspectos: [enListado(filaPedido)],
    filtro: conmutador({
      id: 'modprepped_radio',
      nombre: 'Pedidos',
      opciones: ['Hoja impresa', 'Todos'],
      elegida: soloImpresos ? 0 : 1,
      alElegir: filtro_prep_pedidos,
    }),
    listar: () => opciones.leer(soloImpresos),
    acciones: { buscar, listar: listarTodos },
    alTocar: ({ datos }) => opciones.alTocar(datos),
  });

  // What was on the board isn't what is asked for now, even if nothing comes.
  function filtro_prep_pedidos(cual: number): void {
    soloImpresos = cual === 0;
    tablero.vaciar();
    tablero.listar();
  }

  function listarTodos(): void {
    const todos = tablero.vista.querySelector<HTMLInputElement>('label:last-child > [name=modprepped_radio]');
    if (todos?.checked) tablero.listar();
    else todos?.click();
  }

  async function buscar(): Promise<void> {
    const texto = tablero.textoBuscado();
    if (texto === undefined) return;
    tablero.vaciar();
    await tablero.cargar(() => opciones.buscar(texto, soloImpresos));
  }

  return tablero;
}
