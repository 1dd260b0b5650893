import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import {
  type Campo,
  type CampoDe,
  type Codificado,
  cadenaZonas,
  campos,
  localizaciones,
  type NombreCampo,
  nombresCampos,
} from './cliente.campos.ts';
import { anteriores, listasPrecios, textoDe } from './codigos.ts';
import type { ContactoCliente } from './contactos.datos.ts';
import { leerRegistro } from './registro.ts';

/** The fields of a customer's row. */
export type Ficha = Record<CampoDe<'texto' | 'lugar'>, string> &
  Record<CampoDe<'bandera'>, boolean> &
  Record<CampoDe<'codigo'>, Codificado>;

/** The customer that the detail shows. Editors work on it and never read the customer themselves. */
export interface Cliente extends Ficha {
  codigo: string;
  /** The photo in base64, empty without one. */
  imagen: string;
  /** Missing until the server has told them. */
  contactos?: ContactoCliente[];
  /** What the server calls the places that are given by their codes. */
  descripciones: Partial<Record<CampoDe<'lugar'>, string>>;
}

type Leida = Partial<Record<NombreCampo, string | number>>;

const valorDe = ({ clase }: Campo, valor: string | number = '') => {
  if (clase === 'codigo') return { id: valor, label: String(valor) };
  return clase === 'bandera' ? valor === 'true' : String(valor);
};

const ficha = (leida: Leida): Ficha =>
  Object.fromEntries(
    nombresCampos.map((nombre) => [nombre, valorDe(campos[nombre], leida[nombre])]),
  ) as unknown as Ficha;

/** What a record holds before the server has answered. */
export const clienteVacio = (codigo = ''): Cliente => ({
  ...ficha({}),
  codigo,
  imagen: '',
  contactos: undefined,
  descripciones: {},
});

/** The customer's fields; an empty list when the company has no such customer. */
export async function leerFicha(codigo: string): Promise<Ficha[] | undefined> {
  const filas = await leerRegistro(
    campos,
    sentencia`FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE = ${codigo}
      AND EMPRESA = ${sesion.leer('id_emp_kiv')}`,
  );
  return filas?.map(ficha);
}

/** What a code of the customer stands for; nothing when the server doesn't know it or didn't answer. */
export async function textoDeCodigo(
  cliente: Ficha,
  nombre: CampoDe<'codigo' | 'lugar'>,
): Promise<string | undefined> {
  const valor = cliente[nombre];
  const codigo = String(typeof valor === 'string' ? valor : valor.id);
  const { codigos, vacio }: Campo = campos[nombre];
  // A group that belongs to no company is none.
  if (!codigo || (nombre === 'grupodescuento' && !codigo.includes('-'))) return vacio;
  if (nombre === 'localizacion') return localizaciones[codigo];
  if (nombre === 'listaprecios') return (await listasPrecios())?.[Number(codigo) - 1] || undefined;
  const superiores = anteriores(cadenaZonas, nombre).map((zona) => String(cliente[zona].id));
  const texto = codigos && (await textoDe(codigos(superiores), codigo));
  // A zone that nobody knows shows nothing, anything else its code.
  return texto || (cadenaZonas.includes(nombre as 'pais') ? texto : undefined);
}
