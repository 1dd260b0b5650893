import { consultar, modificar } from '../shell/peticiones.ts';
import type { Contacto } from '../shell/record/contactos.ts';
import { entero, lista, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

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

/**
 * A supplier's contacts. Their ids end with its code, behind a prefix that is as long as the customers' but another.
 * Those of supplier 15 end with 5 too.
 */
export async function contactosProveedor(codigo: string): Promise<Contacto[] | undefined> {
  const filas = await consultar<Contacto & { c9: string }>(
    sentencia`SELECT ${columnas}, ID FROM com_Contacts WHERE ID LIKE ${`%${codigo}`}
      AND NOT ID LIKE ${`${prefijoClientes}%`} INTO ${variables}, :atGen9`,
  );
  return filas?.filter(({ c9 }) => c9.length === prefijoClientes.length + codigo.length);
}

/** What the contact form holds, in the order of the columns. */
export type ValoresContacto = [
  nombre: string,
  apellido: string,
  departamento: string,
  email: string,
  telcompa: string,
  faxcompa: string,
  teldirecto: string,
  faxdirecto: string,
];

export function crearContacto(cliente: string, valores: ValoresContacto): Promise<boolean> {
  const ahora = new Date();
  const fecha = [ahora.getDate(), ahora.getMonth() + 1, ahora.getFullYear()].join('/');
  const hora = [ahora.getHours(), ahora.getMinutes(), ahora.getSeconds()].join(':');
  return modificar(
    sentencia`INSERT INTO com_Contacts (CreatedBy, CreatedDate, CreatedTime, ID, CORP, ORIGIN, NAME, ${columnas},
      TYPE, SecurityMode, PreferedMode, PhonePrefered, FaxPrefered, eMailPrefered)
      VALUES (${sesion.leer('nombres_kiv')}, ${fecha}, ${hora}, ${idContactos(cliente)},
      ${sesion.leer('id_emp_kiv')}, ${sesion.leer('id_suc_kiv')}, ${nombreCompleto(valores)}, ${lista(valores)},
      1, 1, 1, 1, 1, 1)`,
  );
}

const nombreCompleto = ([nombre, apellido]: ValoresContacto) => `${nombre} ${apellido}`;

const contacto = (cliente: string, numero: number) =>
  sentencia`ID = ${idContactos(cliente)} AND IDNum = ${entero(numero) as Sentencia}`;

export function cambiarContacto(cliente: string, numero: number, valores: ValoresContacto): Promise<boolean> {
  const [nombre, apellido, departamento, email, telcompa, faxcompa, teldirecto, faxdirecto] = valores;
  return modificar(
    sentencia`UPDATE com_Contacts SET Name = ${nombreCompleto(valores)}, FIRSTNAME = ${nombre},
      LASTNAME = ${apellido}, DEPARTMENT = ${departamento}, EMAIL = ${email}, COMPANYPHONE = ${telcompa},
      COMPANYFAX = ${faxcompa}, DIRECTPHONE = ${teldirecto}, DIRECTFAX = ${faxdirecto}
      WHERE ${contacto(cliente, numero)}`,
  );
}

export const borrarContacto = (cliente: string, numero: number): Promise<boolean> =>
  modificar(sentencia`DELETE FROM com_Contacts WHERE ${contacto(cliente, numero)}`);
