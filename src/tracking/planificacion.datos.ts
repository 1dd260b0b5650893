import { columnasPedido, pendientes, pendientesCon } from '../shell/dispatch/pedidos.datos.ts';
import { type Fila, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

const columnas = {
  ...columnasPedido,
  /** The customer's main address line, and the code of his country. */
  direccion: texto('DIRECCION_PRINCIPAL_1'),
  pais: texto('Codigo_pais'),
};

export type Entrega = Fila<typeof columnas>;

/** Orders whose transport is known by name. */
async function leer(seleccion: Sentencia): Promise<Entrega[] | undefined> {
  const pedidos = await leerTabla(columnas, sentencia`${seleccion} ORDER BY CONTRATO_ID`);
  const transportes = pedidos && (await leerTransportes());
  return (
    transportes &&
    pedidos.map((uno) => ({ ...uno, transporte: transportes.get(uno.transporte.toUpperCase()) ?? '' }))
  );
}

async function leerTransportes(): Promise<Map<string, string> | undefined> {
  const filas = await leerTabla(
    { codigo: texto('CODE'), nombre: texto('TEXTO1_20') },
    sentencia`FROM SIST_Lista_3 WHERE [GROUP CATEGORY] = 'TRANS' AND INACTIVO = FALSE
      AND CORP = ${sesion.leer('id_emp_kiv')}`,
  );
  return filas && new Map(filas.map(({ codigo, nombre }) => [codigo.toUpperCase(), nombre]));
}

export const leerEntregas = (soloImpresos: boolean) => leer(pendientes(soloImpresos));
export const buscarEntregas = (buscado: string) => leer(pendientesCon(buscado));
