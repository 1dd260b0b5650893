import { cargarEmpresa } from '../shell/company/cargas.ts';
import { splash } from '../shell/company/presentacion.ts';
import { guardarConfiguracion } from '../shell/configuracion.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { cambiarA } from '../shell/pagina.ts';
import { sesion } from '../shell/sesion.ts';
import { registrar } from './menu.ts';

/** Asks whether to load again what the device keeps of the company. */
export function preguntarSincronizar(): Promise<boolean> {
  registrar('SincBD');
  return confirmar('¿Está seguro de sincronizar la Base de Datos local?');
}

const sinDatos =
  'No se pudieron cargar los datos de la empresa. Los que había siguen guardados. Revisa tu conexión e inténtalo de nuevo.';

/** Loads the company's logo and zones and the user's photo again, and keeps them in place of the old ones. */
export async function sincr_base_local(): Promise<void> {
  if (!(await preguntarSincronizar())) return;
  const espera = splash.abrir({
    estado: 'Sincronizando datos...',
    servidor: sesion.leer('nombre_server'),
    cancelar: splash.cerrar,
  });
  const { valores, nueva } = await cargarEmpresa(() => {}, true);
  if (!espera.visible()) return;
  const guardado =
    nueva &&
    valores.foto_kiv !== undefined &&
    sesion.escribirTodo(valores) &&
    (await guardarConfiguracion().then(
      () => true,
      () => false,
    ));
  if (guardado) return cambiarA('opciones?_Opciones');
  splash.cerrar();
  alerta(sinDatos);
}
