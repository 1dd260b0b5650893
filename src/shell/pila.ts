import { porId } from './fragmento.ts';

/** The page's views that are open, the one in sight last. */
let abiertas: string[] = [];

/** Where the keyboard was in a view when another one covered it, so that nobody begins at its top again. */
const dejados = new WeakMap<HTMLElement, Element>();

function mostrarUltima(): void {
  for (const vista of document.querySelectorAll<HTMLElement>('body > .vista')) {
    const oculta = vista.id !== abiertas.at(-1);
    if (oculta === vista.hidden) continue;
    const { activeElement } = document;
    if (oculta && activeElement && vista.contains(activeElement)) dejados.set(vista, activeElement);
    vista.hidden = oculta;
    const dejado = dejados.get(vista);
    // On a text field a phone would open its keyboard.
    if (!oculta && dejado instanceof HTMLElement && !dejado.matches('input, textarea'))
      dejado.focus({ preventScroll: true });
  }
}

/** What the page itself began with lies below all others. */
const primeras = (): string[] =>
  [...document.querySelectorAll<HTMLElement>('body > .vista:not([hidden])')].map(({ id }) => id);

/** Shows a view over the one in sight. One that is already open comes back, and what lay over it is closed. */
export function verVista(id: string): void {
  if (!abiertas.length) abiertas = primeras().filter((otra) => otra !== id);
  const lugar = abiertas.indexOf(id);
  abiertas = lugar < 0 ? [...abiertas, id] : abiertas.slice(0, lugar + 1);
  mostrarUltima();
}

/** Closes a view with all that lies over it, and shows the one below. One that isn't open changes nothing. */
export function cerrarVista(id: string): void {
  const lugar = abiertas.indexOf(id);
  if (lugar < 0) return;
  abiertas = abiertas.slice(0, lugar);
  mostrarUltima();
}

/** Whether a view is the one in sight. */
export const enFrente = (id: string): boolean => abiertas.at(-1) === id && porId(id)?.hidden === false;

/** The view in sight. */
export const vistaEnFrente = (): string | undefined =>
  abiertas.at(-1) ?? document.querySelector('body > .vista:not([hidden])')?.id;
