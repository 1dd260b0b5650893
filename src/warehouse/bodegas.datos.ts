import { guardadas } from '../shell/company/empresa.datos.ts';
import { texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

const bodegas = (condicion: Sentencia) =>
  leerTabla(
    { codigo: texto('WARE_CODE'), nombre: texto('WARE_NAME'), usos: texto('UsosBodega') },
    sentencia`FROM INVT_Bodegas_Lista WHERE ${condicion} AND INACTIVE=FALSE AND CORP = ${sesion.leer('id_emp_kiv')}`,
  );

/** The warehouses of a branch that sell (VTAS), send transfers (TEP) or receive them (TIP). */
export async function leerBodegas(
  uso: 'VTAS' | 'TEP' | 'TIP',
  sucursal = sesion.leer('id_suc_kiv'),
): Promise<Opcion[] | undefined> {
  const suyas = await bodegas(sentencia`Codigo_Local = ${sucursal}`);
  return suyas
    ?.filter(({ usos }) => usos.includes(uso))
    .map(({ codigo, nombre }) => [codigo, nombre.toLowerCase()]);
}

/** The name of a warehouse in use; nothing when the company has none of that code. */
export const nombreBodega = async (codigo: string): Promise<string> =>
  (await bodegas(sentencia`WARE_CODE = ${codigo}`))?.[0]?.nombre ?? '';

/** The branches of the company. */
export const sucursales = (): Opcion[] =>
  guardadas('lista_suc_kiv_2').map(({ codigo, nombre }) => [codigo, nombre || codigo]);

export const nombreSucursal = (codigo: string): string =>
  sucursales().find(([uno]) => uno === codigo)?.[1] ?? '';
