import type { Carpeta } from '../../platform/archivos.ts';
import { alertasModal } from '../dialogs/alertas.ts';

/** Opens a file in the device's viewer and says so when no app there shows its kind. */
export async function abrirArchivo(lugar: Carpeta, nombre: string): Promise<void> {
  if ((await lugar.abrir(nombre)) === 'sin-aplicacion')
    alertasModal('error', 'No se encontró ningún controlador de archivos', 'MODWARNING');
}
