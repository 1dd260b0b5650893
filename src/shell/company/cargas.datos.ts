import { entero, imagen, texto } from '../filas.ts';
import { leerServicio, leerTabla, pedirDatos, servicioKiv } from '../peticiones.ts';
import { esBase64 } from '../record/imagenes.ts';
import type { Zona } from '../record/zonas.ts';
import { sentencia } from '../sentencia.ts';
import { sesion } from '../sesion.ts';
import { callada } from './empresa.datos.ts';

/** The first load of a company can take minutes. */
const larga = { callada: true, limite: 10 * 60_000 };

/** A refusal in words is no picture; it counts as a load that failed. */
const foto = (respuesta: string) => (esBase64(respuesta) ? respuesta : undefined);

/** The company's logo as base64 text, empty when it has none. */
export async function logoEmpresa(): Promise<string | undefined> {
  const filas = await leerServicio(
    'miniaturas',
    { vlista: sesion.leer('id_emp_kiv'), vCat: 'Emp', vTam: 128000 },
    { imagen: imagen('c2') },
    larga,
  );
  return filas && foto(filas[0]?.imagen ?? '');
}

/** The user's photo as base64 text, empty when there is none. */
export const fotoUsuario = (): Promise<string | undefined> =>
  pedirDatos(servicioKiv('user_Foto', { vUserID: sesion.leer('id_kiv') }), foto, callada);

/** The company's countries, states and cities, in this order. */
export const zonas = (): Promise<Zona[] | undefined> =>
  leerTabla(
    {
      nombre: texto('DESCRIPTION_SPN'),
      clase: texto('GROUP_CATEGORY'),
      pais: texto('CODE1_STRNG_10'),
      estado: texto('CODE2_STRNG_10'),
      ciudad: texto('CODE3_STRNG_25'),
    },
    sentencia`FROM SIST_LISTA_5 WHERE CORP = ${sesion.leer('id_emp_kiv')}
      AND [GROUP_CATEGORY] IN ('PAIS', 'CIUDA', 'ESTAD') ORDER BY GROUP_CATEGORY DESC`,
    larga,
  );

/** The branch's default customer, and its default warehouses separated by ";". */
export const valoresSucursal = (): Promise<{ cliente: string; bodegas: string }[] | undefined> =>
  leerTabla(
    { cliente: texto('CodigoCliente'), bodegas: texto('CodigosBodegasDefault') },
    sentencia`FROM SIST_Lista_3 WHERE [GROUP CATEGORY] = 'ALMAC' AND CORP = ${sesion.leer('id_emp_kiv')}
      AND CODE = ${sesion.leer('id_suc_kiv')}`,
    callada,
  );

/** The price list of a customer, empty when it has none; the last one that was known where the server doesn't find him. */
export async function listaPrecios(cliente: string): Promise<string | undefined> {
  const filas = await leerTabla(
    { lista: entero('PRICELIST') },
    sentencia`FROM CLNT_Ficha_Principal WHERE EMPRESA = ${sesion.leer('id_emp_kiv')}
      AND CODIGO_CLIENTE = ${cliente} AND TEMP_MODIFY = FALSE`,
    callada,
  );
  if (!filas?.[0]) return filas && sesion.leer('QS_LISTP');
  const [{ lista }] = filas;
  return Number.isNaN(lista) ? '' : String(lista);
}

/** The company's GS1 prefix and its first currency. Where the server has no row for it, they stay as they were. */
export async function parametrosEmpresa() {
  const filas = await leerTabla(
    {
      prefijo: texto('GS1_Empresa'),
      moneda: texto('[CURRENCY CODE 1]'),
      nombreMoneda: texto('[CURRENCY NAME1]'),
    },
    sentencia`FROM SIST_Parametros_1 WHERE CORP = ${sesion.leer('id_emp_kiv')}`,
    callada,
  );
  return filas && (filas[0] ?? { prefijo: sesion.leer('empresa_GS1'), moneda: '', nombreMoneda: '' });
}
