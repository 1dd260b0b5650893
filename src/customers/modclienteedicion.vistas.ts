import './modclienteedicion.css';
import { html, nothing, type TemplateResult } from 'lit-html';
import { Camera, Plus, Save, X } from 'lucide';
import { icono } from '../shell/iconos.ts';
import { tarjetasContacto } from '../shell/record/contactos.ts';
import { type IdsPestanas, vistaDetalle } from '../shell/record/detalle.ts';
import { editable, type Opcion } from '../shell/record/editable.ts';
import { direccionFoto } from '../shell/record/imagenes.ts';
import { type Campo, type Codificado, campos, type NombreCampo, secciones } from './cliente.campos.ts';
import type { Cliente } from './cliente.datos.ts';
import type { ContactoCliente } from './contactos.datos.ts';
import { type Control, controles } from './modclienteedicion.campos.ts';
import { cambiado, claveLista, type Formulario, valorDe } from './modclienteedicion.reglas.ts';

export const pestanasEdicion: IdsPestanas = {
  contenido: 'modcliedicionpestanas',
  pagina: 'modcliedicionpesta',
  boton: 'modcliediciontab',
};

/** An open editor: the form, the picture and the contacts of one customer. */
export interface Edicion extends Formulario {
  /** The customer as the detail showed it; its code is the key of every write. */
  cliente: Cliente;
  /** The stored picture and a new one that can still be dropped, in base64; empty without one. */
  imagen: string;
  nueva: string;
  contactos?: ContactoCliente[];
  /** Something was sent, whatever came of it: what the view below shows may be old. */
  enviado: boolean;
  /** Settles when the zones inside the last chosen one are there. */
  zonas: Promise<void>;
}

interface Acciones {
  volver(): void;
  guardar(): void;
  elegir(pestana: number): void;
  escribir(nombre: NombreCampo, valor: string): void;
  cambiarImagen(): void;
  cancelarImagen(): void;
  /** A new one when it's left out. */
  abrirContacto(contacto?: ContactoCliente): void;
}

export const vistaEdicion = (uno: Edicion, a: Acciones): TemplateResult =>
  vistaDetalle({
    id: 'modclienteedicion',
    idTitulo: 'eclientelabel',
    titulo: uno.cliente.nombre,
    volver: a.volver,
    controles: html`
      <button id="iconpestanaedi3" class="simple" aria-label="Agregar contacto" hidden @click=${() => a.abrirContacto()}>
        ${icono(Plus)}
      </button>
      <button id="iconpestanaedi" class="simple" aria-label="Guardar" @click=${a.guardar}>
        ${icono(Save)}
      </button>
    `,
    ids: pestanasEdicion,
    pestanas: [
      [
        'Informacion',
        html`<section>
            <h2 class="titulo-seccion">Imagen</h2>
            <div id="ecliimg" class="foto-editable ${uno.nueva ? 'pendiente' : ''}">${foto(uno, a)}</div>
          </section>
          ${grupos(uno, ['Cliente', 'Clasificación', 'Control', 'Ubicación', 'Nombre extenso'], a)}`,
      ],
      ['Direccion', grupos(uno, ['Contacto', 'Direcciones', 'Memo', 'Varios'], a)],
      [
        'Contactos',
        html`<div id="g_modcliedicioncontactos">
          ${uno.contactos ? tarjetasContacto(uno.contactos, a.abrirContacto) : nothing}
        </div>`,
      ],
    ],
    alElegir: a.elegir,
  });

/** Until its list comes, and where the list lacks it, a field offers what the customer has. */
function opciones(uno: Edicion, nombre: NombreCampo, valor: string): Opcion[] {
  const vacio = controles[nombre]?.vacio ?? (campos[nombre] as Campo).vacio;
  const leidas = uno.listas[claveLista(uno, nombre)] ?? [];
  const { label } = uno.cliente[nombre] as Codificado;
  const falta = valor === uno.guardado[nombre] && !leidas.some(([codigo]) => codigo === valor);
  const propia: Opcion[] = valor && falta ? [[valor, label || valor]] : [];
  return [...(vacio ? [['', vacio] satisfies Opcion] : []), ...leidas, ...propia];
}

const grupo = (uno: Edicion, titulo: keyof typeof secciones, escribir: Acciones['escribir']) => {
  const nombres = (secciones[titulo] as NombreCampo[]).filter((nombre) => controles[nombre]);
  return html`
    <section class="seccion">
      <h2 class="titulo-seccion">${titulo}</h2>
      <div class="datos-registro">
        ${nombres.map((nombre) => {
          const control = controles[nombre] as Control;
          const valor = valorDe(uno, nombre);
          return editable({
            ...control,
            etiqueta: nombres.length > 1 ? (control.etiqueta ?? campos[nombre].etiqueta) : '',
            valor,
            guardado: cambiado(uno, nombre) ? (uno.guardado[nombre] ?? '') : valor,
            opciones: control.forma === 'lista' ? opciones(uno, nombre, valor) : [],
            escribir: (nuevo) => escribir(nombre, nuevo),
          });
        })}
      </div>
    </section>
  `;
};

const grupos = (uno: Edicion, titulos: (keyof typeof secciones)[], { escribir }: Acciones) =>
  html`<div class="secciones">${titulos.map((titulo) => grupo(uno, titulo, escribir))}</div>`;

const foto = ({ imagen, nueva }: Edicion, { cambiarImagen, cancelarImagen }: Acciones) => html`
  ${nueva || imagen ? html`<img id="eimgcliente" alt="" src=${direccionFoto(nueva || imagen)} />` : nothing}
  <div id="menuimagenes">
    ${
      nueva
        ? html`<button class="cancelar" @click=${cancelarImagen}>${icono(X)}Cancelar</button>`
        : html`<button @click=${cambiarImagen}>${icono(Camera)}${imagen ? 'Cambiar imagen' : 'Agregar imagen'}</button>`
    }
  </div>
`;
