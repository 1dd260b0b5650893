import './pedidos.css';
import { html } from 'lit-html';
import { ClipboardCheck, ClipboardList, FilePlus2 } from 'lucide';
import { dispositivoListo } from '../platform/dispositivo.ts';
import { alerta, alertDismissed } from '../shell/dialogos.ts';
import { vistaMenu } from '../shell/guardados.vistas.ts';
import { parametro } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { guardados } from './guardados.datos.ts';
import { aux, pedidos_confirmados, pedidos_pendientes, vistas } from './guardados.ts';
import { modo } from './modo.ts';

const menu = vistaMenu(modo.titulo, [
  [
    '',
    [
      {
        texto: modo.nuevo,
        id: 'tit_new',
        dibujo: FilePlus2,
        principal: true,
        alTocar: () => {},
      },
    ],
  ],
  [
    'Listas',
    [
      {
        texto: modo.pendientes,
        id: 'tit_pendientes',
        cuenta: 'num_pedidos_pendientes',
        dibujo: ClipboardList,
        alTocar: pedidos_pendientes.listar,
      },
      {
        texto: modo.confirmados,
        id: 'tit_confirm',
        cuenta: 'num_pedidos_realizados',
        dibujo: ClipboardCheck,
        alTocar: pedidos_confirmados.listar,
      },
    ],
  ],
]);

/** Drops old documents, and warns of what will go next. */
async function purgar(): Promise<void> {
  if (await guardados.purgar())
    alerta('Los Pedidos Pendientes seran eliminados en tres semanas!').then(alertDismissed);
}

/** What the voice assistant opened the page for. */
function obedecer(comando: string | null): void {
  if (comando === modo.comandos.confirmados) pedidos_confirmados.listar();
  if (comando === modo.comandos.pendientes) pedidos_pendientes.listar();
}

async function iniciar(): Promise<void> {
  monit_navegacion('');
  modulos_reg_navegacion(modo.codigoUso);
  try {
    await guardados.crear();
    await aux.contador();
    await purgar();
  } catch (error) {
    reportError(error);
    alerta(
      'No se pudo abrir la memoria de documentos de este dispositivo. Podrá enviar, pero no guardar para más tarde.',
    );
  }
  obedecer(parametro('Cambio'));
}

pantalla(html`${menu} ${vistas()}`, () => dispositivoListo.then(iniciar));
