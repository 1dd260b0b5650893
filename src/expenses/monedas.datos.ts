import { texto } from '../shell/filas.ts';
import { leerTabla } from '../shell/peticiones.ts';
import type { Opcion } from '../shell/record/formulario.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';

/** The company's currencies, of which the first is the usual one. */
export async function leerMonedas(): Promise<Opcion[]> {
  const filas = await leerTabla(
    {
      codigo1: texto('[CURRENCY CODE 1]'),
      nombre1: texto('[CURRENCY NAME1]'),
      codigo2: texto('[CURRENCY CODE 2]'),
      nombre2: texto('[CURRENCY NAME2]'),
    },
    sentencia`FROM SIST_Parametros_1 WHERE CORP = ${sesion.leer('id_emp_kiv')} LIMIT 1`,
    { callada: true },
  );
  const monedas = (filas ?? []).flatMap(({ codigo1, nombre1, codigo2, nombre2 }): Opcion[] => [
    [codigo1, nombre1],
    [codigo2, nombre2],
  ]);
  return monedas.filter(([codigo]) => codigo);
}
