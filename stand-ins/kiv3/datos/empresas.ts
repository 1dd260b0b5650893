/*
 * Describes the demo companies with their branches and warehouses, and writes them to the
 * settings, picture, branch and warehouse tables. The nested list is the source for those rows,
 * and other data modules import it to produce records for the same companies. A company's code is
 * repeated on its rows as CORP, because branch codes start again in each company.
 */
import { dibujo } from '../dibujos/index.ts';
import type { Base } from '../motor/base.ts';

/**
 * A warehouse belongs to one branch. Its code is joined with the company to form WARE_CODE_CORP,
 * as in B04-01, so it must not repeat within a company.
 */
interface Bodega {
  codigo: string;
  nombre: string;
  /** VTAS sells, TEP sends and TIP receives transfers. */
  usos: string;
}

interface Sucursal {
  codigo: string;
  nombre: string;
  /** Its default customer; sales to the public go to it. */
  cliente: string;
  /**
   * The first one is the branch's default, so the order counts and the list should not be empty.
   */
  bodegas: Bodega[];
}

interface Empresa {
  codigo: string;
  nombre: string;
  gs1: string;
  logo: string;
  sucursales: Sucursal[];
}

/**
 * A warehouse takes part in sales and in both sides of transfers unless told otherwise. Each use
 * ends in a semicolon, the last one included.
 */
const bodega = (codigo: string, nombre: string, usos = 'VTAS;TEP;TIP;'): Bodega => ({ codigo, nombre, usos });

/**
 * León has no default customer, which is allowed: the link is checked only for branches that name
 * one.
 */
export const empresas: Empresa[] = [
  {
    codigo: '01',
    nombre: 'Distribuidora La Ceiba, S.A. de C.V.',
    gs1: '7501234',
    logo: dibujo('logo', '#3f8f3a', 'La Ceiba', 'Distribuidora'),
    sucursales: [
      {
        codigo: '001',
        nombre: 'Guadalajara Matriz',
        cliente: 'C0001',
        bodegas: [
          bodega('B01', 'Bodega principal'),
          bodega('B02', 'Cámara fría'),
          bodega('B03', 'Mermas y devoluciones', 'TIP;'),
        ],
      },
      {
        codigo: '002',
        nombre: 'Zapopan',
        cliente: 'C0001',
        bodegas: [bodega('B04', 'Bodega Zapopan'), bodega('B05', 'Piso de venta')],
      },
      { codigo: '003', nombre: 'León', cliente: '', bodegas: [bodega('B06', 'Bodega León')] },
    ],
  },
  {
    codigo: '02',
    nombre: 'Salsas y Conservas La Ceiba',
    gs1: '7509876',
    logo: dibujo('logo', '#b8433a', 'La Ceiba', 'Salsas y conservas'),
    sucursales: [
      {
        codigo: '001',
        nombre: 'Planta Tlaquepaque',
        cliente: 'S0001',
        bodegas: [bodega('P01', 'Producto terminado'), bodega('P02', 'Materia prima', 'TEP;TIP;')],
      },
    ],
  },
];

/** Names of the price lists, the first is list 1, and what each takes off the public price. */
export const listasPrecios: [nombre: string, factor: number][] = [
  ['Público', 1],
  ['Medio mayoreo', 0.95],
  ['Mayoreo', 0.9],
  ['Distribuidor', 0.84],
];

/**
 * Column names with their values, the same for both companies. The spacing before the digits
 * differs between codes and names and must stay as the table has it.
 */
const monedas = {
  'CURRENCY CODE 1': 'MN',
  'CURRENCY NAME1': 'Pesos',
  'CURRENCY CODE 2': 'US',
  'CURRENCY NAME2': 'Dólares',
};

/** The default warehouse is the third of the list. */
const porDefecto = ([primera]: Bodega[]) => `${primera?.codigo};`.repeat(3);

/**
 * Works company by company, so one added to the list gets its settings, logo, branches and
 * warehouses with no further change.
 */
export function llenarEmpresas(base: Base): void {
  for (const { codigo: CORP, nombre, gs1, logo, sucursales } of empresas) {
    base.insertar('SIST_Parametros_Empresa', [{ CORP, 'CORPORATION NAM': nombre }]);
    // The names go into one column, each closed by a semicolon: 'Público;Medio
    // mayoreo;Mayoreo;Distribuidor;'. The position is the number of the list, so reordering
    // renumbers them.
    const NombresPreciosListas = listasPrecios.map(([lista]) => `${lista};`).join('');
    base.insertar('SIST_Parametros_1', [{ CORP, GS1_Empresa: gs1, NombresPreciosListas, ...monedas }]);
    base.insertar('SIST_PARAMETROS_2', [{ CORP, Num_Decimales_Inventario: 2 }]);
    base.insertar('SIST_Imagenes', [
      { Referencia: CORP, Corp: CORP, Categoria: 'Emp', Posicion: 1, Version: 1, Fotografia: logo },
    ]);
    // Both companies have a branch 001, so a branch is found only by CORP and CODE together. For
    // the first one the default warehouses read 'B01;B01;B01;'.
    base.insertar(
      'SIST_Lista_3',
      sucursales.map((sucursal) => ({
        CORP,
        'GROUP CATEGORY': 'ALMAC',
        CODE: sucursal.codigo,
        TEXTO1_20: sucursal.nombre,
        'DESCRIPTION SPN': sucursal.nombre,
        CodigoCliente: sucursal.cliente,
        CodigosBodegasDefault: porDefecto(sucursal.bodegas),
      })),
    );
    // ID counts within the branch and starts again at 1: B04, the first of Zapopan, has ID 1 just
    // like B01.
    base.insertar(
      'INVT_Bodegas_Lista',
      sucursales.flatMap((sucursal) =>
        sucursal.bodegas.map((una, n) => ({
          WARE_CODE_CORP: `${una.codigo}-${CORP}`,
          WARE_CODE: una.codigo,
          WARE_NAME: una.nombre,
          UsosBodega: una.usos,
          ID: n + 1,
          Codigo_Local: sucursal.codigo,
          CORP,
        })),
      ),
    );
  }
}
