import './login.css';
import { alEvento, dispositivoListo, enDispositivo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { borrarBase } from '../platform/sqlite.ts';
import { crearTablas, db_server } from '../shell/configuracion.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { type Edicion, edicionActual, ediciones, versionInstalada } from '../shell/ediciones.ts';
import { fragmento, porId } from '../shell/fragmento.ts';
import { logo } from '../shell/marca.ts';
import { leerServidores } from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';
import { vigilarAlmacen, vigilarConexion } from '../shell/vigilancia.ts';
import { atras_usuarios, cambiarEmpresa, login_empresa } from './empresa.ts';
import { estado, verVista } from './estado.ts';
import { aviso, vistaLogin } from './index.vistas.ts';
import * as servidores from './servidores.ts';
import { login_user, ver_servidores } from './usuario.ts';

document.body.append(
  fragmento(
    vistaLogin({
      ...servidores,
      recueperar_conex: servidores.render_servidores,
      admin_servidor,
      left_servidores,
      login_user,
      ver_servidores,
      cambiarEmpresa,
      login_empresa,
      atras_usuarios,
    }),
  ),
);
document.querySelector('.login')?.addEventListener('focusin', ({ target, currentTarget }) => {
  // A form that is typed into moves up and stays there: moving back would take a button from under the finger.
  if (target instanceof HTMLInputElement && target.type !== 'checkbox')
    (currentTarget as Element).classList.add('escribiendo');
});
vigilarConexion();
vigilarAlmacen();
dispositivoListo.then(arrancar);

/** The kiosk editions are made for tablets. */
const noCompatible = () => edicionActual().edicion === 'kiosk' && puente?.dispositivo.tableta === false;

function arrancar(): void {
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
  verVista('v_inicio');
  leerLista();
  if (noCompatible()) cerrarPaso();
  else {
    const [unico, otro] = estado.servidores;
    if (unico && !otro) sesion.escribir('server_fast', unico.serial);
    servidores.render_servidores();
  }
  if (!edicion.sinAvisosPush) registrarAvisos();
  detectarVersion(edicion);
  if (edicion.edicion === 'kiosk' && dispositivo?.modelo === 'SM-T510') dejarMargenes();
  ventana?.ocultarPresentacion();
  if (!estado.servidores.length) pedirServidor(edicion);
  performance.mark('usable');
}

function fijarEdicion(): Edicion {
  const propia = ediciones.find(({ paquete }) => paquete === puente?.aplicacion.paquete);
  if (propia || !enDispositivo) {
    const { clave, corto } = propia ?? edicionActual();
    sesion.escribir('app', clave);
    sesion.escribir('app_Slice', corto);
  }
  const edicion = edicionActual();
  (porId('name_app') as HTMLElement).textContent = edicion.nombre;
  porId('modmenu_logo')?.replaceChildren(fragmento(logo(edicion.segundaMarca === true)));
  return edicion;
}

function leerLista(): void {
  const guardados = leerServidores();
  if (!guardados) alerta('Servidores corruptos porfavor ingrese nuevamente sus datos.', 'Aceptar');
  estado.servidores = guardados ?? [];
  estado.primer_server = !estado.servidores.length;
  // The records may hold the push token of an older installation.
  const token = sesion.leer('token');
  if (token) for (const servidor of estado.servidores) servidor.token = token;
}

function cerrarPaso(): void {
  alerta('EL aplicativo Kiosco no es compatible para teléfonos', 'Aceptar');
  for (const id of ['admin_servidores', 'b_anadir_servidor']) porId(id)?.style.setProperty('opacity', '0.2');
}

/** This tablet's stand in the shops covers the lower edge. */
function dejarMargenes(): void {
  for (const [id, margen] of [
    ['buttons_serv', 40],
    ['buttos_empresa', 50],
    ['splash_server', 50],
  ] as const)
    porId(id)?.style.setProperty('margin-bottom', `${margen}px`);
}

function pedirServidor({ edicion, clave }: Edicion): void {
  (porId('b_server') as HTMLElement).hidden = true;
  const texto = noCompatible()
    ? `EL aplicativo ${clave.toUpperCase()} no es compatible para teléfonos `
    : 'Crea un nuevo Servidor para usar el aplicativo';
  porId('status_server')?.replaceChildren(fragmento(aviso(texto)));
  if (!noCompatible())
    (porId(edicion === 'warehouses' ? 'install_one_almacen' : 'install_one') as HTMLElement).hidden = false;
}

function registrarAvisos(): void {
  const guardar = (token: string) => {
    sesion.escribir('token', token);
    for (const servidor of estado.servidores) servidor.token = token;
  };
  puente?.avisos?.registrar({
    token: guardar,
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
  servidores.render_servidores();
  verVista('v_inicio');
}

async function admin_servidor(): Promise<void> {
  if (porId('admin_servidores')?.style.opacity === '0.2') return;
  verVista('v_servidores');
  const { prepararRanura } = await import('./ranura.ts');
  prepararRanura();
}

function left_servidores(): void {
  verVista('v_inicio');
  servidores.render_servidores();
}
