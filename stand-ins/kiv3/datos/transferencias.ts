/*
 * Creates and fills the tables for transfers between warehouses. A number is given to each
 * document first, and headers and lines are then both derived from that numbered list, so a line
 * always finds its header. Lines start with a quantity of 0, and their reference quantity is drawn
 * at random.
 */
import type { Base } from '../motor/base.ts';
import { Azar, dia } from './azar.ts';

/** What other warehouses send: origin and destination are a branch with one of its warehouses. */
const transferencias: {
  /**
   * Tuple order matters: the first item fills the branch column and the second the warehouse
   * column.
   */
  origen: [sucursal: string, bodega: string];
  destino: [sucursal: string, bodega: string];
  dias: number;
  /**
   * Product codes with exactly one space between them; a second space would produce a line without
   * a product.
   */
  productos: string;
  memo?: string;
}[] = [
  {
    origen: ['002', 'B04'],
    destino: ['001', 'B01'],
    dias: 1,
    productos: 'ENL0001 ENL0002 BEB0001 GAL0001 LIM0002',
    memo: 'Surtido semanal de Zapopan.',
  },
  { origen: ['003', 'B06'], destino: ['001', 'B02'], dias: 2, productos: 'CAR0001 CAR0003' },
  { origen: ['001', 'B01'], destino: ['001', 'B03'], dias: 0, productos: 'FRU0001', memo: 'Merma.' },
  { origen: ['001', 'B01'], destino: ['002', 'B05'], dias: 3, productos: 'ABA0001 ABA0002' },
];

export function llenarTransferencias(base: Base): void {
  base.crearTabla('SRV_Transferencias', {
    NUMERO: 'int',
    FECHA: 'date',
    SUC_ORIGEN: 'text',
    BOD_ORIGEN: 'text',
    SUC_DESTINO: 'text',
    BOD_DESTINO: 'text',
    MEMO: 'text',
    ESTADO: 'text',
    CORP: 'text',
  });
  base.crearTabla('SRV_Transferencias_Lineas', {
    ID: 'int',
    NUMERO: 'int',
    PRODUCT_ID: 'text',
    REFERENCIA: 'real',
    CANTIDAD: 'real',
  });
  const azar = new Azar(71);
  const documentos = transferencias.map((una, n) => ({ ...una, NUMERO: 3301 + n }));
  base.insertar(
    'SRV_Transferencias',
    documentos.map(({ NUMERO, origen, destino, dias, memo = '' }) => ({
      NUMERO,
      FECHA: dia(-dias),
      SUC_ORIGEN: origen[0],
      BOD_ORIGEN: origen[1],
      SUC_DESTINO: destino[0],
      BOD_DESTINO: destino[1],
      MEMO: memo,
      ESTADO: 'abierta',
      CORP: '01',
    })),
  );
  base.insertar(
    'SRV_Transferencias_Lineas',
    documentos.flatMap(({ NUMERO, productos }) =>
      productos.split(' ').map((PRODUCT_ID, n) => ({
        ID: NUMERO * 100 + n,
        NUMERO,
        PRODUCT_ID,
        REFERENCIA: azar.entre(1, 8) * 6,
        CANTIDAD: 0,
      })),
    ),
  );
}
