import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

type Llamado = Llamada & { sesion: Sesion };

/** The branch's orders that wait to be picked; only those whose sheet is printed, or those that fit a text. */
const movil_list_prepaPedidos = ({ base, sesion, valor }: Llamado) =>
  base.filas(
    `SELECT contrato_id c1, client_id c2, fecha_desde c3, FECHA_ENTREGA c4, Preparacion_Impreso c5,
       CODIGO_TRANSPORTE c6, preparacion_numero c7, Status c8, Mensaje_1 c9, Mensaje_2 c10, Mensaje_3 c11,
       Mensaje_4 c12, Mensaje_5 c13, Mensaje_6 c14, NOMBRE_CLIENTE c15, embarque_listo c16, DIRECCION_PRINCIPAL_1 c17
     FROM CLNT_Pedidos_Principal JOIN CLNT_Ficha_Principal ON CODIGO_CLIENTE_EMPRESA = CLIENT_ID_CORP
     WHERE CORP = ? AND ORIGIN = ? AND Tipo_Doc_OC_PE_CT = 'PE' AND CONFIRMED = 'true' AND VOID = 'false'
       AND PedidoInterno = '' AND PEDIDO_CERRADO = 'false' AND Pedido_Cerrado_Despachos = 'false'
       AND ? IN ('', Preparacion_Impreso) AND (CAST(contrato_id AS TEXT) LIKE ? OR NOMBRE_CLIENTE LIKE ?)
     ORDER BY contrato_id`,
    [
      sesion.empresa,
      valor('vOrigin'),
      valor('vPrepImp').toLowerCase(),
      `${valor('vBusq')}%`,
      `%${valor('vBusq')}%`,
    ],
  );

/** What an order has, with the code on each product, where it lies and how much of it there is. */
const movil_prepaPedidosINVT = ({ base, sesion, valor }: Llamado) =>
  base.filas(
    `SELECT PRODUCT_ID c1, linea.PRODUCT_NAME c2, linea.UM c3, QUANTITY c4, CODE_PROV_O_ALT c5,
       coalesce(LUGAR, '') c6,
       (SELECT group_concat(WARE_NAME || ': ' || CAST(AVAILABLE AS INTEGER), char(10)) FROM INVT_Bodegas_Saldos saldo
          JOIN INVT_Bodegas_Lista USING (WARE_CODE_CORP)
        WHERE saldo.PRODUCT_ID_CORP = producto.PRODUCT_ID_CORP AND Codigo_Local = ?) c12
     FROM CLNT_Pedidos_Detalle linea JOIN INVT_Ficha_Principal producto USING (PRODUCT_ID)
       LEFT JOIN SRV_Ubicaciones USING (PRODUCT_ID_CORP)
     WHERE CONTRATO_NUM = ? AND corp = ? ORDER BY linea.rowid`,
    [valor('vOrigin'), Number(valor('vNUm')), sesion.empresa],
  );

export const preparacion: Area = { servicios: { movil_list_prepaPedidos, movil_prepaPedidosINVT } };
