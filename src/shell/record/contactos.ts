import { html, nothing, type TemplateResult } from 'lit-html';
import { email, telefono } from '../dialogs/campos.ts';
import { dato, vacia } from '../vistas.ts';

/** A person to speak with at a customer or a supplier. */
export interface Contacto {
  /** First and last name, department, e-mail address. */
  c1: string;
  c2: string;
  c3: string;
  c4: string;
  /** The company's phone and fax, and the person's own. */
  c5: string;
  c6: string;
  c7: string;
  c8: string;
}

const tarjeta = <C extends Contacto>(contacto: C, alTocar?: (contacto: C) => void) => html`
  <dl class="tarjeta contacto" tabindex=${alTocar ? 0 : nothing} @click=${(toque: Event) => {
    // A tap on a number or an address calls or writes.
    if (!(toque.target as Element).closest('a')) alTocar?.(contacto);
  }}>
    ${dato('Nombre', `${contacto.c1} ${contacto.c2}`)} ${dato('Departamento', contacto.c3)}
    ${dato('Email', email(contacto.c4))} ${dato('Tel. compañia', telefono(contacto.c5))}
    ${dato('Fax compañia', contacto.c6)} ${dato('Tel. directo', telefono(contacto.c7))}
    ${dato('Fax directo', contacto.c8)}
  </dl>
`;

/** A record's contacts, a card for each, which may do something at a tap. */
export const tarjetasContacto = <C extends Contacto>(
  contactos: C[],
  alTocar?: (contacto: C) => void,
): TemplateResult =>
  contactos.length
    ? html`<div class="tarjetas">${contactos.map((uno) => tarjeta(uno, alTocar))}</div>`
    : vacia('Sin registros');
