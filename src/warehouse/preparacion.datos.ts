import {
  columnasLinea,
  columnasPedido,
  leerLineasPedido,
  type Pedido,
  pendientes,
} from '../shell/dispatch/pedidos.datos.ts';
import { enOrden, filasDe, texto } from '../shell/filas.ts';
import { leerServicio, leerTabla, pedirListado, servicioKiv } from '../shell/peticiones.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import type { Linea } from './preparacion.reglas.ts';

const sucursal = () => sesion.leer('id_suc_kiv');

const desdeVersion = (version: number): boolean => Number(sesion.leer('KIV_comp')) >= version;

/** The branch's open orders, or only those whose picking sheet is printed. */
export function leerPedidos(soloImpresos: boolean): Promise<Pedido[] | undefined> {
  const antiguo = () => pedidosAntiguos(soloImpresos);
  if (!desdeVersion(21)) return antiguo();
  const valores = { vTipo: '', vOrigin: sucursal(), vPrepImp: soloImpresos ? 'True' : '' };
  return pedirListado(servicioKiv('movil_list_prepaPedidos', valores), antiguo, '', (respuesta) =>
    filasDe(respuesta, enOrden(columnasPedido)),
  );
}

const pedidosAntiguos = (soloImpresos: boolean) =>
  leerTabla(columnasPedido, sentencia`${pendientes(soloImpresos)} ORDER BY CONTRATO_ID`);

export const buscarPedidos = (buscado: string, soloImpresos: boolean): Promise<Pedido[] | undefined> =>
  leerServicio(
    'movil_list_prepaPedidos',
    { vBusq: buscado, vTipo: 'busqueda', vOrigin: sucursal(), vPrepImp: soloImpresos ? 'True' : '' },
    enOrden(columnasPedido),
  );

const lineaCompleta = {
  ...enOrden(columnasLinea),
  /** What a reader finds on it. */
  barras: texto('c5'),
  ubicacion: texto('c6'),
  /** What the warehouse says of its place. */
  nota: texto('c12'),
};

const numerar = (lineas: Omit<Linea, 'lugar'>[]): Linea[] => lineas.map((una, lugar) => ({ ...una, lugar }));

/** What an order has. Older servers tell neither where a product lies nor which code is on it. */
export async function leerLineas(numero: number): Promise<Linea[] | undefined> {
  const antiguo = () => lineasAntiguas(numero);
  if (!desdeVersion(20)) return antiguo();
  const valores = { vNUm: numero, vOrigin: sucursal() };
  return pedirListado(servicioKiv('movil_prepaPedidosINVT', valores), antiguo, '', (respuesta) => {
    const lineas = filasDe(respuesta, lineaCompleta);
    return lineas && numerar(lineas);
  });
}

async function lineasAntiguas(numero: number): Promise<Linea[] | undefined> {
  const lineas = await leerLineasPedido(numero);
  return lineas && numerar(lineas.map((una) => ({ ...una, barras: una.codigo, ubicacion: '', nota: '' })));
}

/** The products that a code may stand for. */
export const buscarProducto = (codigo: string) =>
  leerServicio('v17_busq_prod', { vBusq: codigo }, { nombre: texto('c2'), alterno: texto('c13') });
