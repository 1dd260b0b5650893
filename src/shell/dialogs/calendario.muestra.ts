import { html } from 'lit-html';
import { fragmento, porId } from '../fragmento.ts';
import { campoFecha } from './calendario.ts';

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
