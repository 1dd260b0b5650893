import { parametro } from '../shell/pagina.ts';

/** The page writes quotations, not orders. It stays so for the life of the page. */
export const esCotizacion = parametro('vista') === '_COTIZACION';

const pedido = {
  archivo: 'pedidos_movil.db',
  servicio: 'movil_ped',
  rotuloNumero: 'Numero de pedido = ',
  codigoUso: 'pedidos_vnts',
  modulo_selec: 'el pedido',
  titulo: 'Pedidos',
  nuevo: 'Nuevo pedido',
  pendientes: 'Pedidos pendientes',
  confirmados: 'Pedidos confirmados',
  formulario: 'Pedido nuevo',
  fecha: 'Fecha pedido',
  documento: 'Pedido',
  pendiente: 'Pedido pendiente',
  confirmado: 'Pedido confirmado',
  enviado: 'enviado',
  purga: '¡Los Pedidos Pendientes serán eliminados en tres semanas!',
  hoy: 'Pedidos - Hoy',
  semana: 'Pedidos - Semana',
  /** Commands of the voice assistant. */
  comandos: { nuevo: 'NuevoPedido', confirmados: 'ConfirmaPedid', pendientes: 'PendientPedid' },
};

const cotizacion: typeof pedido = {
  archivo: 'cotizacion_movil.db',
  servicio: 'movil_cot',
  rotuloNumero: 'Numero de Cotizacion = ',
  codigoUso: 'cotiza_vnts',
  modulo_selec: 'la cotización',
  titulo: 'Cotización',
  nuevo: 'Nueva Cotización',
  pendientes: 'Cotizaciones pendientes',
  confirmados: 'Cotizaciones confirmadas',
  formulario: 'Cotización nueva',
  fecha: 'Fecha cotización',
  documento: 'Cotización',
  pendiente: 'Cotización pendiente',
  confirmado: 'Cotización confirmada',
  enviado: 'enviada',
  purga: '¡Las Cotizaciones Pendientes serán eliminadas en tres semanas!',
  hoy: 'Cotizaciones - Hoy',
  semana: 'Cotizaciones - Semana',
  comandos: { nuevo: 'NuevaCotiz', confirmados: 'ConfirmaCotiz', pendientes: 'PendientCotiz' },
};

/** What the page calls its documents, where it keeps them and how it sends them. */
export const modo = esCotizacion ? cotizacion : pedido;
