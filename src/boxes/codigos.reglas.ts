import { cajaDeCodigo, contenidoGS1, leerGS1, leerSerie } from '../shell/gs1.ts';
import { conControl } from './etiquetas.reglas.ts';

/** What the codes on the boxes hold: the company's own label, the box number, or a number that ends with it. */
export const modosLectura = ['GS1', 'ScanCaja', 'descomp_cuatro'] as const;
export type ModoLectura = (typeof modosLectura)[number];

const serieDe = (codigo: string) => contenidoGS1(leerGS1(codigo) ?? [], '21') ?? '';

/** What a code says of its box. The number is empty when it can't be told. */
export interface CajaLeida {
  caja: string;
  /** Only the company's own labels name it. */
  packing?: number;
}

/**
 * The box that a code stands on. `plantilla` is how the packing's supplier writes his codes: those of 1 to 3 have a way of
 * their own, whatever the mode.
 */
export function cajaLeida(codigo: string, plantilla: string, modo: ModoLectura): CajaLeida {
  if (plantilla === '3') return { caja: cajaDeCodigo(codigo) };
  if (plantilla === '1' || plantilla === '2') return { caja: serieDe(codigo) };
  if (modo === 'ScanCaja') return { caja: cajaDeCodigo(codigo) };
  return modo === 'descomp_cuatro' ? { caja: codigo.slice(-4) } : etiquetaLeida(codigo);
}

/** Whether a code is that of a product, which stands on its boxes too. Some box numbers look so. */
export function esDeProducto(codigo: string): boolean {
  const completo = codigo.padStart(14, '0');
  return /^(?!00)\d{12,14}$/.test(codigo) && conControl(completo.slice(0, -1)) === completo;
}

/** Packing and box of one of the company's own labels. */
export const etiquetaLeida = (codigo: string): { packing: number; caja: string } =>
  leerSerie(serieDe(codigo));

/** What one of the company's labels says: the box with its weight in pounds, and the product in GS1 numbers. */
interface EtiquetaLeida {
  packing: number;
  caja: string;
  peso: string;
  codigo: string;
}

/** Reads a label of the company with that GS1 prefix; nothing when it's another's. */
export function etiquetaGeneralLeida(codigo: string, prefijo: string): EtiquetaLeida | undefined {
  const elementos = leerGS1(codigo) ?? [];
  const gtin = contenidoGS1(elementos, '01') ?? '';
  const { packing, caja } = leerSerie(contenidoGS1(elementos, '21') ?? '');
  const lugar = gtin.indexOf(prefijo);
  if (!caja || !prefijo || (gtin && lugar < 0)) return undefined;
  // The last digit only checks the others.
  const producto = gtin.slice(lugar + prefijo.length, -1);
  return { packing, caja, peso: contenidoGS1(elementos, '3202') ?? '', codigo: producto };
}
