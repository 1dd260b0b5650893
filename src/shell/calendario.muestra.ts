import { html } from 'lit-html';
import { campoFecha } from './calendario.ts';
import { fragmento, porId } from './fragmento.ts';

document.body.append(
  fragmento(html`
    <main
      class="contenido"
      style="padding: 16px"
      @change=${({ target }: Event) => {
        (porId('cambios') as HTMLElement).textContent += `${(target as HTMLInputElement).value} `;
      }}
    >
      <label>Entrega ${campoFecha('entrega', '31/01/2024', 'Fecha de entrega')}</label>
      <label>Vence ${campoFecha('vence')}</label>
      <output id="cambios"></output>
    </main>
  `),
);
