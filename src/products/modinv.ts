import './modinv.css';
import { apertura } from '../shell/apertura.ts';
import { alerta, alertDismissed } from '../shell/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { espera } from '../shell/espera.ts';
import { porId } from '../shell/fragmento.ts';
import { Listado, ordenarPorNombre } from '../shell/listado.ts';
import { boleanos } from '../shell/listas.ts';
import { parametro } from '../shell/pagina.ts';
import { Sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { camara_almacen, resetear } from './detalle.fotos.ts';
import { calcu, facilidad } from './detalle.reglas.ts';
import { atras_detalle, detalles, save_imagen, tabs } from './detalle.ts';
import { escucharLectores, hayLectorCamara, leerConCamara, prepararLectura } from './lectores.ts';
import { type FilaProducto, vars } from './modinv.vars.ts';
import { aspectos } from './modinv.vistas.ts';
import {
  buscarProductos,
  type Filtro,
  listarProductos,
  type Producto,
  ponerPrecios,
  tiposVendibles,
} from './productos.datos.ts';

const sinCondicion = new Sentencia('');
const activos = new Sentencia('AND ESTATUS_PRODUCTO=false and INACTIVE=false');

/** Which products the running mode offers. */
const filtro: Filtro = { prod_bloq: '', modulo: '', estatus_prod: sinCondicion, tip_Prod: sinCondicion };

let listado: Listado<Producto> | undefined;
const consulta = apertura();
const modo = apertura();

const buscarLeido = () => fn.buscar('scan');
const esEtiquetas = () => edicionActual().edicion === 'labels';
const ordenar = (filas: Producto[]) => ordenarPorNombre(filas, ({ c2 }) => c2);

function crearListado(): Listado<Producto> {
  const nuevo = new Listado<Producto>({
    ids: {
      vista: 'modinv_busqueda',
      buscador: 'modinv_b_var',
      cuenta: 'modinv_b_num',
      lista: 'modinv_b_items',
      indices: 'modinv_indices',
    },
    titulo: 'Inventario',
    marcador: 'Nombre o código...',
    acciones: {
      buscar: () => fn.buscar(),
      listar: fn.listado,
      volver: aux.atras,
      ...(hayLectorCamara && { escanear: aux.barras }),
    },
    aspectos,
    claveAspecto: 'modinv_render',
    aspectoIndice: 2,
    franja:
      'Con la opción T, los productos que se muestran son los primeros 250 es para la reducción de consumo de datos.',
    miniaturas: { categoria: 'I', tam: 100, codigo: ({ c1 }) => c1 },
    alTocar: (fila) => vars.callback?.(fila),
    alDibujar: () => vars.post_render?.(),
  });
  document.body.append(nuevo.vista);
  vars.recargar = fn.listado;
  return nuevo;
}

/** `bloq` is given by callers that sell; they see only what may be sold. */
async function elegirModo(bloq?: string): Promise<void> {
  const vigente = modo.abrir();
  if (bloq === undefined) {
    Object.assign(filtro, {
      prod_bloq: ' &fil_vtas=0',
      modulo: '',
      estatus_prod: sinCondicion,
      tip_Prod: sinCondicion,
    });
    return;
  }
  Object.assign(filtro, { prod_bloq: `${bloq} &fil_vtas=1`, modulo: 'pedidos', estatus_prod: activos });
  const tip_Prod = await tiposVendibles();
  if (tip_Prod && vigente()) filtro.tip_Prod = tip_Prod;
}

const fn = {
  /**
   * Opens the search over the page. An empty `modo` makes it a screen of its own, any other a picker with a way
   * back to the view `div`. `alAbrir` runs when it is open, `callback` when a product is tapped. `bloq`
   * ("&vNoBloq=1") limits it to products that may be sold.
   */
  busqueda(
    modo: string,
    div?: string,
    alAbrir?: () => void,
    callback?: (fila: FilaProducto) => void,
    bloq?: string,
    _no?: string,
    modulo = '',
  ): void {
    if (!listado) {
      listado = crearListado();
      escucharLectores(buscarLeido);
      prepararLectura();
    }
    if (esEtiquetas()) filtro.modulo = modulo;
    else elegirModo(bloq);
    const buscado = esEtiquetas() ? null : parametro('query');
    listado.vista.hidden = false;
    if (modo) {
      listado.abrirComo('selector', 'Selecciona un producto');
      listado.buscador.value = '';
    } else listado.abrirComo('pantalla', 'Inventario');
    if (div) {
      vars.div_ant = div;
      porId(div)?.setAttribute('hidden', '');
    }
    if (!sesion.tiene('modinv_render')) sesion.escribir('modinv_render', '3');
    alAbrir?.();
    if (callback) vars.callback = callback;
    if (buscado !== null) {
      listado.buscador.value = buscado;
      fn.buscar();
    }
  },

  /** Searches the text of the search box. A scanned code that finds one product opens it. */
  async buscar(modo?: string): Promise<void> {
    const texto = listado?.textoBuscado();
    if (!listado || texto === undefined) return;
    listado.mensaje('');
    const vigente = consulta.abrir();
    espera(true);
    const filas = await buscarProductos(texto, filtro);
    const conPrecios = filas && (await ponerPrecios(filas));
    if (!vigente()) return;
    espera(false);
    if (!conPrecios) return;
    listado.filas = ordenar(filas);
    if (vars.callback_pre_render) return vars.callback_pre_render(listado.filas);
    fn.render();
    if (modo !== 'scan' || filas.length !== 1) return;
    prepararLectura();
    detalles(filas[0]?.c1 ?? '', 'modinv_busqueda');
  },

  /** Lists all products of the running mode. */
  async listado(): Promise<void> {
    if (!listado) return;
    listado.buscador.value = '';
    const vigente = consulta.abrir();
    espera(true);
    const { filas, fallo = '' } = await listarProductos(filtro);
    if (!vigente()) return;
    if (!filas) {
      espera(false);
      alerta(fallo.replace('Network.', 'Network. Intente nuevamente')).then(alertDismissed);
      return;
    }
    if (esEtiquetas()) listado.filas = filas;
    else if (vars.callback_pre_render) return vars.callback_pre_render(ordenar(filas));
    else if (await ponerPrecios(filas)) listado.filas = ordenar(filas);
    if (!vigente()) return;
    fn.render();
    espera(false);
  },

  /** Draws the products that the list holds in `datos`, or new ones, in the chosen look. */
  render(filas = listado?.filas ?? []): void {
    if (!listado) return;
    vars.callback ??= ({ datos }) => detalles(datos.c1, 'modinv_busqueda');
    const moneda = sesion.leer('nombre_moneda1');
    for (const fila of filas) fila.moneda ??= moneda;
    listado.filas = filas;
    listado.dibujar();
    if (!filas.length) prepararLectura();
  },

  detalles,
};

const aux = {
  /** Changes the look of the list: 1 table, 2 letters, 3 pictures. */
  radio(aspecto: number | string): void {
    listado?.cambiarAspecto(Number(aspecto));
  },

  /** Closes the search and shows the caller's view again. */
  atras(): void {
    if (vars.div_ant) porId(vars.div_ant)?.removeAttribute('hidden');
    if (listado) listado.vista.hidden = true;
  },

  /** Reads a code with the camera and searches it. */
  barras: (): Promise<void> => leerConCamara(buscarLeido),

  tabs,
  atras_detalle,
  camara_almacen,
  save_imagen,
  resetear,
  boleanos,
  facilidad,
  calcu,
};

/** The products: one module that twenty screens search, pick and look up in. A page holds one of it. */
export const modinv = { vars, fn, aux };
