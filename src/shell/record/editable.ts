import './editable.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { boleanos } from '../listas.ts';

export type Forma = 'parrafo' | 'linea' | 'tel' | 'email' | 'lista' | 'bandera';
export type Opcion = [codigo: string, texto: string];

interface Editable {
  id: string;
  forma?: Forma;
  etiqueta: string;
  /** The title above is the field's name, so nothing stands before it. */
  bajoTitulo?: boolean;
  valor: string;
  /** What the server has. While the field holds something else, it's marked. */
  guardado: string;
  /** What a typed code stands for, said behind it. */
  significado?: string;
  /** For a list. A code that none of them has is offered too. */
  opciones?: Opcion[];
  escribir(valor: string): void;
}

/** About as many as a phone shows; newer browsers make the field fit by themselves. */
const lineas = (texto: string) => Math.min(6, Math.ceil(texto.length / 26) || 1);

/** Which keyboard a phone shows. Fields of type `email` would change what was typed: "ñandú.mx", or a blank. */
const teclados = { linea: 'text', tel: 'tel', email: 'email' };

function control(campo: Editable): TemplateResult {
  const { id, forma = 'linea', valor, guardado, opciones = [], escribir } = campo;
  const clase = valor === guardado ? '' : 'cambiado';
  const nombre = campo.bajoTitulo ? campo.etiqueta : nothing;
  const leer = ({ target }: Event) => escribir((target as HTMLInputElement).value);
  if (forma === 'parrafo')
    return html`<textarea id=${id} class=${clase} aria-label=${nombre} rows=${lineas(valor)} .value=${valor} @input=${leer}></textarea>`;
  if (forma === 'bandera')
    return html`<button type="button" role="switch" aria-checked=${valor === 'true'} id=${id} class="bandera ${clase}"
      @click=${() => escribir(String(valor !== 'true'))}>${boleanos(valor)}</button>`;
  if (forma !== 'lista')
    return html`<input id=${id} class=${clase} aria-label=${nombre} inputmode=${teclados[forma]}
      autocomplete="off" autocapitalize=${forma === 'email' ? 'none' : nothing} .value=${valor} @input=${leer} />`;
  const todas = opciones.some(([codigo]) => codigo === valor) ? opciones : [...opciones, [valor, valor]];
  return html`<select id=${id} class=${clase} @change=${leer}>
    ${todas.map(([codigo, texto]) => html`<option value=${codigo} .selected=${codigo === valor}>${texto}</option>`)}
  </select>`;
}

/** A value of a record that can be changed, in the line of the others. */
export const editable = (campo: Editable): TemplateResult => html`
  <label class="editable">
    ${campo.bajoTitulo ? nothing : html`<span>${campo.etiqueta}</span>`}${control(campo)}
    ${campo.significado ? html`<small>${campo.significado}</small>` : nothing}
  </label>
`;
