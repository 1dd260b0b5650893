import { enDispositivo } from '../platform/dispositivo.ts';
import { puente } from '../platform/puente.ts';
import { servicioKiv } from '../shell/peticiones.ts';
import { type Guardado, Guardados } from '../shell/sending/guardados.datos.ts';
import { tiempo } from '../shell/tiempo.ts';
import { type Encabezado, lineasGuardadas, order_header, quotation_header } from './envio.reglas.ts';
import { esCotizacion, modo } from './modo.ts';
import type { Codigo, order_item } from './pedidos.tipos.ts';

/** The documents of the page's mode that are on the device. */
export const guardados = new Guardados({
  archivo: modo.archivo,
  pendientes: 'Pendientes',
  realizados: 'Realizados',
  columnas: [
    'empresa',
    'sucursal',
    'vendedor',
    'cliente',
    'bodega',
    'descuento',
    'iva',
    'fecha_pedido',
    'fecha_entrega',
    'moneda',
    'observaciones',
    'geo_inicio',
    'geo_fin',
    'productos',
    'total',
    'contacto',
    'fecha',
    'id_pedido',
    'transp',
  ],
  numero: 'id_pedido',
  dia: 'fecha',
  vence: (semana, actual) => semana === actual - 6,
});

/** A customer as documents keep it. */
export interface ClienteGuardado extends Codigo {
  lista: number | string;
  email?: string;
}

/** The records inside a kept document. */
export interface Registros {
  cliente: ClienteGuardado;
  vendedor: Codigo;
  bodega: Codigo;
  moneda: Codigo;
  transp: Codigo;
  productos: order_item[];
}

const ninguno: Codigo = { id: 'ninguno', nombre: 'Ninguno' };

export function leerRegistros(fila: Guardado): Registros {
  const leer = (columna: string) => JSON.parse(String(fila[columna]));
  return {
    cliente: leer('cliente'),
    vendedor: leer('vendedor'),
    bodega: leer('bodega'),
    moneda: leer('moneda'),
    transp: fila.transp ? leer('transp') : ninguno,
    productos: leer('productos'),
  };
}

/** Names the device to the server; a desktop browser has no name. */
const dispositivo = (enDispositivo && puente?.dispositivo.uuid) || 'web';

/** Address that sends a document. Its parts are encoded already, so nothing encodes them again. */
export const direccionEnvio = (encabezado: Encabezado, lineas: string): string =>
  `${servicioKiv(modo.servicio)}&vData=${(esCotizacion ? quotation_header : order_header)(encabezado, dispositivo)}&vData2=${lineas}`;

/** Address that sends a document which waited on the device; its time is that of the sending. */
export function direccionGuardado(fila: Guardado): string {
  const { productos, ...codigos } = leerRegistros(fila);
  const texto = (columna: string) => String(fila[columna] ?? '');
  return direccionEnvio(
    {
      ...codigos,
      fecha_pedido: texto('fecha_pedido'),
      fecha_entrega: texto('fecha_entrega'),
      hora: tiempo.horas(new Date()),
      contacto: texto('contacto'),
      observaciones: texto('observaciones'),
      descuento: texto('descuento'),
    },
    lineasGuardadas(productos),
  );
}
