import './calendario.css';
import { html } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { apertura } from '../shell/apertura.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { pantalla } from '../shell/pantalla.ts';
import { modulos_reg_navegacion, monit_navegacion } from '../shell/registros.ts';
import { tiempo } from '../shell/tiempo.ts';
import { crearVista } from '../shell/vista.ts';
import { cargarAgendas, elegirAgendas } from './agendas.ts';
import { type Evento, leerMes } from './calendario.datos.ts';
import { avanzar, diasEnVista } from './calendario.reglas.ts';
import { type Calendario, vistaCalendario } from './calendario.vistas.ts';
import { nuevoEvento, verEvento } from './evento.ts';

/** Keys of those whose events are shown. */
let mostradas = '';

/** The months that were asked for: with their events, or with nothing while they are on their way. */
const meses = new Map<string, Evento[] | undefined>();
const carga = apertura();
let vigente = carga.abrir();

const calendario = crearVista<Calendario>('calendario', (una) =>
  vistaCalendario(una.estado, {
    cambiar: ir,
    avanzar: (pasos) => ir({ dia: avanzar(una.estado.modo, una.estado.dia, pasos) }),
    reintentar: () => (una.estado.listo ? cargarMeses() : empezar()),
    elegirAgendas: () =>
      elegirAgendas((claves) => {
        mostradas = claves;
        recargar();
      }),
    ver: (evento) => verEvento(evento, alCambiar),
    crear: (inicio) => nuevoEvento(inicio, alCambiar),
  }),
);

function ir({ dia, ...cambios }: { modo?: Calendario['modo']; dia?: Date }): void {
  const una = calendario.actual();
  una?.poner({ ...cambios, ...(dia && { dia: diasEnVista('Día', dia)[0] ?? dia }) });
  cargarMeses();
}

/** Shows what is known of the days in sight. One that lies in two months comes with both. */
function mostrarEventos(): void {
  const conocidos = new Map([...meses.values()].flatMap((suyos) => suyos ?? []).map((uno) => [uno.id, uno]));
  const cargando = [...meses.values()].includes(undefined);
  calendario.actual()?.poner({ eventos: [...conocidos.values()], cargando });
}

/** Asks for the months in sight that nobody has asked for yet. */
async function cargarMeses(): Promise<void> {
  const una = calendario.actual();
  if (!una?.estado.listo) return;
  const sigue = vigente;
  const { modo, dia } = una.estado;
  const nuevos = new Map(
    diasEnVista(modo, dia)
      .map((uno) => [tiempo.month(uno), uno] as const)
      .filter(([mes]) => !meses.has(mes)),
  );
  una.poner({ fallo: false });
  await Promise.all(
    [...nuevos].map(async ([mes, uno]) => {
      meses.set(mes, undefined);
      mostrarEventos();
      const eventos = await leerMes(mostradas, uno);
      if (!sigue()) return;
      if (eventos) meses.set(mes, eventos);
      else meses.delete(mes);
      mostrarEventos();
      if (!eventos) una.poner({ fallo: true });
    }),
  );
}

/** Drops all events and loads those in sight again. */
function recargar(): void {
  vigente = carga.abrir();
  meses.clear();
  mostrarEventos();
  cargarMeses();
}

/** An event is another, or may be. The user sees it on its day. */
function alCambiar(dia?: Date): void {
  if (dia) ir({ dia });
  recargar();
}

async function empezar(): Promise<void> {
  const una = calendario.actual();
  const propia = await una?.esperar(cargarAgendas());
  if (propia === undefined) return una?.poner({ fallo: true });
  una?.poner({ fallo: false, listo: propia !== '' });
  if (!propia) return void alerta('Usuario YEK sin configurar.');
  mostradas = propia;
  cargarMeses();
}

pantalla(html``, () => {
  const dia = diasEnVista('Día', new Date())[0] ?? new Date();
  calendario.abrir({ modo: 'Día', dia, eventos: [], cargando: false, fallo: false, listo: false });
  empezar();
  alEvento('reanudar', recargar);
  modulos_reg_navegacion('calenda');
  monit_navegacion('');
});
