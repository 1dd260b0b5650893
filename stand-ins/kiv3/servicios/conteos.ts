/*
 * Answers questions about stock counts, their products, labels and statuses, with queries that
 * change nothing. The columns are named c1, c2 and so on, so callers know a value by its number
 * alone, and the blank ones keep the later numbers in place. The user and the company come as
 * request values, not from the session.
 */
import type { Area, Llamada } from '../motor/servidor.ts';

/** The counts that a user has begun; in place of an empty list there is a sentence. */
function CF_ListarDocs({ base, valor }: Llamada) {
  // Both flags are kept as text, so a count leaves the list once either of them is no longer
  // 'false'.
  const conteos = base.filas(
    `SELECT Doc_id c1, CodigoBodega || '-' || WARE_NAME c2, '' c3, Observaciones c4, CONTEO c5,
       FechaTomaInventario c6, MEMO c7
     FROM INVT_Conteo_Ciclico JOIN SRV_Conteos USING (Doc_id)
       JOIN INVT_Bodegas_Lista ON WARE_CODE = CodigoBodega AND CORP = Empresa
     WHERE Empresa = ? AND USUARIO = ? AND confirmado = 'false' AND Anulado = 'false' ORDER BY Doc_id`,
    [valor('vCorpSolicitud'), Number(valor('vUsuarioSolicitud'))],
  );
  return conteos.length ? conteos : 'No existen Conteos Iniciados para este Usuario';
}

/** The products of a count. Some counts don't tell how much there should be. */
const CF_EnvioProductoDoc = ({ base, valor }: Llamada) =>
  base.filas(
    `SELECT PRODUCT_ID c1, PRODUCT_NAME c2, '' c3, linea.ID c4, '' c5,
       iif(SIN_EXISTENCIAS = 'true', '***', OH) c6, UBICACION c7, CONTROL c8
     FROM SRV_Conteos_Lineas linea JOIN SRV_Conteos USING (Doc_id) JOIN INVT_Conteo_Ciclico USING (Doc_id)
       JOIN INVT_Ficha_Principal USING (PRODUCT_ID) JOIN INVT_Bodegas_Saldos USING (PRODUCT_ID_CORP)
     WHERE corp = ? AND Empresa = corp AND Doc_id = ? AND CONTEO = ? AND USUARIO = ?
       AND WARE_CODE_CORP = CodigoBodega || '-' || corp ORDER BY linea.ID`,
    [
      valor('vCorpSolicitud'),
      Number(valor('vNumeroCF')),
      Number(valor('cConteoCF')),
      Number(valor('vUsuarioCF')),
    ],
  );

const CF_EnvioDetProducto = ({ base, valor }: Llamada) =>
  base.filas(
    `SELECT CODIGO c1, CANTIDAD c2, PACKING c3 FROM SRV_Etiquetas
     WHERE CORP = ? AND PRODUCT_ID = ? AND WARE_CODE = ? ORDER BY rowid`,
    [valor('vCorpCF'), valor('vCodigoproductoCF'), valor('vCodigoBodegaCF')],
  );

/**
 * Builds a service for one kind of control. The letter is bound before the company, in the order
 * of the placeholders; the two services made from it differ in that letter alone.
 */
const estatusDe =
  (control: 'S' | 'C') =>
  ({ base, valor }: Llamada) =>
    base.filas('SELECT CODIGO c1, NOMBRE c2 FROM SRV_Estatus WHERE CONTROL = ? AND CORP = ?', [
      control,
      valor('vCorp'),
    ]);

export const conteos: Area = {
  servicios: {
    CF_ListarDocs,
    CF_EnvioProductoDoc,
    CF_EnvioDetProducto,
    CF_EstatusSeriales: estatusDe('S'),
    CF_EstatusEmpaques: estatusDe('C'),
  },
};
