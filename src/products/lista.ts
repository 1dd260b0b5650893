import './lista.css';
import { apertura, type Vigente } from '../shell/apertura.ts';
import { esEtiquetas } from '../shell/ediciones.ts';
import { conEsperaHasta } from '../shell/espera.ts';
import { escribeCodigos, prepararLectura } from '../shell/lector.ts';
import { enIndice, enListado, enMiniaturas, Listado, ordenarPorNombre } from '../shell/list/listado.ts';
import type { AccionesListado } from '../shell/list/listado.vistas.ts';
import { Sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { detalles } from './detalle.ts';
import { filaIndice, filaListado, filaMiniatura, sinPrecios } from './lista.vistas.ts';
import { type GanchoFilas, vars } from './modinv.vars.ts';
import type { Producto } from './producto.reglas.ts';
import { buscarProductos, type Filtro, leerPrecios, listarProductos } from './productos.datos.ts';
import { tiposVendibles } from './vendibles.datos.ts';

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

const ordenar = (filas: Producto[]): Producto[] => ordenarPorNombre(filas, ({ nombre }) => nombre);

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
    marcador: 'Buscar...',
    acciones,
    aspectos: [enListado(filaListado), enIndice(filaIndice), enMiniaturas(filaMiniatura)],
    nombre: ({ nombre }) => nombre,
    claveAspecto: 'modinv_render',
    recortada: true,
    sobreFilas: (filas) =>
      !esEtiquetas() && filas.every(({ precio }) => Number.isNaN(precio)) ? sinPrecios : undefined,
    alTocar: (fila) => vars.callback?.(fila),
    alDibujar: () => vars.post_render?.(),
  });
  document.body.append(lista.vista);
  vars.recargar = recargar;
  return lista;
}

const modo = apertura();

/** Offers all products, or those that may be sold. */
export async function elegirModo(vendibles: boolean): Promise<void> {
  const vigente = modo.abrir();
  if (!vendibles) {
    const todos = { estatus_prod: sinCondicion, tip_Prod: sinCondicion };
    Object.assign(filtro, { prod_bloq: ' &fil_vtas=0', modulo: '', ...todos });
    return;
  }
  Object.assign(filtro, { prod_bloq: '&vNoBloq=1 &fil_vtas=1', modulo: 'pedidos', estatus_prod: activos });
  const tip_Prod = await tiposVendibles();
  if (tip_Prod && vigente()) filtro.tip_Prod = tip_Prod;
}

let dibujos = 0;

/** Products were drawn, in the list or elsewhere. */
export const anotarDibujo = (): void => {
  dibujos++;
};

/**
 * Loads products and has them shown, unless something newer was asked for meanwhile. `alFallar` runs when none came or
 * when the page's hook drew none. The result is what is on show.
 */
export async function cargar(
  pedido: () => Promise<Producto[] | undefined>,
  mostrar: (filas: Producto[], vigente: Vigente) => void | Promise<void>,
  alFallar: () => void,
  conVelo = true,
): Promise<Producto[] | undefined> {
  const vigente = consulta.abrir();
  const trabajo = async () => {
    const filas = await pedido();
    if (!vigente()) return undefined;
    const antes = dibujos;
    if (filas) await mostrar(filas, vigente);
    if (!vigente()) return undefined;
    if (dibujos > antes) return filas;
    alFallar();
    return undefined;
  };
  return conVelo ? conEsperaHasta(consulta.relevo(), trabajo()) : trabajo();
}

/** What the search box asks for. A text that is too short ends what was asked before. */
export function textoBuscado(): string | undefined {
  const texto = lista?.textoBuscado();
  if (texto === undefined) consulta.cerrar();
  // A phone's keyboard would cover the products found.
  else if (!escribeCodigos()) lista?.buscador.blur();
  return texto;
}

const noCargado = 'No se pudo cargar';

/** Searches the text of the search box. A scanned code that finds one product opens it. */
export async function buscar(modo?: string): Promise<void> {
  const texto = textoBuscado();
  if (!lista || texto === undefined) return;
  lista.mensaje('');
  const gancho = vars.callback_pre_render;
  const filas = await cargar(
    async () => {
      const halladas = await buscarProductos(texto, filtro);
      if (halladas && !esEtiquetas()) await leerPrecios(halladas);
      return halladas;
    },
    (halladas, vigente) => {
      const ordenadas = ordenar(halladas);
      if (!gancho) return render(ordenadas);
      if (lista) lista.filas = ordenadas;
      return gancho(ordenadas, vigente);
    },
    () => {
      // They have no price that holds for the page's document.
      if (gancho && lista) lista.filas = undefined;
      lista?.mensaje(noCargado, () => buscar(modo));
    },
  );
  if (filas && !gancho && modo === 'scan') abrirUnico(filas);
}

/** Searches a code that was read. */
export function buscarCodigo(codigo: string): void {
  if (!lista) return;
  lista.buscador.value = codigo;
  buscar('scan');
}

function abrirUnico(filas: Producto[]): void {
  const [producto] = filas;
  if (!producto || filas.length > 1) return;
  prepararLectura('modinv_b_var');
  detalles(producto.codigo, 'modinv_busqueda', producto.corporativo);
}

/** Lists all products of the running mode, and hands them to the hook or draws them with their prices. */
export async function listarTodos(gancho?: GanchoFilas, consejo = '', conVelo = true): Promise<void> {
  if (!lista) return;
  lista.buscador.value = '';
  await cargar(
    () => listarProductos(filtro, consejo),
    async (filas, vigente) => {
      // Labels need no prices, and a hook sets its own.
      if (esEtiquetas()) return render(filas);
      if (gancho) return gancho(ordenar(filas), vigente);
      const precios = leerPrecios(filas);
      // Sorted while the prices are on their way, so that they find the list ready.
      const ordenadas = ordenar(filas);
      await precios;
      if (vigente()) render(ordenadas);
    },
    () => {
      if (!lista?.filas?.length) lista?.mensaje(noCargado, () => listarTodos(gancho, consejo));
    },
    conVelo,
  );
}

export const listado = (): Promise<void> => listarTodos(vars.callback_pre_render, ' Intente nuevamente');

/** Lists the products again behind another view, which the user goes on with. */
const recargar = (): Promise<void> => listarTodos(vars.callback_pre_render, '', false);

/** Draws the products that the list holds in `datos`, or new ones, in the chosen look. */
export function render(filas = lista?.filas ?? []): void {
  if (!lista) return;
  vars.callback ??= ({ datos }) => detalles(datos.codigo, 'modinv_busqueda', datos.corporativo);
  const moneda = sesion.leer('nombre_moneda1');
  for (const fila of filas) fila.moneda ??= moneda;
  lista.poner(filas);
  anotarDibujo();
  if (!filas.length) prepararLectura('modinv_b_var');
}

/** Starts afresh: nothing that was found or is still on its way can be taken any more. */
export function vaciar(): void {
  consulta.cerrar();
  lista?.vaciar();
}
