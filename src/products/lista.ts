import './lista.css';
import { apertura } from '../shell/apertura.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { espera } from '../shell/espera.ts';
import { escribeCodigos, prepararLectura } from '../shell/lector.ts';
import { enIndice, enListado, enMiniaturas, Listado, ordenarPorNombre } from '../shell/list/listado.ts';
import type { AccionesListado } from '../shell/list/listado.vistas.ts';
import { Sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { detalles } from './detalle.ts';
import { filaIndice, filaListado, filaMiniatura } from './lista.vistas.ts';
import { type GanchoFilas, vars } from './modinv.vars.ts';
import {
  buscarProductos,
  completar,
  type Filtro,
  listarProductos,
  type Producto,
  type ProductoLeido,
  ponerPrecios,
  tiposVendibles,
} from './productos.datos.ts';

const sinCondicion = new Sentencia('');
const activos = new Sentencia('AND ESTATUS_PRODUCTO=false and INACTIVE=false');

/** Which products the running mode offers. */
export const filtro: Filtro = {
  prod_bloq: '',
  modulo: '',
  estatus_prod: sinCondicion,
  tip_Prod: sinCondicion,
};

/** The page's list; missing until the search is opened for the first time. */
export let lista: Listado<Producto> | undefined;

/** The newest search or listing. An answer to an older one is dropped. */
export const consulta = apertura();

export const esEtiquetas = (): boolean => edicionActual().edicion === 'labels';

export const ordenar = (filas: ProductoLeido[]): Producto[] =>
  ordenarPorNombre(filas.map(completar), ({ c2 }) => c2);

export function crearLista(acciones: AccionesListado): Listado<Producto> {
  lista = new Listado<Producto>({
    ids: {
      vista: 'modinv_busqueda',
      buscador: 'modinv_b_var',
      cuenta: 'modinv_b_num',
      lista: 'modinv_b_items',
      indices: 'modinv_indices',
    },
    titulo: 'Inventario',
    marcador: 'Nombre o código...',
    acciones,
    aspectos: [enListado(filaListado), enIndice(filaIndice), enMiniaturas(filaMiniatura)],
    nombre: ({ c2 }) => c2,
    claveAspecto: 'modinv_render',
    franja:
      'Con la opción T, los productos que se muestran son los primeros 250 es para la reducción de consumo de datos.',
    alTocar: (fila) => vars.callback?.(fila),
    alDibujar: () => vars.post_render?.(),
  });
  document.body.append(lista.vista);
  vars.recargar = listado;
  return lista;
}

const modo = apertura();

/** `bloq` is given by callers that sell; they see only what may be sold. */
export async function elegirModo(bloq?: string): Promise<void> {
  const vigente = modo.abrir();
  if (bloq === undefined) {
    const todos = { estatus_prod: sinCondicion, tip_Prod: sinCondicion };
    Object.assign(filtro, { prod_bloq: ' &fil_vtas=0', modulo: '', ...todos });
    return;
  }
  Object.assign(filtro, { prod_bloq: `${bloq} &fil_vtas=1`, modulo: 'pedidos', estatus_prod: activos });
  const tip_Prod = await tiposVendibles();
  if (tip_Prod && vigente()) filtro.tip_Prod = tip_Prod;
}

/**
 * Finds the products for the text of the search box, and gets them ready. The wait veil is up when there are some to
 * go on with; nothing comes back when the user knows why or has begun another search.
 */
export async function encontrar(preparar?: typeof ponerPrecios): Promise<ProductoLeido[] | undefined> {
  const texto = lista?.textoBuscado();
  if (texto === undefined) return undefined;
  // A phone's keyboard would cover the products found.
  if (!escribeCodigos()) lista?.buscador.blur();
  lista?.mensaje('');
  const vigente = consulta.abrir();
  espera(true);
  const filas = await buscarProductos(texto, filtro);
  const listas = filas && (!preparar || (await preparar(filas)));
  if (!vigente()) return undefined;
  if (listas) return filas;
  espera(false);
  return undefined;
}

/** Searches the text of the search box. A scanned code that finds one product opens it. */
export async function buscar(modo?: string): Promise<void> {
  const filas = await encontrar(ponerPrecios);
  if (!filas || !lista) return;
  espera(false);
  lista.filas = ordenar(filas);
  if (vars.callback_pre_render) return vars.callback_pre_render(lista.filas, consulta.actual());
  render();
  if (modo === 'scan') abrirUnico(filas);
}

/** Searches a code that was read. */
export function buscarCodigo(codigo: string): void {
  if (!lista) return;
  lista.buscador.value = codigo;
  buscar('scan');
}

export function abrirUnico(filas: ProductoLeido[]): void {
  const [producto] = filas;
  if (!producto || filas.length > 1) return;
  prepararLectura('modinv_b_var');
  detalles(producto.c1, 'modinv_busqueda');
}

/** Lists all products of the running mode, and hands them to the hook or draws them with their prices. */
export async function listarTodos(gancho?: GanchoFilas, consejo = ''): Promise<void> {
  if (!lista) return;
  lista.buscador.value = '';
  const vigente = consulta.abrir();
  espera(true);
  const filas = await listarProductos(filtro, consejo);
  if (!vigente()) return;
  if (!filas) return espera(false);
  // Labels need no prices, and a hook sets its own.
  if (esEtiquetas()) render(filas.map(completar));
  else if (gancho) return gancho(ordenar(filas), vigente);
  else {
    const precios = ponerPrecios(filas);
    // Sorted while the prices are on their way, so that they find the list ready.
    const ordenadas = ordenar(filas);
    if ((await precios) && vigente()) render(ordenadas);
  }
  if (vigente()) espera(false);
}

export const listado = (): Promise<void> => listarTodos(vars.callback_pre_render, ' Intente nuevamente');

/** Draws the products that the list holds in `datos`, or new ones, in the chosen look. */
export function render(filas = lista?.filas ?? []): void {
  if (!lista) return;
  vars.callback ??= ({ datos }) => detalles(datos.c1, 'modinv_busqueda');
  const moneda = sesion.leer('nombre_moneda1');
  for (const fila of filas) fila.moneda ??= moneda;
  lista.filas = filas;
  lista.dibujar();
  if (!filas.length) prepararLectura('modinv_b_var');
}
