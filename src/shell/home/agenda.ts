import type { Cita } from './inicio.datos.ts';

/** The next appointments that haven't ended, earliest first, and how many there are in all. */
export function proximas(citas: Cita[], ahora: Date): { mostradas: Cita[]; cuenta: number } {
  const ordenadas = [...citas].sort((a, b) => +new Date(a.start_date) - +new Date(b.start_date));
  const mostradas: Cita[] = [];
  let terminadas = 0;
  for (const cita of ordenadas) {
    if (mostradas.length === 3) break;
    if (new Date(cita.end_date) < ahora) terminadas++;
    else mostradas.push(cita);
  }
  return { mostradas, cuenta: citas.length - terminadas };
}
