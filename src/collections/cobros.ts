import './cobros.css';
import { ChartPie, ClipboardCheck, ClipboardList, Coins, HandCoins, SendHorizontal, Users } from 'lucide';
import { alEvento, dispositivoListo } from '../platform/dispositivo.ts';
import { conEspera } from '../shell/espera.ts';
import { alSalir } from '../shell/menu/accesos.ts';
import { parametro } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { abrirGuardados } from '../shell/sending/guardados.datos.ts';
import { vistaMenu } from '../shell/sending/guardados.vistas.ts';
import { resumen_dinero_cobros } from './dinero.ts';
import { graficos, resumen_cobros } from './estadisticas.ts';
import { nuevo, puedePerderse, retomar } from './formulario.ts';
import { guardados } from './guardados.datos.ts';
import { aux, pedidos_confirmados, pedidos_pendientes, sinc_env_cob } from './guardados.ts';

const menu = vistaMenu('Cobros', [
  [
    'Nuevos',
    [
      {
        texto: 'Nuevo cobro',
        id: 'tit_new',
        dibujo: HandCoins,
        principal: true,
        alTocar: nuevo,
      },
    ],
  ],
  [
    'Listas',
    [
      {
        texto: 'Cobros confirmados',
        id: 'tit_confirm',
        cuenta: 'num_pedidos_realizados',
        dibujo: ClipboardCheck,
        alTocar: pedidos_confirmados.listar,
      },
      {
        texto: 'Cobros por confirmar',
        id: 'tit_pendientes',
        cuenta: 'num_pedidos_pendientes',
        dibujo: ClipboardList,
        alTocar: pedidos_pendientes.listar,
      },
    ],
  ],
  [
    'Opciones',
    [
      {
        texto: 'Sincronizar Cobros y enviar Cobros',
        cuenta: 'num_cobros_enviar',
        dibujo: SendHorizontal,
        alTocar: sinc_env_cob,
      },
    ],
  ],
  [
    'Estadísticas',
    [
      {
        texto: 'Clientes Cobrados',
        cuenta: 'num_clientes_cobrados',
        dibujo: Users,
        alTocar: resumen_cobros.resumen,
      },
      {
        texto: 'Valor dinero cobrado',
        cuenta: 'total_cobrado',
        dibujo: Coins,
        alTocar: resumen_dinero_cobros.resumen,
      },
    ],
  ],
  ['Gráficos', [{ texto: 'Resumen Cobros', dibujo: ChartPie, alTocar: graficos.ir }]],
]);

/** What the voice assistant opens the page for. */
const comandos: Record<string, () => Promise<void>> = {
  NuevoCobro: nuevo,
  ConfirmaCobro: pedidos_confirmados.listar,
  PendientCobro: pedidos_pendientes.listar,
};

/** Nobody taps meanwhile: an empty collection would take the place of the one that was being written. */
async function abrir(): Promise<void> {
  await dispositivoListo;
  // On purpose: each opening of this page has two entries in the server's log.
  monit_navegacion('');
  monit_navegacion('');
  modulos_reg_navegacion('new_cobro');
  alSalir(puedePerderse);
  await abrirGuardados(guardados, {
    sinMemoria:
      'No se pudo abrir la memoria de cobros de este dispositivo. Si está lleno, borra fotos o videos. Si no, cierra la app y vuelve a intentarlo.',
    purga: '¡Los Cobros Pendientes serán eliminados la próxima semana!',
  });
  await retomar();
}

pantalla(menu, async () => {
  await conEspera(abrir);
  await aux.contador();
  // After a night it would still show the money of the day before.
  alEvento('reanudar', aux.contador);
  await comandos[parametro('Cambio') ?? '']?.();
});
