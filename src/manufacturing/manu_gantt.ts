import { html, nothing } from 'lit-html';
import { CalendarCheck, CalendarClock, CircleCheckBig, Cog, type IconNode } from 'lucide';
import { plazoDe } from '../shell/gantt/gantt.reglas.ts';
import { type FormaGantt, gantt, type TareaGantt } from '../shell/gantt/gantt.ts';
import { icono } from '../shell/iconos.ts';
import { sortJSON } from '../shell/listas.ts';
import { cifra } from '../shell/numeros.ts';
import { pantalla } from '../shell/pantalla.ts';
import { noCargado } from '../shell/record/detalle.ts';
import { modulos_reg_navegacion } from '../shell/registros.ts';
import { crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { avanceOrden, decimalToHex, plazoOrden } from './manu_gantt.reglas.ts';
import { leerListas, leerPrimeras } from './ordenes.datos.ts';

interface Tarea extends TareaGantt {
  id: number;
  producto: string;
  codigoPrioridad: string;
  /** Its name, where the company's list has it. */
  prioridad: string | undefined;
  estatus: string;
}

interface Estado {
  tareas?: Tarea[] | undefined;
  /** The orders were asked for, and have come or won't. */
  leido: boolean;
}

const estatus: Record<string, [dibujo: IconNode, nombre: string]> = {
  PL: [CalendarCheck, 'Planificado'],
  PE: [CalendarClock, 'Planificado en espera'],
  PP: [Cog, 'En proceso'],
  EE: [CalendarClock, 'Proceso en espera'],
  F: [CircleCheckBig, 'Finalizado'],
};

function celdaEstatus({ estatus: codigo }: Tarea): unknown {
  const [dibujo, nombre] = estatus[codigo] ?? [];
  if (!dibujo) return codigo || 'Ninguna';
  return html`<span role="img" title=${nombre} aria-label=${nombre}>${icono(dibujo)}</span>`;
}

function celdaPrioridad({ prioridad, codigoPrioridad, color = '' }: Tarea): unknown {
  if (prioridad) return html`<b style="color: ${color}">${prioridad}</b>`;
  return codigoPrioridad ? '' : html`<span style="color: #3db9d3">Ninguna</span>`;
}

const dia = (tarea: Tarea, fecha = '') => (plazoDe(tarea) ? fecha : '0000-00-00');

const centrada = { alinear: 'centro', oculta: true } as const;

const forma: FormaGantt<Tarea> = {
  nombre: 'text',
  columnas: [
    { campo: 'id', titulo: 'ID', ancho: 50, alinear: 'centro', celda: ({ id }) => cifra(id) },
    { campo: 'text', titulo: 'Producto', ancho: 150, celda: ({ producto }) => producto },
    { campo: 'priority', titulo: 'Prioridad', ancho: 108, ...centrada, celda: celdaPrioridad },
    { campo: 'status', titulo: 'Estatus', ancho: 88, ...centrada, celda: celdaEstatus },
    { campo: 'start', titulo: 'Inicio', ancho: 104, ...centrada, celda: (una) => dia(una, una.inicio) },
    { campo: 'end', titulo: 'Fin', ancho: 104, ...centrada, celda: (una) => dia(una, una.fin) },
  ],
};

const vista = crearVista<Estado>(
  'manu_gantt',
  ({ estado: { tareas, leido } }) => html`
    <section id="manu_gantt" class="vista" hidden>
      ${cabecera('Gantt de producción')}
      ${tareas?.length === 50 ? html`<p class="franja">Se ven 50 órdenes. Puede haber más.</p>` : nothing}
      <main class="listado">${tareas ? gantt(forma, tareas) : noCargado(leido, gannt)}</main>
    </section>
  `,
);

async function leerTareas(): Promise<Tarea[] | undefined> {
  const [ordenes, listas] = await Promise.all([leerPrimeras(), leerListas()]);
  const tareas = ordenes?.map((orden) => {
    const prioridad = listas?.prioridades.find(({ codigo }) => codigo === orden.prioridad);
    return {
      id: orden.id,
      producto: orden.producto,
      codigoPrioridad: orden.prioridad,
      prioridad: prioridad?.nombre,
      estatus: orden.estatus,
      ...plazoOrden(orden.inicio, orden.fin),
      avance: avanceOrden(orden.entregadas, orden.elaborar),
      color: prioridad && decimalToHex(prioridad.color),
    };
  });
  return tareas && sortJSON(tareas, 'codigoPrioridad', 'DESC');
}

/** Reads the orders and draws them anew. What is there stays when they don't come. */
async function gannt(): Promise<void> {
  const una = vista.abrir({ leido: false, tareas: vista.actual()?.estado.tareas });
  const tareas = await una.esperar(leerTareas());
  una.poner({ leido: true, ...(tareas && { tareas }) });
}

pantalla(html``, () => {
  modulos_reg_navegacion('gantt_prod');
  matchMedia('(orientation: portrait)').addEventListener('change', gannt);
  gannt();
});
