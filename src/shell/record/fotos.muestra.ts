import { html } from 'lit-html';
import type { Peticion } from '../../platform/red.ts';
import { elemento } from '../fragmento.ts';
import { parametro } from '../pagina.ts';
import { direccionFotos, type LugarFoto, leerFotos, pedirConAnillo, subirFoto } from './fotos.datos.ts';
import { elegirFoto } from './fotos.ts';
import { direccionFoto } from './imagenes.ts';

const lugar: LugarFoto = { referencia: parametro('de') ?? '', categoria: 'I', posicion: 1 };
let elegida: string | undefined;
let lectura: Peticion | undefined;

const escribir = (texto: string) => {
  resultado.textContent = texto;
};

async function elegir() {
  escribir('');
  foto.replaceChildren();
  elegida = await elegirFoto({ galeria: [500, 400] });
  if (elegida) foto.replaceChildren(elemento(html`<img alt="Elegida" src=${direccionFoto(elegida)} />`));
  escribir(elegida ? 'Elegida' : 'Sin foto');
}

async function guardar() {
  escribir('Guardando...');
  escribir((await subirFoto(lugar, 64000, elegida ?? '')) ? 'Guardada' : 'No guardada');
}

async function leer() {
  foto.replaceChildren();
  lectura = pedirConAnillo(direccionFotos(lugar), 'foto');
  const { fin, texto } = await lectura.desenlace;
  const filas = leerFotos(texto) ?? [];
  foto.replaceChildren(
    ...filas.map(({ foto }) => elemento(html`<img alt="Guardada" src=${direccionFoto(foto)} />`)),
  );
  escribir(`${fin}: ${filas.length}`);
}

const foto = elemento(html`<section id="foto" style="min-height: 160px"></section>`);
const resultado = elemento(html`<p role="status"></p>`);
document.body.append(
  elemento(html`<main class="contenido" style="padding: 16px">
    ${foto}${resultado}
    <button @click=${elegir}>Cambiar imagen</button>
    <button @click=${guardar}>Guardar</button>
    <button @click=${leer}>Leer</button>
    <button @click=${() => lectura?.detener()}>Volver</button>
  </main>`),
);
