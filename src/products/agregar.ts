import './agregar.css';
import { html, type TemplateResult } from 'lit-html';
import { PackagePlus } from 'lucide';
import { icono } from '../shell/iconos.ts';

/** Stands above the lines of a document: takes the text to look for, and leads to the picker. */
export const buscarProducto = (
  buscado: string,
  escribir: (texto: string) => void,
  buscar: () => void,
): TemplateResult => html`
  <form
    class="agregar"
    role="search"
    @submit=${(envio: Event) => {
      envio.preventDefault();
      buscar();
    }}
  >
    <input
      id="var_items_busq"
      type="search"
      enterkeyhint="search"
      autocomplete="off"
      autocorrect="off"
      placeholder="Buscar..."
      aria-label="Buscar producto"
      .value=${buscado}
      @input=${({ target }: Event) => escribir((target as HTMLInputElement).value)}
    />
    <button>${icono(PackagePlus)}Agregar</button>
  </form>
`;
