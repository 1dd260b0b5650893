import { html } from 'lit-html';
import { EllipsisVertical, LayoutList, RefreshCw } from 'lucide';
import { fragmento, porId } from './fragmento.ts';
import { icono } from './iconos.ts';
import { type FotosProducto, init, text_voz } from './widgets.ts';

const fotos: FotosProducto = {
  img_position_1: '',
  img_position_2: '',
  img_position_3: '',
  tabs_select: 0,
  tipo_html: 'ALMACEN',
};

function otroComentario({ currentTarget }: Event): void {
  (currentTarget as Element).after(fragmento(html`<textarea class="auto" aria-label="Otro"></textarea>`));
  init.texarea();
}

document.body.append(
  fragmento(html`
    <header class="cabecera">
      <h1>Piezas de una página</h1>
      <div id="menu" class="droplist_cont" role="button" aria-label="Más opciones">
        <div class="droplist" hidden>
          <button>${icono(LayoutList)}Listado</button><button>${icono(RefreshCw)}Sincronizar</button>
        </div>
        ${icono(EllipsisVertical)}
      </div>
    </header>
    <main class="contenido">
      <div style="padding: 16px">
        <label class="checkbox"><input type="checkbox" id="sonido" />Mensajes hablados</label>
        <label class="checkbox"><input type="checkbox" id="foco" checked />Foco</label>
        <textarea class="auto" aria-label="Comentario"></textarea>
        <button @click=${otroComentario}>Otro comentario</button>
      </div>
      <nav class="botones">
        ${[0, 1, 2].map(
          (
            n,
          ) => html`<button id="modinv_tab${n}" role="tab" class="secundario" @click=${() => init.slider(n, fotos)}>
            Foto${n + 1}
          </button>`,
        )}
      </nav>
      <div class="slider">
        ${['#67C0AB', '#B1D1E4', '#E1EFFB'].map((color) => html`<div style="height: 240px; background: ${color}"></div>`)}
      </div>
      <button @click=${() => text_voz('Error GS1-128')}>Hablar</button>
      <output id="cambios"></output>
    </main>
  `),
);
document.addEventListener('change', ({ target }) => {
  const { id, checked } = target as HTMLInputElement;
  (porId('cambios') as HTMLElement).textContent += `${id}=${checked} `;
});
Object.assign(window, { fotos });
init.texarea();
init.checkbox();
init.slider(1, fotos);
init.droplist();
init.droplist();
