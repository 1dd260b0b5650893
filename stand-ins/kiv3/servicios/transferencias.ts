/*
 * Handles transfers of goods between warehouses, from listing the open ones to closing them. A
 * document starts as 'abierta'; while it is, the quantities of its lines can change, and closing
 * it as 'confirmada' or 'anulada' ends that. Balances move only on confirmation, so the earlier
 * steps just edit the document. Failures are returned as plain texts that begin with 'Error'.
 */
import type { Area, Llamada } from '../motor/servidor.ts';
import { codigoCaja } from './recepcion.ts';

/** What is on its way to a branch. */
const ST_ListarDocs = ({ base, valor }: Llamada) =>
  base.filas(
    `SELECT NUMERO c1, FECHA c2, SUC_ORIGEN c3, BOD_ORIGEN c4, SUC_DESTINO c5, BOD_DESTINO c6, MEMO c7
     FROM SRV_Transferencias WHERE CORP = ? AND SUC_DESTINO = ? AND ESTADO = 'abierta' ORDER BY NUMERO`,
    [valor('vCorpSolicitud'), valor('vSucSolicitud')],
  );

/**
 * c5 carries the ID of the line, the key by which ST_ManejoCantidad finds it again.
 */
const ST_EnvioProductoDoc = ({ base, valor }: Llamada) =>
  base.filas(
    `SELECT PRODUCT_ID c1, PRODUCT_NAME c2, UM c3, REFERENCIA c4, ID c5, ${codigoCaja} c6, CANTIDAD c7
     FROM SRV_Transferencias_Lineas JOIN INVT_Ficha_Principal USING (PRODUCT_ID)
     WHERE corp = ? AND NUMERO = ? ORDER BY ID`,
    [valor('vCorpSolicitud'), Number(valor('vNumeroST'))],
  );

/** Takes the whole quantity of a line, as long as the warehouse that sends it has as much. */
function ST_ManejoCantidad({ base, valor }: Llamada) {
  const id = Number(valor('vRecNum_ST'));
  // Number('') would be 0 and pass as a quantity, so an empty text becomes NaN and fails the check
  // below. The text '0' still counts as zero.
  const cantidad = Number(valor('vCantidad_ST') || Number.NaN);
  const [linea] = base.filas<{ existencia: number }>(
    `SELECT OH existencia FROM SRV_Transferencias_Lineas JOIN SRV_Transferencias USING (NUMERO)
       JOIN INVT_Bodegas_Saldos ON PRODUCT_ID_CORP = PRODUCT_ID || '-' || CORP
         AND WARE_CODE_CORP = BOD_ORIGEN || '-' || CORP
     WHERE ID = ? AND ESTADO = 'abierta'`,
    [id],
  );
  // The joins are inner ones, so a line whose origin warehouse has no balance row for the product
  // ends here too.
  if (!linea) return 'Error: el ajuste ya no está abierto';
  if (!(cantidad >= 0)) return 'Error: la cantidad no es válida';
  if (cantidad > linea.existencia) return `Error: en la bodega de origen hay ${linea.existencia}`;
  // Replaces the quantity instead of adding to it; the balances stay as they are until
  // ST_Confirmar.
  base.ejecutar('UPDATE SRV_Transferencias_Lineas SET CANTIDAD = ? WHERE ID = ?', [cantidad, id]);
  return `Q=${cantidad}`;
}

/** Ends a document; false when it isn't open. */
const cerrar = ({ base, valor }: Llamada, estado: string): boolean =>
  base.ejecutar(
    `UPDATE SRV_Transferencias SET ESTADO = ? WHERE NUMERO = ? AND CORP = ? AND ESTADO = 'abierta'`,
    [estado, Number(valor('vNumeroST')), valor('vCorpSolicitud')],
  ) > 0;

const yaCerrada = 'Error: el ajuste ya no está abierto';

/** Moves the goods from one warehouse to the other. */
function ST_Confirmar(llamada: Llamada) {
  const { base, valor } = llamada;
  // Closing comes first because it works only once: a repeated confirmation finds no open
  // document, changes no row and returns before the goods could move again.
  if (!cerrar(llamada, 'confirmada')) return yaCerrada;
  // A column name and an operator can't be bound as parameters, so they are put into the SQL from
  // this fixed list. A line of 5 takes 5 from OH and AVAILABLE at the origin and adds 5 to both at
  // the destination.
  for (const [bodega, signo] of [
    ['BOD_ORIGEN', '-'],
    ['BOD_DESTINO', '+'],
  ])
    base.ejecutar(
      `UPDATE INVT_Bodegas_Saldos SET OH = OH ${signo} linea.CANTIDAD, AVAILABLE = AVAILABLE ${signo} linea.CANTIDAD
       FROM SRV_Transferencias_Lineas linea JOIN SRV_Transferencias USING (NUMERO)
       WHERE NUMERO = ? AND PRODUCT_ID_CORP = PRODUCT_ID || '-' || CORP AND WARE_CODE_CORP = ${bodega} || '-' || CORP`,
      [Number(valor('vNumeroST'))],
    );
  return 'Confirmación Finalizada';
}

/**
 * Needs no correction of balances, since an open document hasn't moved any.
 */
const ST_Anular = (llamada: Llamada) => (cerrar(llamada, 'anulada') ? 'Anulación Finalizada' : yaCerrada);

export const transferencias: Area = {
  servicios: { ST_ListarDocs, ST_EnvioProductoDoc, ST_ManejoCantidad, ST_Confirmar, ST_Anular },
};
