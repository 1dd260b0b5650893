import { restaFechas, tiempo } from '../shell/tiempo.ts';
import type { Formulario, Lista } from './estado.ts';
import { type order_pricing_request, valorar } from './lineas.reglas.ts';
import type { Codigo, Documento } from './pedidos.tipos.ts';

/** The chosen entry of a list. */
export const elegido = (uno: Formulario, lista: Lista): Codigo =>
  uno.listas[lista]?.find(({ id }) => id === uno[lista]) ?? { id: '', nombre: '' };

/** The percentage that a typed text stands for. */
export const porcentaje = (texto: string): number => Number.parseFloat(texto.replace(',', '.')) || 0;

/** What the form says at this moment: the same for pricing, summary, sending and storing. */
export const documentoDe = (uno: Formulario): Documento => ({
  cliente: {
    id: uno.cliente?.codigo ?? '',
    nombre: uno.cliente?.nombre ?? '',
    lista: uno.cliente?.lista ?? '',
  },
  vendedor: elegido(uno, 'vendedor'),
  bodega: elegido(uno, 'bodega'),
  moneda: elegido(uno, 'moneda'),
  transp: elegido(uno, 'transporte'),
  fecha_pedido: uno.fecha_pedido,
  fecha_entrega: uno.fecha_entrega,
  hora: uno.hora,
  contacto: uno.contacto,
  observaciones: uno.observaciones,
  descuento: String(porcentaje(uno.descuento)),
  productos: valorar(uno.lineas),
});

/** What its user entered, as a text: prices that come later change nothing in it. */
export const escritoEn = (uno: Formulario): string =>
  JSON.stringify({
    ...documentoDe(uno),
    productos: uno.lineas.map((linea) => [
      linea.codigo,
      linea.cantidad,
      linea.precio_sol,
      linea.precio_descto,
      linea.motiv_solic,
      linea.info_adicional,
      // Those that the server granted are none of his.
      linea.gratis !== linea.unigratis && linea.gratis,
    ]),
  });

/** What the price of a single product depends on. */
export const condiciones = ({ cliente, fecha_pedido, moneda, bodega }: Formulario) => ({
  vCli_ID: cliente?.codigo ?? '',
  vCli_Lista: String(cliente?.lista ?? ''),
  vFecha: fecha_pedido,
  vCod_Mon: moneda,
  vBod: bodega,
});

/** The day on which it was written last. Forms of earlier versions didn't note it. */
export const diaDe = ({ dia, fecha_pedido }: Formulario): string => dia ?? fecha_pedido;

/** Whether it was taken up again on another day than that of its beginning. */
export const retomado = ({ inicio = 0, dia }: Formulario): boolean => tiempo.fecha(new Date(inicio)) !== dia;

/** What becomes of its dates on another day: nobody orders for the past, and the user chooses a new delivery. */
export function fechasDeHoy(uno: Formulario, ahora: Date): Partial<Formulario> {
  const hoy = tiempo.fecha(ahora);
  const paso = (fecha: string) => fecha !== '' && restaFechas(hoy, fecha) < 0;
  return {
    ...(paso(uno.fecha_pedido) && { fecha_pedido: hoy, hora: tiempo.horas(ahora) }),
    ...(paso(uno.fecha_entrega) && { fecha_entrega: '' }),
  };
}

/** What the server needs to price a document. */
export const peticionPrecios = (
  { cliente, bodega, transp, moneda, descuento, productos }: Documento,
  { corp, suc }: Pick<order_pricing_request, 'corp' | 'suc'>,
): order_pricing_request => ({
  corp,
  suc,
  cliente: cliente.id,
  lista: cliente.lista,
  bodega: bodega.id,
  transporte: transp.id,
  moneda: moneda.id,
  fecha: tiempo.fecha(new Date()),
  descuento,
  productos: productos.map(({ codigo, cantidad }) => ({ codigo, cantidad })),
});

export const iguales = (una: unknown, otra: unknown): boolean => JSON.stringify(una) === JSON.stringify(otra);
