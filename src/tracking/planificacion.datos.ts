import { columnasPedido, pendientes, pendientesCon } from '../shell/dispatch/pedidos.datos.ts';
import { type Fila, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { nombreZona } from '../shell/record/zonas.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

export const columnas = {
  ...columnasPedido,
  /** The customer's address line, as he has it. */
  linea: texto('DIRECCION_PRINCIPAL_1'),
  ciudad: texto('CLNT_Ficha_Principal.Codigo_ciudad'),
  region: texto('CLNT_Ficha_Principal.Codigo_estado'),
  pais: texto('CLNT_Ficha_Principal.Codigo_pais'),
};

/** An open order, with where it goes. */
export type Entrega = Fila<typeof columnas>;

/** Country, city and address line, by the names that the company has for them. */
export const partesDireccion = ({ pais, region, ciudad, linea }: Entrega): string[] => [
  nombreZona(pais) ?? '',
  nombreZona(pais, region, ciudad) ?? '',
  linea,
];

/** Orders whose transport is known by name, or by its code while the names don't come. */
async function leer(seleccion: Sentencia): Promise<Entrega[] | undefined> {
  const [pedidos, transportes] = await Promise.all([
    leerTabla(columnas, sentencia`${seleccion} ORDER BY CONTRATO_ID`),
    leerTransportes(),
  ]);
  const nombre = (codigo: string) => (transportes ? (transportes.get(codigo.toUpperCase()) ?? '') : codigo);
  return pedidos?.map((uno) => ({ ...uno, transporte: nombre(uno.transporte) }));
}

async function leerTransportes(): Promise<Map<string, string> | undefined> {
  const filas = await leerTabla(
    { codigo: texto('CODE'), nombre: texto('TEXTO1_20') },
    sentencia`FROM SIST_Lista_3 WHERE [GROUP CATEGORY] = 'TRANS' AND INACTIVO = FALSE
      AND CORP = ${sesion.leer('id_emp_kiv')}`,
    { callada: true },
  );
  return filas && new Map(filas.map(({ codigo, nombre }) => [codigo.toUpperCase(), nombre]));
}

export const leerEntregas = (soloImpresos: boolean) => leer(pendientes(soloImpresos));
export const buscarEntregas = (buscado: string) => leer(pendientesCon(buscado));
