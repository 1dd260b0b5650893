import { type Cita, porInicio } from '../yek.agenda.ts';
import type { Panel } from './inicio.datos.ts';

/** A whole day may be stored from its midnight to the same one. */
const finDe = ({ inicio, fin }: Cita): Date =>
  fin <= inicio && inicio.getHours() === 0
    ? new Date(inicio.getFullYear(), inicio.getMonth(), inicio.getDate() + 1)
    : fin;

/** The next appointments that haven't ended, earliest first, and how many there are in all. */
export function proximas(citas: Cita[], ahora: Date): { mostradas: Cita[]; cuenta: number } {
  const mostradas: Cita[] = [];
  let terminadas = 0;
  for (const cita of [...citas].sort(porInicio)) {
    if (mostradas.length === 3) break;
    if (finDe(cita) < ahora) terminadas++;
    else mostradas.push(cita);
  }
  return { mostradas, cuenta: citas.length - terminadas };
}

/** Panels whose data is outdated. Weather and exchange rate never are worth a warning. */
export const desactualizados = (paneles: Panel[]): Panel[] =>
  paneles.filter(({ codigo, alDia }) => alDia === 'false' && !['Clima1', 'Tipo_Cambio1'].includes(codigo));
