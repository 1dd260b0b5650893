import type { Opcion } from '../shell/record/formulario.ts';
import { tiempo } from '../shell/tiempo.ts';

/** How far an order is. */
export const estatus: Opcion[] = [
  ['F', 'Finalizado'],
  ['PL', 'Planificado'],
  ['PE', 'Planificado en Espera'],
  ['PP', 'En Proceso'],
  ['EE', 'En Proceso en Espera'],
];

/** What a code stands for; the code itself where nobody knows it. */
export const nombreDe = (opciones: readonly Opcion[] | undefined, codigo: string, vacio: string): string =>
  codigo ? (opciones?.find(([otro]) => otro === codigo)?.[1] ?? codigo) : vacio;

export const rangos = ['Todas', 'Hoy', 'Mañana', 'Mes'] as const;
export type Rango = (typeof rangos)[number];

/** The first and the last day of a range; nothing for all days. */
export function diasDe(rango: Rango, hoy: Date): [desde: string, hasta: string] | undefined {
  if (rango === 'Todas') return undefined;
  const [año, mes, dia] = [hoy.getFullYear(), hoy.getMonth(), hoy.getDate()];
  if (rango === 'Mes') return [tiempo.corta(new Date(año, mes, 1)), tiempo.corta(new Date(año, mes + 1, 0))];
  const unico = tiempo.corta(new Date(año, mes, rango === 'Hoy' ? dia : dia + 1));
  return [unico, unico];
}
