import { html } from 'lit-html';
import { fragmento, porId } from '../fragmento.ts';
import {
  avisarFaltas,
  email,
  handheld_universal,
  onkey,
  seguirCambios,
  telefono,
  ValidateEmail,
} from './campos.ts';

const campo = (id: string, nombre: string, valor = '') =>
  html`<label>${nombre}<input id=${id} .value=${valor} /></label>`;

function guardar(): void {
  const vacios = ['nombre', 'ciudad'].map((id) => porId<HTMLInputElement>(id) as HTMLInputElement);
  avisarFaltas(...vacios.filter(({ value }) => !value));
}

document.body.append(
  fragmento(html`
    <main class="contenido" style="padding: 16px">
      <form id="formulario" @submit=${(envio: Event) => envio.preventDefault()}>
        ${campo('nombre', 'Nombre', 'Frutas del Valle')} ${campo('ciudad', 'Ciudad', 'Tulcán')}
        <label>Tipo<select id="tipo"><option>Minorista</option><option>Mayorista</option></select></label>
        <p>${telefono('02 298 0000')} ${email('compras@frutas.ec')}</p>
      </form>
      <div style="height: 900px"></div>
      <label id="celda" style="background: #FB8F8D">
        Correo
        <input id="correo" @input=${() => ValidateEmail('correo')} @keydown=${() => onkey('correo')} />
      </label>
      <button @click=${guardar}>Guardar</button>
      <button @click=${() => seguirCambios(porId('formulario') as HTMLElement)}>Guardado</button>
      <button @click=${() => handheld_universal('correo')}>Otro código</button>
    </main>
  `),
);
seguirCambios(porId('formulario') as HTMLElement);
