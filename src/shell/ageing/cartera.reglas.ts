import { agrupar } from '../listas.ts';
import { redondear } from '../numeros.ts';
import { restaFechas, sumaFecha, tiempo } from '../tiempo.ts';
import type { Cuota } from './cartera.datos.ts';

/** What is open in one currency, in whole cents, and in how many instalments. */
export interface Importe {
  total: number;
  cuotas: number;
}

/** Other currencies are counted, but enter no amount. */
export interface Suma {
  cuotas: number;
  MN: Importe;
  US: Importe;
}

export type Moneda = 'MN' | 'US';

/** Instalments that are due in the same month, week or day. */
export interface Grupo extends Suma {
  /** Short, for a chart. */
  nombre: string;
  rotulo: string[];
  /** Its first and last day; none for instalments whose due day can't be read. */
  desde?: string;
  hasta?: string;
}

/** Adding 0 makes what is left of a tiny negative amount a plain zero. */
const centavos = (importe: number): number => Number(redondear(importe, 2)) + 0;

const importe = (cuotas: Cuota[], moneda: Moneda): Importe => {
  const suyas = cuotas.filter((una) => una.moneda === moneda);
  return { total: centavos(suyas.reduce((suma, { saldo }) => suma + saldo, 0)), cuotas: suyas.length };
};

export const sumarCuotas = (cuotas: Cuota[]): Suma => ({
  cuotas: cuotas.length,
  MN: importe(cuotas, 'MN'),
  US: importe(cuotas, 'US'),
});

/** One for each month in which something is due, in the order of the list. */
export function porMes(cuotas: Cuota[]): Grupo[] {
  const deMes = (vence: string) => /^\d+\/0?(\d+)\/(\d{4})$/.exec(vence)?.slice(1).join('/') ?? '';
  return [...agrupar(cuotas, ({ vence }) => deMes(vence))].map(([clave, suyas]) => {
    const [mes = 0, año = 0] = clave.split('/').map(Number);
    if (!clave) return { ...sumarCuotas(suyas), nombre: 'Sin fecha', rotulo: ['Sin fecha'] };
    const ultimo = new Date(año, mes, 0);
    const nombre = tiempo.month(ultimo);
    return {
      ...sumarCuotas(suyas),
      nombre,
      rotulo: nombre.split(/(?<=-)/),
      desde: `01/${clave}`,
      hasta: `${ultimo.getDate()}/${clave}`,
    };
  });
}

const diaSemana = (fecha: string): string => {
  const [dia = 0, mes = 0, año = 0] = fecha.split('/').map(Number);
  const nombre = tiempo.dia_actual(new Date(año, mes - 1, dia));
  return nombre.charAt(0).toUpperCase() + nombre.slice(1);
};

/** Today and the six days that follow, whether anything is due or not. */
export function porDia(cuotas: Cuota[], hoy: string): Grupo[] {
  // Days as the server writes them may lack zeros.
  const porVence = agrupar(cuotas, ({ vence }) => sumaFecha(0, vence));
  return Array.from({ length: 7 }, (_, n) => {
    const dia = sumaFecha(n, hoy);
    const rotulo = [diaSemana(dia), dia.slice(0, 2)];
    return {
      ...sumarCuotas(porVence.get(dia) ?? []),
      nombre: rotulo.join(' '),
      rotulo,
      desde: dia,
      hasta: dia,
    };
  });
}

/** Four weeks from a Monday on. What was due before it counts in the first one. */
export function porSemana(cuotas: Cuota[], lunes: string): Grupo[] {
  const semanaDe = ({ vence }: Cuota) =>
    vence && String(Math.max(0, Math.floor(restaFechas(lunes, vence) / 7)));
  const semanas = agrupar(cuotas, semanaDe);
  return Array.from({ length: 4 }, (_, n) => {
    const desde = sumaFecha(7 * n, lunes);
    const hasta = sumaFecha(6, desde);
    const nombre = `Semana ${n + 1}`;
    const dias = [desde, hasta].map((dia) => Number.parseInt(dia, 10)).join(' al ');
    return { ...sumarCuotas(semanas.get(String(n)) ?? []), nombre, rotulo: [nombre, dias], desde, hasta };
  });
}
