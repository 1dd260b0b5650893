import { esIOS } from '../../platform/dispositivo.ts';
import { type Puente, puente, type ServicioUbicacion } from '../../platform/puente.ts';
import { direccion } from '../../platform/red.ts';
import { alerta } from '../dialogs/dialogos.ts';
import { sleep } from '../dialogs/modmensajes.ts';
import { edicionActual } from '../ediciones.ts';
import { direccionServidor } from '../servidores.ts';
import { sesion } from '../sesion.ts';

const divulgacion = () =>
  `${edicionActual().nombre} recopila datos de ubicación para permitir reportar la ubicación del usuario/vendedor a su empresa y calcular la distancia recorrida incluso cuando la aplicación está cerrada o no está en uso. Estos datos se cargarán al ERP, donde podrá ver su historial de ubicaciones. `;

/** The user waits so long for a service of the device, which may never answer. */
const paciencia = {
  /** Long enough for him to answer its question for leave. */
  iniciar: 20_000,
  /** Nothing is asked, and the service has its order. */
  detener: 2000,
};

const sinRetener = (trabajo: Promise<unknown>, limite: number): Promise<unknown> =>
  Promise.race([trabajo.catch((error) => console.warn('ubicación:', error)), sleep(limite)]);

/**
 * Has the device tell where the session's user is, if his server wants that of him. It begins with a whole session: one
 * that can't be opened leaves nobody to follow. `primeraVez` is the first launch of this version.
 */
export async function ajustarRastreo(primeraVez = false): Promise<void> {
  if (!edicionActual().rastreo) return;
  if (sesion.leer('user_Gps') === '1') await config_gelocalizacion(primeraVez);
  // Whoever isn't followed has no reason to wait for the service.
  else detenerRastreo();
}

/**
 * Hands the device's location service everything it needs to record and post positions on its own, also after
 * the app is closed. A service that fails holds nobody up. The first launch says before what becomes of the positions.
 */
async function config_gelocalizacion(primeraVez: boolean): Promise<void> {
  const { ubicacion, dispositivo } = puente ?? {};
  if (!ubicacion || !dispositivo) return;
  if (primeraVez) await alerta(divulgacion(), 'Aceptar');
  await sinRetener(rastrear(ubicacion, dispositivo), paciencia.iniciar);
}

async function rastrear(ubicacion: ServicioUbicacion, dispositivo: Puente['dispositivo']): Promise<void> {
  const suya = sesion.leer('sesion_kiv');
  // The address of the record, not a local-network one: the device goes on posting when it has left the company.
  const { activo } = await ubicacion.configurar({
    permiso: 'siempre',
    precision: 'alta',
    distancia: 10,
    direccion: direccion(direccionServidor(), 'kivmovil/movil_act', { vSesion: suya }),
    metodo: 'POST',
    envioAutomatico: true,
    porLotes: true,
    diasGuardados: 30,
    registrosGuardados: 500,
    seguirAlCerrar: true,
    registro: false,
    extras: {
      emp_id: sesion.leer('id_emp_kiv'),
      device_id: dispositivo.uuid,
      user_id: sesion.leer('id_kiv'),
      user_name: sesion.leer('nombres_kiv'),
      model: dispositivo.modelo,
      fabricante: dispositivo.fabricante,
      cod_rel: dispositivo.nombre,
      plataforma: dispositivo.plataforma,
    },
    explicacion: {
      titulo: '¿Permitir el acceso a la ubicación de este dispositivo en segundo plano?',
      mensaje:
        'Esta aplicación recopila datos de ubicación para permitir reportar la ubicación del usuario vendedor y calcular la distancia recorrida.',
      aceptar: 'Cambiar a Permitir todo el tiempo',
      rechazar: 'Cancelar',
    },
  });
  // Its user may have logged out since.
  if (!activo && sesion.leer('sesion_kiv') === suya) await ubicacion.iniciar();
}

export async function detenerRastreo(): Promise<void> {
  const { ubicacion } = puente ?? {};
  if (ubicacion) await sinRetener(ubicacion.detener(), paciencia.detener);
}

/**
 * Finds out on iOS whether a tracked user's device gives positions at all. No step of the login runs it: its
 * answer would let the home screen end the session.
 */
export async function init_GEOLO(): Promise<void> {
  if (!esIOS || sesion.leer('user_Gps') !== '1') return;
  const posicion = await puente?.ubicacion
    ?.actual({ limite: paciencia.iniciar, precisa: false })
    .catch(() => undefined);
  sesion.escribir('msj_gps', posicion ? '1' : '0');
}
