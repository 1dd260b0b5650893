import { html } from 'lit-html';
import { alerta, confirmar } from './dialogs/dialogos.ts';
import { teclearNumero } from './dialogs/modnumerico.ts';
import { elemento, porId } from './fragmento.ts';
import { contarEn, preguntaAbierta } from './lector.ts';
import { pantalla } from './pantalla.ts';
import { verVista } from './pila.ts';

/** A view that takes codes and has everything that a reader might type into or press. */
const anotar = (texto: string) => porId('lecturas')?.append(elemento(html`<li>${texto}</li>`));

let leidos: string[] = [];

function contar(): void {
  if (preguntaAbierta()) return;
  for (const codigo of leidos) anotar(`[${codigo}]`);
  leidos = [];
}

pantalla(
  html`<main id="conteo" class="vista">
    <form
      @submit=${(envio: Event) => {
        envio.preventDefault();
        anotar('enviado');
      }}
    >
      <input id="buscador" aria-label="Buscador" value="arroz" />
      <select id="bodega" aria-label="Bodega"><option>Matriz</option><option>Merida</option><option>Morelia</option></select>
    </form>
    <button @click=${() => anotar('borrado')}>Borrar</button>
    <button @click=${async () => (await confirmar('¿Borrar todo?')) && anotar('todo borrado')}>Borrar todo</button>
    <button @click=${() => alerta('Listo')}>Avisar</button>
    <button @click=${async () => anotar(`${await teclearNumero({})}`)}>Teclear</button>
    <button @click=${async () => (await confirmar('¿Salir?')) && verVista('otra')}>Salir</button>
    <ol id="lecturas"></ol>
    </main>
    <main id="otra" class="vista" hidden></main>`,
  () =>
    contarEn(
      'conteo',
      (codigo) => {
        leidos.push(codigo);
        contar();
      },
      contar,
    ),
);
