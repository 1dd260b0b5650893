import type { Base } from '../motor/base.ts';

/** What the order services keep beside the tables that statements read. */
export function llenarPedidos(base: Base): void {
  base.crearTabla('SRV_Pedidos', {
    CONTRATO_NUM: 'int',
    HORA: 'text',
    DESCUENTO: 'real',
    DISPOSITIVO: 'text',
  });
  base.crearTabla('SRV_Pedidos_Lineas', {
    CONTRATO_NUM: 'int',
    PRODUCT_ID: 'text',
    CANTIDAD: 'real',
    PRECIO: 'real',
    PROMOCION: 'text',
    PRECIO_SOLICITADO: 'text',
    DESCUENTO_SOLICITADO: 'text',
    MOTIVO: 'text',
    INFO_ADICIONAL: 'text',
  });
  base.crearTabla('SRV_Correos', { PARA: 'text', COPIA: 'text', DOCUMENTO: 'int' });

  // The cold store sells only through the people who know it.
  base.crearTabla('SRV_Bodegas_Usuarios', { WARE_CODE: 'text', USUARIOS: 'text' });
  base.insertar('SRV_Bodegas_Usuarios', [{ WARE_CODE: 'B02', USUARIOS: '1,5' }]);

  base.crearTabla('SRV_Campos_Linea', {
    NUMERO: 'int',
    REFERENCIA: 'text',
    OBLIGATORIO: 'bool',
    CONSULTA: 'bool',
  });
  base.insertar('SRV_Campos_Linea', [
    { NUMERO: 3, REFERENCIA: 'Caducidad mínima', OBLIGATORIO: false, CONSULTA: false },
    { NUMERO: 7, REFERENCIA: 'Empaque especial', OBLIGATORIO: false, CONSULTA: false },
  ]);
}
