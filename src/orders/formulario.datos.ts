import { pedir } from '../platform/red.ts';
import { alerta, alertDismissed } from '../shell/dialogs/dialogos.ts';
import { consultar, leerFilas, servicioKiv, textoFallo } from '../shell/peticiones.ts';
import { entero, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import type { Codigo } from './pedidos.tipos.ts';

const empresa = () => sesion.leer('id_emp_kiv');

interface Par {
  c1: string;
  c2: string;
}

/** Names of lists are written in capitals in the server and shown with initials here. */
const enMinuscula = ({ c1, c2 }: Par): Codigo => ({ id: c1, nombre: c2.toLowerCase() });

/** How many percent the user may take off a whole document. */
export async function descuentoMaximo(): Promise<number | undefined> {
  const usuario = entero(sesion.leer('id_kiv'));
  const filas =
    usuario &&
    (await consultar<{ c1: number }>(
      sentencia`SELECT DescuentoMaximoFactura FROM SIST_Usuario_Principal WHERE CODIGO_USUARIO = ${usuario}
        INTO :arGen1`,
    ));
  return filas?.[0]?.c1;
}

/** The user as salesperson of the company; nothing in `vendedor` when the company doesn't know the code. */
export async function leerVendedor(): Promise<{ vendedor: Codigo | undefined } | undefined> {
  const codigo = sesion.leer('pedidos_vendedor');
  const filas = await consultar<Par>(
    sentencia`SELECT CODE, DESCRIPTION_SPN FROM SIST_Lista_1 WHERE GROUP_CATEGORY = 'SELLm' AND CODE = ${codigo}
      AND BOL1 = FALSE AND CORP = ${empresa()} ORDER BY 1 INTO :atGen1, :atGen2`,
  );
  const fila = filas?.find(({ c1 }) => c1 === codigo);
  return filas && { vendedor: fila && { id: fila.c1, nombre: fila.c2 } };
}

export async function leerMonedas(): Promise<Codigo[] | undefined> {
  const filas = await consultar<Par & { c3: string; c4: string }>(
    sentencia`SELECT [CURRENCY CODE 1], [CURRENCY NAME1], [CURRENCY CODE 2], [CURRENCY NAME2]
      FROM SIST_Parametros_1 WHERE CORP = ${empresa()} INTO :atGen1, :atGen2, :atGen3, :atGen4`,
  );
  return filas?.flatMap(({ c1, c2, c3, c4 }) => [
    enMinuscula({ c1, c2 }),
    ...(c3 && c4 ? [enMinuscula({ c1: c3, c2: c4 })] : []),
  ]);
}

export async function leerTransportes(): Promise<Codigo[] | undefined> {
  const filas = await consultar<Par>(
    sentencia`SELECT CODE, TEXTO1_20 FROM SIST_Lista_3 WHERE [GROUP CATEGORY] = 'TRANS' AND INACTIVO = FALSE
      AND CORP = ${empresa()} INTO :atGen1, :atGen2`,
  );
  return filas?.map(enMinuscula);
}

interface Bodega {
  cod: string;
  nom: string;
  /** The users that a restricted warehouse is for, separated by ","; empty for all. */
  res: string;
}

/** The warehouses that the user may sell from. */
export async function leerBodegas(): Promise<Codigo[] | undefined> {
  const solicitud = await pedir(servicioKiv('Get_Lista_Bodegas'), { limite: 15_000 }).desenlace;
  if (solicitud.estado === 404) return bodegasAntiguas();
  const bodegas = solicitud.estado === 200 ? leerFilas<Bodega>(solicitud.texto) : undefined;
  if (!bodegas) {
    alerta(textoFallo(solicitud) ?? '').then(alertDismissed);
    return undefined;
  }
  const usuario = sesion.leer('id_kiv');
  return bodegas
    .filter(({ res }) => !res || res.split(',').includes(usuario))
    .map(({ cod, nom }) => enMinuscula({ c1: cod, c2: nom }));
}

/** Servers without the service tell what each warehouse of the branch is used for. */
async function bodegasAntiguas(): Promise<Codigo[] | undefined> {
  const filas = await consultar<Par & { c3: string }>(
    sentencia`SELECT WARE_CODE, WARE_NAME, UsosBodega, ID, AccesControl FROM INVT_Bodegas_Lista
      WHERE Codigo_Local = ${sesion.leer('id_suc_kiv')} AND INACTIVE = FALSE AND CORP = ${empresa()}
      INTO :atGen1, :atGen2, :atGen3, :alGen4, :alGen5`,
  );
  return filas?.filter(({ c3 }) => c3.includes('VTAS')).map(enMinuscula);
}

/** Keypad mode for quantities, by the decimals of the company's stock; empty when it told none. */
export async function decimalesInventario(): Promise<string> {
  const filas = await consultar<{ c1: number }>(
    sentencia`SELECT Num_Decimales_Inventario FROM SIST_PARAMETROS_2 WHERE CORP = ${empresa()} INTO :arGen1`,
  );
  const [fila] = filas ?? [];
  if (!fila) return '';
  return fila.c1 === 0 ? 'pedidos_sin_decimal' : 'pedidos_con_decimal';
}
