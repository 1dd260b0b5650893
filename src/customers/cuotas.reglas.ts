import { restaFechas } from '../shell/tiempo.ts';

/** The light of a due date. Up to eight days ahead it is near. */
export function luz(vence: string, hoy: string): 'roja' | 'amarilla' | 'verde' {
  const dias = restaFechas(hoy, vence);
  if (dias < 0) return 'roja';
  return dias <= 8 ? 'amarilla' : 'verde';
}
