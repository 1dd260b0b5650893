import { html } from 'lit-html';
import { elegirFecha } from '../shell/dialogs/calendario.ts';
import { porId } from '../shell/fragmento.ts';
import { moduser } from '../shell/list/moduser.ts';
import type { Mapa } from '../shell/map/mapa.ts';
import { pantalla } from '../shell/pantalla.ts';
import { cerrarVista, verVista } from '../shell/pila.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { leerPuntos } from './actividades.datos.ts';
import { generateGradient, momentoDe, tienePosicion, tramos } from './actividades.reglas.ts';
import { cargarDispositivos, type Dispositivo, enLugar } from './dispositivos.ts';
import { fechaHora, filaDispositivo } from './lugares.vistas.ts';
import { crearPestanaMapa } from './pestanamapa.ts';
import {
  type PuntoDia,
  type Recorrido,
  tablaPuntos,
  velocidadPunto,
  vistaRecorrido,
} from './rastreo.vistas.ts';

type Abierto = Abierta<Recorrido>;

/** What the map shows without a track. */
const mundo = { lat: 19.85002372477278, lng: -93.39874438941477 };

const tabla = tablaPuntos(mostrarPunto);

const vista = crearVista<Recorrido>('rastreos', (una) =>
  vistaRecorrido(una, tabla, {
    tabs: (cual) => enMapa.tabs(una, cual),
    ir_fechas: () => ir_fechas(una),
    actualizar: () => usuarios(una),
    centrar: () => enMapa.mostrar(una).then((mapa) => mapa && encuadrar(mapa, una.estado)),
    filtrar: (lugar) => filtrar(una, { lugar }),
    ir_usuarios: () => verVista('sel_users'),
  }),
);

async function ir_fechas(una: Abierto): Promise<void> {
  const fecha = await elegirFecha(una.estado.fecha);
  if (fecha) await usuarios(una, fecha);
}

/** The devices of the day. The places to choose from may still be those of another one. */
let delDia: Dispositivo[] = [];

/** The day holds once its devices are there; until then those of the last one stay under its name. */
async function usuarios(una: Abierto, fecha = una.estado.fecha): Promise<void> {
  const nuevos = await una.esperar(cargarDispositivos({ desde: fecha }));
  if (!nuevos) return;
  delDia = nuevos;
  filtrar(una, { fecha, ...(nuevos.length && { conocidos: nuevos, lugar: [] }) });
}

function filtrar(una: Abierto, cambios: Partial<Recorrido>): void {
  const { lugar = una.estado.lugar } = cambios;
  const filtrados = enLugar(delDia, lugar);
  una.poner({ ...cambios, filtrados });
  if (filtrados.length) moduser.render(filtrados);
}

async function elegir(una: Abierto, elegido: Dispositivo): Promise<void> {
  cerrarVista('sel_users');
  const { fecha } = una.estado;
  const filas = await una.esperar(leerPuntos(elegido.dispositivo, fecha));
  if (!filas) return;
  const puntos = filas.map((fila) => ({ ...fila, momento: momentoDe(fila) }));
  puntos.sort((a, b) => b.momento.getTime() - a.momento.getTime() || 0);
  una.poner({ elegido, puntos, diaPuntos: fecha });
  enMapa.cambiar(una);
}

const enMapa = crearPestanaMapa<Recorrido>((mapa, estado) => {
  mapa.limpiar(mundo);
  // What is drawn where it stays is drawn once.
  encuadrar(mapa, estado);
  dibujar(mapa, situados(estado));
});

const situados = ({ puntos = [] }: Recorrido): PuntoDia[] => puntos.filter(tienePosicion);

const encuadrar = (mapa: Mapa, estado: Recorrido): void => mapa.encuadrar(situados(estado), 17);

function dibujar(mapa: Mapa, puntos: PuntoDia[]): void {
  const cortados = tramos(puntos);
  const colores = generateGradient('#3579a6', '#26b999', cortados.length);
  for (const [n, tramo] of cortados.entries()) mapa.trazar(tramo, colores[n] as string);
  for (const punto of puntos) if (punto.velocidad <= 0) mapa.rodear(punto, 15, '#ff811e');
  const extremos = [
    [puntos.at(-1), 'A', 'Inicio'],
    [puntos[0], 'B', 'Fin'],
  ] as const;
  for (const [punto, letra, titulo] of extremos)
    if (punto)
      mapa.poner(punto, {
        dibujo: html`${letra}`,
        clase: `extremo-mapa ${letra}`,
        medida: [32, 40],
        titulo,
      });
}

let marcado: ReturnType<Mapa['poner']> | undefined;

/** Shows one point of the table, near. */
async function mostrarPunto(punto: PuntoDia): Promise<void> {
  const una = vista.actual();
  if (!una || !tienePosicion(punto)) return;
  const mapa = await enMapa.mostrar(una);
  if (!mapa) return;
  marcado?.remove();
  const titulo = fechaHora(punto.momento);
  marcado = mapa.poner(punto, {
    dibujo: html``,
    clase: 'punto-mapa',
    medida: [20, 20],
    titulo,
    globo: () => html`<strong>${titulo}</strong><p>${velocidadPunto(punto)}</p>`,
  });
  mapa.mover(punto, 17);
  marcado.openPopup();
}

pantalla(html`<section id="sel_users" class="vista" hidden></section>`, () => {
  const una = vista.abrir({
    pestana: 0,
    fecha: tiempo.fecha(new Date()),
    filtrados: [],
    conocidos: [],
    lugar: [],
  });
  moduser.init<Dispositivo>(porId('sel_users') as HTMLElement, {
    titulo: 'Selecciona un usuario',
    volver: () => cerrarVista('sel_users'),
    render: filaDispositivo,
    on_select: ({ datos }) => elegir(una, datos),
  });
  usuarios(una);
});
