import { conCeros, dia } from '../datos/azar.ts';
import type { Base } from '../motor/base.ts';

/** What a box of goods by weight holds, about. */
const kilosPorCaja = 30;

/**
 * What the company does with a new order, so that it can be followed through the app: the office prints its picking
 * sheet, asks the warehouse for the boxes of what is sold by weight, and bills it, because the app tells no server that
 * an order was delivered.
 */
export function surtir(base: Base, numero: number, total: number): void {
  base.ejecutar(
    `UPDATE CLNT_Pedidos_Principal SET Preparacion_Impreso = 'true', preparacion_numero = 3000 + contrato_id,
       fecha_desde = fecha_pedido WHERE contrato_id = ?`,
    [numero],
  );
  pedirCajas(base, numero);
  facturar(base, numero, total);
}

function pedirCajas(base: Base, numero: number): void {
  base.ejecutar(
    `INSERT INTO SRV_Pedidos_Cajas_Lineas (NUMERO, PRODUCT_ID, CAJAS)
     SELECT CONTRATO_NUM, PRODUCT_ID, ceil(sum(QUANTITY) / ${kilosPorCaja}.0)
     FROM CLNT_Pedidos_Detalle WHERE CONTRATO_NUM = ? AND UM = 'KG' GROUP BY PRODUCT_ID`,
    [numero],
  );
  base.ejecutar(
    `INSERT INTO SRV_Pedidos_Cajas (NUMERO, CORP, CODIGO_CLIENTE, FECHA_ENTREGA, TRANSPORTE, MODELO_ETIQUETA)
     SELECT contrato_id, CORP, client_id, FECHA_ENTREGA, CODIGO_TRANSPORTE, '0' FROM CLNT_Pedidos_Principal
     WHERE contrato_id IN (SELECT NUMERO FROM SRV_Pedidos_Cajas_Lineas WHERE NUMERO = ?)`,
    [numero],
  );
}

function facturar(base: Base, numero: number, total: number): void {
  const factura = `P${conCeros(numero, 7)}`;
  base.ejecutar(
    `INSERT INTO CLNT_Factura_Principal (CODIGO_FACTURA, CODIGO_MONEDA, TIPO_DOCUMENTO_FACT_DEV, Tipo_documento, ORIGEN)
     SELECT ? || '-' || CORP, CURRENCY_TYPE, 'FACT', 'FA', ORIGIN FROM CLNT_Pedidos_Principal WHERE contrato_id = ?`,
    [factura, numero],
  );
  base.ejecutar(
    `INSERT INTO CLNT_Factura_Cuotas (CODIGO_FACTURA, CODIGO_MONEDA, NumeroEnTextoFactura, FECHA_FACTURA, fecha_vence,
       BALANCE, CODIGO_DOCUMENTO, CODIGO_CLIENTE_EMPRESA, EMPRESA, CUOTA_NUMERO)
     SELECT ? || '-' || CORP, CURRENCY_TYPE, 'P-' || contrato_id, ?, ?, ?, 'FA', CLIENT_ID_CORP, CORP, 1
     FROM CLNT_Pedidos_Principal WHERE contrato_id = ?`,
    [factura, dia(0), dia(30), total, numero],
  );
  base.ejecutar(
    `UPDATE CLNT_Ficha_Principal SET balance = round(balance + ?, 2)
     WHERE CODIGO_CLIENTE_EMPRESA = (SELECT CLIENT_ID_CORP FROM CLNT_Pedidos_Principal WHERE contrato_id = ?)`,
    [total, numero],
  );
}
