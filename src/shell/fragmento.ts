import { render, type TemplateResult } from 'lit-html';

/** Draws a template once, as nodes that can be put anywhere and changed afterwards. */
export function fragmento(vista: TemplateResult): DocumentFragment {
  const nodos = document.createDocumentFragment();
  render(vista, nodos);
  return nodos;
}

/** Draws a single element. */
export const elemento = <E extends Element = HTMLElement>(vista: TemplateResult): E =>
  fragmento(vista).firstElementChild as E;

export const porId = <E extends HTMLElement = HTMLElement>(id: string): E | null =>
  document.getElementById(id) as E | null;

/** Puts a text into an element, if the page has it. */
export function escribir(id: string, texto: string | number): void {
  const lugar = porId(id);
  if (lugar) lugar.textContent = String(texto);
}

/** Shows or hides a view, where the page has it. */
export const mostrar = (id: string, visible: boolean): void => {
  porId(id)?.toggleAttribute('hidden', !visible);
};
