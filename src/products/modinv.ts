import { alerta } from '../shell/dialogs/dialogos.ts';
import { esEtiquetas } from '../shell/ediciones.ts';
import { alLeerEn, hayLector, hayLectorCamara, leerConCamara, prepararLectura } from '../shell/lector.ts';
import { boleanos } from '../shell/listas.ts';
import { busqueda as modoPagina, parametro } from '../shell/pagina.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { modulos_reg_navegacion } from '../shell/registros.ts';
import { sesion } from '../shell/sesion.ts';
import { hayNuevas } from './detalle.fotos.ts';
import { calcu, facilidad } from './detalle.reglas.ts';
import { atras_detalle, detalle, detalles, fotos, tabs } from './detalle.ts';
import {
  acsesos_kiv,
  buscar_visual,
  iniciarDigital,
  listado_digital,
  render_visual,
  vestirDigital,
} from './digital.ts';
import {
  buscar,
  buscarCodigo,
  crearLista,
  elegirModo,
  filtro,
  lista,
  listado,
  render,
  vaciar,
} from './lista.ts';
import { type FilaProducto, vars } from './modinv.vars.ts';

const esDigital = modoPagina === '_DIGITAL';

/**
 * A scanned code opens its product, so the next one may come while that one shows. It would stay on show, as if it were
 * theirs, when that code finds none or several products. Over another view than the search the codes are the page's.
 */
function seguirLeyendo(codigo: string): void {
  const producto = detalle.actual()?.estado;
  if (producto?.desde !== 'modinv_busqueda') return leerEnPagina?.(codigo);
  if (hayNuevas(producto)) {
    alerta('Guarda las fotos nuevas antes de leer otro producto.');
    return;
  }
  atras_detalle();
  buscarCodigo(codigo);
}

let leerEnPagina: ReturnType<typeof alLeerEn>;

/** Puts the search on the page. Returns what follows once it is open. */
function crear(): (() => void) | undefined {
  crearLista({
    buscar: () => (esDigital ? buscar_visual('') : buscar()),
    listar: esDigital ? listado_digital : listado,
    volver: aux.atras,
    ...(hayLectorCamara && { escanear: aux.barras }),
  });
  alLeerEn('modinv_busqueda', buscarCodigo);
  leerEnPagina = alLeerEn('modinv_detalles', seguirLeyendo);
  if (esDigital) {
    modulos_reg_navegacion('ctlgo_digit');
    vestirDigital();
    return iniciarDigital;
  }
  if (modoPagina !== '_NORMAL') return undefined;
  modulos_reg_navegacion('cslt_catlg');
  return () => setTimeout(acsesos_kiv, 1000);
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
    const primera = !lista;
    const alCrear = lista ? undefined : crear();
    if (!lista) return;
    if (esEtiquetas()) filtro.modulo = modulo;
    else elegirModo(bloq);
    if (modo) {
      lista.abrirComo('selector', 'Selecciona un producto');
      lista.buscador.value = '';
    } else lista.abrirComo('pantalla', parametro('menu') === '15' ? 'Fotos de productos' : 'Inventario');
    if (div) vars.div_ant = div;
    verVista('modinv_busqueda');
    // Who reads codes would only see less of the list behind a keyboard.
    if (modo && !hayLector) lista.buscador.focus();
    if (!sesion.tiene('modinv_render')) sesion.escribir('modinv_render', '3');
    alAbrir?.();
    if (callback) vars.callback = callback;
    alCrear?.();
    if (primera || modo) prepararLectura('modinv_b_var');
    const buscado = esEtiquetas() ? null : parametro('query');
    if (buscado === null) return;
    lista.buscador.value = buscado;
    buscar();
  },

  buscar,
  listado,
  render,
  detalles,
  acsesos_kiv,
  buscar_visual,
  listado_digital,
  render_visual,
};

const aux = {
  /** Changes the look of the list: 1 table, 2 letters, 3 pictures. */
  radio(aspecto: number | string): void {
    lista?.cambiarAspecto(Number(aspecto));
  },

  /** Starts afresh, for callers whose document has changed: what was found was priced for it as it was. */
  vaciar,

  /** Closes the search and shows the caller's view again. */
  atras(): void {
    cerrarVista('modinv_busqueda');
  },

  /** Reads a code with the camera and searches it. */
  async barras(): Promise<void> {
    const codigo = await leerConCamara();
    if (codigo) buscarCodigo(codigo);
  },

  tabs,
  atras_detalle,
  ...fotos,
  boleanos,
  facilidad,
  calcu,
};

/** The products: one module that twenty screens search, pick and look up in. A page holds one of it. */
export const modinv = { vars, fn, aux };
