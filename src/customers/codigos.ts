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

/** Companies give the same codes to different things, so both ask for the session's own. */
export const etiquetaDe = ({ tabla, codigo, texto, filtro }: ListaCodigos, valor: string): Sentencia =>
  sentencia`SELECT ${texto} FROM ${tabla} WHERE ${filtro} AND CORP = ${sesion.leer('id_emp_kiv')}
    AND ${codigo} = ${valor} INTO :atGen1`;

export const opcionesDe = ({ tabla, codigo, texto, filtro }: ListaCodigos): Sentencia =>
  sentencia`SELECT ${codigo}, ${texto} FROM ${tabla} WHERE ${filtro} AND CORP = ${sesion.leer('id_emp_kiv')}
    INTO :atGen1, :atGen2`;

/** The names of the company's price lists, in one text: each ends with ";" and the first is list 1. */
export const nombresListasPrecios = (): Sentencia =>
  sentencia`SELECT NombresPreciosListas FROM SIST_Parametros_1 WHERE CORP = ${sesion.leer('id_emp_kiv')}
    INTO :atGen1`;
