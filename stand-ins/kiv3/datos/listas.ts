/*
 * Fills the coded lists that forms choose from: departments once, and everything else again for
 * each company. Lists are written compactly as pairs of code and name under their category;
 * `entradas` flattens them into rows, and `llenarListas` adds the company and, for places, the
 * branch. Which table a list goes to depends on the constant it is written in.
 */
import type { Base } from '../motor/base.ts';
import { empresas } from './empresas.ts';
import { ciudades } from './zonas.ts';

/** Salespeople and collectors, with the branch they belong to. */
export const vendedores = [
  { codigo: 'V01', nombre: 'Ricardo Mendoza', sucursal: '001', cobrador: false },
  { codigo: 'V02', nombre: 'Paola Jiménez', sucursal: '001', cobrador: false },
  { codigo: 'V03', nombre: 'Tomás Villaseñor', sucursal: '002', cobrador: false },
  { codigo: 'V04', nombre: 'Brenda Ochoa', sucursal: '003', cobrador: false },
  { codigo: 'K01', nombre: 'Joaquín Salcedo', sucursal: '001', cobrador: true },
  { codigo: 'K02', nombre: 'Mariana Robles', sucursal: '001', cobrador: true },
];

/**
 * Used with `satisfies`, which checks the pairs but keeps the exact category names, so a mistyped
 * category is a type error where a list is read.
 */
type Lista = Record<string, [codigo: string, nombre: string][]>;

/** The coded lists of customers and suppliers, by their category. */
export const listas = {
  CLITP: [
    ['DET', 'Detalle'],
    ['MAY', 'Mayoreo'],
    ['INS', 'Institucional'],
  ],
  PRICE: [
    ['D00', 'Sin descuento'],
    ['D03', 'Descuento 3 %'],
    ['D05', 'Descuento 5 %'],
  ],
  CZONE: [
    ['Z01', 'Metropolitana norte'],
    ['Z02', 'Metropolitana sur'],
    ['Z03', 'Bajío'],
    ['Z04', 'Costa'],
  ],
  VNDTP: [
    ['NAC', 'Nacional'],
    ['IMP', 'Importación'],
    ['SER', 'Servicios'],
  ],
} satisfies Lista;

/**
 * Apart from `listas` because these go to `SIST_Lista_6`, the others to `SIST_LISTA_1`.
 */
export const listasFiscales = {
  GIRNE: [
    ['ABA', 'Abarrotes'],
    ['RES', 'Restaurante'],
    ['HOT', 'Hotel'],
    ['MIN', 'Minisúper'],
    ['ESC', 'Escuela y comedor'],
    ['FAR', 'Farmacia'],
  ],
  CATCL: [
    ['A', 'Cliente A'],
    ['B', 'Cliente B'],
    ['C', 'Cliente C'],
  ],
  REGFI: [
    ['601', 'General de Ley Personas Morales'],
    ['612', 'Personas Físicas con Actividades Empresariales'],
    ['626', 'Régimen Simplificado de Confianza'],
  ],
  RICLT: [
    ['1', 'Bajo'],
    ['2', 'Medio'],
    ['3', 'Alto'],
  ],
} satisfies Lista;

const departamentos = [
  ['GER', 'Gerencia'],
  ['VEN', 'Ventas'],
  ['COB', 'Crédito y cobranza'],
  ['ALM', 'Almacén'],
  ['SIS', 'Sistemas'],
] as const;

/**
 * The demo orders name T01 and T02 as their transport, so these codes have to stay in step with
 * them.
 */
const transportes = [
  ['T01', 'Ruta propia'],
  ['T02', 'Paquetería'],
  ['T03', 'Recoge el cliente'],
] as const;

/**
 * The four pairs under `CZONE` become four rows, the first with `CODE` Z01 and 'Metropolitana
 * norte' as its description.
 */
const entradas = (lista: Lista) =>
  Object.entries(lista).flatMap(([categoria, filas]) =>
    filas.map(([CODE, nombre]) => ({ GROUP_CATEGORY: categoria, CODE, DESCRIPTION_SPN: nombre })),
  );

/**
 * Departments carry no company and are therefore inserted before the loop.
 */
export function llenarListas(base: Base): void {
  base.insertar(
    'RSRV_Departments',
    departamentos.map(([DEP_CODE, nombre]) => ({ DEP_CODE, DEP_NAME_LANG2: nombre })),
  );
  for (const { codigo: CORP, sucursales } of empresas) {
    base.insertar(
      'SIST_LISTA_1',
      entradas(listas).map((una) => ({ ...una, CORP })),
    );
    // Salespeople and collectors share one category; `BOL2` tells them apart and `STRING10` holds
    // the branch. Each company gets the same six people with the same branch codes.
    base.insertar(
      'SIST_LISTA_1',
      vendedores.map(({ codigo, nombre, sucursal, cobrador }) => ({
        GROUP_CATEGORY: 'SELLm',
        CODE: codigo,
        DESCRIPTION_SPN: nombre,
        CORP,
        STRING10: sucursal,
        BOL2: cobrador,
      })),
    );
    base.insertar(
      'SIST_Lista_6',
      entradas(listasFiscales).map((una) => ({ ...una, CORP })),
    );
    // Places repeat for every branch, told apart by `ORIGIN`. Neighbourhood codes are the city's
    // code and a position from 1. `lugares` is declared below this function, which works because
    // it is read only when the function runs, after the module has loaded.
    for (const { codigo: ORIGIN } of sucursales)
      base.insertar(
        'SIST_Lista_6',
        entradas(lugares).map((uno) => ({ ...uno, CORP, ORIGIN })),
      );
    // `entradas` doesn't fit here: this table writes its column names with spaces and takes the
    // name twice.
    base.insertar(
      'SIST_Lista_3',
      transportes.map(([CODE, nombre]) => ({
        'GROUP CATEGORY': 'TRANS',
        CODE,
        TEXTO1_20: nombre,
        'DESCRIPTION SPN': nombre,
        CORP,
      })),
    );
  }
}

/** Each branch's municipalities, localities and neighbourhoods for addresses. */
const lugares: Lista = {
  UG_ED_MUN: ciudades.map(({ codigo, nombre }) => [codigo, nombre]),
  UG_ED_LOC: ciudades.map(({ codigo, nombre }) => [codigo, nombre]),
  UG_ED_COL: ciudades.flatMap(({ codigo, colonias }) =>
    colonias.map((colonia, n): [string, string] => [`${codigo}${n + 1}`, colonia]),
  ),
};
