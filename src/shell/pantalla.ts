import type { TemplateResult } from 'lit-html';
import { paginas } from '../pages.ts';
import { conservarCampos } from '../platform/dejada.ts';
import { alEvento, dispositivoListo } from '../platform/dispositivo.ts';
import { type Aviso, type DatosAviso, puente } from '../platform/puente.ts';
import { avisarSinTerminar, duenoCon } from './borrador.ts';
import { terminarCierre } from './cierre.ts';
import { alerta } from './dialogs/dialogos.ts';
import { edicionActual } from './ediciones.ts';
import { esperaVisible } from './espera.ts';
import { fragmento } from './fragmento.ts';
import { avisarSinAcceso, link, permitida } from './menu/accesos.ts';
import { modmenu } from './menu/modmenu.ts';
import { cambiarA, direccionActual, modoPagina, paginaActual, parametro } from './pagina.ts';
import { cuidarFoco } from './pila.ts';
import { modulos_reg_navegacion, monit_navegacion } from './registros.ts';
import { haySesion, sesion } from './sesion.ts';
import { vigilarAlmacen, vigilarConexion } from './vigilancia.ts';
import { atenderVolver } from './vistas.ts';

/**
 * Starts a screen: puts its markup on the page, gets the page's side menu and device ready, and lets the
 * screen do its own first steps. Every page after the login begins here. The section of the menu is the page's
 * own, unless its mode makes it another; 0 is no menu at all.
 */
export function pantalla(
  vista: TemplateResult,
  alCargar: () => void,
  seccion = paginas[paginaActual]?.seccion ?? 0,
): void {
  // Pages that aren't in the table belong to the tests, which open them without a login.
  if (paginaActual in paginas) {
    if (!haySesion()) return cambiarA('index');
    vigilarSesion();
  }
  if (!permitida(direccionActual)) {
    cerrarPagina(avisarSinAcceso());
    return;
  }
  const { ranura, uso } = paginas[paginaActual] ?? {};
  if (ranura && !sesion.leer(`sesion_yek${ranura}`)) {
    cerrarPagina(avisarSinServidor(ranura));
    return;
  }
  document.body.append(fragmento(vista));
  conservarCampos();
  vigilarConexion();
  vigilarAlmacen();
  document.addEventListener('DOMContentLoaded', () => {
    if (seccion) modmenu.fn.iniciar(seccion);
    if (uso !== undefined) monit_navegacion('');
    if (uso) modulos_reg_navegacion(uso);
    alCargar();
    cuidarFoco();
    if (!soloMira()) avisarSinTerminar();
    performance.mark('usable');
  });
  dispositivoListo.then(prepararDispositivo);
}

/** There nothing is packed and no photo taken, so nothing could be gone on with. */
const soloMira = (): boolean =>
  modoPagina === '_Search_Cajas' ||
  (paginaActual === 'inventario' &&
    parametro('tipo') !== 'ALMACEN' &&
    edicionActual().edicion !== 'warehouses');

/** Neither a logout that was cut short nor the browser's memory of a page brings a session back. */
function vigilarSesion(): void {
  terminarCierre().then((vuelta) => vuelta && cambiarA('index'));
  // One login can go on in another company, with other rights.
  const suya = () =>
    (['sesion_kiv', 'id_emp_kiv', 'id_suc_kiv', 'lista_accesos'] as const).map(sesion.leer).join('/');
  const alAbrir = suya();
  window.addEventListener('pageshow', ({ persisted }) => {
    if (!persisted || suya() === alAbrir) return;
    // Until the new page comes, this one would show another user's work, and take taps.
    document.documentElement.hidden = true;
    location.reload();
  });
  // Another window moved the session, whose rights come last. What is open here would go to the wrong company, or under
  // another name.
  const deQuien = () => duenoCon(['id_emp_kiv', 'id_suc_kiv']);
  const dueno = deQuien();
  window.addEventListener('storage', ({ key }) => {
    if (key === 'lista_accesos' && haySesion() && deQuien() !== dueno) location.reload();
  });
}

/** A page that the user may not open stays closed however he came to it. He reads why, and is led home. */
async function cerrarPagina(aviso: Promise<void>): Promise<void> {
  await aviso;
  cambiarA('inicio');
}

/** Asked without a session, that server would answer as if the user's own had ended, and he would have to log in again. */
const avisarSinServidor = (ranura: number): Promise<void> =>
  alerta(
    `No hay conexión con el servidor YEK${ranura}. Cierra la sesión y vuelve a entrar. Si sigue igual, revisa las credenciales de YEK en tu perfil de usuario de KIV3.`,
  );

function prepararDispositivo(): void {
  const { ventana, lector, avisos } = puente ?? {};
  const edicion = edicionActual();
  ventana?.colorBarra('#2474C7');
  if (edicion.edicion !== 'labels') lector?.cerrar();
  if (avisos) {
    avisos.pedirPermiso();
    avisos.registrar({ token() {}, error: (motivo) => console.warn('push:', motivo), mensaje: recibirAviso });
  }
  atenderVolver();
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

let atender = (_datos: DatosAviso): void => {};

/** Names what a page does with the data of each push message, beside the check for unread ones. */
export function alAvisar(operacion: (datos: DatosAviso) => void): void {
  atender = operacion;
}

function recibirAviso({ esAviso, tocado, datos = {} }: Aviso): void {
  modmenu.fn.mensajes();
  atender(datos);
  if (!esAviso || !tocado) return;
  puente?.avisos?.insignia(0);
  setTimeout(() => link('mensajes', 'ChatCorp'), 2000);
}
