import { restaFechas, semanaISO, tiempo } from '../tiempo.ts';

/** A kept document and the day it was written or dated, dd/mm/yyyy. */
export interface Fechado {
  id: number;
  dia: string;
}

/** Tells by the numbers of two ISO weeks, the document's and the current one, whether a document is too old. */
export type Vence = (semana: number, actual: number) => boolean;

export const vencidos = (documentos: Fechado[], vence: Vence, hoy: Date): number[] => {
  const actual = semanaISO(tiempo.fecha(hoy));
  return documentos.filter(({ dia }) => vence(semanaISO(dia), actual)).map(({ id }) => id);
};

/** From Thursday to Sunday the user is warned that documents wait to be sent. */
const diasDeAviso = [4, 5, 6, 0];

/** The day lies before today, in this week or the last. */
function recienAvisado(aviso: string, hoy: Date): boolean {
  if (!aviso) return false;
  const hace = restaFechas(aviso, tiempo.fecha(hoy));
  return hace >= 1 && hace <= ((hoy.getDay() + 6) % 7) + 7;
}

/**
 * What happens to documents that were never sent when the page starts. An old one goes only when its user was
 * warned on an earlier day; otherwise the warning shows now and the document stays this time.
 *
 * `aviso` is the day of this store's last warning, `alerted` the day of the last one of any store: one a day is
 * enough while nothing is about to go.
 */
export function purgaPendientes(
  documentos: Fechado[],
  vence: Vence,
  hoy: Date,
  { aviso, alerted }: { aviso: string; alerted: string },
): { borrar: number[]; avisar: boolean } {
  const dia = tiempo.fecha(hoy);
  const viejos = vencidos(documentos, vence, hoy);
  const sabido = recienAvisado(aviso, hoy);
  const toca = documentos.length > 0 && diasDeAviso.includes(hoy.getDay()) && alerted !== dia;
  const urge = viejos.length > 0 && !sabido && aviso !== dia;
  return { borrar: sabido ? viejos : [], avisar: toca || urge };
}
