import { alEvento } from '../platform/dispositivo.ts';
import { porId } from '../shell/fragmento.ts';
import { alLeerEn } from '../shell/lector.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { abrirAlmacen } from './almacen.ts';
import { cargarDecimales } from './encabezado.ts';
import { type Opciones, vars } from './estado.ts';
import * as formulario from './formulario.ts';

/** Gets the form and the device's store ready for the first document. */
async function init(opciones: Partial<Opciones> = {}): Promise<void> {
  vars.opciones = opciones;
  cargarDecimales();
  document.addEventListener('click', ({ target }) => {
    if (!(target as Element).closest('#pn_toggle')) porId('pn_droplist')?.classList.remove('show');
  });
  alEvento('reanudar', formulario.reanudar);
  alSalir(opciones.puedeSalir ?? formulario.puedePerderse);
  // Wherever it is read in the form, a code is a product to add.
  alLeerEn('v_pedido_nuevo', (codigo) => formulario.aux.buscar_item(codigo));
  await abrirAlmacen();
}

/**
 * A new order or quotation. Any page can hold the form over its menu, and tells `init` what it wants otherwise.
 */
export const pedido_nuevo = {
  vars,
  fn: {
    init,
    nuevo: formulario.nuevo,
    seguir: formulario.seguir,
    confirmar: formulario.confirmar,
  },
  aux: formulario.aux,
};
