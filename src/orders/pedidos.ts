import './pedidos.css';
import { ChartPie, ClipboardCheck, ClipboardList, FilePlus2, Trophy, Users } from 'lucide';
import { alEvento, dispositivoListo } from '../platform/dispositivo.ts';
import { conEspera, sinRepetir } from '../shell/espera.ts';
import { parametro } from '../shell/pagina.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { hayEnCurso } from '../shell/sending/encurso.ts';
import { vistaMenu } from '../shell/sending/guardados.vistas.ts';
import { traer } from '../shell/traer.ts';
import { abrirAlmacen } from './almacen.ts';
import { graficos, resumen_clientes, resumen_productos } from './estadisticas.ts';
import { vars } from './estado.ts';
import { guardados } from './guardados.datos.ts';
import { aux, pedidos_confirmados, pedidos_pendientes } from './guardados.ts';
import { modo } from './modo.ts';

let listo: Promise<void> | undefined;

/** The form comes with all that it picks from, which the menu and the lists can do without. */
const cargar = () =>
  conEspera(async () => {
    const formulario = (await traer(() => import('./pedido_nuevo.ts')))?.pedido_nuevo.fn;
    listo ??= formulario?.init();
    await listo;
    return formulario;
  });

const nuevo = sinRepetir(async () => {
  const formulario = await cargar();
  if (formulario && !(await formulario.seguir(true))) await formulario.nuevo();
});

const menu = vistaMenu(modo.titulo, [
  [
    '',
    [
      {
        texto: modo.nuevo,
        id: 'tit_new',
        dibujo: FilePlus2,
        principal: true,
        alTocar: nuevo,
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
  [
    'Estadísticas',
    [
      { texto: 'Gráficos', dibujo: ChartPie, alTocar: graficos.ir },
      { texto: 'Mejores clientes', dibujo: Users, alTocar: resumen_clientes.resumen },
      { texto: 'Productos más vendidos', dibujo: Trophy, alTocar: resumen_productos.resumen },
    ],
  ],
]);

/** What the voice assistant opens the page for. */
const { comandos } = modo;
const ordenes: Record<string, () => Promise<void>> = {
  [comandos.nuevo]: nuevo,
  [comandos.confirmados]: pedidos_confirmados.listar,
  [comandos.pendientes]: pedidos_pendientes.listar,
};

async function iniciar(): Promise<void> {
  monit_navegacion('');
  modulos_reg_navegacion(modo.codigoUso);
  await abrirAlmacen();
  await aux.contador();
  // Another page may have sent what waited, and the way back from it shows this one as it was.
  alEvento('reanudar', aux.contador);
  const orden = ordenes[parametro('Cambio') ?? ''];
  // Whoever came for a list finds an unfinished document where new ones begin.
  if (orden) await orden();
  else if (!listo && (await hayEnCurso(guardados))) await (await cargar())?.seguir();
}

vars.alGuardar = aux.contador;
pantalla(menu, () => dispositivoListo.then(iniciar));
