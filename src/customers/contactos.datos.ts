import type { Contacto } from '../shell/contactos.ts';
import { consultar } from '../shell/peticiones.ts';
import { sentencia } from '../shell/sentencia.ts';

/** A customer's contact, with the number that tells it from the customer's other ones. */
export interface ContactoCliente extends Contacto {
  c9: number;
}

/** All contacts of a customer share it. */
export const idContactos = (cliente: string): string => prefijoClientes + cliente;
const prefijoClientes = '0330001';

const columnas = sentencia`FIRSTNAME, LASTNAME, DEPARTMENT, EMAIL, COMPANYPHONE, COMPANYFAX, DIRECTPHONE, DIRECTFAX`;
const variables = sentencia`:atGen1, :atGen2, :atGen3, :atGen4, :atGen5, :atGen6, :atGen7, :atGen8`;

export const contactosCliente = (codigo: string): Promise<ContactoCliente[] | undefined> =>
  consultar<ContactoCliente>(
    sentencia`SELECT ${columnas}, IDNum FROM com_Contacts WHERE ID = ${idContactos(codigo)}
      INTO ${variables}, :alGen9`,
  );
