import './guardados.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Send } from 'lucide';
import { type Entrada, entrada } from '../entradas.ts';
import { type IdsPestanas, vistaDetalle } from '../record/detalle.ts';
import { barraEnviar } from '../record/formulario.ts';
import { cabecera, vacia } from '../vistas.ts';

export const vistaMenu = (
  titulo: string,
  secciones: [titulo: string, entradas: Entrada[]][],
): TemplateResult => html`
  <section id="v_menu" class="vista">
    ${cabecera(titulo, { id: 'titulo' })}
    <main class="contenido menu-documentos">
      ${secciones.map(
        ([nombre, entradas]) => html`
          ${nombre ? html`<h2 class="titulo-seccion">${nombre}</h2>` : nothing}
          <div class="entradas">${entradas.map(entrada)}</div>
        `,
      )}
    </main>
  </section>
`;

export interface IdsLista {
  vista: string;
  titulo: string;
  cuenta: string;
}

/** Label and value lines; the last is the amount, which stands out. */
export type Renglones = [etiqueta: string, valor: unknown][];

export const ficha = (renglones: Renglones, alTocar: () => void) => html`
  <button class="tarjeta guardado" @click=${alTocar}>
    ${renglones.map(([etiqueta, valor]) => html`<span class="etiqueta">${etiqueta}</span><span>${valor}</span>`)}
  </button>
`;

/** The documents of one kind; without `fichas` they are still being read. */
export const vistaLista = (
  { vista, titulo, cuenta }: IdsLista,
  texto: string,
  volver: () => void,
  fichas?: [renglones: Renglones, alTocar: () => void][],
): TemplateResult => html`
  <section id=${vista} class="vista" hidden>
    ${cabecera(texto, {
      volver,
      id: titulo,
      controles: html`<span id=${cuenta} class="cuenta">${fichas?.length}</span>`,
    })}
    <main class="contenido fichas">
      ${fichas?.length ? fichas.map((una) => ficha(...una)) : fichas && vacia('Sin registros')}
    </main>
  </section>
`;

export const idsDetalle: IdsPestanas = { contenido: 'pd_contenido', pagina: 'pd_pestana', boton: 'pd_tab' };

interface DetalleGuardado {
  titulo: string;
  paginas: [titulo: string, pagina: TemplateResult][];
  volver(): void;
  /** Missing for a document that the server has. */
  enviar?(): void;
  controles?: unknown;
}

export const vistaGuardado = (uno: DetalleGuardado): TemplateResult =>
  vistaDetalle({
    id: 'v_pedido_detalle',
    idTitulo: 'pd_titulo',
    titulo: uno.titulo,
    volver: uno.volver,
    controles: uno.controles,
    pie: uno.enviar && barraEnviar('Enviar', uno.enviar, Send),
    ids: idsDetalle,
    pestanas: uno.paginas,
  });
