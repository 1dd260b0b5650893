import { consultar } from '../shell/peticiones.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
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
import { etiquetaDe, nombresListasPrecios } from './codigos.ts';
import type { ContactoCliente } from './contactos.datos.ts';

/** The fields of a customer's row. */
export type Ficha = Record<CampoDe<'texto' | 'lugar'>, string> &
  Record<CampoDe<'bandera'>, boolean> &
  Record<CampoDe<'codigo'>, Codificado>;

/** The customer that the detail shows. Editors work on it and never read the customer themselves. */
export interface Cliente extends Ficha {
  codigo: string;
  /** The photo in base64, empty without one. */
  imagen: string;
  contactos: ContactoCliente[];
  /** What the server calls the places that are given by their codes. */
  descripciones: Partial<Record<CampoDe<'lugar'>, string>>;
}

type FilaFicha = Record<`c${number}`, string | number>;

const valorDe = ({ clase }: Campo, valor: string | number = '') => {
  if (clase === 'codigo') return { id: valor, label: String(valor) };
  return clase === 'bandera' ? valor === 'true' : String(valor);
};

const ficha = (fila: FilaFicha): Ficha =>
  Object.fromEntries(
    nombresCampos.map((nombre, n) => [nombre, valorDe(campos[nombre], fila[`c${n + 1}`])]),
  ) as unknown as Ficha;

/** What a record holds before the server has answered. */
export const clienteVacio = (codigo = ''): Cliente => ({
  ...ficha({}),
  codigo,
  imagen: '',
  contactos: [],
  descripciones: {},
});

/** The customer's fields; an empty list when the company has no such customer. */
export async function leerFicha(codigo: string): Promise<Ficha[] | undefined> {
  const columnas = nombresCampos.map((nombre) => campos[nombre].columna).join(', ');
  const variables = nombresCampos.map(
    (nombre, n) => `:a${(campos[nombre] as Campo).variable ?? 't'}Gen${n + 1}`,
  );
  const filas = await consultar<FilaFicha>(
    sentencia`SELECT ${new Sentencia(columnas)} FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE = ${codigo}
      AND EMPRESA = ${sesion.leer('id_emp_kiv')} INTO ${new Sentencia(variables.join(', '))}`,
  );
  return filas?.map(ficha);
}

/** The codes of the zones that a zone of the customer lies in. */
const superiores = (cliente: Ficha, nombre: NombreCampo): string[] =>
  cadenaZonas
    .slice(0, Math.max(0, cadenaZonas.indexOf(nombre as 'pais')))
    .map((zona) => String(cliente[zona].id));

async function nombreListaPrecios(numero: number): Promise<string | undefined> {
  const filas = await consultar<{ c1: string }>(nombresListasPrecios());
  return filas?.[0]?.c1.split(';')[numero - 1] || undefined;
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
  if (nombre === 'listaprecios') return nombreListaPrecios(Number(codigo));
  const lista = codigos?.(superiores(cliente, nombre));
  const filas = lista && (await consultar<{ c1: string }>(etiquetaDe(lista, codigo)));
  const esZona = cadenaZonas.includes(nombre as 'pais');
  return filas?.[0]?.c1 ?? (filas && esZona ? '' : undefined);
}
