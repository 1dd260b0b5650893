/*
 * Answers two shop services, each limited to products of the session's company. An invoice arrives
 * as two texts separated by bars, one for its head and one for its lines; it is stored only after
 * its shape, its amounts and every product have passed. Problems come back as text in the same
 * two-row answer that reports success, not as exceptions. The group list is a single query whose
 * columns and filter depend on one argument.
 */
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

type Llamado = Llamada & { sesion: Sesion };

/** An invoice that waits to be confirmed: ten fields of its head, and six for each line. */
function movil_fac_no_confirm({ valor, base, sesion }: Llamado) {
  const contestar = (texto: string) => [
    { c1: 'Resul1', c2: '' },
    { c1: 'Resul2', c2: texto },
  ];
  const cabeza = valor('vData1').split('|');
  // The piece after the closing bar is dropped: two lines make 12 fields and 13 pieces, so 12
  // remain. An empty text leaves no fields and is refused below.
  const campos = valor('vData2').split('|').slice(0, -1);
  if (cabeza.length !== 11 || !campos.length || campos.length % 6)
    return contestar('Error: los datos de la factura no están completos');
  const [, , , , VENDEDOR = '', MONEDA = '', , , SUCURSAL = '', REFERENCIA = ''] = cabeza;
  // Only the first three of the six fields are kept; line n = 1 reads fields 6 to 8.
  const lineas = Array.from({ length: campos.length / 6 }, (_, n) => {
    const [PRODUCT_ID = '', cantidad, precio] = campos.slice(6 * n, 6 * n + 3);
    return { PRODUCT_ID, CANTIDAD: Number(cantidad), PRECIO: Number(precio) };
  });
  // The negated comparison also catches NaN, so text that isn't a number is refused. A price of
  // zero passes, a quantity of zero doesn't.
  const mala = lineas.find(
    ({ PRODUCT_ID, CANTIDAD, PRECIO }) =>
      !(CANTIDAD > 0 && PRECIO >= 0) ||
      !base.filas('SELECT 1 FROM INVT_Ficha_Principal WHERE PRODUCT_ID = ? AND corp = ?', [
        PRODUCT_ID,
        sesion.empresa,
      ]).length,
  );
  if (mala) return contestar(`Error: el producto ${mala.PRODUCT_ID} no se puede facturar`);
  // On an empty table max is null, so the first invoice gets 5001.
  const [{ NUMERO = 0 } = {}] = base.filas<{ NUMERO: number }>(
    'SELECT coalesce(max(NUMERO), 5000) + 1 NUMERO FROM SRV_Facturas',
  );
  base.transaccion(() => {
    base.insertar('SRV_Facturas', [{ NUMERO, CORP: sesion.empresa, VENDEDOR, MONEDA, SUCURSAL, REFERENCIA }]);
    base.insertar(
      'SRV_Facturas_Lineas',
      lineas.map((linea) => ({ NUMERO, ...linea })),
    );
  });
  return contestar(`OK: factura sin confirmar ${NUMERO}`);
}

/** The groups that have products, or the subgroups of one. */
function Geg_Prod_Cate({ valor, base, sesion }: Llamado) {
  // Chooses the columns and, as the text 'true' or 'false', also the rows by [SUB GROUP].
  const deGrupo = valor('cat') === 'sub';
  return base.filas(
    `SELECT ${deGrupo ? '[SUB GROUP CODE] sc_cod_sub, DESCRIPTION sc_des' : '[GROUP CODE] c_cod_gru, DESCRIPTION c_des'}
     FROM INVT_Grupo_SubGrupo_Lista
     WHERE [SUB GROUP] = ? AND (? = '' OR [GROUP CODE] = ?) AND EXISTS
       (SELECT 1 FROM INVT_Ficha_Principal WHERE GROUP_CODE = [GROUP CODE] AND corp = ?)`,
    [String(deGrupo), valor('cod_gru'), valor('cod_gru'), sesion.empresa],
  );
}

export const tienda: Area = { servicios: { movil_fac_no_confirm, Geg_Prod_Cate } };
