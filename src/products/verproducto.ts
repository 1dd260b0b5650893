import { traer } from '../shell/traer.ts';

/** Fetched with the first product that is looked at: most documents are written without one. */
let modulo: typeof import('./modinv.ts') | undefined;

/** Shows a product over a view of the page. */
export async function verProducto(codigo: string, sobre: string): Promise<void> {
  modulo ??= await traer(() => import('./modinv.ts'));
  modulo?.modinv.fn.detalles(codigo, sobre);
}

/** Leaves the product for what lies below it. */
export const dejarProducto = (): void => void modulo?.modinv.aux.atras_detalle();
