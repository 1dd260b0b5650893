import { abrirGuardados } from '../shell/sending/guardados.datos.ts';
import { guardados } from './guardados.datos.ts';
import { modo } from './modo.ts';

let abierto: Promise<void> | undefined;

/** Gets the device's store of documents ready, once for the page, and drops old ones from it. */
export function abrirAlmacen(): Promise<void> {
  abierto ??= abrirGuardados(guardados, {
    sinMemoria:
      'No se pudo abrir la memoria de documentos de este dispositivo. Si está lleno, borra fotos o videos. Mientras tanto podrás enviar, pero no guardar para más tarde.',
    purga: modo.purga,
  });
  return abierto;
}
