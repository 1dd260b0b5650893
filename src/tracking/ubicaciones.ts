import { html } from 'lit-html';
import { elegirFecha } from '../shell/dialogs/calendario.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { porId } from '../shell/fragmento.ts';
import { moduser } from '../shell/list/moduser.ts';
import type { Mapa } from '../shell/map/mapa.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { restaFechas } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { diasDe, lugaresEn, tienePosicion } from './actividades.reglas.ts';
import { cargarDispositivos, type Dispositivo, enLugar } from './dispositivos.ts';
import { filaDispositivo } from './lugares.vistas.ts';
import { crearPestanaMapa } from './pestanamapa.ts';
import { marcaDe, mostrados, type Ubicaciones, vistaUbicaciones } from './ubicaciones.vistas.ts';

type Abierto = Abierta<Ubicaciones>;

/** What the map shows without a device. */
const mundo = { lat: 19.85002372477278, lng: -53.39874438941477 };

const vista = crearVista<Ubicaciones>('ubicacion', (una) =>
  vistaUbicaciones(una.estado, {
    tabs: (cual) => enMapa.tabs(una, cual),
    filtrar_ubic: (hoy) => (hoy ? refrescar(una, 'hoy') : una.poner({ eligiendo: 'semana' })),
    radio_ub: (eligiendo) => una.poner({ eligiendo }),
    okcambio: () => refrescar(una, una.estado.eligiendo),
    cancelcambio: () => una.poner({ eligiendo: undefined }),
    ir_fechas: (cual) => ir_fechas(una, cual),
    filtrar: (lugar) => filtrar(una, { lugar }),
    usuarios: () => verVista('sel_users'),
    actualizar: () => refrescar(una),
    centrar: () => enMapa.mostrar(una).then((mapa) => mapa && encuadrar(mapa, situados(una.estado))),
    verEnMapa: (cual) => verEnMapa(una, cual),
  }),
);

async function ir_fechas(una: Abierto, cual: 'desde' | 'hasta'): Promise<void> {
  const fecha = await elegirFecha(una.estado[cual]);
  if (!fecha) return;
  const desde = cual === 'desde' ? fecha : una.estado.desde;
  const hasta = cual === 'hasta' ? fecha : una.estado.hasta;
  if (restaFechas(desde, hasta) < 0) return alerta('La fecha inicio no puede ser superior a la fecha fin.');
  await cargar(una, { desde, hasta });
}

/** Loads the last places of a window, or once more those of the one in force. */
async function refrescar(una: Abierto, ventana = una.estado.ventana): Promise<void> {
  const igual = ventana === 'periodo' && una.estado.ventana === 'periodo';
  const dias = igual ? {} : diasDe(ventana === 'periodo' ? 'hoy' : ventana, new Date());
  await cargar(una, { ventana, ...dias });
}

/** The window holds once its places are there; until then those of the last one stay under its name. */
async function cargar(una: Abierto, cambios: Partial<Ubicaciones>): Promise<void> {
  const { desde, hasta } = { ...una.estado, ...cambios };
  const dispositivos = await una.esperar(cargarDispositivos({ desde, hasta }));
  una.poner({ leido: true, eligiendo: undefined });
  if (!dispositivos) return;
  const [pais = ''] = una.estado.lugar;
  filtrar(una, { ...cambios, dispositivos, lugar: lugaresEn(dispositivos).includes(pais) ? [pais] : [] });
}

function filtrar(una: Abierto, cambios: Partial<Ubicaciones>): void {
  const { dispositivos, lugar } = { ...una.estado, ...cambios };
  const filtrados = enLugar(dispositivos, lugar);
  mostrar(una, { ...cambios, filtrados, elegido: undefined });
  if (filtrados.length) moduser.render(filtrados);
}

/** Shows one device alone, or all that the place leaves. */
function mostrar(una: Abierto, cambios: Partial<Ubicaciones>): void {
  una.poner(cambios);
  enMapa.cambiar(una);
}

let marcas = new Map<Dispositivo, ReturnType<Mapa['poner']>>();

const enMapa = crearPestanaMapa<Ubicaciones>((mapa, estado) => {
  const dispositivos = situados(estado);
  mapa.limpiar(mundo);
  encuadrar(mapa, dispositivos);
  marcas = new Map(dispositivos.map((uno) => [uno, mapa.poner(uno.ultimo, marcaDe(uno))]));
});

const situados = (estado: Ubicaciones): Dispositivo[] =>
  mostrados(estado).filter(({ ultimo }) => tienePosicion(ultimo));

const encuadrar = (mapa: Mapa, dispositivos: Dispositivo[]): void =>
  mapa.encuadrar(
    dispositivos.map(({ ultimo }) => ultimo),
    dispositivos.length === 1 ? 16 : 19,
  );

/** Shows a device's place near, with what is known of it. */
async function verEnMapa(una: Abierto, cual: Dispositivo): Promise<void> {
  const mapa = await enMapa.mostrar(una);
  if (!mapa || !tienePosicion(cual.ultimo)) return;
  mapa.mover(cual.ultimo, 16);
  marcas.get(cual)?.openPopup();
}

pantalla(html`<section id="sel_users" class="vista" hidden></section>`, () => {
  const una = vista.abrir({
    pestana: 0,
    ventana: 'hoy',
    desde: '',
    hasta: '',
    dispositivos: [],
    lugar: [],
    filtrados: [],
    leido: false,
  });
  const todos = () => {
    cerrarVista('sel_users');
    filtrar(una, { lugar: [] });
  };
  moduser.init<Dispositivo>(porId('sel_users') as HTMLElement, {
    titulo: 'Selecciona un usuario',
    volver: () => cerrarVista('sel_users'),
    pre_render: () =>
      html`<button class="secundario todos-usuarios" @click=${todos}>
        Todos los usuarios (${una.estado.dispositivos.length})
      </button>`,
    render: filaDispositivo,
    on_select: ({ datos }) => {
      cerrarVista('sel_users');
      mostrar(una, { elegido: datos });
    },
  });
  refrescar(una);
});
