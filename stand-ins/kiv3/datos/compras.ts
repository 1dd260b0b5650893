/*
 * Creates the tables for purchases and receipts and fills the former from a fixed list; the tables
 * of receipts start out empty. Each entry gets a `DOC_ID`, which links its heading, its lines and,
 * for an import, its papers. The tables are created before anything goes into them. The documents
 * belong to company `01`, whereas the people in charge are written once for every company.
 */
import type { Base } from '../motor/base.ts';
import { Azar, dia } from './azar.ts';
import { empresas } from './empresas.ts';

interface Compra {
  tipo: 'OC' | 'FA';
  proveedor: string;
  /** Days since it was written. */
  dias: number;
  /**
   * Product codes with exactly one space between them. Their order matters, because it decides
   * which ones have partly arrived.
   */
  productos: string;
  memo?: string;
  /**
   * Sets the currency to `US` and adds a row to `Prov_Importaciones_Principal`.
   */
  importada?: true;
}

/** What is on its way to the warehouse: orders (OC) and invoices (FA) of suppliers. */
const compras: Compra[] = [
  {
    tipo: 'OC',
    proveedor: 'P002',
    dias: 9,
    productos: 'ENL0001 ENL0002 ENL0003',
    memo: 'Entrega en andén 2.',
  },
  { tipo: 'OC', proveedor: 'P011', dias: 6, productos: 'FRU0001 FRU0004 FRU0006 FRU0002' },
  { tipo: 'OC', proveedor: 'P001', dias: 5, productos: 'ABA0001 ABA0002 ABA0003 ABA0006 ABA0007 ABA0008' },
  {
    tipo: 'OC',
    proveedor: 'P005',
    dias: 3,
    productos: 'CAR0001 CAR0003 CAR0005',
    memo: 'Producto congelado.',
  },
  { tipo: 'OC', proveedor: 'P006', dias: 2, productos: 'GAL0001 GAL0002 GAL0003 GAL0004 GAL0005' },
  { tipo: 'FA', proveedor: 'P012', dias: 12, productos: 'ENL0008 ENL0010 GAL0006', importada: true },
  { tipo: 'FA', proveedor: 'P004', dias: 2, productos: 'LAC0001 LAC0002 LAC0003', memo: 'Cadena de frío.' },
  { tipo: 'FA', proveedor: 'P007', dias: 1, productos: 'LIM0001 LIM0003 LIM0005 LIM0006' },
];

/** Goods that spoil are followed by batches. */
const porLotes = /^(LAC|CAR)/;

/**
 * The keys end up in `GROUP CATEGORY`, so they are data and not just labels.
 */
const encargados = {
  GNSUP: [
    ['S1', 'Lucía Peña Arriaga'],
    ['S2', 'Gerardo Quiroz'],
  ],
  GNCAL: [['C1', 'Control de calidad']],
};

export function llenarCompras(base: Base): void {
  base.crearTabla('SRV_Compras', {
    DOC_ID: 'int',
    TIPO: 'text',
    NUMERO: 'text',
    FECHA: 'date',
    VENDOR_ID: 'text',
    CORP: 'text',
    MEMO: 'text',
    MONEDA: 'text',
    IMPORTACION: 'text',
  });
  base.crearTabla('SRV_Compras_Lineas', {
    DOC_ID: 'int',
    PRODUCT_ID: 'text',
    CANTIDAD: 'real',
    RECIBIDO: 'real',
    LOTES: 'bool',
  });
  base.crearTabla('SRV_Recepciones', { NUMERO: 'int', DOC_ID: 'int', USUARIO: 'int', DATOS: 'text' });
  base.crearTabla('SRV_Recepciones_Lineas', { NUMERO: 'int', PRODUCT_ID: 'text', CANTIDAD: 'real' });

  const azar = new Azar(31);
  const documentos = compras.map((compra, n) => ({ ...compra, DOC_ID: 9001 + n }));
  // `n` runs over the whole list and not over one type, so the first invoice, sixth in the list,
  // is number 40315.
  base.insertar(
    'SRV_Compras',
    documentos.map(({ DOC_ID, tipo, proveedor, dias, memo = '', importada }, n) => ({
      DOC_ID,
      TIPO: tipo,
      NUMERO: String((tipo === 'OC' ? 5200 : 40_310) + n),
      FECHA: dia(-dias),
      VENDOR_ID: proveedor,
      CORP: '01',
      MEMO: memo,
      MONEDA: importada ? 'US' : 'MN',
      IMPORTACION: importada ? `${DOC_ID}-01` : '',
    })),
  );
  base.insertar(
    'SRV_Compras_Lineas',
    documentos.flatMap(({ DOC_ID, productos }) =>
      productos.split(' ').map((PRODUCT_ID, n) => {
        // A multiple of ten from 20 to 120, so the half received below stays whole: 70 gives 35.
        // That falls to the second product of a document, and to the fifth if there is one.
        const CANTIDAD = azar.entre(2, 12) * 10;
        return {
          DOC_ID,
          PRODUCT_ID,
          CANTIDAD,
          RECIBIDO: n % 3 === 1 ? CANTIDAD / 2 : 0,
          LOTES: porLotes.test(PRODUCT_ID),
        };
      }),
    ),
  );
  // `Doc_Id_Corp` has to equal `IMPORTACION` of the same purchase, for example `9006-01`.
  base.insertar(
    'Prov_Importaciones_Principal',
    documentos
      .filter(({ importada }) => importada)
      .map(({ DOC_ID }) => ({
        Doc_ID: DOC_ID,
        Doc_Id_Corp: `${DOC_ID}-01`,
        Numero_Pedimento: '24 24 3621 4001187',
        Referencia_Interna: 'Laredo',
      })),
  );
  base.insertar(
    'SIST_Lista_2',
    empresas.flatMap(({ codigo: Corp }) =>
      Object.entries(encargados).flatMap(([categoria, unos]) =>
        unos.map(([Code = '', nombre = '']) => ({
          'GROUP CATEGORY': categoria,
          Code,
          'DESCRIPTION SPN': nombre,
          Corp,
        })),
      ),
    ),
  );
}
