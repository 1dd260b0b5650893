import { type Cita, porInicio } from '../shell/yek.agenda.ts';

export const modos = ['Día', 'Semana', 'Mes'] as const;
export type Modo = (typeof modos)[number];

const masDias = (dia: Date, dias: number) =>
  new Date(dia.getFullYear(), dia.getMonth(), dia.getDate() + dias);

export const aMedianoche = (cuando: Date): Date => masDias(cuando, 0);

/** The days that are in sight together. Weeks begin on Monday. */
export function diasEnVista(modo: Modo, dia: Date): Date[] {
  if (modo === 'Día') return [dia];
  const primero =
    modo === 'Mes' ? new Date(dia.getFullYear(), dia.getMonth(), 1) : masDias(dia, -((dia.getDay() + 6) % 7));
  const cuantos = modo === 'Mes' ? new Date(dia.getFullYear(), dia.getMonth() + 1, 0).getDate() : 7;
  return Array.from({ length: cuantos }, (_, n) => masDias(primero, n));
}

/** The same place in the next day, week or month, or in one before. A shorter month ends earlier. */
export function avanzar(modo: Modo, dia: Date, pasos: number): Date {
  if (modo !== 'Mes') return masDias(dia, modo === 'Día' ? pasos : pasos * 7);
  const ultimo = new Date(dia.getFullYear(), dia.getMonth() + pasos + 1, 0);
  return new Date(ultimo.getFullYear(), ultimo.getMonth(), Math.min(dia.getDate(), ultimo.getDate()));
}

/** Events without a readable end last a moment. */
export const finDe = ({ inicio, fin }: Pick<Cita, 'inicio' | 'fin'>) => (fin >= inicio ? fin : inicio);

/** What happens on a day, in order. An event that ends at midnight doesn't reach the day that begins then. */
export function eventosDe<E extends Cita>(eventos: E[], dia: Date): E[] {
  const siguiente = masDias(dia, 1);
  return eventos
    .filter((uno) => uno.inicio < siguiente && (finDe(uno) > dia || uno.inicio >= dia))
    .sort(porInicio);
}

/** Whether an event takes the whole of a day. */
export const llenaDia = (uno: Cita, dia: Date): boolean =>
  uno.inicio <= dia && +finDe(uno) >= +masDias(dia, 1) - 60_000;

/** Where an event stands in the hours of a day, in minutes since midnight, and beside how many others. */
export interface Bloque<E> {
  evento: E;
  desde: number;
  hasta: number;
  columna: number;
  columnas: number;
}

/** Shorter ones would have no room for their subject. */
const minimo = 30;

/** Places the events of a day so that those that overlap stand side by side. */
export function repartir<E extends Cita>(eventos: E[], dia: Date): Bloque<E>[] {
  const minutos = (cuando: Date, otroDia: number) =>
    cuando.toDateString() === dia.toDateString() ? cuando.getHours() * 60 + cuando.getMinutes() : otroDia;
  const bloques: Bloque<E>[] = [];
  let juntos: Bloque<E>[] = [];
  for (const evento of eventos) {
    const desde = Math.min(minutos(evento.inicio, 0), 24 * 60 - minimo);
    const hasta = Math.max(minutos(finDe(evento), 24 * 60), desde + minimo);
    if (juntos.every((otro) => otro.hasta <= desde)) juntos = [];
    const ocupadas = juntos.filter((otro) => otro.hasta > desde).map(({ columna }) => columna);
    let columna = 0;
    while (ocupadas.includes(columna)) columna++;
    const bloque = { evento, desde, hasta, columna, columnas: 1 };
    juntos.push(bloque);
    bloques.push(bloque);
    const columnas = Math.max(...juntos.map((otro) => otro.columna)) + 1;
    for (const uno of juntos) uno.columnas = columnas;
  }
  return bloques;
}

/** The hours that a day shows: the working ones, and those that something happens in. */
export const horasDe = (bloques: Bloque<unknown>[]): number[] =>
  Array.from({ length: 24 }, (_, hora) => hora).filter(
    (hora) =>
      (hora >= 7 && hora <= 20) ||
      bloques.some(({ desde, hasta }) => desde < (hora + 1) * 60 && hasta > hora * 60),
  );

/** A day and a time as its user chooses them. */
interface Reloj {
  dia: string;
  hora: string;
}

/** The day with its year first, as machines read it. */
export const enISO = (dia: string): string => dia.split('/').reverse().join('-');

/**
 * The end of an event whose beginning was moved. It lasts as long as before by the clock, where each day is equally long;
 * nothing while one of them isn't chosen.
 */
export function finMovido(antes: Reloj, despues: Reloj, fin: Reloj): Reloj | undefined {
  const minutos = ({ dia, hora }: Reloj) => Date.parse(`${enISO(dia)}T${hora}Z`);
  const movido = new Date(minutos(fin) + minutos(despues) - minutos(antes));
  if (Number.isNaN(+movido)) return undefined;
  const [dia = '', hora = ''] = movido.toISOString().split('T');
  return { dia: dia.split('-').reverse().join('/'), hora: hora.slice(0, 5) };
}
