import { type Columna, real } from '../shell/filas.ts';
import type { ColumnaRejilla, FormaRejilla } from '../shell/grid/rejilla.ts';

/** A value as the server typed it; what is neither a number nor a text is missing. */
export type Valor = string | number | undefined;
export type FilaPanel = Record<string, Valor>;

const comoVino = (columna: string): Columna<Valor> => ({
  columna,
  variable: 't',
  leer: (valor) => (typeof valor === 'string' || typeof valor === 'number' ? valor : undefined),
});

/** The columns c1, c2 ... of a report with so many titles. */
export const columnasDe = (titulos: string[]): Record<string, Columna<Valor>> =>
  Object.fromEntries(titulos.map((_, n) => [`c${n + 1}`, comoVino(`c${n + 1}`)]));

type Ancho = NonNullable<ColumnaRejilla<FilaPanel>['minimo']>;

/** How wide a column is at least, by its title; the first rule that fits holds. */
const anchos: Record<'number' | 'string', [titulo: RegExp, ancho: Ancho][]> = {
  number: [
    [/^%$/, '55px'],
    [/^(Cantidad|Actual|Anticipo|Vigente|Total|Valor|Neto|Activo|Pasivo)$/, '108px'],
    [/Total|Subtotal/, '112px'],
    [/^/, '31%'],
  ],
  string: [
    [/Fecha|Dias/, '110px'],
    [/^Suc$/, '52px'],
    [/^(Código|Moneda|Zona|Vendedor|Bloqueado|Motivo|Suc Cliente)$/, '77px'],
    [/^Banco$/, '200px'],
    [/^Sucursal Asignada$/, '119px'],
    [/^/, '40%'],
  ],
};

const comoNumero = real('').leer;

/** The table of any report. What stands in its first row decides how each column looks, and whether there is one. */
export function formaDe(titulos: string[], filas: FilaPanel[]): FormaRejilla<FilaPanel> {
  // Amounts of different currencies have no common sum.
  const moneda = `c${titulos.indexOf('Moneda') + 1}`;
  const sumable = new Set(filas.map((fila) => fila[moneda])).size < 2;
  const columnas = titulos.flatMap((titulo, n): ColumnaRejilla<FilaPanel>[] => {
    const campo = `c${n + 1}`;
    const clase = typeof filas[0]?.[campo];
    if (clase !== 'number' && clase !== 'string') return [];
    const ancho = anchos[clase].find(([regla]) => regla.test(titulo))?.[1] as Ancho;
    // Amounts, days and codes stay in one piece; long texts are broken into lines.
    const medida = clase === 'string' && ancho.endsWith('%') ? { ancho } : { minimo: ancho };
    if (clase === 'string') return [{ titulo, ...medida, valor: (fila) => String(fila[campo] ?? '') }];
    const valor = (fila: FilaPanel) => comoNumero(fila[campo]);
    return [{ titulo, ...medida, valor, ...(sumable && { total: 'suma' }) }];
  });
  return { llena: true, columnas };
}

/** How many columns a chart shows on a screen of this width. */
export function puntosVisibles(puntos: number, ancho: number): number {
  if (puntos >= 11 && ancho < 500) return 10;
  return puntos >= 30 && ancho < 800 ? 30 : puntos;
}
