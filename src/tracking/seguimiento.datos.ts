import { cambio } from '../shell/cambios.ts';
import { pendientes, pendientesCon } from '../shell/dispatch/pedidos.datos.ts';
import { grabar } from '../shell/escritura.ts';
import { texto } from '../shell/filas.ts';
import { buscarLugares } from '../shell/map/modmapa.datos.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { guardarSesion } from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';
import { type Entrega, leerPedidos, partesDireccion } from './planificacion.datos.ts';
import { type Estado, escribirEstados, type Lugar, leerEstados } from './ruta.reglas.ts';

/** An order on its way to the customer. */
export type Parada = Entrega & Lugar;

/** What the driver said of today's orders. The server isn't told, so only his device knows. */
const estadosDeHoy = () => leerEstados(sesion.leer('estados_ruta'), new Date());

/** Companies number their orders alike. */
const claveEstado = (pedido: number) => `${sesion.leer('id_emp_kiv')}~${pedido}`;

export function anotarEstado(pedido: number, status: Estado): void {
  const estados = { ...estadosDeHoy(), [claveEstado(pedido)]: status };
  sesion.escribir('estados_ruta', escribirEstados(estados, new Date()));
  // A session that ends by itself leaves only what stands in its server's record.
  guardarSesion();
}

/** An order whose place has yet to be found. */
export const sinUbicar = <P extends Entrega>(pedido: P) => ({
  ...pedido,
  location: undefined,
  direccion: partesDireccion(pedido).filter(Boolean).join(', '),
});

async function leer(seleccion: Sentencia): Promise<Parada[] | undefined> {
  const pedidos = await leerPedidos(seleccion);
  const estados = estadosDeHoy();
  return pedidos?.map((pedido) => ({
    ...sinUbicar(pedido),
    status: estados[claveEstado(pedido.numero)] ?? 'entregar',
  }));
}

export const leerParadas = (soloImpresos: boolean) => leer(pendientes(soloImpresos));
export const buscarParadas = (buscado: string, soloImpresos: boolean) =>
  leer(pendientesCon(buscado, soloImpresos));

/**
 * Finds out where the orders go, by their numbers. Without an address line it would be the middle of the city. `sinSaber`
 * is how many the map vendor said nothing of. The user goes on meanwhile, so some of the browser's lines are left to him.
 */
export async function ubicarParadas(paradas: readonly Parada[]) {
  const hallados = await buscarLugares(
    paradas.map((una) => (una.linea.trim() ? { address: `'${partesDireccion(una).join(',')}'` } : undefined)),
    3,
  );
  const lugares = new Map(
    hallados.flatMap((lugar, n) =>
      lugar
        ? [[paradas[n]?.numero, { location: lugar.geometry.location, direccion: lugar.formatted_address }]]
        : [],
    ),
  );
  return { lugares, sinSaber: hallados.filter((lugar) => lugar === undefined).length };
}

/** Changes the customer's address line. True only when the server has it. */
export const guardarLinea = (cliente: string, linea: string): Promise<boolean> =>
  grabar(
    cambio({
      tabla: sentencia`CLNT_Ficha_Principal`,
      columnas: { linea: texto('DIRECCION_PRINCIPAL_1') },
      valores: { linea },
      donde: sentencia`CODIGO_CLIENTE = ${cliente}
        AND Codigo_Cliente_EMPRESA = ${`${cliente}-${sesion.leer('id_emp_kiv')}`}`,
    }),
  );
