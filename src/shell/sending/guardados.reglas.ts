import type { Lugar } from '../../platform/posicion.ts';
import { restaFechas, semanaISO, tiempo } from '../tiempo.ts';

/** When documents are too old to be kept. */
export interface Plazos {
  /** Tells it by the numbers of two ISO weeks, the document's and the current one. */
  vence(semana: number, actual: number): boolean;
  /** So many days pass between the first warning to a document's user and its purge: as many as the warning says. */
  plazo: number;
}

/** A kept document, the day it was written or dated, and that of its first warning, dd/mm/yyyy or empty. */
interface Fechado {
  id: number;
  dia: string;
  avisado: string;
}

export function vencidos(documentos: Fechado[], { vence }: Plazos, hoy: Date): Fechado[] {
  const actual = semanaISO(tiempo.fecha(hoy));
  return documentos.filter(({ dia }) => vence(semanaISO(dia), actual));
}

/** Old documents that were never sent, as far as their user had the time that he was promised. */
export const purgables = (documentos: Fechado[], plazos: Plazos, hoy: Date): Fechado[] =>
  vencidos(documentos, plazos, hoy).filter(
    ({ avisado }) => avisado && restaFechas(avisado, tiempo.fecha(hoy)) >= plazos.plazo,
  );

/** From Thursday to Sunday the user is warned that documents wait, once a day by whichever page comes first. */
export const esDiaDeAviso = (hoy: Date, ultimo: string): boolean =>
  [4, 5, 6, 0].includes(hoy.getDay()) && ultimo !== tiempo.fecha(hoy);

function interpretar(texto: string): unknown {
  try {
    return JSON.parse(texto);
  } catch {
    return undefined;
  }
}

const esRegistro = (valor: unknown): valor is object =>
  typeof valor === 'object' && valor !== null && !Array.isArray(valor);

/** The record in a column of a kept document. What it lacks is as in `vacio`. */
export function leerJson<R extends object>(texto: string, vacio: R): R {
  const leido = interpretar(texto);
  return esRegistro(leido) ? { ...vacio, ...leido } : vacio;
}

/** The records of a list in such a column. */
export function leerRegistros<R extends object>(texto: string, vacio: R): R[] {
  const leidos = interpretar(texto);
  return Array.isArray(leidos) ? leidos.filter(esRegistro).map((uno) => ({ ...vacio, ...uno })) : [];
}

/** A position as documents keep it; the word "undefined" stands for none. */
export const textoPosicion = (lugar: Lugar | undefined): string =>
  lugar ? JSON.stringify(lugar) : 'undefined';
