/** A colour that the server keeps as one number, as styles write it; nothing for one that can't be read. */
export const decimalToHex = (color: number): string | undefined =>
  Number.isNaN(color) ? undefined : `#${color.toString(16).padStart(6, '0')}`;

/** A short date has the month first and two digits for the year; one of zeros is none. */
const larga = (fecha: string): string =>
  fecha.length === 8 && !/^00.00.00$/.test(fecha)
    ? `${fecha.slice(3, 5)}-${fecha.slice(0, 2)}-20${fecha.slice(6)}`
    : '';

/** When an order begins and ends. It has neither when one of them can't be read. */
export function plazoOrden(inicio: string, fin: string): { inicio: string; fin: string } {
  if (inicio.length === 10 && fin.length === 10) return { inicio, fin };
  const [desde, hasta] = [larga(inicio), larga(fin)];
  return desde && hasta ? { inicio: desde, fin: hasta } : { inicio: '', fin: '' };
}

/** How much of an order is delivered, from 0 to 1; nothing of one that makes nothing. */
export const avanceOrden = (entregadas: number, elaborar: number): number =>
  elaborar > 0 && entregadas > 0 ? Math.round((100 * entregadas) / elaborar) / 100 : 0;
