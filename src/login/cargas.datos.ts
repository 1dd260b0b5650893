import { direccion, pedir } from '../platform/red.ts';
import { leerFilas, sentenciaKiv, servicioKiv, textoFallo } from '../shell/peticiones.ts';
import { esBase64 } from '../shell/record/imagenes.ts';
import type { Zona } from '../shell/record/zonas.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { GET, GET_kiv_ver, GET_largo } from './peticiones.ts';

async function filas<F>(lugar: string, pedir = GET): Promise<F[] | undefined> {
  const texto = await pedir(lugar);
  return texto === undefined ? undefined : leerFilas<F>(texto);
}

/**
 * The server's address on the company's own network. `direccion` is missing when it has none or this device
 * doesn't reach it; `mensaje` tells why the server couldn't even be asked.
 */
export async function direccionLocal(): Promise<{ dada: boolean; direccion?: string; mensaje?: string }> {
  const solicitud = await pedir(servicioKiv('Geg_IP_Local'), { limite: 30_000 }).desenlace;
  if (solicitud.estado !== 200) return { dada: false, mensaje: textoFallo(solicitud) };
  const candidata = solicitud.texto.trim();
  if (!/^https?:\/\//.test(candidata) || (await GET_kiv_ver(candidata)) === undefined) return { dada: true };
  // In another network the same private address can be any device, and the session would go to it.
  const version = await GET_kiv_ver(direccion(candidata, 'kivmovil/kiv_ver'));
  const esperada = await GET_kiv_ver(direccion(sesion.leer('ip_kiv'), 'kivmovil/kiv_ver'));
  return version?.startsWith('OK|') && version === esperada
    ? { dada: true, direccion: candidata }
    : { dada: true };
}

/** The company's logo as base64 text, empty when it has none. */
export async function logoEmpresa(): Promise<string | undefined> {
  const respuesta = await filas<{ c2?: string }>(
    servicioKiv('miniaturas', { vlista: sesion.leer('id_emp_kiv'), vCat: 'Emp', vTam: 128000 }),
    GET_largo,
  );
  return respuesta && foto(respuesta[0]?.c2 ?? '');
}

export const fotoUsuario = async (): Promise<string | undefined> =>
  foto(await GET(servicioKiv('user_Foto', { vUserID: sesion.leer('id_kiv') })));

/** A refusal in words is no picture; it counts as a load that failed. */
const foto = (texto?: string) => (texto !== undefined && esBase64(texto) ? texto : undefined);

export const zonas = (): Promise<Zona[] | undefined> =>
  filas<Zona>(
    sentenciaKiv(sentencia`SELECT DESCRIPTION_SPN, GROUP_CATEGORY, CODE1_STRNG_10, CODE2_STRNG_10, CODE3_STRNG_25
      FROM SIST_LISTA_5 WHERE CORP = ${sesion.leer('id_emp_kiv')} AND [GROUP_CATEGORY] IN ('PAIS', 'CIUDA', 'ESTAD')
      ORDER BY GROUP_CATEGORY DESC INTO :atGen1, :atGen2, :atGen3, :atGen4, :atGen5`),
    GET_largo,
  );

/** The branch's default customer `c1` and its default warehouses `c2`, separated by ";". */
export const valoresSucursal = async (): Promise<{ c1: string; c2: string } | undefined> =>
  (
    await filas<{ c1: string; c2: string }>(
      sentenciaKiv(sentencia`SELECT CodigoCliente, CodigosBodegasDefault FROM SIST_Lista_3
        WHERE [GROUP CATEGORY] = 'ALMAC' AND CORP = ${sesion.leer('id_emp_kiv')}
        AND CODE = ${sesion.leer('id_suc_kiv')} INTO :atGen1, :atGen2`),
    )
  )?.[0];

export const listaPrecios = async (cliente: string): Promise<string | undefined> =>
  primera(sentencia`SELECT PRICELIST FROM CLNT_Ficha_Principal WHERE EMPRESA = ${sesion.leer('id_emp_kiv')}
    AND CODIGO_CLIENTE = ${cliente} AND TEMP_MODIFY = FALSE INTO :alGen1`);

export const prefijoGS1 = async (): Promise<string | undefined> =>
  primera(
    sentencia`SELECT GS1_Empresa FROM SIST_Parametros_1 WHERE CORP = ${sesion.leer('id_emp_kiv')} INTO :atGen1`,
  );

async function primera(consulta: Parameters<typeof sentenciaKiv>[0]): Promise<string | undefined> {
  const valor = (await filas<{ c1: string | number }>(sentenciaKiv(consulta)))?.[0]?.c1;
  return valor === undefined ? undefined : String(valor);
}
