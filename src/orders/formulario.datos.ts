import { type Codigo, entradas } from '../shell/company/monedas.datos.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { entero, filasDe, real, texto } from '../shell/filas.ts';
import { leerTabla, type OpcionesDatos, servicioKiv, textoFallo } from '../shell/peticiones.ts';
import { entero as enteroSql, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { pedirConSesion } from '../shell/solicitud.ts';

const empresa = () => sesion.leer('id_emp_kiv');

/** How many percent the user may take off a whole document. */
export async function leerDescuentoMaximo(opciones?: OpcionesDatos): Promise<number | undefined> {
  const usuario = enteroSql(sesion.leer('id_kiv'));
  if (!usuario) return 0;
  const filas = await leerTabla(
    { maximo: real('DescuentoMaximoFactura') },
    sentencia`FROM SIST_Usuario_Principal WHERE CODIGO_USUARIO = ${usuario}`,
    opciones,
  );
  return filas && (filas[0]?.maximo || 0);
}

/** The user as the only salesperson to choose; an empty list when the company doesn't know the code. */
export async function leerVendedor(): Promise<Codigo[] | undefined> {
  const codigo = sesion.leer('pedidos_vendedor');
  const filas = await leerTabla(
    { id: texto('CODE'), nombre: texto('DESCRIPTION_SPN') },
    sentencia`FROM SIST_Lista_1 WHERE GROUP_CATEGORY = 'SELLm' AND CODE = ${codigo}
      AND BOL1 = FALSE AND CORP = ${empresa()} ORDER BY 1`,
  );
  return filas?.filter(({ id }) => id === codigo).slice(0, 1);
}

export async function leerTransportes(): Promise<Codigo[] | undefined> {
  const filas = await leerTabla(
    { id: texto('CODE'), nombre: texto('TEXTO1_20') },
    sentencia`FROM SIST_Lista_3 WHERE [GROUP CATEGORY] = 'TRANS' AND INACTIVO = FALSE
      AND CORP = ${empresa()}`,
  );
  return entradas(filas);
}

const bodega = {
  id: texto('cod'),
  nombre: texto('nom'),
  /** The users that a restricted warehouse is for, separated by ","; empty for all. */
  usuarios: texto('res'),
};

/** The warehouses that the user may sell from. */
export async function leerBodegas(): Promise<Codigo[] | undefined> {
  const solicitud = await pedirConSesion(servicioKiv('Get_Lista_Bodegas'), { limite: 15_000 }).desenlace;
  if (solicitud.estado === 404) return bodegasAntiguas();
  const bodegas = solicitud.estado === 200 ? filasDe(solicitud.texto, bodega) : undefined;
  if (!bodegas) {
    alerta(textoFallo(solicitud) ?? '');
    return undefined;
  }
  const usuario = sesion.leer('id_kiv');
  return entradas(bodegas.filter(({ usuarios }) => !usuarios || usuarios.split(',').includes(usuario)));
}

/** Servers without the service tell what each warehouse of the branch is used for. */
async function bodegasAntiguas(): Promise<Codigo[] | undefined> {
  const filas = await leerTabla(
    {
      id: texto('WARE_CODE'),
      nombre: texto('WARE_NAME'),
      usos: texto('UsosBodega'),
      numero: entero('ID'),
      acceso: entero('AccesControl'),
    },
    sentencia`FROM INVT_Bodegas_Lista WHERE Codigo_Local = ${sesion.leer('id_suc_kiv')} AND INACTIVE = FALSE
      AND CORP = ${empresa()}`,
  );
  return entradas(filas?.filter(({ usos }) => usos.includes('VTAS')));
}

/** Keypad mode for quantities, by the decimals of the company's stock; empty when it told none. */
export async function decimalesInventario(): Promise<string> {
  const filas = await leerTabla(
    { decimales: real('Num_Decimales_Inventario') },
    sentencia`FROM SIST_PARAMETROS_2 WHERE CORP = ${empresa()}`,
    { callada: true },
  );
  const [fila] = filas ?? [];
  if (!fila || Number.isNaN(fila.decimales)) return '';
  return fila.decimales === 0 ? 'pedidos_sin_decimal' : 'pedidos_con_decimal';
}
