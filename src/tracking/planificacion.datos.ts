import { columnasPedido, pendientes, pendientesCon } from '../shell/dispatch/pedidos.datos.ts';
import { type Fila, texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import { nombreZona } from '../shell/record/zonas.ts';
import { lista, type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

const columnas = {
  ...columnasPedido,
  /** The customer's address line, as he has it. */
  linea: texto('DIRECCION_PRINCIPAL_1'),
  ciudad: texto('CLNT_Ficha_Principal.Codigo_ciudad'),
  region: texto('CLNT_Ficha_Principal.Codigo_estado'),
  pais: texto('CLNT_Ficha_Principal.Codigo_pais'),
};

/** An open order, with where it goes. */
export interface Entrega extends Fila<typeof columnas> {
  /** Names that the device lacks, where the server has them. */
  nombrePais?: string | undefined;
  nombreCiudad?: string | undefined;
}

/** Country, city and address line, by the names that the company has for them. */
export const partesDireccion = (uno: Entrega): [pais: string, ciudad: string, linea: string] => [
  nombreZona(uno.pais) || uno.nombrePais || '',
  nombreZona(uno.pais, uno.region, uno.ciudad) || uno.nombreCiudad || '',
  uno.linea,
];

/** Servers don't tell capitals from small letters. */
const claveZona = (...codigos: string[]) => codigos.join('~').toUpperCase();

/** Adds the names of countries and cities that are newer than the device's own list, if they come. */
async function conZonas(pedidos: Entrega[]): Promise<Entrega[]> {
  const faltan = pedidos.filter((uno) => {
    const [pais, ciudad] = partesDireccion(uno);
    return (uno.pais && !pais) || (uno.ciudad && !ciudad);
  });
  if (!faltan.length) return pedidos;
  const codigos = (cual: 'pais' | 'ciudad') => lista([...new Set(faltan.map((uno) => uno[cual]))]);
  const zonas = await leerTabla(
    {
      nombre: texto('DESCRIPTION_SPN'),
      clase: texto('GROUP_CATEGORY'),
      pais: texto('CODE1_STRNG_10'),
      region: texto('CODE2_STRNG_10'),
      ciudad: texto('CODE3_STRNG_25'),
    },
    sentencia`FROM SIST_LISTA_5 WHERE CORP = ${sesion.leer('id_emp_kiv')}
      AND ((GROUP_CATEGORY = 'PAIS' AND CODE1_STRNG_10 IN (${codigos('pais')}))
        OR (GROUP_CATEGORY = 'CIUDA' AND CODE3_STRNG_25 IN (${codigos('ciudad')})))`,
    // They only add to orders that have come.
    { callada: true, limite: 5000 },
  );
  const nombres = new Map(
    zonas?.map(({ nombre, clase, pais, region, ciudad }) => [
      clase === 'CIUDA' ? claveZona(pais, region, ciudad) : claveZona(pais),
      nombre,
    ]),
  );
  return pedidos.map((uno) => ({
    ...uno,
    nombrePais: nombres.get(claveZona(uno.pais)),
    nombreCiudad: nombres.get(claveZona(uno.pais, uno.region, uno.ciudad)),
  }));
}

/** Orders in their order, each with the names of where it goes. */
export async function leerPedidos(seleccion: Sentencia): Promise<Entrega[] | undefined> {
  const pedidos = await leerTabla(columnas, sentencia`${seleccion} ORDER BY CONTRATO_ID`);
  return pedidos && conZonas(pedidos);
}

/** Orders whose transport is known by name, or by its code while the names don't come. */
async function leer(seleccion: Sentencia): Promise<Entrega[] | undefined> {
  const [pedidos, transportes] = await Promise.all([leerPedidos(seleccion), leerTransportes()]);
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
export const buscarEntregas = (buscado: string, soloImpresos: boolean) =>
  leer(pendientesCon(buscado, soloImpresos));
