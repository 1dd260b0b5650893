import './login.css';
import { alEvento, dispositivoListo, enDispositivo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { borrarBase } from '../platform/sqlite.ts';
import { terminarCierre } from '../shell/cierre.ts';
import { crearTablas, db_server } from '../shell/configuracion.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { type Edicion, edicionActual, ediciones, versionInstalada } from '../shell/ediciones.ts';
import { elemento } from '../shell/fragmento.ts';
import { cuidarFoco } from '../shell/pila.ts';
import { actualizar_servidores, leerServidores } from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';
import { vigilarAlmacen, vigilarConexion } from '../shell/vigilancia.ts';
import { estado } from './estado.ts';
import { vistaMarca } from './index.vistas.ts';
import { inicio, noCompatible, render_servidores, servidorRapido } from './servidores.ts';

document.body.addEventListener('focusin', ({ target }) => {
  // A form that is typed into moves up and stays there: moving back would take a button from under the finger.
  if (target instanceof HTMLElement && target.matches('input:read-write'))
    target.closest('.panel')?.classList.add('escribiendo');
});
vigilarAlmacen();
dispositivoListo.then(arrancar);

function arrancar(): void {
  terminarCierre();
  const { dispositivo, ventana, lector } = puente ?? {};
  if (dispositivo) {
    sesion.escribir('uuid', dispositivo.uuid);
    sesion.escribir('fabricante', dispositivo.fabricante);
  }
  ventana?.orientacion('vertical');
  ventana?.colorBarra('#094976');
  ventana?.teclado('encima');
  // Going back or to the menu leads nowhere from here.
  alEvento('atras', (pulsacion) => pulsacion.preventDefault());
  crearTablas().catch((error) => console.warn('configuración:', error));
  const edicion = fijarEdicion();
  if (edicion.edicion !== 'labels') lector?.cerrar();
  const servidores = leerLista();
  const [unico, otro] = servidores;
  if (unico && !otro) sesion.escribir('server_fast', unico.serial);
  vigilarConexion(servidorRapido()?.ip_kiv);
  document.body.append(elemento(vistaMarca(edicion)));
  inicio.abrir({ ayuda: !unico && !noCompatible() });
  if (noCompatible()) alerta('El aplicativo Kiosco no es compatible para teléfonos', 'Aceptar');
  else render_servidores();
  cuidarFoco();
  if (!edicion.sinAvisosPush) registrarAvisos();
  detectarVersion(edicion);
  // This tablet's stand in the shops covers the lower edge.
  document.body.classList.toggle(
    'con-soporte',
    edicion.edicion === 'kiosk' && dispositivo?.modelo === 'SM-T510',
  );
  ventana?.ocultarPresentacion();
  performance.mark('usable');
}

function fijarEdicion(): Edicion {
  const propia = ediciones.find(({ paquete }) => paquete === puente?.aplicacion.paquete);
  if (propia || !enDispositivo) {
    const { clave, corto } = propia ?? edicionActual();
    sesion.escribir('app', clave);
    sesion.escribir('app_Slice', corto);
  }
  return edicionActual();
}

function leerLista() {
  const guardados = leerServidores();
  if (!guardados) alerta('Servidores corruptos, por favor ingrese nuevamente sus datos.', 'Aceptar');
  // Written in today's form: what earlier versions kept in it, tokens among them, leaves the device.
  else if (guardados.length) actualizar_servidores(guardados);
  return guardados ?? [];
}

function registrarAvisos(): void {
  puente?.avisos?.registrar({
    token(token) {
      sesion.escribir('token', token);
      actualizar_servidores((leerServidores() ?? []).map((servidor) => ({ ...servidor, token })));
    },
    error: () => sesion.escribir('token', 'SIN TOKEN'),
    mensaje() {},
  });
}

/** A new version starts without the caches of the old one, and shows what the app can do. */
async function detectarVersion(edicion: Edicion): Promise<void> {
  if (sesion.leer('version_app') === versionInstalada) return;
  sesion.escribir('version_app', versionInstalada);
  estado.install_new = true;
  estado.sincronizar = true;
  // Asked for at once: the databases keep the order, so the next login's look-up finds the rows gone.
  Promise.all([db_server.ejecutar('DELETE FROM Configuracion'), borrarBase('miniaturas.db')]).catch((error) =>
    console.warn('cachés:', error),
  );
  if (!edicion.tutorial) return;
  const { Guia_didactica } = await import('./tutorial.ts');
  Guia_didactica(...edicion.tutorial, event_publi);
}

/** The tutorial is over: the login starts as it would have without it. */
function event_publi(): void {
  leerLista();
  render_servidores();
}
