import './guardados.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Send } from 'lucide';
import { type Entrada, entrada } from '../entradas.ts';
import { icono } from '../iconos.ts';
import { type IdsPestanas, vistaDetalle } from '../record/detalle.ts';
import { cabecera } from '../vistas.ts';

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

export const vistaLista = (
  { vista, titulo, cuenta }: IdsLista,
  texto: string,
  volver: () => void,
): TemplateResult => html`
  <section id=${vista} class="vista" hidden>
    ${cabecera(texto, { volver, id: titulo, controles: html`<span id=${cuenta} class="cuenta"></span>` })}
    <div class="contenido fichas"></div>
  </section>
`;

/** Label and value lines; the last is the amount, which stands out. */
export type Renglones = [etiqueta: string, valor: unknown][];

export const renglones = (lineas: Renglones): TemplateResult[] =>
  lineas.map(([etiqueta, valor]) => html`<span class="etiqueta">${etiqueta}</span><span>${valor}</span>`);

export const ficha = (lineas: Renglones, alTocar: () => void): TemplateResult =>
  html`<button class="tarjeta guardado" @click=${alTocar}>${renglones(lineas)}</button>`;

export const idsDetalle: IdsPestanas = { contenido: 'pd_contenido', pagina: 'pd_pestana', boton: 'pd_tab' };

export const vistaGuardado = (
  paginas: string[],
  volver: () => void,
  enviar: () => void,
  controles: unknown = nothing,
): TemplateResult =>
  vistaDetalle({
    id: 'v_pedido_detalle',
    idTitulo: 'pd_titulo',
    volver,
    controles: html`${controles}<button id="pd_confirmar" class="simple con-texto" @click=${enviar}>
      ${icono(Send)}Enviar
    </button>`,
    ids: idsDetalle,
    pestanas: paginas.map((titulo) => [titulo, html``]),
  });
