import { tiempo } from '../tiempo.ts';

export interface Puesto {
  id: string;
  nombre: string;
  cantidad: number;
}

/**
 * Adds up by code and gives the ten largest. A code keeps the first name it came with. Equal ones keep the order
 * of a plain record's keys: whole numbers first, then the others as they came.
 */
export function clasificar(entradas: Puesto[]): Puesto[] {
  const sumas: Record<string, Puesto> = Object.create(null);
  for (const { id, nombre, cantidad } of entradas) {
    sumas[id] ??= { id, nombre, cantidad: 0 };
    // Without this 0.1 and 0.2 would make 0.30000000000000004.
    sumas[id].cantidad = Number((sumas[id].cantidad + cantidad).toFixed(6));
  }
  return Object.values(sumas)
    .sort((a, b) => b.cantidad - a.cantidad)
    .slice(0, 10);
}

/** The last seven days, the oldest first: as documents write them and as a chart names them. */
export function ultimaSemana(hoy = new Date()): { dia: string; etiqueta: string }[] {
  return Array.from({ length: 7 }, (_, n) => {
    const fecha = new Date(hoy.getFullYear(), hoy.getMonth(), hoy.getDate() - 6 + n);
    const etiqueta = n === 6 ? 'Hoy' : `${tiempo.dia_min[fecha.getDay()]} ${fecha.getDate()}`;
    return { dia: tiempo.fecha(fecha), etiqueta };
  });
}
