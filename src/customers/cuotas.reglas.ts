import { restaFechas } from '../shell/tiempo.ts';

/** How a due date stands, with its light; nothing for one that can't be read. Up to eight days ahead it is near. */
export function luz(vence: string, hoy: string): [color: string, estado: string] | undefined {
  if (!Number.parseInt(vence, 10)) return undefined;
  const dias = restaFechas(hoy, vence);
  if (dias < 0) return ['roja', 'Vencida'];
  return dias <= 8 ? ['amarilla', 'Vence pronto'] : ['verde', 'Al día'];
}
