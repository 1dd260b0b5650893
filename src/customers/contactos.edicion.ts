import { html } from 'lit-html';
import { Minus, Save } from 'lucide';
import { haCambiado, seguirCambios } from '../shell/dialogs/campos.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { conEspera, sinRepetir } from '../shell/espera.ts';
import { elemento, fragmento, mostrar, porId } from '../shell/fragmento.ts';
import { icono } from '../shell/iconos.ts';
import { tarjetasContacto } from '../shell/record/contactos.ts';
import { cabecera } from '../shell/vistas.ts';
import { cliente, leerContactos } from './cliente.ts';
import {
  borrarContacto,
  type ContactoCliente,
  cambiarContacto,
  crearContacto,
  type ValoresContacto,
} from './contactos.datos.ts';

const campos = [
  ['Nombre', 'modcontactnombre', 'text'],
  ['Apellido', 'modcontactapellido', 'text'],
  ['Departamento', 'modcontactdepar', 'text'],
  ['Email', 'modcontactemail', 'email'],
  ['Tel. compañia', 'modcontacttelcompa', 'tel'],
  ['Fax compañia', 'modcontactfaxcompa', 'tel'],
  ['Tel. directo', 'modcontactteldirecto', 'tel'],
  ['Fax directo', 'modcontactfaxdirecto', 'tel'],
] as const;

/** Number of the contact in the form; none for a new one. */
let abierto: number | undefined;
/** A change was sent. Even without an answer the server may have made it. */
let enviado = false;

const boton = (id: string, nombre: string, dibujo: typeof Save, alTocar: () => void) => html`
  <button id=${id} class="simple" aria-label=${nombre} @click=${alTocar}>${icono(dibujo)}</button>
`;

const vista = () => html`
  <section id="modcliedicontactos" class="vista" hidden>
    ${cabecera('Agregar contacto', {
      volver: atrascontactos,
      controles: html`${boton('iconcrearcontacto', 'Crear contacto', Save, crearcontacto)}
      ${boton('iconguardarcontacto', 'Guardar contacto', Save, actualizarcontacto)}
      ${boton('iconeliminarcontacto', 'Eliminar contacto', Minus, eliminarcontacto)}`,
    })}
    <form id="modcontactform" class="contenido" @submit=${(envio: Event) => envio.preventDefault()}>
      <div class="datos-registro">${campos.map(
        ([etiqueta, id, tipo]) => html`<label class="editable">
          <span>${etiqueta}</span><input id=${id} type=${tipo} autocomplete="off" />
        </label>`,
      )}</div>
    </form>
  </section>
`;

const entradas = () => campos.map(([, id]) => porId(id) as HTMLInputElement);
const valores = () => entradas().map(({ value }) => value) as ValoresContacto;
const hayCambios = () => entradas().some(haCambiado);

/** Draws the editor's contacts; a tap on one opens it. Unless they are known, they are read. */
export async function dibujarContactos(): Promise<void> {
  const lista = porId('g_modcliedicioncontactos');
  if (!cliente.contactos) {
    lista?.replaceChildren();
    await leerContactos();
  }
  if (cliente.contactos)
    lista?.replaceChildren(fragmento(tarjetasContacto(cliente.contactos, editarcontacto)));
}

function abrir(contacto?: ContactoCliente): void {
  if (!porId('modcliedicontactos')) document.body.append(elemento(vista()));
  abierto = contacto?.c9;
  for (const [n, entrada] of entradas().entries()) entrada.value = contacto?.[`c${n + 1}` as 'c1'] ?? '';
  seguirCambios(porId('modcontactform') as HTMLElement);
  mostrar('iconcrearcontacto', !contacto);
  mostrar('iconguardarcontacto', contacto !== undefined);
  mostrar('iconeliminarcontacto', contacto !== undefined);
  mostrar('modcliedicontactos', true);
  mostrar('modclienteedicion', false);
}

export const nuevocontacto = (): void => abrir();
const editarcontacto = (contacto: ContactoCliente) => abrir(contacto);

function atrascontactos(): void {
  mostrar('modclienteedicion', true);
  mostrar('modcliedicontactos', false);
  if (enviado) leerContactos().then(dibujarContactos);
  enviado = false;
}

/** Stores a change of the contacts. What was typed stays open until the server has it. */
async function guardar(cambio: Promise<boolean>): Promise<boolean> {
  enviado = true;
  const hecho = await conEspera(() => cambio);
  if (hecho) atrascontactos();
  return hecho;
}

const crearcontacto = sinRepetir(async () => {
  if (hayCambios()) await guardar(crearContacto(cliente.codigo, valores()));
  else await alerta('Sin datos para crear.');
});

const actualizarcontacto = sinRepetir(async () => {
  if (hayCambios()) await guardar(cambiarContacto(cliente.codigo, abierto as number, valores()));
  else atrascontactos();
});

const eliminarcontacto = sinRepetir(async () => {
  if (!(await confirmar('¿Esta seguro?'))) return;
  if (await guardar(borrarContacto(cliente.codigo, abierto as number))) await alerta('Contacto eliminado.');
});
