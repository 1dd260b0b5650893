/*
 * Creates the invoice header and line tables, which start empty, and gives each company the same
 * four product brands. Headers and lines both have a `NUMERO` column.
 */
import type { Base } from '../motor/base.ts';
import { empresas } from './empresas.ts';

const marcas = [
  ['MA', 'Don Mateo'],
  ['ME', 'Mar Adentro'],
  ['ML', 'La Ceiba'],
  ['MB', 'Manantial'],
];

/** What the store's services keep; no statement of the app names these tables. */
export function llenarTienda(base: Base): void {
  base.crearTabla('SRV_Facturas', {
    NUMERO: 'int',
    CORP: 'text',
    VENDEDOR: 'text',
    MONEDA: 'text',
    SUCURSAL: 'text',
    REFERENCIA: 'text',
  });
  base.crearTabla('SRV_Facturas_Lineas', {
    NUMERO: 'int',
    PRODUCT_ID: 'text',
    CANTIDAD: 'real',
    PRECIO: 'real',
  });
  // Each company gets its own copy of the brands, told apart by `CORP`.
  base.insertar(
    'SIST_Lista_6',
    empresas.flatMap(({ codigo: CORP }) =>
      marcas.map(([CODE = '', DESCRIPTION_SPN = '']) => ({
        GROUP_CATEGORY: 'MARCAPROD',
        CODE,
        DESCRIPTION_SPN,
        CORP,
      })),
    ),
  );
}
