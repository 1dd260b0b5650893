import { cambio } from '../shell/cambios.ts';
import { columnasPedido, pendientes, pendientesCon } from '../shell/dispatch/pedidos.datos.ts';
import { enFila } from '../shell/enfila.ts';
import { grabar } from '../shell/escritura.ts';
import { type Fila, texto } from '../shell/filas.ts';
import { buscarLugar } from '../shell/map/modmapa.datos.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { nombreZona } from '../shell/record/zonas.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { guardarSesion } from '../shell/servidores.ts';
import { sesion } from '../shell/sesion.ts';
import { type Estado, escribirEstados, type Lugar, leerEstados } from './ruta.reglas.ts';

const columnas = {
  ...columnasPedido,
  /** The customer's address line, as he has it; the whole address is `direccion`. */
  linea: texto('DIRECCION_PRINCIPAL_1'),
  ciudad: texto('Codigo_ciudad'),
  region: texto('Codigo_estado'),
  pais: texto('Codigo_pais'),
};

type Pedido = Fila<typeof columnas>;

/** An order on its way to the customer. */
export type Parada = Pedido & Lugar;

/** Country, city and address line, by the names that the company has for them. */
export const partesDireccion = ({ pais, region, ciudad, linea }: Pedido): string[] => [
  nombreZona(pais) ?? '',
  nombreZona(pais, region, ciudad) ?? '',
  linea,
];

/** What the driver said of his orders today, by their numbers. The server isn't told, so only his device knows. */
const estadosDeHoy = () => leerEstados(sesion.leer('estados_ruta'), new Date());

export function anotarEstado(pedido: number, status: Estado): void {
  sesion.escribir('estados_ruta', escribirEstados({ ...estadosDeHoy(), [pedido]: status }, new Date()));
  // A session that ends by itself leaves only what stands in its server's record.
  guardarSesion();
}

/** Finds out where an order goes. Without an address line it would be the middle of the city. */
async function ubicar(pedido: Pedido): Promise<Parada | undefined> {
  const partes = partesDireccion(pedido);
  const lugar = pedido.linea.trim() ? await buscarLugar({ address: `'${partes.join(',')}'` }) : null;
  if (lugar === undefined) return undefined;
  return {
    ...pedido,
    status: estadosDeHoy()[pedido.numero] ?? 'entregar',
    direccion: lugar?.formatted_address ?? partes.filter(Boolean).join(', '),
    ...(lugar && { location: lugar.geometry.location }),
  };
}

async function leer(seleccion: Sentencia): Promise<Parada[] | undefined> {
  const pedidos = await leerTabla(columnas, sentencia`${seleccion} ORDER BY CONTRATO_ID`);
  return pedidos && enFila(pedidos, ubicar);
}

export const leerParadas = (soloImpresos: boolean) => leer(pendientes(soloImpresos));
export const buscarParadas = (buscado: string) => leer(pendientesCon(buscado));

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
