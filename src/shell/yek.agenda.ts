import { type Fila, momento, texto } from './filas.ts';
import { tiempo } from './tiempo.ts';

/** What every appointment of the second server's calendar says. */
export const cita = {
  inicio: momento('start_date'),
  fin: momento('end_date'),
  asunto: texto('asun'),
  relacion: texto('relacion'),
  texto: texto('text'),
};

/** An event or a task. */
export type Cita = Fila<typeof cita>;

const orden = ({ inicio }: Pick<Cita, 'inicio'>) => (Number.isNaN(+inicio) ? Number.MAX_VALUE : +inicio);

/** Compares by beginning. One whose beginning can't be read comes last. */
export const porInicio = (a: Pick<Cita, 'inicio'>, b: Pick<Cita, 'inicio'>): number => orden(a) - orden(b);

/** Today and the same day in ten years, in the quotes that the calendar's services want. */
export function diezAnos(ahora: Date): [desde: string, hasta: string] {
  const hasta = new Date(ahora);
  hasta.setFullYear(hasta.getFullYear() + 10);
  return [`'${tiempo.fecha(ahora)}'`, `'${tiempo.fecha(hasta)}'`];
}

/** The day as one speaks of it. */
export function diaHablado(cuando: Date): string {
  if (Number.isNaN(+cuando)) return 'Sin fecha';
  if (tiempo.hoy(cuando)) return 'Hoy';
  return tiempo.manana(cuando) ? 'Mañana' : tiempo.larga(cuando);
}
