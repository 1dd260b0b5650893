const dos = (numero: number | string) => padNmb(numero, 2);

const mismoDia = (a: Date, b: Date) => a.toDateString() === b.toDateString();

/** Dates and times in the forms that the screens show and the servers expect: dd/mm/yyyy and HH:MM. */
export const tiempo = {
  dia: ['domingo', 'lunes', 'martes', 'miércoles', 'jueves', 'viernes', 'sábado'],
  dia_mid: ['dom', 'lun', 'mar', 'mié', 'jue', 'vie', 'sáb'],
  dia_min: ['D', 'L', 'M', 'X', 'J', 'V', 'S'],
  mes: [
    'enero',
    'febrero',
    'marzo',
    'abril',
    'mayo',
    'junio',
    'julio',
    'agosto',
    'septiembre',
    'octubre',
    'noviembre',
    'diciembre',
  ],
  mes_min: ['ene', 'feb', 'mar', 'abr', 'may', 'jun', 'jul', 'ago', 'sep', 'oct', 'nov', 'dic'],

  fecha: (cuando: Date): string =>
    `${dos(cuando.getDate())}/${dos(cuando.getMonth() + 1)}/${cuando.getFullYear()}`,

  /** 5/3/2024, as some servers are told; users read `fecha`. */
  corta: (cuando: Date): string => [cuando.getDate(), cuando.getMonth() + 1, cuando.getFullYear()].join('/'),

  /** HH:MM, and with mode 2 the seconds as well. */
  horas(cuando: Date, modo?: number): string {
    const partes = [cuando.getHours(), cuando.getMinutes(), ...(modo === 2 ? [cuando.getSeconds()] : [])];
    return partes.map(dos).join(':');
  },

  /** A moment as users read it: 05/03/2024 09:07 */
  momento: (cuando: Date): string => `${tiempo.fecha(cuando)} ${tiempo.horas(cuando)}`,

  /** A date text with the zeros that it may lack: 5/3/2024 becomes 05/03/2024. */
  completa: (fecha: string): string =>
    fecha.replace(/^(\d\d?)\/(\d\d?)(?=\/)/, (_, dia, mes) => `${dos(dia)}/${dos(mes)}`),

  /** A server's time of day, in seconds since midnight, as HH:MM:SS. */
  hora(segundos: number | string): string {
    const total = Number(segundos);
    const horas = Math.floor(total / 3600);
    const minutos = Math.floor((total - horas * 3600) / 60);
    const resto = Math.round((total - horas * 3600 - minutos * 60) * 100) / 100;
    return [horas, minutos, resto].map((parte) => (parte < 10 ? `0${parte}` : parte)).join(':');
  },

  month: (cuando: Date): string => `${tiempo.mes[cuando.getMonth()]}-${cuando.getFullYear()}`,

  /** Swaps day and month. */
  reordenar: (fecha: string): string => fecha.replace(/^([^/]*)\/([^/]*)/, '$2/$1'),

  hoy: (cuando: Date): boolean => mismoDia(cuando, new Date()),

  manana(cuando: Date): boolean {
    const siguiente = new Date();
    siguiente.setDate(siguiente.getDate() + 1);
    return mismoDia(cuando, siguiente);
  },

  dia_actual: (cuando: Date): string => tiempo.dia[cuando.getDay()] ?? '',

  /** lunes, 3 de marzo de 2024 */
  larga: (cuando: Date): string =>
    `${tiempo.dia[cuando.getDay()]}, ${cuando.getDate()} de ${tiempo.mes[cuando.getMonth()]} de ${cuando.getFullYear()}`,
};

export const unDia = 24 * 60 * 60 * 1000;

/** The day at midnight UTC, where every day is equally long. */
export function diaUTC(fecha: string): number {
  const [dia = 0, mes = 0, año = 0] = fecha.split(/[/-]/).map(Number);
  return Date.UTC(año, mes - 1, dia);
}

/** The ISO week that holds the date, 1 to 53; the year it belongs to isn't told. */
export function semanaISO(fecha: string): number {
  // A week belongs to the year of its Thursday.
  const jueves = diaUTC(getMonday(fecha)) + 3 * unDia;
  return Math.floor((jueves - Date.UTC(new Date(jueves).getUTCFullYear(), 0, 1)) / unDia / 7) + 1;
}

/** Whole days from the first date to the second. */
export const restaFechas = (primera: string, segunda: string): number =>
  Math.floor((diaUTC(segunda) - diaUTC(primera)) / unDia);

const deUTC = (dia: number): string => {
  const fecha = new Date(dia);
  return [dos(fecha.getUTCDate()), dos(fecha.getUTCMonth() + 1), fecha.getUTCFullYear()].join('/');
};

/** The day so many days after a dd/mm/yyyy text. */
export const sumaFecha = (dias: number, fecha: string): string => deUTC(diaUTC(fecha) + dias * unDia);

/** The Monday of the week that holds the day. */
export const getMonday = (fecha: string): string =>
  sumaFecha(-((new Date(diaUTC(fecha)).getUTCDay() + 6) % 7), fecha);

export function secondsToTime(segundos: number): string {
  const horas = Math.floor(segundos / 3600);
  const minutos = Math.floor((segundos - horas * 3600) / 60);
  return [horas, minutos, segundos - horas * 3600 - minutos * 60].map(dos).join(':');
}

export const padNmb = (valor: number | string, ancho: number): string => String(valor).padStart(ancho, '0');
