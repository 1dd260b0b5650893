import './editable.css';
import { html, type TemplateResult } from 'lit-html';
import { type Campo, campo } from './formulario.ts';

type Editable = Campo & {
  /** What the server has. While the field holds something else, it's marked; without it, always. */
  guardado: Campo['valor'] | undefined;
  /** The title above is the field's name, so none stands before it. */
  bajoTitulo?: boolean;
};

/** A value of a stored record that can be changed, in the line of the others. */
export const editable = ({ guardado, bajoTitulo = false, ...uno }: Editable): TemplateResult => html`
  <div class="editable ${bajoTitulo ? 'bajo-titulo' : ''}">
    ${campo({ ...uno, cambiado: uno.valor !== guardado })}
  </div>
`;
