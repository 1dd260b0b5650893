import { html, nothing, type TemplateResult } from 'lit-html';
import { Pencil } from 'lucide';
import { email, telefono } from '../dialogs/campos.ts';
import { icono } from '../iconos.ts';
import { enLinea } from '../listas.ts';
import { dato } from '../vistas.ts';
import { tarjetas } from './detalle.ts';

/** A person to speak with at a customer or a supplier. */
export interface Contacto {
  nombre: string;
  apellido: string;
  departamento: string;
  email: string;
  /** The company's phone and fax, and the person's own. */
  telcompa: string;
  faxcompa: string;
  teldirecto: string;
  faxdirecto: string;
}

function tarjeta<C extends Contacto>(uno: C, editar?: (contacto: C) => void) {
  const nombre = enLinea(uno.nombre, uno.apellido);
  // A tap on a number or an address calls or writes.
  const tocar = ({ target }: Event) => (target as Element).closest('a') ?? editar?.(uno);
  const conLapiz = html`<button class="enlace" aria-label="Editar a ${nombre}">
    ${nombre}${icono(Pencil)}
  </button>`;
  return html`
    <dl class="tarjeta contacto" @click=${editar ? tocar : nothing}>
      ${dato('Nombre', editar ? conLapiz : nombre)} ${dato('Departamento', uno.departamento)}
      ${dato('Email', email(uno.email))} ${dato('Tel. compañía', telefono(uno.telcompa))}
      ${dato('Fax compañía', uno.faxcompa)} ${dato('Tel. directo', telefono(uno.teldirecto))}
      ${dato('Fax directo', uno.faxdirecto)}
    </dl>
  `;
}

/** A record's contacts, a card for each. Where they can be changed, a pencil says so. */
export const tarjetasContacto = <C extends Contacto>(
  contactos: C[],
  editar?: (contacto: C) => void,
): TemplateResult => tarjetas(contactos.map((uno) => tarjeta(uno, editar)));
