import './calendario.css';
import { html } from 'lit-html';
import { alEvento } from '../platform/dispositivo.ts';
import { apertura } from '../shell/apertura.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { modmensajes } from '../shell/dialogs/modmensajes.ts';
import { porId } from '../shell/fragmento.ts';
import { pantalla } from '../shell/pantalla.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { calendario, cargarAgendas, nombreslista } from './agendas.ts';
import { type Evento, leerMes } from './calendario.datos.ts';
import { aMedianoche, avanzar, diasEnVista } from './calendario.reglas.ts';
import { type Calendario, vistaCalendario } from './calendario.vistas.ts';
import { alRetomarEvento, nuevoEvento, verEvento } from './evento.ts';

/** Keys of those whose events are shown. */
let usuarios = '';

/** What is known of the months that were asked for. */
const meses = new Map<string, Evento[] | 'cargando' | 'fallo'>();
/** What they held when the app was last in front. It is shown until they come again. */
const anteriores = new Map<string, Evento[]>();
const carga = apertura();
let vigente = carga.abrir();

const vista = crearVista<Calendario>('calendario', (una) =>
  vistaCalendario(una.estado, {
    cambiar: ir,
    avanzar: (pasos) => ir({ dia: avanzar(una.estado.modo, una.estado.dia, pasos) }),
    reintentar: () => (una.estado.listo ? cargarMeses() : empezar(una)),
    elegirAgendas: () =>
      calendario.mostrar((claves) => {
        usuarios = claves;
        recargar();
      }),
    ver: (evento) => verEvento(evento, alCambiar),
    crear: (inicio) => nuevoEvento(inicio, alCambiar),
  }),
);

function ir({ dia, ...cambios }: { modo?: Calendario['modo']; dia?: Date }): void {
  vista.actual()?.poner({ ...cambios, ...(dia && { dia: aMedianoche(dia) }) });
  cargarMeses();
}

/** The months in sight, each with a day of it. */
const mesesEnVista = ({ modo, dia }: Calendario) =>
  new Map(diasEnVista(modo, dia).map((uno) => [tiempo.month(uno), uno]));

/** Shows what is known of the days in sight. An event that lies in two months comes with both. */
function mostrarEventos(): void {
  const una = vista.actual();
  if (!una) return;
  const enVista = [...mesesEnVista(una.estado).keys()];
  const conocidos = enVista.map((mes) => meses.get(mes));
  const eventos = enVista.flatMap((mes, n) => {
    const suyos = conocidos[n];
    return Array.isArray(suyos) ? suyos : (anteriores.get(mes) ?? []);
  });
  una.poner({
    eventos: [...new Map(eventos.map((uno) => [uno.id || uno, uno])).values()],
    cargando: conocidos.includes('cargando'),
    fallo: conocidos.includes('fallo'),
  });
}

/** Asks for the months in sight that haven't come and aren't on their way. */
function cargarMeses(): void {
  const una = vista.actual();
  if (!una?.estado.listo) return;
  const sigue = vigente;
  for (const [mes, dia] of mesesEnVista(una.estado)) {
    if ((meses.get(mes) ?? 'fallo') !== 'fallo') continue;
    meses.set(mes, 'cargando');
    leerMes(usuarios, dia).then((eventos) => {
      if (!sigue()) return;
      meses.set(mes, eventos ?? 'fallo');
      mostrarEventos();
    });
  }
  mostrarEventos();
}

/** Drops all events and loads those in sight again. */
function recargar(): void {
  anteriores.clear();
  pedirDeNuevo();
}

/** The phone may have no connection where its user looks up what comes next: he keeps what he had. */
function alVolver(): void {
  for (const [mes, suyos] of meses) if (Array.isArray(suyos)) anteriores.set(mes, suyos);
  pedirDeNuevo();
}

function pedirDeNuevo(): void {
  vigente = carga.abrir();
  meses.clear();
  cargarMeses();
}

/** An event is another, or may be. The user sees it on its day, or reads why he doesn't. */
function alCambiar(guardado?: Pick<Evento, 'inicio' | 'asistentes'>): void {
  if (guardado) {
    ir({ dia: guardado.inicio });
    porId('calendario')
      ?.querySelector(`.hora[aria-label$=" ${guardado.inicio.getHours()}:00"]`)
      ?.scrollIntoView({ block: 'center' });
    const vistas = usuarios.split(',');
    if (!guardado.asistentes.split(',').some((clave) => vistas.includes(clave)))
      modmensajes.fn.mensaje(
        `Guardado para ${nombreslista(guardado.asistentes).join(', ')}. No está entre las agendas que ves.`,
        'var(--bien)',
        6000,
      );
  }
  recargar();
}

let alEstarListo = (): void => {};
/** Settles once it's known who has a calendar, also when that had to be asked for again. */
const listo = new Promise<void>((hecho) => {
  alEstarListo = hecho;
});

async function empezar(una: Abierta<Calendario>): Promise<void> {
  const propia = await una.esperar(cargarAgendas());
  if (propia === undefined) return una.poner({ fallo: true });
  una.poner({ fallo: false, listo: propia !== '' });
  if (!propia) return void alerta('Usuario YEK sin configurar.');
  usuarios = propia;
  alEstarListo();
  cargarMeses();
}

pantalla(html``, () => {
  const dia = aMedianoche(new Date());
  empezar(vista.abrir({ modo: 'Día', dia, eventos: [], cargando: false, fallo: false, listo: false }));
  alRetomarEvento(async (formulario) => {
    await listo;
    nuevoEvento(new Date(), alCambiar, formulario);
  });
  alEvento('reanudar', alVolver);
});
