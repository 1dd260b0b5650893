/*
 * Lists purchase documents with goods still to come, shows their lines and books what arrives. The
 * steps meet in SRV_Compras_Lineas: a line is open while CANTIDAD exceeds RECIBIDO, and
 * Recep_Inven raises RECIBIDO, so a document leaves the pending lists once its lines are complete.
 * A reception is checked by rechazo before the first write, and a refusal uses the same two fields
 * as a success.
 */
import type { Base } from '../motor/base.ts';
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

type Llamado = Llamada & { sesion: Sesion };

const lugar = 'LOCALIDAD_S c5, CODIGO_ESTADO c6, CODIGO_PAIS c7';
const comunes = 'VENDOR_ID c1, NUMERO c2, FECHA c3, VENDOR_NAME c4';

/** Documents of which something is still to come, all of them or those that fit. */
function pendientes(
  { base, sesion, valor }: Llamado,
  tipo: 'OC' | 'FA',
  columnas: string,
  [porNumero, porNombre]: [string, string],
) {
  return base.filas(
    `SELECT ${comunes}, ${columnas} FROM SRV_Compras JOIN PROV_Ficha_Principal USING (VENDOR_ID, CORP)
     WHERE TIPO = ? AND CORP = ? AND ? IN ('', NUMERO) AND VENDOR_NAME LIKE ?
       AND EXISTS (SELECT 1 FROM SRV_Compras_Lineas linea WHERE linea.DOC_ID = SRV_Compras.DOC_ID AND CANTIDAD > RECIBIDO)
     ORDER BY FECHA DESC`,
    [tipo, sesion.empresa, valor(porNumero).trim(), `%${valor(porNombre)}%`],
  );
}

/**
 * With vCon2 the answer is that one document of the vendor, complete or not; without it, the
 * pending orders. The columns from c5 on differ between the two forms.
 */
const OC_Get_Lis = (llamada: Llamado) =>
  llamada.valor('vCon2')
    ? llamada.base.filas(
        `SELECT ${comunes}, ${lugar}, MEMO c8, [RUC or FED ID] c9, MONEDA c10
         FROM SRV_Compras JOIN PROV_Ficha_Principal USING (VENDOR_ID, CORP) WHERE VENDOR_ID = ? AND DOC_ID = ?`,
        [llamada.valor('vVenID'), Number(llamada.valor('vCon2'))],
      )
    : pendientes(llamada, 'OC', `'OC' c5, DOC_ID c6`, ['vCon', 'vVen']);

const Factu_ProvB = (llamada: Llamado) =>
  pendientes(llamada, 'FA', `${lugar}, MEMO c8, IMPORTACION c9, MONEDA c10, DOC_ID c11`, ['vDoc', 'vNom']);

/** The code on a product's boxes is its own with a 1 before it, and ends with a digit of its own. */
export const codigoCaja = `'1' || substr(CODE_PROV_O_ALT, 1, 12)`;

/**
 * Builds the service for either kind of document, given the name of the field that carries its
 * DOC_ID. In the answer c3 is what is still to come and c4 the whole quantity: 10 ordered with 4
 * received gives 6 and 10.
 */
const lineasDe =
  (documento: string) =>
  ({ base, valor }: Llamado) =>
    base.filas(
      `SELECT PRODUCT_ID c1, PRODUCT_NAME c2, CANTIDAD - RECIBIDO c3, CANTIDAD c4, 0 c5, UM c6, LOTES c7,
         ${codigoCaja} c8
       FROM SRV_Compras_Lineas linea JOIN SRV_Compras USING (DOC_ID)
         JOIN INVT_Ficha_Principal USING (PRODUCT_ID, CORP) WHERE DOC_ID = ? ORDER BY linea.rowid`,
      [Number(valor(documento))],
    );

interface Cabecera {
  opcion: 0 | 1;
  doc_num: string;
  prov_cod: string;
  fec_rec: string;
  suc_ori: string;
  bod_cod: string;
}

interface Detalle {
  det_pro: string;
  det_can: number;
}

/** Why the server doesn't take a reception: what is wrong with its head, or with its lines. */
function rechazo(
  base: Base,
  sesion: Sesion,
  uno: Cabecera,
  lineas: Detalle[],
  documento?: number,
): { Resul1: string; Resul2: string } | undefined {
  // Resul1 speaks for the head and Resul2 for the lines, so a fault in the head leaves Resul2
  // empty.
  const enCabecera = (motivo: string) => ({ Resul1: `Error: ${motivo}`, Resul2: '' });
  if (!documento) return enCabecera(`no existe el documento ${uno.doc_num} del proveedor ${uno.prov_cod}`);
  if (!/^\d\d\/\d\d\/\d{4}$/.test(uno.fec_rec)) return enCabecera('la fecha no es válida');
  const [bodega] = base.filas(
    'SELECT 1 FROM INVT_Bodegas_Lista WHERE WARE_CODE = ? AND Codigo_Local = ? AND CORP = ?',
    [uno.bod_cod, uno.suc_ori, sesion.empresa],
  );
  if (!bodega) return enCabecera(`la bodega "${uno.bod_cod}" no es de la sucursal`);
  // Looks for a line whose quantity is missing, not positive, or above what is still to come. With
  // 10 ordered and 4 received, 6 passes and 7 is refused. The left join keeps products that the
  // document doesn't have: 0 is pending for them, so they are refused too. Only the first such
  // line is reported.
  const [excedida] = base.filas<{ codigo: string; pendiente: number }>(
    `SELECT value ->> 'det_pro' codigo, coalesce(CANTIDAD - RECIBIDO, 0) pendiente FROM json_each(?)
     LEFT JOIN SRV_Compras_Lineas ON PRODUCT_ID = value ->> 'det_pro' AND DOC_ID = ?
     WHERE coalesce(value ->> 'det_can', 0) <= 0 OR value ->> 'det_can' > pendiente`,
    [JSON.stringify(lineas), documento],
  );
  return (
    excedida && {
      Resul1: 'OK: cabecera',
      Resul2: `Error: del producto ${excedida.codigo} se esperan ${excedida.pendiente}`,
    }
  );
}

/** Takes goods into the warehouse: stock grows, and the document has less to come. */
function Recep_Inven({ base, sesion, valor }: Llamado) {
  const cabecera: Cabecera = JSON.parse(valor('vDataCab'));
  const lineas: Detalle[] = JSON.parse(valor('vDataDet'));
  // The default object covers a search without a row: documento is then undefined, which rechazo
  // turns into its first message.
  const [{ documento } = {}] = base.filas<{ documento?: number }>(
    'SELECT DOC_ID documento FROM SRV_Compras WHERE NUMERO = ? AND VENDOR_ID = ? AND TIPO = ? AND CORP = ?',
    [cabecera.doc_num, cabecera.prov_cod, cabecera.opcion ? 'OC' : 'FA', sesion.empresa],
  );
  const motivo = rechazo(base, sesion, cabecera, lineas, documento);
  if (motivo || !documento) return motivo;
  // The first reception gets 701, since 700 stands in for the maximum of an empty table; later
  // ones get the highest number plus one.
  const [{ numero = 0 } = {}] = base.filas<{ numero: number }>(
    'SELECT coalesce(max(NUMERO), 700) + 1 numero FROM SRV_Recepciones',
  );
  // The reception, the received quantities and both stock figures have to agree, so they are
  // written in one transaction. Each line raises the balance of the chosen warehouse and, by the
  // same amount, the product's overall AVAILABLE; changing one without the other would make them
  // drift apart.
  base.transaccion(() => {
    base.insertar('SRV_Recepciones', [
      { NUMERO: numero, DOC_ID: documento, USUARIO: sesion.usuario, DATOS: valor('vDataCab') },
    ]);
    for (const { det_pro, det_can } of lineas) {
      base.insertar('SRV_Recepciones_Lineas', [{ NUMERO: numero, PRODUCT_ID: det_pro, CANTIDAD: det_can }]);
      base.ejecutar(
        'UPDATE SRV_Compras_Lineas SET RECIBIDO = RECIBIDO + ? WHERE DOC_ID = ? AND PRODUCT_ID = ?',
        [det_can, documento, det_pro],
      );
      const producto = `${det_pro}-${sesion.empresa}`;
      base.ejecutar(
        'UPDATE INVT_Bodegas_Saldos SET OH = OH + ?, AVAILABLE = AVAILABLE + ? WHERE PRODUCT_ID_CORP = ? AND WARE_CODE_CORP = ?',
        [det_can, det_can, producto, `${cabecera.bod_cod}-${sesion.empresa}`],
      );
      base.ejecutar('UPDATE INVT_Ficha_Principal SET AVAILABLE = AVAILABLE + ? WHERE PRODUCT_ID_CORP = ?', [
        det_can,
        producto,
      ]);
    }
  });
  return { Resul1: `OK: recepción ${numero}`, Resul2: 'OK' };
}

export const recepcion: Area = {
  servicios: {
    OC_Get_Lis,
    Factu_ProvB,
    OC_Get_Prod: lineasDe('vCon'),
    Factu_Productos: lineasDe('vDocID'),
    Recep_Inven,
  },
};
