import { html } from 'lit-html';
import { confirmar } from './dialogs/dialogos.ts';
import { elemento, porId } from './fragmento.ts';
import { alLeerEn } from './lector.ts';
import { pantalla } from './pantalla.ts';

/** A view that takes codes and has everything that a reader might type into or press. */
const anotar = (texto: string) => porId('lecturas')?.append(elemento(html`<li>${texto}</li>`));

pantalla(
  html`<main id="conteo" class="vista">
    <form
      @submit=${(envio: Event) => {
        envio.preventDefault();
        anotar('enviado');
      }}
    >
      <input id="buscador" aria-label="Buscador" value="arroz" />
      <select id="bodega" aria-label="Bodega"><option>Matriz</option><option>Laredo</option></select>
    </form>
    <button @click=${() => anotar('borrado')}>Borrar</button>
    <button @click=${async () => (await confirmar('¿Borrar todo?')) && anotar('todo borrado')}>Borrar todo</button>
    <ol id="lecturas"></ol>
  </main>`,
  () => alLeerEn('conteo', (codigo) => anotar(`[${codigo}]`)),
);
