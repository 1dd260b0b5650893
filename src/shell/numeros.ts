/** Puts "," between groups of three digits of the part before the decimals. */
const agrupar = (numero: string) =>
  numero.replace(/^(-?\d+)/, (entera) => entera.replace(/\B(?=(\d{3})+$)/g, ','));

/** A very small number would otherwise be written as 2.7e-17, whose first digits look like a quantity. */
const sinExponente = (numero: number) =>
  numero.toLocaleString('en', { maximumFractionDigits: 20, useGrouping: false });

/** Rounds halves up and writes exactly that many decimals, without the errors of binary fractions. */
export function redondear(numero: number, decimales: number): string {
  const escala = 10 ** decimales;
  return (Math.round((numero + Number.EPSILON * Math.abs(numero)) * escala) / escala).toFixed(decimales);
}

/** Stands where a number is missing or can't be read. */
const sinNumero = '—';

/** What a server means that keeps 17.65 in four bytes and gives back 17.6499996185, or fewer digits of it. */
function deCuatroBytes(numero: number): number {
  const { length } = String(numero).split('.')[1] ?? '';
  const corto = Number(numero.toPrecision(7));
  // Money may look like that by chance, but has fewer decimals.
  return length > 6 && Number(Math.fround(corto).toFixed(length)) === numero ? corto : numero;
}

/** A number as it is, without the errors of binary fractions that come with the sums of some servers. */
export function cifra(numero: number): string {
  if (Number.isNaN(numero)) return sinNumero;
  return String(Number.isInteger(numero) ? numero : Number(deCuatroBytes(numero).toPrecision(15)));
}

/** So many of something: 1 Día, 2 Días. */
export const cuantos = (numero: number, nombre: string): string =>
  `${cifra(numero)} ${nombre}${numero === 1 ? '' : 's'}`;

/**
 * An amount with "," between thousands and that many decimals. It takes texts that are already formatted and
 * never shows a sign; `divisas` keeps it. Nothing, as of a total that isn't there yet, is 0.
 */
export function number_format(cantidad?: number | string | null, decimales = 0): string {
  if (Number.isNaN(cantidad)) return sinNumero;
  const texto = typeof cantidad === 'number' ? sinExponente(cantidad) : (cantidad ?? '');
  const numero = Number.parseFloat(texto.replace(/[^\d.]/g, ''));
  return agrupar(redondear(numero || 0, decimales));
}

/** Money: two decimals, "," between thousands, and the sign. What is no number is a dash, never 0.00. */
export function divisas(cantidad: number | string): string {
  const valor = cantidad === '' ? Number.NaN : Number(cantidad);
  // Adding 0 makes what is left of a tiny negative amount a plain zero.
  return Number.isFinite(valor) ? agrupar((Number(redondear(valor, 2)) + 0).toFixed(2)) : sinNumero;
}

/** Money with its sign, and with its currency where there may be several: $ 2,000.00 MN */
export const importe = (valor: number, moneda = ''): string =>
  Number.isFinite(valor) ? `$ ${divisas(valor)} ${moneda}`.trimEnd() : divisas(valor);

/** Adds without the errors of binary fractions: 0.57 and 1 make 1.57. */
export const sumar = (...numeros: number[]): number =>
  Number(numeros.reduce((suma, uno) => suma + deCuatroBytes(uno), 0).toFixed(6));

/**
 * Cuts a number after that many decimals, without rounding. Some columns keep 17.65 in four bytes, and give back
 * 17.6499996, and a difference may be 199.99999999999997: they are 17.65 and 200.
 */
export function toFixedDown(numero: number, digitos: number): number {
  const cercano = Number(redondear(numero, digitos));
  // To nine digits, which tell a number of four bytes from its neighbours.
  const es = (otro: number) => Math.abs(numero - otro) <= Math.abs(numero) * 5e-9;
  if (es(cercano) || es(Math.fround(cercano))) return cercano;
  const [entera, decimales = ''] = sinExponente(numero).split('.');
  // Adding 0 makes what is left of a tiny negative number a plain zero.
  return decimales.length > digitos ? Number(`${entera}.${decimales.slice(0, digitos)}`) + 0 : numero;
}

/** A number of bytes: 1023 b, 1.5 Kb, 12 Mb. */
export function textoTamano(bytes: number): string {
  if (Number.isNaN(bytes)) return sinNumero;
  if (bytes < 1024) return `${bytes} b`;
  const [unidad, nombre] = bytes < 1024 ** 2 ? [1024, 'Kb'] : [1024 ** 2, 'Mb'];
  return `${Number(redondear(bytes / unidad, 2))} ${nombre}`;
}

/** Colours of chart series and points, in turns. */
export const color_chart = (numero: number): string => (numero % 2 === 0 ? '#67C0AB' : '#B1D1E4');
