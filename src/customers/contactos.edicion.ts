import { html } from 'lit-html';
import { Minus, Save } from 'lucide';
import { alerta, confirmar } from '../shell/dialogs/dialogos.ts';
import { icono } from '../shell/iconos.ts';
import { editable } from '../shell/record/editable.ts';
import { type Abierta, crearVista } from '../shell/vista.ts';
import { cabecera } from '../shell/vistas.ts';
import {
  borrarContacto,
  type ContactoCliente,
  cambiarContacto,
  crearContacto,
  type ValoresContacto,
} from './contactos.datos.ts';

const campos = [
  ['Nombre', 'modcontactnombre', 'linea'],
  ['Apellido', 'modcontactapellido', 'linea'],
  ['Departamento', 'modcontactdepar', 'linea'],
  ['Email', 'modcontactemail', 'email'],
  ['Tel. compañia', 'modcontacttelcompa', 'tel'],
  ['Fax compañia', 'modcontactfaxcompa', 'tel'],
  ['Tel. directo', 'modcontactteldirecto', 'tel'],
  ['Fax directo', 'modcontactfaxdirecto', 'tel'],
] as const;

/** The form of one contact of one customer. */
interface Formulario {
  cliente: string;
  /** Number of the contact; none for a new one. */
  numero?: number;
  guardados: ValoresContacto;
  escritos: ValoresContacto;
  /** A change was sent. Even without an answer the server may have made it. */
  enviado: boolean;
  alCambiar(): void;
}

type Contacto = Abierta<Formulario>;

const boton = (
  id: string,
  nombre: string,
  dibujo: typeof Save,
  visible: boolean,
  alTocar: () => void,
) => html`
  <button id=${id} class="simple" aria-label=${nombre} ?hidden=${!visible} @click=${alTocar}>${icono(dibujo)}</button>
`;

const formulario = crearVista<Formulario>('modcliedicontactos', (uno) => {
  const { escritos, guardados } = uno.estado;
  const nuevo = uno.estado.numero === undefined;
  const escribir = (n: number, valor: string) =>
    uno.poner({
      escritos: uno.estado.escritos.map((otro, m) => (m === n ? valor : otro)) as ValoresContacto,
    });
  return html`
    <section id="modcliedicontactos" class="vista" hidden>
      ${cabecera('Agregar contacto', {
        volver: () => salir(uno),
        controles: html`${boton('iconcrearcontacto', 'Crear contacto', Save, nuevo, () => guardar(uno))}
        ${boton('iconguardarcontacto', 'Guardar contacto', Save, !nuevo, () => guardar(uno))}
        ${boton('iconeliminarcontacto', 'Eliminar contacto', Minus, !nuevo, () => eliminar(uno))}`,
      })}
      <form id="modcontactform" class="contenido" @submit=${(envio: Event) => envio.preventDefault()}>
        <div class="datos-registro">${campos.map(([etiqueta, id, forma], n) =>
          editable({
            id,
            forma,
            etiqueta,
            valor: escritos[n] ?? '',
            guardado: guardados[n] ?? '',
            escribir: (valor) => escribir(n, valor),
          }),
        )}</div>
      </form>
    </section>
  `;
});

export function abrirContacto(cliente: string, alCambiar: () => void, contacto?: ContactoCliente): void {
  const guardados = campos.map((_, n) => contacto?.[`c${n + 1}` as 'c1'] ?? '') as ValoresContacto;
  const numero = contacto?.c9;
  formulario.abrir({
    cliente,
    numero,
    guardados,
    escritos: guardados,
    enviado: false,
    alCambiar,
  });
}

function salir({ estado }: Contacto): void {
  formulario.cerrar();
  if (estado.enviado) estado.alCambiar();
}

/** Sends a change. What was typed stays open until the server has it. */
async function enviar(uno: Contacto, cambio: () => Promise<boolean>): Promise<boolean> {
  uno.poner({ enviado: true });
  const hecho = await uno.guardar(cambio);
  if (hecho) salir(uno);
  else if (!uno.visible()) uno.estado.alCambiar();
  return hecho;
}

async function guardar(uno: Contacto): Promise<void> {
  const { cliente, numero, guardados, escritos } = uno.estado;
  const igual = escritos.every((valor, n) => valor === guardados[n]);
  if (igual) return numero === undefined ? alerta('Sin datos para crear.') : salir(uno);
  await enviar(uno, () =>
    numero === undefined ? crearContacto(cliente, escritos) : cambiarContacto(cliente, numero, escritos),
  );
}

async function eliminar(uno: Contacto): Promise<void> {
  const { cliente, numero } = uno.estado;
  if (numero === undefined || !(await confirmar('¿Esta seguro?'))) return;
  if (await enviar(uno, () => borrarContacto(cliente, numero))) await alerta('Contacto eliminado.');
}
