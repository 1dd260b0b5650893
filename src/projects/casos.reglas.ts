import { cifra, cuantos } from '../shell/numeros.ts';
import type { Caso } from './casos.datos.ts';

/** How long a ticket has been open, from days with their fraction. */
export function edad(dias: string): string {
  const abierto = Number(dias);
  if (!abierto) return Number.isNaN(abierto) ? cifra(abierto) : '1 Minuto';
  if (abierto >= 1) return cuantos(Math.trunc(abierto), 'Día');
  const horas = Math.trunc(abierto * 24);
  return horas > 0 ? cuantos(horas, 'Hora') : cuantos(Math.trunc(abierto * 1440), 'Minuto');
}

const numero = (valor: string): number => Number(valor) || 0;
const prioridad = (uno: Caso) => numero(uno.prioridad);
/** Those of today are alike. */
const dias = (uno: Caso) => Math.trunc(numero(uno.dias));

/** The orders that a list of tickets can be put into. Equal ones keep the order that they had. */
export const ordenes: [nombre: string, comparar: (a: Caso, b: Caso) => number][] = [
  ['Nuevos', (a, b) => numero(a.id) - numero(b.id)],
  ['Prioridad Desc.', (a, b) => prioridad(b) - prioridad(a)],
  ['Prioridad Asc.', (a, b) => prioridad(a) - prioridad(b)],
  ['Días abierto Desc.', (a, b) => dias(b) - dias(a)],
  ['Días abierto Asc.', (a, b) => dias(a) - dias(b)],
];

/** What the history of a ticket can be narrowed to, and how the server is asked for it. */
export const filtros = [
  ['Básico', 'ArPu-ArPr-CoPu-CoPr'],
  ['Comentarios', 'CoPu-CoPr'],
  ['Archivos', 'ArPu-ArPr'],
  ['Correos', 'Corr'],
  ['Camb. Usuario', 'CaUs'],
  ['Todos', 'CoPu-CoPr-ArPu-ArPr-Corr-CaUs'],
] as const;

/**
 * Pairs two texts that separate ids and names by commas. A name may have commas of its own, which a blank follows; where
 * that doesn't explain all of them, nobody knows which name is whose, and there are none.
 */
export function pares(ids: string, nombres: string): [id: string, nombre: string][] {
  const deIds = ids.split(',');
  const deNombres = [/,/, /,(?! )/]
    .map((coma) => nombres.split(coma))
    .find(({ length }) => length === deIds.length);
  return ids && deNombres ? deIds.map((id, n) => [id, deNombres[n] ?? '']) : [];
}

/** What the user reads once the portal has a new ticket. Its number may not be known. */
export const creado = (numero: string): string => (numero ? `Ticket ${numero} creado` : 'Ticket creado');
