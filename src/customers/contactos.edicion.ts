import { html } from 'lit-html';
import { Trash2 } from 'lucide';
import { conBorrador } from '../shell/borrador.ts';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import type { Contacto } from '../shell/record/contactos.ts';
import { editable } from '../shell/record/editable.ts';
import { barraEnviar } from '../shell/record/formulario.ts';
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
interface Formulario {
  cliente: string;
  /** Number of the contact; none for a new one. */
  numero?: number;
  guardado: Contacto;
  escrito: Contacto;
  /** A change was sent. Even without an answer the server may have made it. */
  enviado: boolean;
  /** When it was begun. */
  formulario: number;
  alCambiar(): void;
}

type Abierto = Abierta<Formulario>;

const formulario = crearVista<Formulario>('modcliedicontactos', (uno) => {
  const { escrito, guardado, numero } = uno.estado;
  const nuevo = numero === undefined;
  return html`
    <section id="modcliedicontactos" class="vista" hidden>
      ${cabecera(nuevo ? 'Agregar contacto' : 'Editar contacto', {
        volver: () => salir(uno),
        controles: html`
          <button class="simple" aria-label="Eliminar contacto" ?hidden=${nuevo} @click=${() => eliminar(uno)}>
            ${icono(Trash2)}
          </button>
        `,
      })}
      <form id="modcontactform" class="contenido" @submit=${(envio: Event) => envio.preventDefault()}>
        <div class="datos-registro">${campos.map(([nombre, etiqueta, id, forma]) =>
          editable({
            id,
            forma,
            etiqueta,
            valor: escrito[nombre],
            guardado: guardado[nombre],
            escribir: (valor) => uno.poner({ escrito: { ...uno.estado.escrito, [nombre]: valor } }),
          }),
        )}</div>
      </form>
      ${barraEnviar(nuevo ? 'Crear contacto' : 'Guardar contacto', () => guardar(uno))}
    </section>
  `;
});

/** Opens a contact of a customer; a new one when it's left out. */
export function abrirContacto(cliente: string, alCambiar: () => void, contacto?: ContactoCliente): void {
  const { numero, ...guardado } = contacto ?? { ...vacio, numero: undefined };
  // Without its number a change could reach another one.
  if (Number.isNaN(numero)) alerta('El servidor no identificó este contacto. Vuelve a abrir el cliente.');
  else
    cuidar(
      formulario.abrir({
        cliente,
        numero,
        guardado,
        escrito: guardado,
        enviado: false,
        formulario: Date.now(),
        alCambiar,
      }),
    );
}

const recuperar = conBorrador<Pick<Formulario, 'escrito' | 'enviado' | 'formulario'>>('contacto');

function cuidar(uno: Abierto): void {
  const { cliente, numero } = uno.estado;
  recuperar({
    registro: referenciaDe(`${cliente} ${numero ?? ''}`),
    titulo: `Contacto del cliente ${cliente}`,
    leer() {
      const { escrito, enviado, formulario: desde } = uno.estado;
      return uno === formulario.actual() && porGuardar(uno.estado)
        ? { escrito, enviado, formulario: desde }
        : undefined;
    },
    poner: (entradas) => uno.poner(entradas),
  });
}

function salir({ estado }: Abierto): void {
  formulario.cerrar();
  if (estado.enviado) estado.alCambiar();
}

/** Sends a change. What was typed stays open until the server has it. */
async function enviar(uno: Abierto, cambio: () => Promise<boolean>): Promise<boolean> {
  uno.poner({ enviado: true });
  const hecho = await uno.guardar(cambio);
  if (hecho) salir(uno);
  else if (!uno.visible()) uno.estado.alCambiar();
  return hecho;
}

/** Whether a save has something to do. What was sent before may have changed a stored contact all the same. */
const porGuardar = ({ numero, guardado, escrito, enviado }: Formulario): boolean =>
  (enviado && numero !== undefined) || campos.some(([nombre]) => escrito[nombre] !== guardado[nombre]);

async function guardar(uno: Abierto): Promise<void> {
  const { cliente, numero, escrito, formulario: desde } = uno.estado;
  if (!porGuardar(uno.estado)) return numero === undefined ? alerta('Sin datos para crear.') : salir(uno);
  await enviar(uno, () =>
    numero === undefined ? crearContacto(cliente, escrito, desde) : cambiarContacto(cliente, numero, escrito),
  );
}

async function eliminar(uno: Abierto): Promise<void> {
  const { cliente, numero } = uno.estado;
  if (numero === undefined || !(await confirmar('¿Está seguro?'))) return;
  if (await enviar(uno, () => borrarContacto(cliente, numero))) await alerta('Contacto eliminado.');
}
