import './modclienteedicion.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Camera, Plus, Save, X } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { boleanos } from '../shell/listas.ts';
import { type IdsPestanas, vistaDetalle } from '../shell/record/detalle.ts';
import { direccionFoto } from '../shell/record/imagenes.ts';
import { type Campo, campos, type NombreCampo, secciones } from './cliente.campos.ts';
import type { Cliente } from './cliente.datos.ts';
import type { Opcion } from './codigos.ts';
import { controles } from './modclienteedicion.campos.ts';

export const pestanasEdicion: IdsPestanas = {
  contenido: 'modcliedicionpestanas',
  pagina: 'modcliedicionpesta',
  boton: 'modcliediciontab',
};

interface Acciones {
  volver(): void;
  guardar(): void;
  nuevoContacto(): void;
  elegir(pestana: number): void;
}

export const vistaEdicion = ({ volver, guardar, nuevoContacto, elegir }: Acciones): TemplateResult =>
  vistaDetalle({
    id: 'modclienteedicion',
    idTitulo: 'eclientelabel',
    volver,
    controles: html`
      <button id="iconpestanaedi3" class="simple" aria-label="Agregar contacto" hidden @click=${nuevoContacto}>
        ${icono(Plus)}
      </button>
      <button id="iconpestanaedi" class="simple" aria-label="Guardar" @click=${guardar}>${icono(Save)}</button>
    `,
    ids: pestanasEdicion,
    pestanas: [
      [
        'Informacion',
        html`<section>
            <h2 class="titulo-seccion">Imagen</h2>
            <div id="ecliimg" class="foto-editable"></div>
          </section>
          <div id="ecliinformacion" class="secciones"></div>`,
      ],
      ['Direccion', html`<div id="eclidireccion" class="secciones"></div>`],
      ['Contactos', html`<div id="g_modcliedicioncontactos"></div>`],
    ],
    alElegir: elegir,
  });

/** The code of a field; a price list that was never given is number 0. */
export function codigoDe(cliente: Cliente, nombre: NombreCampo): string {
  const valor = cliente[nombre];
  return typeof valor === 'object' ? String(valor.id || '') : String(valor);
}

export const textoVacio = (nombre: NombreCampo): string | undefined =>
  controles[nombre]?.vacio ?? (campos[nombre] as Campo).vacio;

export const vistaOpciones = (opciones: Opcion[]): TemplateResult =>
  html`${opciones.map(([codigo, texto]) => html`<option value=${codigo}>${texto}</option>`)}`;

/** Until its list comes, a field offers what the customer has. */
function seleccion(id: string, cliente: Cliente, nombre: NombreCampo) {
  const codigo = codigoDe(cliente, nombre);
  const valor = cliente[nombre];
  const texto = codigo ? (typeof valor === 'object' && valor.label) || codigo : textoVacio(nombre);
  return html`<select id=${id}>${texto ? vistaOpciones([[codigo, texto]]) : nothing}</select>`;
}

function alternar({ currentTarget }: Event): void {
  const bandera = currentTarget as HTMLButtonElement;
  bandera.value = String(bandera.value !== 'true');
  bandera.textContent = boleanos(bandera.value);
  bandera.dispatchEvent(new Event('input', { bubbles: true }));
}

/** About as many as a phone shows; newer browsers make the field fit by themselves. */
const lineas = (texto: string) => Math.min(6, Math.ceil(texto.length / 26) || 1);

function entrada(cliente: Cliente, nombre: NombreCampo) {
  const { id = '', forma } = controles[nombre] ?? {};
  const valor = codigoDe(cliente, nombre);
  if (forma === 'lista') return seleccion(id, cliente, nombre);
  if (forma === 'parrafo') return html`<textarea id=${id} rows=${lineas(valor)} .value=${valor}></textarea>`;
  if (forma === 'bandera')
    return html`<button type="button" id=${id} class="bandera" value=${valor} @click=${alternar}>${boleanos(valor)}</button>`;
  return html`<input id=${id} type=${forma === 'linea' ? 'text' : forma} autocomplete="off" .value=${valor} />`;
}

const grupo = (cliente: Cliente, titulo: keyof typeof secciones) => {
  const nombres = (secciones[titulo] as NombreCampo[]).filter((nombre) => controles[nombre]);
  return html`
    <section class="seccion">
      <h2 class="titulo-seccion">${titulo}</h2>
      <div class="datos-registro">
        ${nombres.map(
          (nombre) => html`<label class="editable">
            ${secciones[titulo].length > 1 ? html`<span>${controles[nombre]?.etiqueta ?? campos[nombre].etiqueta}</span>` : nothing}
            ${entrada(cliente, nombre)}
          </label>`,
        )}
      </div>
    </section>
  `;
};

export const informacion = (cliente: Cliente): TemplateResult =>
  html`${(['Cliente', 'Clasificación', 'Control', 'Ubicación', 'Nombre extenso'] as const).map((titulo) => grupo(cliente, titulo))}`;

export const direccion = (cliente: Cliente): TemplateResult =>
  html`${(['Contacto', 'Direcciones', 'Memo', 'Varios'] as const).map((titulo) => grupo(cliente, titulo))}`;

/** The stored picture, or a new one that can still be dropped. */
export const vistaFoto = (
  guardada: string,
  nueva: string,
  { cambiar, cancelar }: { cambiar(): void; cancelar(): void },
): TemplateResult => html`
  ${nueva || guardada ? html`<img id="eimgcliente" alt="" src=${direccionFoto(nueva || guardada)} />` : nothing}
  <div id="menuimagenes">
    ${
      nueva
        ? html`<button class="cancelar" @click=${cancelar}>${icono(X)}Cancelar</button>`
        : html`<button @click=${cambiar}>${icono(Camera)}${guardada ? 'Cambiar imagen' : 'Agregar imagen'}</button>`
    }
  </div>
`;
