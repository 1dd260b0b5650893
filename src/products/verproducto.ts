import { traer } from '../shell/traer.ts';
import type { vars } from './modinv.vars.ts';

/** Fetched with the first product that is looked at: most documents are written without one. */
let modulo: typeof import('./modinv.ts') | undefined;

/** Shows a product over a view of the page. `valorar` prices what goes with it, where that is for somebody. */
export async function verProducto(
  codigo: string,
  sobre: string,
  valorar?: typeof vars.valorar,
): Promise<void> {
  modulo ??= await traer(() => import('./modinv.ts'));
  if (!modulo) return;
  modulo.modinv.vars.valorar = valorar;
  modulo.modinv.fn.detalles(codigo, sobre);
}

/** Leaves the product for what lies below it. */
export const dejarProducto = (): void => void modulo?.modinv.aux.atras_detalle();
