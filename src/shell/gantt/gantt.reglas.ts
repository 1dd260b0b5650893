import { agrupar } from '../listas.ts';
import { diaUTC, tiempo, unDia } from '../tiempo.ts';

/** What is drawn as a bar. */
export interface TareaGantt {
  id: number | string;
  /** Its first day, with "/" or "-" between day, month and year. A task without one has no bar. */
  inicio: string;
  /** Its last day; otherwise the hours that it takes. */
  fin?: string;
  horas?: number;
  /** How much of it is done, from 0 to 1. */
  avance: number;
  /** The task that it is a part of. */
  padre?: number | string | undefined;
  color?: string | undefined;
}

/** A task at its place in the tree. */
export interface Rama<T> {
  tarea: T;
  nivel: number;
}

/**
 * The tasks in the order of their tree, each below the one that it is a part of. None gets lost: what belongs to a task
 * that isn't there, or to itself, stands at the top.
 */
export function arbolDe<T extends TareaGantt>(tareas: T[]): Rama<T>[] {
  const ids = new Set<TareaGantt['padre']>(tareas.map(({ id }) => id));
  const porPadre = agrupar(tareas, ({ padre }) => (ids.has(padre) ? padre : undefined));
  const ramas: Rama<T>[] = [];
  const puestas = new Set<T>();
  // Not by recursion, which a chain of thousands would break.
  const poner = (primeras: T[]) => {
    const pendientes = primeras.map((tarea) => ({ tarea, nivel: 0 })).reverse();
    for (let rama = pendientes.pop(); rama; rama = pendientes.pop()) {
      if (puestas.has(rama.tarea)) continue;
      puestas.add(rama.tarea);
      ramas.push(rama);
      const nivel = rama.nivel + 1;
      pendientes.push(...(porPadre.get(rama.tarea.id) ?? []).map((tarea) => ({ tarea, nivel })).reverse());
    }
  };
  poner(porPadre.get(undefined) ?? []);
  for (const tarea of tareas) poner([tarea]);
  return ramas;
}

/** No plan reaches farther. A year that does was mistyped, and its bar would leave no room for the others. */
const alcance = 50 * 366 * unDia;

function dia(fecha = ''): number {
  const momento = /^(?!00)\d\d?[/-](?!00)\d\d?[/-]\d{4}$/.test(fecha) ? diaUTC(fecha) : Number.NaN;
  return Math.abs(momento - Date.now()) < alcance ? momento : Number.NaN;
}

/** From when until when a task lasts; nothing when nobody knows when it begins. */
export function plazoDe({ inicio, fin, horas = 0 }: TareaGantt): [desde: number, hasta: number] | undefined {
  const desde = dia(inicio);
  if (Number.isNaN(desde)) return undefined;
  const hasta = fin === undefined ? desde + (horas * unDia) / 24 : dia(fin) + unDia;
  return [desde, Math.max(desde, hasta || desde)];
}

/** A stretch of time: where the next one begins, and what this one is called. */
interface Unidad {
  siguiente(desde: number): number;
  nombre(fecha: Date): string;
}

const mesSiguiente = (desde: number): number => {
  const fecha = new Date(desde);
  return Date.UTC(fecha.getUTCFullYear(), fecha.getUTCMonth() + 1);
};

const unidades = {
  dia: { siguiente: (desde) => desde + unDia, nombre: (fecha) => String(fecha.getUTCDate()) },
  semana: {
    siguiente: (desde) => desde + (7 - ((new Date(desde).getUTCDay() + 6) % 7)) * unDia,
    nombre: (fecha) => String(fecha.getUTCDate()),
  },
  mes: {
    siguiente: mesSiguiente,
    nombre: (fecha) => tiempo.mes_min[fecha.getUTCMonth()] ?? '',
  },
  mesConAno: {
    siguiente: mesSiguiente,
    nombre: (fecha) => `${tiempo.mes[fecha.getUTCMonth()]} ${fecha.getUTCFullYear()}`,
  },
  ano: {
    siguiente: (desde) => Date.UTC(new Date(desde).getUTCFullYear() + 1, 0),
    nombre: (fecha) => String(fecha.getUTCFullYear()),
  },
} satisfies Record<string, Unidad>;

/** How fine a scale is, for charts of up to so many days. */
const finuras: { hasta: number; porDia: number; grande?: Unidad; chica: Unidad }[] = [
  { hasta: 62, porDia: 24, grande: unidades.mesConAno, chica: unidades.dia },
  { hasta: 400, porDia: 6, grande: unidades.mesConAno, chica: unidades.semana },
  { hasta: 4000, porDia: 1.5, grande: unidades.ano, chica: unidades.mes },
  { hasta: Number.POSITIVE_INFINITY, porDia: 0.2, chica: unidades.ano },
];

interface Marca {
  nombre: string;
  /** In px from the beginning of the scale. */
  desde: number;
  ancho: number;
}

export interface Escala {
  ancho: number;
  /** One line of marks, or two of which the first has the longer stretches. */
  marcas: Marca[][];
  lugar(momento: number): number;
}

/** Without it a short chart would leave half of a tablet empty. */
const diasMinimos = 49;

/** The scale that all these stretches fit on, as fine as it can be read without endless scrolling. */
export function escalaDe(plazos: [number, number][]): Escala {
  const primero = plazos.reduce((menor, [desde]) => Math.min(menor, desde), Number.POSITIVE_INFINITY);
  const ultimo = plazos.reduce((mayor, [, hasta]) => Math.max(mayor, hasta), Number.NEGATIVE_INFINITY);
  const dias = (ultimo - primero) / unDia;
  const { porDia, grande, chica } = finuras.find(({ hasta }) => dias <= hasta) as (typeof finuras)[number];
  const fecha = new Date(primero);
  const inicio =
    porDia < 6
      ? Date.UTC(fecha.getUTCFullYear(), grande ? fecha.getUTCMonth() : 0)
      : unidades.semana.siguiente(primero) - 7 * unDia;
  const fin = chica.siguiente(Math.max(ultimo, inicio + diasMinimos * unDia) - 1);
  const lugar = (momento: number) => ((momento - inicio) / unDia) * porDia;
  const marcasDe = ({ siguiente, nombre }: Unidad) => {
    const marcas: Marca[] = [];
    for (let desde = inicio; desde < fin; desde = siguiente(desde))
      marcas.push({
        nombre: nombre(new Date(desde)),
        desde: lugar(desde),
        ancho: lugar(Math.min(siguiente(desde), fin)) - lugar(desde),
      });
    return marcas;
  };
  return { ancho: lugar(fin), marcas: (grande ? [grande, chica] : [chica]).map(marcasDe), lugar };
}
