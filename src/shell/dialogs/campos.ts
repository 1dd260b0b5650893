import { html } from 'lit-html';
import { porId } from '../fragmento.ts';

const falta = '#FB8F8D';
const cambio = '#B0E374';

/** What a user changes in a form; a button can hold a yes or no. */
type Campo = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement | HTMLButtonElement;
const campos = 'input, select, textarea, button[value]';

/** Points at what is missing: each place flashes for two seconds with the field in it, and the first comes into view. */
export function avisarFaltas(...lugares: HTMLElement[]): void {
  lugares[0]?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  for (const lugar of lugares)
    for (const uno of [lugar, ...lugar.querySelectorAll('input, select, textarea, .elegir')])
      uno.animate({ background: [falta, falta] }, 2000);
}

/** Marks what differs from its stored value, and takes the mark away when it no longer does. */
export function marcarCambio(lugar: HTMLElement, cambiado: boolean): void {
  lugar.style.background = cambiado ? cambio : '';
}

const iniciales = new WeakMap<EventTarget, string>();

/** Whether a field of a form that is followed holds something else than at the beginning. */
export const haCambiado = (campo: Campo): boolean => iniciales.get(campo) !== campo.value;

/** Gives a field the value that it's compared with, and shows whether it differs. */
export function fijarInicial(campo: Campo, valor = campo.value): void {
  iniciales.set(campo, valor);
  marcarCambio(campo, haCambiado(campo));
}

const revisar = ({ target }: Event): void => {
  const campo = target as Campo;
  if (iniciales.has(campo)) marcarCambio(campo, haCambiado(campo));
};

/**
 * From now on the form's fields show whether they differ from what they hold at this moment. After a save or
 * with another record, another call begins anew.
 */
export function seguirCambios(formulario: HTMLElement): void {
  for (const campo of formulario.querySelectorAll<Campo>(campos)) fijarInicial(campo);
  formulario.addEventListener('input', revisar);
}

/** Written so that no text can be read in two ways: a refusal takes no longer than the text is long. */
const formaCorreo = /^\w+(?:[.-]\w+)*@\w+(?:[.-]\w+)*\.\w{2,3}$/;

/** Whether a field holds an e-mail address; one that doesn't stays painted until the next check. */
export function ValidateEmail(id: string): boolean {
  const campo = porId<HTMLInputElement>(id);
  if (!campo) return false;
  const valido = formaCorreo.test(campo.value);
  campo.style.background = valido ? '' : falta;
  return valido;
}

/** Typing into a field takes the warning off the element around it. */
export function onkey(id: string): void {
  const celda = porId(id)?.parentElement;
  if (celda) celda.style.background = '';
}

/** Makes a field ready for the next code of a scanner that types like a keyboard. */
export function handheld_universal(id: string): void {
  const campo = porId<HTMLInputElement>(id);
  if (!campo) return;
  campo.value = '';
  campo.focus();
}

/** A number to call and an address to write to, at a tap. */
export const telefono = (numero: string) =>
  numero && html`<a class="refe" href="tel:${numero}">${numero}</a>`;
export const email = (direccion: string) =>
  direccion && html`<a class="refe" href="mailto:${direccion}">${direccion}</a>`;
