import { html, nothing, type TemplateResult } from 'lit-html';
import { Plus } from 'lucide';
import { boleanos } from '../shell/listas.ts';
import { tarjetasContacto } from '../shell/record/contactos.ts';
import { apartado, vistaDetalle } from '../shell/record/detalle.ts';
import type { FotoEditada } from '../shell/record/edicion.reglas.ts';
import { editable } from '../shell/record/editable.ts';
import { barraEnviar, conPropia, type Opcion } from '../shell/record/formulario.ts';
import { fotoEditable } from '../shell/record/fotoeditable.ts';
import { campos, type Ficha, type Seccion, secciones } from './cliente.campos.ts';
import { type Textos, textoVisible } from './cliente.reglas.ts';
import type { ContactoCliente } from './contactos.datos.ts';
import { controles, type Editable, esEditable } from './modclienteedicion.campos.ts';
import { claveLista, type Formulario, valorDe } from './modclienteedicion.reglas.ts';

/** An open editor: the form, the picture and the contacts of one customer. */
export interface Edicion extends Formulario, FotoEditada {
  /** The key of every write. */
  codigo: string;
  /** The record as the detail showed it, and what its codes stand for. */
  ficha: Ficha;
  textos: Textos;
  contactos?: ContactoCliente[];
  pestana: number;
}

interface Acciones {
  volver(): void;
  guardar(): void;
  elegir(pestana: number): void;
  escribir(nombre: Editable, valor: string): void;
  cambiarImagen(): void;
  cancelarImagen(): void;
  /** A new one when it's left out. */
  abrirContacto(contacto?: ContactoCliente): void;
}

export const vistaEdicion = (uno: Edicion, a: Acciones): TemplateResult =>
  vistaDetalle({
    id: 'modclienteedicion',
    idTitulo: 'eclientelabel',
    titulo: uno.ficha.nombre,
    volver: a.volver,
    pie:
      uno.pestana === 2
        ? barraEnviar('Agregar contacto', () => a.abrirContacto(), Plus)
        : barraEnviar('Guardar', a.guardar),
    ids: { contenido: 'modcliedicionpestanas', pagina: 'modcliedicionpesta', boton: 'modcliediciontab' },
    pestana: uno.pestana,
    alElegir: a.elegir,
    pestanas: [
      [
        'Información',
        html`${fotoEditable('Imagen', uno, a)}
          ${grupos(uno, ['Cliente', 'Clasificación', 'Control', 'Ubicación', 'Nombre extenso'], a)}`,
      ],
      ['Dirección', grupos(uno, ['Contacto', 'Direcciones', 'Memo', 'Varios'], a)],
      [
        'Contactos',
        html`<div id="g_modcliedicioncontactos">
          ${uno.contactos ? tarjetasContacto(uno.contactos, a.abrirContacto) : nothing}
        </div>`,
      ],
    ],
  });

/** Until its list comes, and where the list lacks it, a field offers what the customer has. */
function opciones(uno: Edicion, nombre: Editable, valor: string): Opcion[] {
  const vacio = controles[nombre].vacio ?? campos[nombre].vacio;
  const leidas = uno.listas[claveLista(uno, nombre)] ?? [];
  const todas = vacio ? [['', vacio] satisfies Opcion, ...leidas] : leidas;
  const propia = valor === uno.guardado[nombre] ? valor : '';
  return conPropia(todas, propia, textoVisible(uno.ficha, uno.textos, nombre) || valor);
}

function campo(uno: Edicion, nombre: Editable, bajoTitulo: boolean, { escribir }: Acciones) {
  const { forma, id } = controles[nombre];
  const valor = valorDe(uno, nombre);
  const guardado = uno.guardado[nombre] ?? '';
  const comun = {
    id,
    etiqueta: campos[nombre].etiqueta,
    bajoTitulo,
    valor,
    guardado,
    escribir: (nuevo: string) => escribir(nombre, nuevo),
  };
  if (forma === 'lista') return editable({ ...comun, forma, opciones: opciones(uno, nombre, valor) });
  // A place may be given by its code.
  if (forma !== 'bandera')
    return editable({ ...comun, forma, nota: valor === guardado && uno.textos[nombre] });
  return editable({
    ...comun,
    forma,
    valor: valor === 'true',
    guardado: guardado === 'true',
    nota: boleanos(valor),
    escribir: (si) => escribir(nombre, String(si)),
  });
}

const grupo = (uno: Edicion, titulo: Seccion, a: Acciones) => {
  const nombres = secciones[titulo].filter(esEditable);
  const unico = nombres.length === 1 && titulo !== 'Varios';
  return apartado(
    titulo,
    html`<div class="datos-registro">${nombres.map((nombre) => campo(uno, nombre, unico, a))}</div>`,
  );
};

const grupos = (uno: Edicion, titulos: Seccion[], a: Acciones) =>
  html`<div class="secciones">${titulos.map((titulo) => grupo(uno, titulo, a))}</div>`;
