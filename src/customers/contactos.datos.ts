import { asignacion, entero, type Fila, texto } from '../shell/filas.ts';
import { leerTabla, modificar } from '../shell/peticiones.ts';
import type { Contacto } from '../shell/record/contactos.ts';
import { lista, entero as numeroLibre, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { tiempo } from '../shell/tiempo.ts';

const columnas = {
  nombre: texto('FIRSTNAME'),
  apellido: texto('LASTNAME'),
  departamento: texto('DEPARTMENT'),
  email: texto('EMAIL'),
  telcompa: texto('COMPANYPHONE'),
  faxcompa: texto('COMPANYFAX'),
  teldirecto: texto('DIRECTPHONE'),
  faxdirecto: texto('DIRECTFAX'),
};
const columnasCliente = { ...columnas, numero: entero('IDNum') };
const columnasProveedor = { ...columnas, id: texto('ID') };

/** A customer's contact, with the number that tells it from the customer's other ones. */
export type ContactoCliente = Fila<typeof columnasCliente>;

/** All contacts of a customer share it. */
const idContactos = (cliente: string): string => prefijoClientes + cliente;
const prefijoClientes = '0330001';

export const contactosCliente = (codigo: string): Promise<ContactoCliente[] | undefined> =>
  leerTabla(columnasCliente, sentencia`FROM com_Contacts WHERE ID = ${idContactos(codigo)}`);

/**
 * A supplier's contacts. Their ids end with its code, behind a prefix that is as long as the customers' but another.
 * Those of supplier 15 end with 5 too.
 */
export async function contactosProveedor(codigo: string): Promise<Contacto[] | undefined> {
  const filas = await leerTabla(
    columnasProveedor,
    sentencia`FROM com_Contacts WHERE ID LIKE ${`%${codigo}`} AND NOT ID LIKE ${`${prefijoClientes}%`}`,
  );
  return filas?.filter(({ id }) => id.length === prefijoClientes.length + codigo.length);
}

const nombreCompleto = ({ nombre, apellido }: Contacto) => `${nombre} ${apellido}`;

export function crearContacto(cliente: string, contacto: Contacto): Promise<boolean> {
  const ahora = new Date();
  const fecha = tiempo.corta(ahora);
  const hora = [ahora.getHours(), ahora.getMinutes(), ahora.getSeconds()].join(':');
  const { nombre, apellido, departamento, email, telcompa, faxcompa, teldirecto, faxdirecto } = contacto;
  return modificar(
    sentencia`INSERT INTO com_Contacts (CreatedBy, CreatedDate, CreatedTime, ID, CORP, ORIGIN, NAME,
      FIRSTNAME, LASTNAME, DEPARTMENT, EMAIL, COMPANYPHONE, COMPANYFAX, DIRECTPHONE, DIRECTFAX,
      TYPE, SecurityMode, PreferedMode, PhonePrefered, FaxPrefered, eMailPrefered)
      VALUES (${sesion.leer('nombres_kiv')}, ${fecha}, ${hora}, ${idContactos(cliente)},
      ${sesion.leer('id_emp_kiv')}, ${sesion.leer('id_suc_kiv')}, ${nombreCompleto(contacto)},
      ${lista([nombre, apellido, departamento, email, telcompa, faxcompa, teldirecto, faxdirecto])},
      1, 1, 1, 1, 1, 1)`,
  );
}

const unContacto = (cliente: string, numero: number) =>
  sentencia`ID = ${idContactos(cliente)} AND IDNum = ${numeroLibre(numero) as Sentencia}`;

export const cambiarContacto = (cliente: string, numero: number, contacto: Contacto): Promise<boolean> =>
  modificar(
    sentencia`UPDATE com_Contacts SET Name=${nombreCompleto(contacto)},${asignacion(columnas, contacto)}
      WHERE ${unContacto(cliente, numero)}`,
  );

export const borrarContacto = (cliente: string, numero: number): Promise<boolean> =>
  modificar(sentencia`DELETE FROM com_Contacts WHERE ${unContacto(cliente, numero)}`);
