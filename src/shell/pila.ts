import { porId } from './fragmento.ts';

/** The page's views that are open, the one in sight last. */
let abiertas: string[] = [];

/** Where the keyboard was in a view when another one covered it, so that nobody begins at its top again. */
const dejados = new WeakMap<HTMLElement, Element>();

/** Lets the keyboard scroll what a view holds, also where there is nothing to press. */
export function alcanzable(id: string): HTMLElement | undefined {
  const vista = porId(id);
  const cuerpo = vista?.matches('main') ? vista : vista?.querySelector('main');
  if (cuerpo) cuerpo.tabIndex = 0;
  return cuerpo ?? undefined;
}

/** Puts the keyboard where the user is. On a text field a phone would open its own. */
function enfocar(vista: HTMLElement): void {
  const cuerpo = alcanzable(vista.id);
  const dejado = dejados.get(vista);
  dejados.delete(vista);
  if (vista.contains(document.activeElement)) return;
  const vuelve =
    dejado instanceof HTMLElement && dejado.checkVisibility() && !dejado.matches('input, textarea');
  // A map has nothing but its way back.
  const lugar = vuelve ? dejado : (cuerpo ?? vista.querySelector('button'));
  lugar?.focus({ preventScroll: true });
}

function mostrarUltima(): void {
  let nueva: HTMLElement | undefined;
  for (const vista of document.querySelectorAll<HTMLElement>('body > .vista')) {
    const oculta = vista.id !== abiertas.at(-1);
    const cerrada = !abiertas.includes(vista.id);
    // Opened again it shows another record.
    if (cerrada) dejados.delete(vista);
    if (oculta === vista.hidden) continue;
    const { activeElement } = document;
    if (oculta && !cerrada && activeElement && vista.contains(activeElement))
      dejados.set(vista, activeElement);
    vista.hidden = oculta;
    if (!oculta) nueva = vista;
  }
  if (nueva) enfocar(nueva);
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

/**
 * The keyboard, and who hears the page, are never left nowhere: when what they were on goes away, and when the page
 * begins, they go on in the view in sight. While they are in another window, or beside the app's frame, they stay there.
 */
export function cuidarFoco(): void {
  // Not known to iPhones before iOS 17.4.
  Element.prototype.checkVisibility ??= function () {
    return this.getClientRects().length > 0;
  };
  const comprobar = () => {
    if (!document.hasFocus()) return;
    const vista = porId(vistaEnFrente() ?? '');
    const perdido = document.activeElement === document.body && !document.querySelector('dialog[open]');
    if (perdido && vista) enfocar(vista);
  };
  document.addEventListener('focusout', () => setTimeout(comprobar));
  window.addEventListener('focus', () => setTimeout(comprobar));
  comprobar();
}

/** Whether a view is the one in sight. */
export const enFrente = (id: string): boolean => abiertas.at(-1) === id && porId(id)?.hidden === false;

/** The view in sight. */
export const vistaEnFrente = (): string | undefined =>
  abiertas.at(-1) ?? document.querySelector('body > .vista:not([hidden])')?.id;
