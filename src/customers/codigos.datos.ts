import { texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { pintado } from '../shell/tandas.ts';

/**
 * A list of codes on the server. What it tells fills in what already stands there, so nobody hears when it didn't come:
 * then both answers are missing.
 */
export interface ListaCodigos {
  /** What a code stands for; empty when the list lacks it. */
  textoDe(codigo: string): Promise<string | undefined>;
  /** All that a field can choose from, as the list is now. */
  opciones(): Promise<Opcion[] | undefined>;
}

const callada = { callada: true };

async function leerTexto(columna: string, resto: Sentencia): Promise<string | undefined> {
  const filas = await leerTabla({ unico: texto(columna) }, resto, callada);
  return filas && (filas[0]?.unico ?? '');
}

const recordados = new Map<string, Promise<string | undefined>>();

/**
 * Asks for a text once in each session. The statement names the company, whose codes mean other things elsewhere. A
 * record has so many codes that the requests alone would hold back its first sight.
 */
function recordar(columna: string, resto: Sentencia): Promise<string | undefined> {
  const clave = [sesion.leer('sesion_kiv'), columna, resto.sql].join('\n');
  const recordado = recordados.get(clave);
  if (recordado) return recordado;
  const leido = pintado().then(() => leerTexto(columna, resto));
  recordados.set(clave, leido);
  leido.then((unico) => unico ?? recordados.delete(clave));
  return leido;
}

const deEmpresa = (tabla: string, filtro = sentencia``) =>
  sentencia`FROM ${new Sentencia(tabla)} WHERE CORP = ${sesion.leer('id_emp_kiv')} ${filtro}`;

const enTabla = (
  tabla: string,
  filtro: Sentencia,
  codigo = 'CODE',
  descripcion = 'DESCRIPTION_SPN',
): ListaCodigos => ({
  textoDe: (valor) =>
    recordar(descripcion, deEmpresa(tabla, sentencia`${filtro} AND ${new Sentencia(codigo)} = ${valor}`)),
  async opciones() {
    const columnas = { codigo: texto(codigo), descripcion: texto(descripcion) };
    const filas = await leerTabla(columnas, deEmpresa(tabla, filtro), callada);
    return filas?.map((fila) => [fila.codigo, fila.descripcion]);
  },
});

const categoria = (nombre: string) => sentencia`AND [GROUP_CATEGORY] = ${nombre}`;
const lista1 = (nombre: string) => () => enTabla('SIST_LISTA_1', categoria(nombre));
const lista6 = (nombre: string) => () => enTabla('SIST_Lista_6', categoria(nombre));
/** Places are listed by each branch for its own addresses. */
const lugares = (nombre: string) => () =>
  enTabla('SIST_LISTA_6', sentencia`${categoria(nombre)} AND ORIGIN = ${sesion.leer('id_suc_kiv')}`);

const niveles = [
  ['PAIS', 'CODE1_STRNG_10'],
  ['ESTAD', 'CODE2_STRNG_10'],
  ['CIUDA', 'CODE3_STRNG_25'],
  ['SECTO', 'CODE'],
] as const;

/** The zones inside others: none for the countries, a country for its states, a country and a state for cities. */
function zonas(padres: string[]): ListaCodigos {
  const [nombre, codigo] = niveles[padres.length as 0];
  const filtro = padres.reduce(
    (condicion, padre, n) => sentencia`${condicion} AND ${new Sentencia(niveles[n as 0][1])} = ${padre}`,
    categoria(nombre),
  );
  return enTabla('SIST_LISTA_5', filtro, codigo);
}

/** The names of the company's price lists, each ended by ";". The first is list 1. */
const columnaPrecios = 'NombresPreciosListas';
const precios = (): ListaCodigos => ({
  async textoDe(numero) {
    const nombres = await recordar(columnaPrecios, deEmpresa('SIST_Parametros_1'));
    return nombres?.split(';')[Number(numero) - 1];
  },
  async opciones() {
    const nombres = await leerTexto(columnaPrecios, deEmpresa('SIST_Parametros_1'));
    return nombres
      ?.split(';')
      .slice(0, -1)
      .map((nombre, n) => [String(n + 1), nombre]);
  },
});

const localizaciones = [
  ['L', 'Nacional'],
  ['E', 'Extranjero'],
] satisfies Opcion[];

export const listas = {
  precios,
  zonas,
  vendedores: (): ListaCodigos =>
    enTabla(
      'SIST_LISTA_1',
      sentencia`${categoria('SELLm')} AND STRING10 = ${sesion.leer('id_suc_kiv')} AND BOL1 = FALSE`,
    ),
  tiposCliente: lista1('CLITP'),
  tiposProveedor: lista1('VNDTP'),
  descuentos: lista1('PRICE'),
  zonasVenta: lista1('CZONE'),
  giros: lista6('GIRNE'),
  categorias: lista6('CATCL'),
  regimenes: lista6('REGFI'),
  riesgos: lista6('RICLT'),
  municipios: lugares('UG_ED_MUN'),
  localidades: lugares('UG_ED_LOC'),
  colonias: lugares('UG_ED_COL'),
  sucursales: (): ListaCodigos =>
    enTabla('SIST_Lista_3', sentencia`AND [GROUP CATEGORY] = 'ALMAC'`, 'CODE', 'TEXTO1_20'),
  gruposDescuento: (): ListaCodigos =>
    enTabla(
      'INVT_DescuentosxGrupos',
      sentencia`AND GRUPO_DCTO_TIPO = 'GD'`,
      'GRUPO_DCTO_ID_CORP',
      'GRUPO_DCTO_NOMBRE',
    ),
  /** In the country or abroad. */
  localizaciones: (): ListaCodigos => ({
    textoDe: async (codigo) => localizaciones.find(([otro]) => otro === codigo)?.[1] ?? '',
    opciones: async () => localizaciones,
  }),
};
