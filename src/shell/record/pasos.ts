import { html } from 'lit-html';
import { dialogo } from '../dialogs/dialogos.ts';
import { link, permitida } from '../menu/accesos.ts';
import type { Abierta } from '../vista.ts';

/**
 * One thing that a save does on the server; true when the server has it. It may run again after a failure, also of a
 * later step, so it looks into the state for what is already stored, and keeps there what it stored itself.
 */
export type Paso = () => Promise<boolean>;

/**
 * Saves a form that takes several requests: once however often it's tapped, each step after the one before has
 * succeeded. The step that fails has told the user why, and the next save goes on from there. True when the server has
 * everything and the user is still there.
 */
export const guardarEnOrden = <E>(una: Abierta<E>, ...pasos: Paso[]): Promise<boolean> =>
  una.guardar(async () => {
    for (const paso of pasos) if (!(await paso())) return false;
    return true;
  });

/** What was just added is the last card of the page in sight, which may be long. */
export function verUltima(): void {
  const cartas = document.querySelectorAll(
    '.vista:not([hidden]) [role=tabpanel]:not([hidden]) .tarjetas > *',
  );
  [...cartas].at(-1)?.scrollIntoView({ block: 'nearest' });
}

/**
 * Tells the user what was stored, and lets him choose where to go on: to what he may open of these pages, or on with the
 * form, which is also where going back leads.
 */
export async function seguirCon(
  mensaje: string,
  continuar: string,
  paginas: Record<string, string>,
): Promise<void> {
  const abiertas = Object.entries(paginas).filter(([, pagina]) => permitida(pagina));
  const pagina = await dialogo(
    html`<p>${mensaje}</p>
      <button value="" autofocus>${continuar}</button>
      ${abiertas.map(([nombre, pagina]) => html`<button value=${pagina}>${nombre}</button>`)}`,
    'acciones',
    { mensaje: true },
  );
  if (pagina) await link(pagina);
}
