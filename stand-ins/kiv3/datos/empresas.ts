import type { Base } from '../motor/base.ts';

interface Sucursal {
  codigo: string;
  nombre: string;
  cliente: string;
  bodegas: string;
}

interface Empresa {
  codigo: string;
  nombre: string;
  gs1: string;
  sucursales: Sucursal[];
}

export const empresas: Empresa[] = [
  {
    codigo: '01',
    nombre: 'Distribuidora La Ceiba, S.A. de C.V.',
    gs1: '7501234',
    sucursales: [
      { codigo: '001', nombre: 'Guadalajara Matriz', cliente: 'C0001', bodegas: 'B01;B02;B01;' },
      { codigo: '002', nombre: 'Zapopan', cliente: 'C0001', bodegas: 'B03;B03;B03;' },
      { codigo: '003', nombre: 'León', cliente: '', bodegas: 'B04;' },
    ],
  },
  {
    codigo: '02',
    nombre: 'Salsas y Conservas La Ceiba',
    gs1: '7509876',
    sucursales: [{ codigo: '001', nombre: 'Planta Tlaquepaque', cliente: 'C0001', bodegas: 'P01;P01;P01;' }],
  },
];

const monedas = {
  'CURRENCY CODE 1': 'MN',
  'CURRENCY NAME1': 'Pesos',
  'CURRENCY CODE 2': 'US',
  'CURRENCY NAME2': 'Dólares',
};

export function llenarEmpresas(base: Base): void {
  base.insertar(
    'SIST_Parametros_Empresa',
    empresas.map(({ codigo, nombre }) => ({ CORP: codigo, 'CORPORATION NAM': nombre })),
  );
  base.insertar(
    'SIST_Parametros_1',
    empresas.map(({ codigo, gs1 }) => ({ CORP: codigo, GS1_Empresa: gs1, ...monedas })),
  );
  base.insertar(
    'SIST_Lista_3',
    empresas.flatMap((empresa) =>
      empresa.sucursales.map(({ codigo, nombre, cliente, bodegas }) => ({
        CORP: empresa.codigo,
        'GROUP CATEGORY': 'ALMAC',
        CODE: codigo,
        TEXTO1_20: nombre,
        'DESCRIPTION SPN': nombre,
        CodigoCliente: cliente,
        CodigosBodegasDefault: bodegas,
      })),
    ),
  );
}
