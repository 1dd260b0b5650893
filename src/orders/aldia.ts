import { leerPrecios } from '../products/productos.datos.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { cuantos, divisas } from '../shell/numeros.ts';
import { tiempo } from '../shell/tiempo.ts';
import { condiciones, diaDe, elegido, escritoEn, fechasDeHoy } from './documento.reglas.ts';
import { hayCambios } from './envio.ts';
import type { Abierto } from './estado.ts';
import { conCantidad, conOtroPrecio } from './lineas.reglas.ts';
import { cambiar, totalesDe } from './lineas.ts';
import { esCotizacion, modo } from './modo.ts';
import type { order_item } from './pedidos.tipos.ts';

const enumerar = new Intl.ListFormat('es');

const avisar = async (dia: string, cambios: string[]): Promise<void> => {
  if (cambios.length) await alerta(`${modo.documento} del ${dia}: ${enumerar.format(cambios)}.`);
};

/** One product by its name, several by their number. */
const cuales = (lineas: order_item[]): string =>
  (lineas.length === 1 && lineas[0]?.nombre) || cuantos(lineas.length, 'producto');

/** Gives the lines what their products cost now. The result says what that changed; nothing when no prices came. */
async function valorarHoy(una: Abierto): Promise<string[] | undefined> {
  const { lineas } = una.estado;
  const filas = lineas.map(({ codigo }) => ({ codigo, precio: Number.NaN, moneda: '' }));
  const hay = await una.esperar(
    leerPrecios(filas, condiciones(una.estado), elegido(una.estado, 'moneda').nombre),
  );
  if (!hay || una.estado.lineas !== lineas) return undefined;
  const conPrecio = filas.filter(({ precio }) => Number.isFinite(precio));
  const precioDe = new Map(conPrecio.map(({ codigo, precio }) => [codigo, precio]));
  // What the server said of each line belonged to that day too, with the free units that its user took away.
  const nuevas = lineas.map((linea) =>
    conCantidad(conOtroPrecio(linea, precioDe.get(linea.codigo) ?? linea.precio), linea.cantidad),
  );
  const otras = nuevas.filter(({ precio }, n) => precio !== lineas[n]?.precio);
  const sinPrecio = lineas.filter(({ codigo }) => !precioDe.has(codigo));
  // Prices that come after it has left are no change of its user's.
  const salio = una.estado.salio && !hayCambios(una.estado) && escritoEn({ ...una.estado, lineas: nuevas });
  una.poner({ preciosDe: undefined, promociones: false, ...(salio && { salio }) });
  await cambiar(una, nuevas, { callada: true });
  const valoradas = !esCotizacion && totalesDe(una.estado) ? una.estado.lineas : lineas;
  const regalos = valoradas.filter(({ gratis = 0 }, n) => gratis !== (lineas[n]?.gratis ?? 0));
  const [unica, ...resto] = otras;
  return [
    ...(unica && !resto.length ? [`${unica.nombre} cuesta ahora ${divisas(unica.precio)}`] : []),
    ...(resto.length ? [`cambió el precio de ${cuales(otras)}`] : []),
    ...(sinPrecio.length ? [`conserva el precio de ese día en ${cuales(sinPrecio)}`] : []),
    ...(regalos.length ? [`cambiaron las unidades gratis de ${cuales(regalos)}`] : []),
  ];
}

/** Asks once more for the prices that didn't come when the document was taken up again. */
export async function renovarPrecios(una: Abierto): Promise<void> {
  const { preciosDe } = una.estado;
  if (preciosDe) await avisar(preciosDe, (await valorarHoy(una)) ?? []);
}

/**
 * Gives a document that is taken up again on another day what holds today, and tells its user in one sentence what that
 * changed. Without a connection its prices stay.
 */
export async function ponerAlDia(una: Abierto): Promise<void> {
  const ahora = new Date();
  const hoy = tiempo.fecha(ahora);
  const dia = diaDe(una.estado);
  // What may have arrived is looked for as it left.
  if (dia === hoy || (una.estado.enviado && !hayCambios(una.estado))) return;
  const { cliente, lineas, preciosDe = dia } = una.estado;
  const fechas = fechasDeHoy(una.estado, ahora);
  una.poner({ ...fechas, dia: hoy, preciosDe: lineas.length ? preciosDe : undefined });
  // Nobody has to read of dates in a form that is empty.
  if (!cliente && !lineas.length) return;
  const precios = lineas.length ? await valorarHoy(una) : [];
  await avisar(preciosDe, [
    ...(fechas.fecha_pedido ? ['lleva la fecha de hoy'] : []),
    ...(precios ?? ['conserva los precios de ese día']),
    ...(fechas.fecha_entrega === '' ? ['hay que elegir otra vez la fecha de entrega'] : []),
  ]);
}
