/** Chance that comes out the same in every run, so that tests and screenshots can rely on the demo data. */
export class Azar {
  constructor(private semilla: number) {}

  /** From 0 up to 1. */
  fraccion(): number {
    this.semilla = (this.semilla + 0x6d2b79f5) | 0;
    let mezcla = Math.imul(this.semilla ^ (this.semilla >>> 15), 1 | this.semilla);
    mezcla = (mezcla + Math.imul(mezcla ^ (mezcla >>> 7), 61 | mezcla)) ^ mezcla;
    return ((mezcla ^ (mezcla >>> 14)) >>> 0) / 2 ** 32;
  }

  /** A whole number, both ends included. */
  entre(menor: number, mayor: number): number {
    return menor + Math.floor(this.fraccion() * (mayor - menor + 1));
  }

  elegir<T>(lista: readonly T[]): T {
    return lista[this.entre(0, lista.length - 1)] as T;
  }

  /** True in so many of a hundred cases. */
  suerte(porciento: number): boolean {
    return this.fraccion() * 100 < porciento;
  }
}

/** The day so many days after today, as "dd/mm/yyyy". */
export function dia(desdeHoy: number): string {
  const fecha = new Date();
  fecha.setDate(fecha.getDate() + desdeHoy);
  return diaDe(fecha);
}

export const conCeros = (numero: number, cifras: number): string => String(numero).padStart(cifras, '0');
const dosCifras = (...numeros: number[]) => numeros.map((uno) => conCeros(uno, 2));

/** A moment's day as "dd/mm/yyyy" and its time as "hh:mm:ss", in local time. */
export const diaDe = (fecha: Date): string =>
  dosCifras(fecha.getDate(), fecha.getMonth() + 1, fecha.getFullYear()).join('/');
export const horaDe = (fecha: Date): string =>
  dosCifras(fecha.getHours(), fecha.getMinutes(), fecha.getSeconds()).join(':');

export const centavos = (importe: number): number => Math.round(importe * 100) / 100;
