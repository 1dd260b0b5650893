import { leerImagen } from '../dibujos/index.ts';
import type { Valor } from './base.ts';
import type { Tipo } from './dialecto.ts';

/** The day of a "d/m/yyyy" text as a number that grows with time. Works on bytes: it runs for every comparison. */
function claveDia(memoria: Uint8Array, inicio: number, largo: number): number {
  let dia = 0;
  let mes = 0;
  let parte = 0;
  for (let n = inicio; n < inicio + largo; n++) {
    const letra = memoria[n] as number;
    if (letra === 47) {
      dia = mes;
      mes = parte;
      parte = 0;
    } else parte = parte * 10 + letra - 48;
  }
  return parte * 10_000 + mes * 100 + dia;
}

export const compararFechas = (
  memoria: Uint8Array,
  a: number,
  largoA: number,
  b: number,
  largoB: number,
): number => claveDia(memoria, a, largoA) - claveDia(memoria, b, largoB);

/** "5/1/2024" as "05/01/2024"; without a day, all zeros. */
function diaCompleto(valor: Valor): string {
  const [dia = '', mes = '', anio = ''] = String(valor ?? '').split('/');
  return `${dia.padStart(2, '0')}/${mes.padStart(2, '0')}/${anio.padStart(4, '0')}`;
}

/** The same day as other servers write it: "01/05/24". */
export const diaCorto = (dia: string): string => dia.replace(/^(..).(..).(..)/, '$2/$1/');

/** The second server's form of the same day. */
export const diaIso = (dia: string): string => `${dia.split('/').reverse().join('-')}T00:00:00.000Z`;

/** Day (0), month (1) or year (2) of a date as a number. */
export const parteDeFecha = (fecha: Valor, parte: number): number =>
  Number(String(fecha ?? '').split('/')[parte]) || 0;

const comodines: Record<string, string> = { '%': '.*', _: '.' };

let ultimo = { patron: '', expresion: /^$/ };

/** LIKE for any alphabet; SQLite's own takes "Ñ" and "ñ" for different letters. A pattern runs over many rows. */
export function parecido(patron: string, texto: string): boolean {
  if (patron !== ultimo.patron) {
    const partes = [...patron].map((una) => comodines[una] ?? una.replace(/[.*+?^${}()|[\]\\]/, '\\$&'));
    ultimo = { patron, expresion: new RegExp(`^${partes.join('')}$`, 'isu') };
  }
  return ultimo.expresion.test(texto);
}

const numero = (valor: Valor): number => Number(valor) || 0;

/** Whole number; a time of day is its seconds since midnight. */
function entero(valor: Valor): number {
  if (typeof valor !== 'string' || !valor.includes(':')) return Math.trunc(numero(valor));
  const [horas = 0, minutos = 0, segundos = 0] = valor.split(':').map(Number);
  return horas * 3600 + minutos * 60 + segundos;
}

/** A value in the form of its result variable. */
export function escribir(valor: Valor, tipo: Tipo, conFecha: (dia: string) => string): string | number {
  switch (tipo) {
    case 'entero':
      return entero(valor);
    case 'real':
      return numero(valor);
    case 'fecha':
      return conFecha(diaCompleto(valor));
    case 'logico':
      return String(valor === 1 || String(valor).toLowerCase() === 'true');
    case 'imagen':
      return leerImagen(String(valor ?? ''));
    default:
      return String(valor ?? '');
  }
}
