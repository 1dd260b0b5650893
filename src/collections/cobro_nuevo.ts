import { alSalir } from '../shell/menu/accesos.ts';
import { abrirGuardados } from '../shell/sending/guardados.datos.ts';
import { atras, aux, confirmar, forma_pago, nuevo, puedePerderse, retomar } from './formulario.ts';
import { guardados } from './guardados.datos.ts';
import { act_cts_cob, sinc_env_cob } from './guardados.ts';

/** Gets the page ready for its first collection, and drops old ones from the device. */
async function init(): Promise<void> {
  alSalir(puedePerderse);
  await abrirGuardados(guardados, {
    sinMemoria:
      'No se pudo abrir la memoria de cobros de este dispositivo. Cierra la app y vuelve a intentarlo.',
    purga: 'Los Cobros Pendientes seran eliminados la proxima semana!',
  });
  await retomar();
}

/** A new collection, and the sending of those that wait. */
export const cobro_nuevo = {
  fn: { init, nuevo, atras, forma_pago, confirmar, sinc_env_cob, act_cts_cob },
  aux,
};
