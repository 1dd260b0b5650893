/*
 * Creates the tables for cycle counts and fills them from a fixed list. An entry becomes one
 * heading, a row for each user who counts, a row for each product and the labels that stand in its
 * warehouse. The kind of control decides what labels `etiquetasDe` makes, and the same letter
 * marks the statuses in `SRV_Estatus`. `numero` ties headings, users and lines together, while
 * labels carry just product and warehouse.
 */
import type { Base } from '../motor/base.ts';
import { Azar, conCeros, dia } from './azar.ts';

/** How a product is counted: by serials (S), boxes (C) or lots (L), or as a plain quantity. */
type Control = 'S' | 'C' | 'L' | '';

interface Conteo {
  numero: number;
  bodega: string;
  /**
   * Days since the stock was taken, 0 for today.
   */
  dias: number;
  observaciones: string;
  /** Who counts it, and for which time it is. */
  usuarios: [usuario: number, conteo: number][];
  memo?: string;
  sinExistencias?: true;
  /**
   * Each product is in one count only at present. Labels are made per count, so a product with
   * labels that is listed twice for the same warehouse would get them twice.
   */
  productos: [codigo: string, control: Control][];
  cerrado?: true;
}

const conteos: Conteo[] = [
  {
    numero: 7101,
    bodega: 'B01',
    dias: 1,
    observaciones: 'Pasillo 1, limpieza y abarrotes',
    usuarios: [
      [1, 1],
      [4, 1],
    ],
    memo: 'Contar primero lo que está en piso.',
    productos: [
      ['LIM0001', 'S'],
      ['ABA0004', 'C'],
      ['ABA0001', ''],
      ['BEB0002', 'L'],
    ],
  },
  {
    numero: 7102,
    bodega: 'B02',
    dias: 0,
    observaciones: 'Cámara fría, carnes por caja',
    usuarios: [
      [1, 2],
      [4, 1],
    ],
    sinExistencias: true,
    productos: [
      ['CAR0001', 'C'],
      ['CAR0002', 'C'],
      ['CAR0006', 'S'],
    ],
  },
  {
    numero: 7103,
    bodega: 'B03',
    dias: 4,
    observaciones: 'Mermas del mes',
    usuarios: [
      [1, 1],
      [4, 1],
    ],
    productos: [['FRU0001', '']],
  },
  {
    numero: 7090,
    bodega: 'B01',
    dias: 31,
    observaciones: 'Mermas del mes anterior',
    usuarios: [[1, 1]],
    productos: [['FRU0002', '']],
    cerrado: true,
  },
];

/** What stands in a warehouse one by one. Boxes have a weight, and are numbered anew in every packing. */
function etiquetasDe(PRODUCT_ID: string, control: Control, azar: Azar) {
  // Numbers from 1, and puts the product's code in front of what `una` returns.
  const numerar = (cuantas: number, una: (n: number) => object) =>
    Array.from({ length: cuantas }, (_, n) => ({ PRODUCT_ID, ...una(n + 1) }));
  if (control === 'S')
    return numerar(12, (n) => ({ CODIGO: `${PRODUCT_ID}-${conCeros(n, 3)}`, CANTIDAD: 1, PACKING: 0 }));
  // Codes run from `001` to `008` in packing 123 and again in 124, so a box is known only by
  // product, packing and code together. Weights are drawn in hundredths: 2345 becomes 23.45.
  if (control === 'C')
    return [123, 124].flatMap((PACKING) =>
      numerar(8, (n) => ({ CODIGO: conCeros(n, 3), CANTIDAD: azar.entre(2000, 2600) / 100, PACKING })),
    );
  // Two lots of 40 each; a plain quantity has no labels at all.
  return control === 'L' ? numerar(2, (n) => ({ CODIGO: `L-${n}`, CANTIDAD: 40, PACKING: 0 })) : [];
}

/**
 * Lots and plain quantities have no status here.
 */
const estatus: [control: Control, codigo: string, nombre: string][] = [
  ['S', 'DA', 'DAÑADO'],
  ['S', 'VE', 'VENCIDO'],
  ['C', 'AB', 'CAJA ABIERTA'],
];

export function llenarConteos(base: Base): void {
  base.crearTabla('SRV_Conteos', {
    Doc_id: 'int',
    USUARIO: 'int',
    CONTEO: 'int',
    MEMO: 'text',
    SIN_EXISTENCIAS: 'bool',
  });
  base.crearTabla('SRV_Conteos_Lineas', {
    ID: 'int',
    Doc_id: 'int',
    PRODUCT_ID: 'text',
    UBICACION: 'text',
    CONTROL: 'text',
  });
  base.crearTabla('SRV_Etiquetas', {
    PRODUCT_ID: 'text',
    CODIGO: 'text',
    CANTIDAD: 'real',
    PACKING: 'int',
    WARE_CODE: 'text',
    CORP: 'text',
  });
  base.crearTabla('SRV_Estatus', { CONTROL: 'text', CODIGO: 'text', NOMBRE: 'text', CORP: 'text' });

  const azar = new Azar(53);
  base.insertar(
    'INVT_Conteo_Ciclico',
    conteos.map(({ numero, bodega, dias, observaciones, cerrado = false }) => ({
      Doc_id: numero,
      CodigoBodega: bodega,
      Observaciones: observaciones,
      FechaTomaInventario: dia(-dias),
      confirmado: cerrado,
      Anulado: false,
      origin: '001',
      Empresa: '01',
    })),
  );
  // Repeats the memo and the flag for each user, so count 7101 gives two rows.
  base.insertar(
    'SRV_Conteos',
    conteos.flatMap(({ numero, usuarios, memo = '', sinExistencias = false }) =>
      usuarios.map(([USUARIO, CONTEO]) => ({
        Doc_id: numero,
        USUARIO,
        CONTEO,
        MEMO: memo,
        SIN_EXISTENCIAS: sinExistencias,
      })),
    ),
  );
  // The first line of count 7101 gets 710100 and the next 710101. With more than 100 products the
  // numbers would run into those of count 7102.
  base.insertar(
    'SRV_Conteos_Lineas',
    conteos.flatMap(({ numero, productos }) =>
      productos.map(([PRODUCT_ID, CONTROL], n) => ({
        ID: numero * 100 + n,
        Doc_id: numero,
        PRODUCT_ID,
        UBICACION: `A${azar.entre(1, 9)}-${azar.entre(1, 4)}`,
        CONTROL,
      })),
    ),
  );
  base.insertar(
    'SRV_Etiquetas',
    conteos.flatMap(({ bodega, productos }) =>
      productos
        .flatMap(([codigo, control]) => etiquetasDe(codigo, control, azar))
        .map((una) => ({ ...una, WARE_CODE: bodega, CORP: '01' })),
    ),
  );
  base.insertar(
    'SRV_Estatus',
    estatus.map(([CONTROL, CODIGO, NOMBRE]) => ({ CONTROL, CODIGO, NOMBRE, CORP: '01' })),
  );
}
