import { html, type TemplateResult } from 'lit-html';
import { alLeerCodigo } from '../platform/dispositivo.ts';
import { modinv } from '../products/modinv.ts';
import { alCaducar } from '../shell/caducidad.ts';
import { alerta, alertDismissed } from '../shell/dialogs/dialogos.ts';
import { porId } from '../shell/fragmento.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { verVista } from '../shell/pila.ts';
import * as adjuntos from './adjuntos.ts';
import { pedidos_areas_adic } from './areas_adicionales.ts';
import { vistaAreas } from './areas_adicionales.vistas.ts';
import { vars } from './estado.ts';
import { ponerValor, valor } from './formulario.campos.ts';
import { decimalesInventario } from './formulario.datos.ts';
import * as formulario from './formulario.ts';
import { vistaFormulario } from './formulario.vistas.ts';
import { guardados } from './guardados.datos.ts';
import { agregar_item, calcular } from './lineas.ts';
import { confirmar, guardar, rescatar, resumen } from './resumen.ts';

/** Searches the text of the form's own search box among the products that may be sold. */
function buscar_item(): void {
  // A product is priced for the customer, and the head can't change once there are lines.
  if (!pedido_nuevo.aux.tabs(1)) return;
  const texto = valor('var_items_busq').trim();
  ponerValor('var_items_busq', '');
  pedido_nuevo.fn.agregar_item();
  if (!texto) return;
  ponerValor('modinv_b_var', texto);
  modinv.fn.buscar();
}

/** A code that the handheld reads while the document's lines show is a product to add. */
function buscarLeido(codigo: string): void {
  if (document.querySelector('dialog[open], .teclado-fondo.abierto')) return;
  if (porId('v_pedido_nuevo')?.hidden || porId('pn_pestana1')?.hidden) return;
  ponerValor('var_items_busq', codigo);
  buscar_item();
}

/** Gets the form ready for its first document, and drops old ones from the device. */
async function init(): Promise<void> {
  decimalesInventario().then((modo) => {
    vars.decimales_cant = modo;
  });
  document.addEventListener('click', ({ target }) => {
    if (!(target as Element).closest('#pn_toggle')) porId('pn_droplist')?.classList.remove('show');
  });
  alCaducar(rescatar);
  alSalir(formulario.puedePerderse);
  alLeerCodigo((codigo) => setTimeout(() => buscarLeido(codigo)));
  if (await guardados.purgar().catch(reportError))
    alerta('Los Pedidos Pendientes seran eliminados en tres semanas!').then(alertDismissed);
}

/**
 * A new order or quotation. Any page can hold the form: it puts `vistasFormulario` beside a menu `v_menu`, and
 * replaces the operations of `aux` and the hooks of `vars` that it wants otherwise.
 */
export const pedido_nuevo = {
  vars,
  fn: {
    init,
    nuevo: formulario.nuevo,
    atras: formulario.atras,
    resetear: formulario.resetear,
    agregar_item,
    calcular,
    resumen,
    guardar,
    confirmar,
    imagen_nueva: adjuntos.imagen_nueva,
  },
  aux: Object.assign(formulario.aux, {
    icons: adjuntos.icons,
    codigo_barras: () => adjuntos.codigo_barras(buscar_item),
    buscar_item,
    atras_items: () => verVista('v_pedido_nuevo'),
    firma: adjuntos.firma,
    atras_firma: adjuntos.atras_firma,
    guardar_firma: adjuntos.guardar_firma,
    undo_firma: adjuntos.undo_firma,
  }),
};

/** The form and the views that it opens. */
export function vistasFormulario(): TemplateResult {
  const { fn, aux } = pedido_nuevo;
  return html`
    ${vistaFormulario({
      ...aux,
      ...fn,
      tabs: (pagina) => aux.tabs(pagina),
      cliente: () => aux.cliente(),
      fecha: (div) => aux.fecha(div),
      escribirDescuento: formulario.escribirDescuento,
      dejarDescuento: formulario.dejarDescuento,
    })}
    ${vistaAreas(pedidos_areas_adic)} ${adjuntos.vistaFirma()}
  `;
}
