import { html } from 'lit-html';
import { Trash2 } from 'lucide';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import type { Contacto } from '../shell/record/contactos.ts';
import { cambiosDe, type Editado, sinEnviar, valoresDe } from '../shell/record/edicion.reglas.ts';
import { conGuardado, crearEdicion, enviarValores } from '../shell/record/edicion.ts';
import { editable } from '../shell/record/editable.ts';
import { barraEnviar, type ConFaltas } from '../shell/record/formulario.ts';
import { referenciaDe } from '../shell/referencia.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import { borrarContacto, type ContactoCliente, cambiarContacto, crearContacto } from './contactos.datos.ts';

const campos = [
  ['nombre', 'Nombre', 'modcontactnombre', 'linea'],
  ['apellido', 'Apellido', 'modcontactapellido', 'linea'],
  ['departamento', 'Departamento', 'modcontactdepar', 'linea'],
  ['email', 'Email', 'modcontactemail', 'email'],
  ['telcompa', 'Tel. compañía', 'modcontacttelcompa', 'tel'],
  ['faxcompa', 'Fax compañía', 'modcontactfaxcompa', 'tel'],
  ['teldirecto', 'Tel. directo', 'modcontactteldirecto', 'tel'],
  ['faxdirecto', 'Fax directo', 'modcontactfaxdirecto', 'tel'],
] as const;

const vacio = Object.fromEntries(campos.map(([nombre]) => [nombre, ''])) as unknown as Contacto;

/** The form of one contact of one customer. */
interface Formulario extends Contacto, Editado<Contacto>, ConFaltas {
  cliente: string;
  /** Number of the contact; none for a new one. */
  numero?: number;
  /** When it was begun. */
  formulario: number;
  alCambiar(): void;
}

type Abierto = Abierta<Formulario>;

const formulario = crearVista<Formulario>('modcliedicontactos', (uno) => {
  const nuevo = uno.estado.numero === undefined;
  return html`
    <section id="modcliedicontactos" class="vista" hidden>
      ${cabecera(nuevo ? 'Agregar contacto' : 'Editar contacto', {
        volver: () => edicion.salir(uno),
        controles: html`
          <button class="simple" aria-label="Eliminar contacto" ?hidden=${nuevo} @click=${() => eliminar(uno)}>
            ${icono(Trash2)}
          </button>
        `,
      })}
      <form id="modcontactform" class="contenido" @submit=${(envio: Event) => envio.preventDefault()}>
        <div class="datos-registro">${campos.map(([nombre, etiqueta, id, forma]) =>
          editable({
            ...conGuardado(uno, nombre),
            id,
            forma,
            etiqueta,
          }),
        )}</div>
      </form>
      ${barraEnviar(nuevo ? 'Crear contacto' : 'Guardar contacto', () => guardar(uno))}
    </section>
  `;
});

const edicion = crearEdicion(formulario, {
  nombre: 'contacto',
  formulario: ({ cliente, numero }) => ({
    registro: referenciaDe(`${cliente} ${numero ?? ''}`),
    titulo: `Contacto del cliente ${cliente}`,
  }),
  cambios(estado) {
    const cambios = cambiosDe(estado);
    return Object.keys(cambios).length ? { ...cambios, formulario: estado.formulario } : {};
  },
  refrescar: ({ alCambiar }) => alCambiar(),
});

/** Opens a contact of a customer; a new one when it's left out. */
export function abrirContacto(cliente: string, alCambiar: () => void, contacto?: ContactoCliente): void {
  const { numero, ...guardado } = contacto ?? { ...vacio, numero: undefined };
  // Without its number a change could reach another one.
  if (Number.isNaN(numero)) alerta('El servidor no identificó este contacto. Vuelve a abrir el cliente.');
  else
    edicion.abrir({
      ...guardado,
      ...sinEnviar,
      guardado,
      cliente,
      numero,
      formulario: Date.now(),
      alCambiar,
    });
}

/** Sends a change. What was typed stays open until the server has it. */
async function enviar(uno: Abierto, cambio: () => Promise<boolean>): Promise<boolean> {
  uno.poner({ enviado: true });
  const hecho = await uno.guardar(cambio);
  if (hecho) edicion.cerrar(uno);
  else if (!uno.visible()) uno.estado.alCambiar();
  return hecho;
}

async function guardar(uno: Abierto): Promise<void> {
  const { cliente, numero, formulario: desde } = uno.estado;
  const cambios = cambiosDe(uno.estado);
  if (!Object.keys(cambios).length)
    return numero === undefined ? alerta('Sin datos para crear.') : edicion.cerrar(uno);
  const contacto = valoresDe(uno.estado);
  await enviar(uno, () =>
    numero === undefined
      ? crearContacto(cliente, contacto, desde)
      : enviarValores(uno, cambios, () => cambiarContacto(cliente, numero, contacto, cambios)),
  );
}

async function eliminar(uno: Abierto): Promise<void> {
  const { cliente, numero } = uno.estado;
  if (numero === undefined || !(await confirmar('¿Está seguro?'))) return;
  if (await enviar(uno, () => borrarContacto(cliente, numero))) await alerta('Contacto eliminado.');
}
