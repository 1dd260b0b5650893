import { alerta } from '../shell/dialogs/dialogos.ts';
import { esEtiquetas } from '../shell/ediciones.ts';
import { alLeerEn, hayLector, hayLectorCamara, leerConCamara, prepararLectura } from '../shell/lector.ts';
import { modoPagina, parametro } from '../shell/pagina.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { modulos_reg_navegacion } from '../shell/registros.ts';
import { sesion } from '../shell/sesion.ts';
import { hayNuevas } from './detalle.fotos.ts';
import { atras_detalle, detalle, detalles } from './detalle.ts';
import {
  acsesos_kiv,
  buscar_visual,
  iniciarDigital,
  listado_digital,
  render_visual,
  vestirDigital,
} from './digital.ts';
import { buscar, buscarCodigo, crearLista, elegirModo, lista, listado, render, vaciar } from './lista.ts';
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
    buscar: () => (esDigital ? buscar_visual() : buscar()),
    listar: esDigital ? listado_digital : listado,
    volver: aux.atras,
    ...(hayLectorCamara && { escanear: leerBarras }),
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

interface Busqueda {
  /** The view that it picks a product for, and leads back to. Without one it is a screen of its own. */
  para?: string;
  /** That of the screen. */
  titulo?: string;
  /** What a tap on a product does. */
  alTocar?(fila: FilaProducto): void;
  /** Only products that may be sold. */
  vendibles?: boolean;
  /** Searched at once. */
  texto?: string;
}

const fn = {
  /** Opens the search over the page. */
  busqueda({ para, titulo = 'Inventario', alTocar, vendibles = false, texto }: Busqueda = {}): void {
    const primera = !lista;
    const alCrear = lista ? undefined : crear();
    if (!lista) return;
    if (!esEtiquetas()) elegirModo(vendibles);
    if (para) {
      lista.abrirComo('selector', 'Selecciona un producto');
      lista.buscador.value = '';
    } else lista.abrirComo('pantalla', titulo);
    verVista('modinv_busqueda');
    // Who reads codes would only see less of the list behind a keyboard.
    if (para && !hayLector) lista.buscador.focus();
    if (!sesion.tiene('modinv_render')) sesion.escribir('modinv_render', '3');
    if (alTocar) vars.callback = alTocar;
    alCrear?.();
    if (primera || para) prepararLectura('modinv_b_var');
    const buscado = texto?.trim() || (esEtiquetas() ? null : parametro('query'));
    if (buscado === null) return;
    lista.buscador.value = buscado;
    buscar();
  },

  render,
  detalles,
  render_visual,
};

const aux = {
  /** Starts afresh, for callers whose document has changed: what was found was priced for it as it was. */
  vaciar,

  /** Closes the search and shows the caller's view again. */
  atras(): void {
    cerrarVista('modinv_busqueda');
  },

  atras_detalle,
};

/** Reads a code with the camera and searches it. */
async function leerBarras(): Promise<void> {
  const codigo = await leerConCamara();
  if (codigo) buscarCodigo(codigo);
}

/** The products: one module that twenty screens search, pick and look up in. A page holds one of it. */
export const modinv = { vars, fn, aux };
