import { traer } from '../shell/traer.ts';
import type { Abierto } from './estado.ts';

/** The product picker, once it was opened: the form is there before it. */
let selector: typeof import('./productos.ts') | undefined;

/** Opens the product picker, with the prices that hold for this document, and searches a text that was typed already. */
export async function agregar_item(una: Abierto, texto = ''): Promise<void> {
  selector ??= await traer(() => import('./productos.ts'));
  selector?.buscar(una, texto);
}

/** Forgets what was found in the picker: it was priced for the document's head as it was. */
export const olvidarHallados = (): void => selector?.vaciar();
