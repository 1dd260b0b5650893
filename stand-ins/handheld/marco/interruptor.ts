import { html } from 'lit-html';

export const interruptor = (texto: string, encendido: boolean, cambiar: (encendido: boolean) => void) => html`
  <label class="interruptor">
    ${texto}
    <input
      type="checkbox"
      role="switch"
      .checked=${encendido}
      @change=${({ target }: Event) => cambiar((target as HTMLInputElement).checked)}
    />
  </label>
`;
