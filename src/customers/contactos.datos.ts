import { alta, baja, cambio, con, type Escritos } from '../shell/cambios.ts';
import { grabar } from '../shell/escritura.ts';
import { dicenIgual, entero, type Fila, fecha, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import type { Contacto } from '../shell/record/contactos.ts';
import { entero as numeroLibre, type Sentencia, sentencia } from '../shell/sentencia.ts';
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
    sentencia`FROM com_Contacts WHERE ID LIKE ${`%${codigo}`}`,
  );
  return filas?.filter(
    ({ id }) => id.length === prefijoClientes.length + codigo.length && !id.startsWith(prefijoClientes),
  );
}

const nombreCompleto = ({ nombre, apellido }: Contacto) => `${nombre} ${apellido}`;

const columnasNuevo = {
  autor: texto('CreatedBy'),
  dia: fecha('CreatedDate'),
  hora: entero('CreatedTime'),
  id: texto('ID'),
  empresa: texto('CORP'),
  sucursal: texto('ORIGIN'),
  completo: texto('NAME'),
  ...columnas,
  clase: entero('TYPE'),
  seguridad: entero('SecurityMode'),
  preferido: entero('PreferedMode'),
  telefono: entero('PhonePrefered'),
  fax: entero('FaxPrefered'),
  correo: entero('eMailPrefered'),
};

const tabla = sentencia`com_Contacts`;
const deCliente = (cliente: string) => sentencia`ID = ${idContactos(cliente)}`;
const unContacto = (cliente: string, numero: number) =>
  sentencia`${deCliente(cliente)} AND IDNum = ${numeroLibre(numero) as Sentencia}`;

/** Writes what was changed of a contact; its full name goes along with its parts. */
const cambioDe = (cliente: string, numero: number, contacto: Contacto, cambios: Partial<Contacto>) =>
  cambio({
    tabla,
    columnas: { completo: texto('Name'), ...columnas },
    valores: {
      ...cambios,
      ...(('nombre' in cambios || 'apellido' in cambios) && { completo: nombreCompleto(contacto) }),
    },
    donde: unContacto(cliente, numero),
  });

/** The number that the server gave a contact which was added with these values. */
async function numeroDe(cliente: string, valores: Escritos): Promise<number | undefined> {
  const { autor, dia, hora } = columnasNuevo;
  const pedidas = { autor, dia, hora, numero: columnasCliente.numero };
  const filas = await leerTabla(pedidas, sentencia`FROM ${tabla} WHERE ${deCliente(cliente)}`, {
    callada: true,
  });
  return filas?.find(con(pedidas, valores))?.numero;
}

/** Adds a contact. Who made it and when tell it from all others, and find it where an earlier attempt has arrived. */
export function crearContacto(cliente: string, contacto: Contacto, formulario: number): Promise<boolean> {
  const ahora = new Date();
  const uno = numeroLibre(1);
  const quien = nombreCompleto(contacto);
  const nuevo = alta({
    tabla,
    columnas: columnasNuevo,
    valores: {
      ...contacto,
      autor: sesion.leer('nombres_kiv'),
      dia: tiempo.corta(ahora),
      hora: [ahora.getHours(), ahora.getMinutes(), ahora.getSeconds()].join(':'),
      id: idContactos(cliente),
      empresa: sesion.leer('id_emp_kiv'),
      sucursal: sesion.leer('id_suc_kiv'),
      completo: quien,
      clase: uno,
      seguridad: uno,
      preferido: uno,
      telefono: uno,
      fax: uno,
      correo: uno,
    },
    donde: deCliente(cliente),
    unica: ['autor', 'dia', 'hora'],
  });
  return grabar<Escritos>({
    ...nuevo,
    contenido: JSON.stringify(contacto),
    formulario,
    marcar: async () => ({ ...((await nuevo.marcar?.()) as Escritos), quien }),
    async corregir(antes) {
      // Whoever took that one for stored has typed the next one over it. The server may write its name in its own way.
      if (!dicenIgual(antes.quien ?? quien, quien)) return 'otra';
      const numero = await numeroDe(cliente, antes);
      if (numero === undefined || Number.isNaN(numero)) return undefined;
      const correccion = cambioDe(cliente, numero, contacto, contacto);
      return { cambio: correccion, mientras: antes, despues: antes };
    },
  });
}

export const cambiarContacto = (...valores: Parameters<typeof cambioDe>): Promise<boolean> =>
  grabar(cambioDe(...valores));

export const borrarContacto = (cliente: string, numero: number): Promise<boolean> =>
  grabar(baja(tabla, columnas, unContacto(cliente, numero)));
