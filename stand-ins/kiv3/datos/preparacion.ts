/*
 * Gives open orders their state in the warehouse and products their place on the shelves. Orders
 * and products must have been filled in before, as it updates the former and reads the latter.
 */
import type { Base } from '../motor/base.ts';
import { Azar } from './azar.ts';

/**
 * The keys are column names and go into the UPDATE as they stand.
 */
const mensajes = {
  Mensaje_1: 'Surtir de la cámara fría',
  Mensaje_3: 'Unidad refrigerada',
  Mensaje_4: 'El cliente recoge',
  Mensaje_5: 'En producción',
  Mensaje_6: 'Facturar al entregar',
};

/** How far the warehouse is with the orders that are still open, and where their products lie. */
export function llenarPreparacion(base: Base): void {
  const azar = new Azar(17);
  // A fixed order of rows keeps each draw with the same order.
  const abiertos = base.filas<{ numero: number }>(
    `SELECT contrato_id numero FROM CLNT_Pedidos_Principal WHERE PEDIDO_CERRADO = 'false' ORDER BY contrato_id`,
  );
  for (const { numero } of abiertos) {
    // Printing comes first: an unprinted order has number 0 and can't be ready for shipping.
    const impreso = azar.suerte(50);
    const valores = {
      Preparacion_Impreso: String(impreso),
      preparacion_numero: impreso ? 3000 + numero : 0,
      Status: `${azar.elegir([0, 0, 1, 2])}${azar.elegir([0, 0, 1])}${azar.elegir([0, 1])}${azar.elegir([0, 0, 1])}`,
      embarque_listo: String(impreso && azar.suerte(40)),
      ...Object.fromEntries(
        Object.entries(mensajes).map(([columna, texto]) => [columna, azar.suerte(25) ? texto : '']),
      ),
    };
    // The array turns into a comma-separated SET list inside the template; the values follow in
    // the same key order.
    const columnas = Object.keys(valores).map((columna) => `${columna} = ?`);
    base.ejecutar(`UPDATE CLNT_Pedidos_Principal SET ${columnas} WHERE contrato_id = ?`, [
      ...Object.values(valores),
      numero,
    ]);
  }

  base.crearTabla('SRV_Ubicaciones', { PRODUCT_ID_CORP: 'text', LUGAR: 'text' });
  // Row 7 lies at 'Pasillo B, rack 8, nivel 4'. Every eleventh row is left out, so some products
  // have no place.
  base.ejecutar(
    `INSERT INTO SRV_Ubicaciones SELECT PRODUCT_ID_CORP,
       'Pasillo ' || substr('ABCDEF', 1 + rowid % 6, 1) || ', rack ' || (1 + rowid % 9) || ', nivel ' || (1 + rowid % 4)
     FROM INVT_Ficha_Principal WHERE rowid % 11 <> 0`,
  );
}
