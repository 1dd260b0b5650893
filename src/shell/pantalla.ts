import type { TemplateResult } from 'lit-html';
import { alEvento, dispositivoListo, esIOS } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { link } from './accesos.ts';
import { edicionActual } from './ediciones.ts';
import { esperaVisible } from './espera.ts';
import { fragmento } from './fragmento.ts';
import { modmenu } from './modmenu.ts';
import { busqueda } from './pagina.ts';
import { vigilarAlmacen, vigilarConexion } from './vigilancia.ts';
import { init } from './widgets.ts';

/**
 * Starts a screen: puts its markup on the page, gets the page's fields and the device ready, and then lets the
 * screen do its own first steps. Every page after the login begins here.
 */
export function pantalla(vista: TemplateResult, alCargar: () => void): void {
  document.body.append(fragmento(vista));
  vigilarConexion();
  vigilarAlmacen();
  document.addEventListener('DOMContentLoaded', () => {
    prepararCampos();
    alCargar();
  });
  dispositivoListo.then(prepararDispositivo);
}

function prepararCampos(): void {
  if (busqueda === '_Opciones') return;
  if (busqueda === '_Conteo') return init.texarea(2);
  init.texarea();
  init.checkbox();
}

function prepararDispositivo(): void {
  const { ventana, lector, avisos } = puente ?? {};
  const edicion = edicionActual();
  ventana?.colorBarra('#2474C7');
  if (edicion.edicion !== 'labels') lector?.cerrar();
  if (avisos) {
    if (esIOS) avisos.pedirPermiso();
    avisos.registrar({ token() {}, error: (motivo) => console.warn('push:', motivo), mensaje: recibirAviso });
  }
  alEvento('menu', () => {
    if (!esperaVisible()) modmenu.fn.menu();
  });
  alEvento('reanudar', () => {
    if (edicion.edicion !== 'kiosk') modmenu.fn.mensajes();
  });
  ventana?.teclado('encoge');
  ventana?.ocultarPresentacion();
  ventana?.orientacion('libre');
}

function recibirAviso({ esAviso, tocado }: { esAviso: boolean; tocado: boolean }): void {
  modmenu.fn.mensajes();
  if (!esAviso || !tocado) return;
  puente?.avisos?.insignia(0);
  setTimeout(() => link('mensajes', 'ChatCorp'), 2000);
}
