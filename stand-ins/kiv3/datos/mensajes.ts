import type { Base } from '../motor/base.ts';
import { dia } from './azar.ts';
import { usuariosDemo } from './usuarios.ts';

/**
 * Senders and receivers are user codes. Keep the messages in order of time, since their times come
 * from their positions.
 */
const mensajes: [de: number, para: number, texto: string, leido: boolean][] = [
  [2, 1, 'Buenos días, ¿me autoriza el descuento del Hotel San Miguel?', true],
  [1, 2, 'Sí, hasta 5 %. Avísame cuando cierre.', true],
  [2, 1, 'Listo, ya quedó el pedido. Gracias.', false],
  [4, 1, 'Llegó el embarque de Pradera con dos cajas golpeadas, mando fotos.', false],
  [4, 1, '¿Lo recibo con nota de devolución?', false],
  [1, 4, 'Recíbelo y separa lo dañado, por favor.', false],
  [3, 2, 'La Cremería El Roble pagó la factura de octubre.', false],
];

/** Panels of the executive panel: two with old data, and two that the app never warns about. */
const paneles: [codigo: string, titulo: string, texto: string, alDia: boolean][] = [
  ['VentasMes1', 'Ventas del mes', 'Última actualización: ayer, 23:10.', false],
  ['Cartera1', 'Cartera vencida', 'Última actualización: hace tres días.', false],
  ['Inventario1', 'Valor del inventario', 'Actualizado hoy.', true],
  ['Clima1', 'Clima', 'Sin datos desde el lunes.', false],
  ['Tipo_Cambio1', 'Tipo de cambio', 'Sin datos desde el viernes.', false],
];

/** The tables behind the chat, the list of connected users and the panel notices. */
export function llenarMensajes(base: Base): void {
  base.crearTabla('SRV_Mensajes', {
    DE: 'int',
    PARA: 'int',
    TEXTO: 'text',
    FECHA: 'date',
    HORA: 'time',
    LEIDO: 'bool',
  });
  // The first two are from two days ago, the others from yesterday, seven minutes apart from 09:10
  // to 09:52. Minutes stay below 60 for up to eight messages.
  base.insertar(
    'SRV_Mensajes',
    mensajes.map(([DE, PARA, TEXTO, LEIDO], n) => ({
      DE,
      PARA,
      TEXTO,
      FECHA: dia(n < 2 ? -2 : -1),
      HORA: `09:${10 + n * 7}:00`,
      LEIDO,
    })),
  );
  base.crearTabla('SRV_Conexiones', {
    USUARIO: 'int',
    FECHA: 'date',
    HORA: 'time',
    PROCESO: 'text',
    CON_APP: 'bool',
    EN_LINEA: 'bool',
  });
  // Revoked users have no connection at all. A code divisible by 3 is offline and was last seen
  // two days ago; user 7 is the one without the app. User 4 thus appears today at 08:14, online,
  // in 'Pedidos'.
  base.insertar(
    'SRV_Conexiones',
    usuariosDemo
      .filter(({ revocado }) => !revocado)
      .map(({ codigo }) => ({
        USUARIO: codigo,
        FECHA: dia(codigo % 3 ? 0 : -2),
        HORA: `08:${10 + codigo}:00`,
        PROCESO: codigo % 2 ? 'KIV3 Escritorio' : 'Pedidos',
        CON_APP: codigo !== 7,
        EN_LINEA: codigo % 3 !== 0,
      })),
  );
  base.crearTabla('SRV_Paneles', { CODIGO: 'text', TITULO: 'text', TEXTO: 'text', AL_DIA: 'bool' });
  base.insertar(
    'SRV_Paneles',
    paneles.map(([CODIGO, TITULO, TEXTO, AL_DIA]) => ({ CODIGO, TITULO, TEXTO, AL_DIA })),
  );
}
