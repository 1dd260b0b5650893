import { html } from 'lit-html';
import { Save } from 'lucide';
import { elemento } from './fragmento.ts';
import { icono } from './iconos.ts';
import { type Abierta, crearVista } from './vista.ts';

interface Ficha {
  codigo: string;
  nombre: string;
  nota: string;
  guardados: number;
}

const despues = <T>(milisegundos: number, valor: T) =>
  new Promise<T>((listo) => setTimeout(() => listo(valor), milisegundos));

async function enviar({ estado, poner, guardar }: Abierta<Ficha>): Promise<void> {
  const hecho = await guardar(() => {
    poner({ guardados: estado.guardados + 1 });
    return despues(400, true);
  });
  if (hecho) ficha.cerrar();
}

const ficha = crearVista<Ficha>('ficha', (una) => {
  const { codigo, nombre, nota, guardados } = una.estado;
  const escribir = ({ target }: Event) => una.poner({ nota: (target as HTMLInputElement).value });
  return html`<section id="ficha" class="vista" hidden>
    <h1>${codigo} ${nombre}</h1>
    <input aria-label="Nota" .value=${nota} @input=${escribir} />
    <button @click=${() => enviar(una)}>${icono(Save)}Guardar</button>
    <output>${guardados}</output>
  </section>`;
});

/** The first record answers after the second. */
async function abrir(codigo: string, tarda: number): Promise<void> {
  const una = ficha.abrir({ codigo, nombre: '', nota: '', guardados: 0 });
  una.poner({ nombre: await despues(tarda, `Registro ${codigo}`) });
}

document.body.append(
  elemento(html`<main>
    <button @click=${() => abrir('uno', 600)}>Abrir uno</button>
    <button @click=${() => abrir('dos', 200)}>Abrir dos</button>
    <button @click=${() =>
      ficha
        .actual()
        ?.esperar(Promise.reject(new Error('prueba')))
        .catch(() => {})}>Fallar</button>
  </main>`),
);
