import './inicio.css';
import { html } from 'lit-html';
import { alEvento, dispositivoListo, esIOS } from '../../platform/dispositivo.ts';
import { silenciosDeAvisos } from '../configuracion.ts';
import { alertasModal } from '../dialogs/alertas.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { edicionActual, versionInstalada } from '../ediciones.ts';
import { link, permitida, ranurasDeSesion } from '../menu/accesos.ts';
import { listaInicio } from '../menu/menu.reglas.ts';
import { modmenu } from '../menu/modmenu.ts';
import { pantalla } from '../pantalla.ts';
import { sesion } from '../sesion.ts';
import { restaFechas, tiempo } from '../tiempo.ts';
import { type Abierta, crearVista } from '../vista.ts';
import { agenda, paneles, ticketsAbiertos } from './inicio.datos.ts';
import { desactualizados } from './inicio.reglas.ts';
import { type Inicio, vistaInicio } from './inicio.vistas.ts';

const edicion = edicionActual();

const inicio = crearVista<Inicio>('inicio', (una) =>
  vistaInicio(una.estado, {
    list_notific: () => una.poner({ avisosAbiertos: true }),
    cerrarAvisos: () => una.poner({ avisosAbiertos: false }),
    abrir: (pagina) => link(pagina),
  }),
);

pantalla(html``, () => {
  const una = inicio.abrir({
    ...dondeTrabaja(),
    tickets: 'cargando',
    eventos: 'cargando',
    tareas: 'cargando',
    avisos: [],
    avisosAbiertos: false,
  });
  mostrardatos(una);
  alEvento('reanudar', () => mostrardatos(una));
  exigirUbicacion();
  dispositivoListo.then(() => {
    sesion.escribir('version_app', versionInstalada);
    if (edicion.avisosPaneles) revisarPaneles(una).catch((error) => console.warn('avisos:', error));
  });
});

const dondeTrabaja = () => ({
  ahora: new Date(),
  empresa: sesion.leer('name_emp_kiv'),
  sucursal: sesion.leer('name_suc_kiv'),
  logo: sesion.tiene('foto_emp_kiv') ? sesion.leer('foto_emp_kiv') : undefined,
});

/** Shows where the user works, and the cards as they are now. */
function mostrardatos(una: Abierta<Inicio>): void {
  una.poner(dondeTrabaja());
  if (edicion.edicion === 'standard') return;
  const ranuras = ranurasDeSesion();
  if (listaInicio(2, edicion, ranuras)) llenar(una, 'tickets', ticketsAbiertos);
  else una.poner({ tickets: ranuras.yek2 === 'false' ? 'sin servidor' : 'de otra edición' });
  if (!listaInicio(1, edicion, ranuras))
    return una.poner({ eventos: 'sin servidor', tareas: 'sin servidor' });
  llenar(una, 'eventos', (ahora) => agenda(1, ahora));
  llenar(una, 'tareas', (ahora) => agenda(2, ahora));
}

/** Fills a card when its answer has come. What it showed before stays until then, and also without an answer. */
async function llenar<C extends 'tickets' | 'eventos' | 'tareas'>(
  una: Abierta<Inicio>,
  tarjeta: C,
  pedir: (ahora: Date) => Promise<Inicio[C] | undefined>,
): Promise<void> {
  const { ahora } = una.estado;
  const filas = await pedir(ahora);
  // The app may have come back to the front since, and asked again.
  if (una.estado.ahora !== ahora) return;
  if (filas) una.poner({ [tarjeta]: filas });
  else if (!Array.isArray(una.estado[tarjeta])) una.poner({ [tarjeta]: 'fallo' });
}

/** Without positions a tracked user can't work. `init_GEOLO` would find that out; no step of the login runs it. */
function exigirUbicacion(): void {
  if (!edicion.exigeUbicacion || !esIOS || sesion.leer('user_Gps') !== '1' || sesion.leer('msj_gps') !== '0')
    return;
  setTimeout(async () => {
    await alerta('Active la Geolocalización para hacer uso de la aplicación Móvil.');
    modmenu.fn.salir();
  }, 2000);
}

/** Warns of panels whose data is outdated, once after each login, unless the user silenced that in the last thirty days. */
async function revisarPaneles(una: Abierta<Inicio>): Promise<void> {
  const hoy = tiempo.fecha(new Date());
  const silencios = await silenciosDeAvisos();
  const callados = silencios.some((dia) => restaFechas(dia, hoy) < 30);
  sesion.escribir('modalNotif', String(callados));
  const respuesta = await paneles();
  const negados = typeof respuesta === 'string';
  const avisos = negados ? [{ titulo: '', texto: respuesta }] : desactualizados(respuesta ?? []);
  if (!avisos.length || (negados && callados)) return;
  una.poner({ avisos });
  // Afterwards the bell is there for who wants to read it again.
  if (callados || sesion.tiene('paneles_avisados') || !permitida('panel_ejecutivo')) return;
  sesion.escribir('paneles_avisados', 'si');
  alertasModal(
    'warning',
    negados ? respuesta : 'Existen Paneles desactualizados. Para más detalle, presione la campana.',
    // A device that keeps nothing of the user's companies yet couldn't keep his wish either.
    silencios.length ? 'MODCHECK' : 'MODWARNING',
    'inicio',
  );
}
