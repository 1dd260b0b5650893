import { pedir } from '../platform/red.ts';
import { leerFilas, sentenciaKiv } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/editable.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

/**
 * A list of codes on the server: where it stands, and which of its rows belong to it. It gives both the text of
 * one code and the options of a field.
 */
export interface ListaCodigos {
  tabla: Sentencia;
  codigo: Sentencia;
  texto: Sentencia;
  filtro: Sentencia;
}

const general = (tabla: Sentencia, filtro: Sentencia): ListaCodigos => ({
  tabla,
  codigo: sentencia`CODE`,
  texto: sentencia`DESCRIPTION_SPN`,
  filtro,
});

const lista1 = (categoria: string) =>
  general(sentencia`SIST_LISTA_1`, sentencia`[GROUP_CATEGORY] = ${categoria}`);
const lista6 = (categoria: string) =>
  general(sentencia`SIST_Lista_6`, sentencia`[GROUP_CATEGORY] = ${categoria}`);
/** Places are listed by each branch for its own addresses. */
const lugar = (categoria: string) =>
  general(
    sentencia`SIST_LISTA_6`,
    sentencia`[GROUP_CATEGORY] = ${categoria} AND ORIGIN = ${sesion.leer('id_suc_kiv')}`,
  );

const niveles = [
  ['PAIS', sentencia`CODE1_STRNG_10`],
  ['ESTAD', sentencia`CODE2_STRNG_10`],
  ['CIUDA', sentencia`CODE3_STRNG_25`],
  ['SECTO', sentencia`CODE`],
] as const;

/** The zones inside others: none for the countries, a country for its states, a country and a state for cities. */
export function zonasDentro(...padres: string[]): ListaCodigos {
  const [categoria, codigo] = niveles[padres.length as 0];
  const filtro = padres.reduce(
    (condicion, padre, n) => sentencia`${condicion} AND ${niveles[n as 0][1]} = ${padre}`,
    sentencia`[GROUP_CATEGORY] = ${categoria}`,
  );
  return { ...general(sentencia`SIST_LISTA_5`, filtro), codigo };
}

/** The members of a chain before one of them; none before what isn't in it. */
export const anteriores = <T>(cadena: readonly T[], uno: unknown): T[] =>
  cadena.slice(0, Math.max(0, cadena.indexOf(uno as T)));

export const listas = {
  vendedores: () =>
    general(
      sentencia`SIST_LISTA_1`,
      sentencia`[GROUP_CATEGORY] = 'SELLm' AND STRING10 = ${sesion.leer('id_suc_kiv')} AND BOL1 = FALSE`,
    ),
  tiposCliente: () => lista1('CLITP'),
  tiposProveedor: () => lista1('VNDTP'),
  descuentos: () => lista1('PRICE'),
  zonasVenta: () => lista1('CZONE'),
  giros: () => lista6('GIRNE'),
  categorias: () => lista6('CATCL'),
  regimenes: () => lista6('REGFI'),
  riesgos: () => lista6('RICLT'),
  municipios: () => lugar('UG_ED_MUN'),
  localidades: () => lugar('UG_ED_LOC'),
  colonias: () => lugar('UG_ED_COL'),
  sucursales: (): ListaCodigos => ({
    ...general(sentencia`SIST_Lista_3`, sentencia`[GROUP CATEGORY] = 'ALMAC'`),
    texto: sentencia`TEXTO1_20`,
  }),
  gruposDescuento: (): ListaCodigos => ({
    tabla: sentencia`INVT_DescuentosxGrupos`,
    codigo: sentencia`GRUPO_DCTO_ID_CORP`,
    texto: sentencia`GRUPO_DCTO_NOMBRE`,
    filtro: sentencia`GRUPO_DCTO_TIPO = 'GD'`,
  }),
};

/** Lists fill in what already stands there, so nobody hears of one that didn't come. */
async function leer<F>(consulta: Sentencia): Promise<F[] | undefined> {
  const { estado, texto } = await pedir(sentenciaKiv(consulta), { limite: 15_000 }).desenlace;
  return estado === 200 ? leerFilas<F>(texto) : undefined;
}

/** Companies give the same codes to different things, so only the session's own count. */
const propias = ({ tabla, filtro }: ListaCodigos) =>
  sentencia`FROM ${tabla} WHERE ${filtro} AND CORP = ${sesion.leer('id_emp_kiv')}`;

/** What a code stands for: empty when the list lacks it, nothing when the server didn't tell. */
export async function textoDe(lista: ListaCodigos, valor: string): Promise<string | undefined> {
  const { codigo, texto } = lista;
  const filas = await leer<{ c1: string }>(
    sentencia`SELECT ${texto} ${propias(lista)} AND ${codigo} = ${valor} INTO :atGen1`,
  );
  return filas && (filas[0]?.c1 ?? '');
}

export async function opcionesDe(lista: ListaCodigos): Promise<Opcion[] | undefined> {
  const { codigo, texto } = lista;
  const filas = await leer<{ c1: string; c2: string }>(
    sentencia`SELECT ${codigo}, ${texto} ${propias(lista)} INTO :atGen1, :atGen2`,
  );
  return filas?.map(({ c1, c2 }) => [c1, c2]);
}

/** The names of the company's price lists, the first is list 1; an empty one ends them. */
export async function listasPrecios(): Promise<string[] | undefined> {
  const filas = await leer<{ c1: string }>(
    sentencia`SELECT NombresPreciosListas FROM SIST_Parametros_1 WHERE CORP = ${sesion.leer('id_emp_kiv')}
      INTO :atGen1`,
  );
  return filas?.[0]?.c1.split(';');
}
