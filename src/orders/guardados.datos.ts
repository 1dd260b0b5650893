import { nombreDispositivo } from '../platform/dispositivo.ts';
import { deGuardado, paraGuardar } from '../products/producto.reglas.ts';
import { servicioKiv } from '../shell/peticiones.ts';
import { trasRotulo } from '../shell/sending/envio.reglas.ts';
import type { Canal } from '../shell/sending/envio.ts';
import { type Cambios, type Guardado, Guardados } from '../shell/sending/guardados.datos.ts';
import { leerJson, leerRegistros } from '../shell/sending/guardados.reglas.ts';
import { tiempo } from '../shell/tiempo.ts';
import { lineasGuardadas, lineasNuevas, order_header, quotation_header } from './envio.reglas.ts';
import { esCotizacion, modo } from './modo.ts';
import type { ClienteDocumento, Codigo, Documento, order_item } from './pedidos.tipos.ts';

const columnas = [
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
] as const;

type Columna = (typeof columnas)[number];
export type PedidoGuardado = Guardado<Columna>;

/** The documents of the page's mode that are on the device. */
export const guardados = new Guardados<Columna>({
  archivo: modo.archivo,
  pendientes: 'Pendientes',
  realizados: 'Realizados',
  columnas,
  numero: 'id_pedido',
  dia: 'fecha',
  vence: (semana, actual) => semana === actual - 6,
  plazo: 21,
});

export const canal: Canal<Columna> = {
  guardados,
  numero: trasRotulo(modo.rotuloNumero),
  reemplaza: true,
};

/** What a kept document has beside what is sent. */
interface Resto {
  /** As the summary showed them. */
  iva: string;
  total: string;
  geo_inicio: string;
}

/** The lines as a kept document's column has them, with the product's type twice. */
export const lineasEnDisco = (productos: order_item[]): string =>
  JSON.stringify(productos.map((una) => ({ ...paraGuardar(una), stock: una.tipo })));

/** A document as it waits on the device. */
export function filaPendiente(documento: Documento, resto: Resto): Cambios<Columna> {
  const { cliente, vendedor, bodega, moneda, transp, productos, hora: _, ...textos } = documento;
  const registros = Object.entries({ cliente, vendedor, bodega, moneda, transp });
  return {
    ...textos,
    ...resto,
    productos: lineasEnDisco(productos),
    ...Object.fromEntries(registros.map(([columna, registro]) => [columna, JSON.stringify(registro)])),
    fecha: tiempo.fecha(new Date()),
  };
}

/** What of an accepted document differs from how it waited. */
export const cambiosRealizado = (id_pedido: string): Cambios<Columna> => ({
  id_pedido,
  fecha: tiempo.fecha(new Date()),
});

const codigoVacio: Codigo = { id: '', nombre: '' };
export const sinTransporte: Codigo = { id: 'ninguno', nombre: 'Ninguno' };
const sinCliente: ClienteDocumento = { ...codigoVacio, lista: '' };
const lineaVacia: order_item = {
  codigo: '',
  nombre: '',
  unidad: '',
  precio: Number.NaN,
  moneda: '',
  cantidad: 0,
};

/** The lines in a kept document's column. Older ones have some quantities as texts. */
export const leerLineas = (productos: string): order_item[] =>
  leerRegistros<Partial<order_item>>(productos, {}).map((una) => {
    const linea = { ...lineaVacia, ...deGuardado(una) };
    return { ...linea, cantidad: Number(linea.cantidad) };
  });

export const leerCliente = ({ cliente }: PedidoGuardado): ClienteDocumento => leerJson(cliente, sinCliente);
export const leerMoneda = ({ moneda }: PedidoGuardado): Codigo => leerJson(moneda, codigoVacio);

/** A kept document as it's shown and sent; the time is that of the sending. */
export const leerDocumento = (fila: PedidoGuardado): Documento => ({
  cliente: leerCliente(fila),
  vendedor: leerJson(fila.vendedor, codigoVacio),
  bodega: leerJson(fila.bodega, codigoVacio),
  moneda: leerMoneda(fila),
  transp: leerJson(fila.transp, sinTransporte),
  fecha_pedido: fila.fecha_pedido,
  fecha_entrega: fila.fecha_entrega,
  hora: tiempo.horas(new Date()),
  contacto: fila.contacto,
  observaciones: fila.observaciones,
  descuento: fila.descuento,
  productos: leerLineas(fila.productos),
});

/** Address that sends a document. Its parts are encoded already, so nothing encodes them again. */
const direccion = (documento: Documento, lineas: string): string =>
  `${servicioKiv(modo.servicio)}&vData=${(esCotizacion ? quotation_header : order_header)(documento, nombreDispositivo)}&vData2=${lineas}`;

export const direccionNuevo = (documento: Documento): string =>
  direccion(documento, lineasNuevas(documento.productos, esCotizacion));

export function direccionGuardado(fila: PedidoGuardado): string {
  const documento = leerDocumento(fila);
  return direccion(documento, lineasGuardadas(documento.productos, esCotizacion));
}

/** A document without the server's prices was kept with words in place of its total. */
export const seGuardoValorado = ({ total }: PedidoGuardado): boolean => /\d/.test(total);

/** Said before a document leaves that the server hasn't priced. */
export const sinPrecios =
  'El KIV3 no ha calculado los precios: se enviará sin impuestos ni unidades gratis.\n\n';
