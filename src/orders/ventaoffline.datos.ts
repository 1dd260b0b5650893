import { abrirBase, type Sentencia as SentenciaLocal } from '../platform/sqlite.ts';
import { monedasEmpresa } from '../shell/company/monedas.datos.ts';
import { type Columna, texto } from '../shell/filas.ts';
import { leerTabla, type OpcionesDatos } from '../shell/peticiones.ts';
import { sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import type { Codigo } from './pedidos.tipos.ts';

const empresa = () => sesion.leer('id_emp_kiv');

/** The salespeople of the session's branch. */
export const vendedoresSucursal = (opciones?: OpcionesDatos): Promise<Codigo[] | undefined> =>
  leerTabla(
    { id: texto('CODE'), nombre: texto('DESCRIPTION_SPN') },
    sentencia`FROM SIST_Lista_1 WHERE GROUP_CATEGORY = 'SELLm' AND STRING10 = ${sesion.leer('id_suc_kiv')}
      AND BOL1 = FALSE AND CORP = ${empresa()} ORDER BY 1`,
    opciones,
  );

export const bodegasSucursal = (opciones?: OpcionesDatos): Promise<Codigo[] | undefined> =>
  leerTabla(
    { id: texto('WARE_CODE'), nombre: texto('WARE_NAME') },
    sentencia`FROM INVT_Bodegas_Lista WHERE Codigo_Local = ${sesion.leer('id_suc_kiv')} AND INACTIVE = FALSE
      AND CORP = ${empresa()}`,
    opciones,
  );

/** What is copied of a customer: texts, but for those that the server keeps as something else. */
const columnasCliente =
  `CODIGO_CLIENTE IDENTIFICACION_FISCAL SALESMAN CLIENT_TYPE PRICELIST:l PRICE_CODE CODIGO_GIRO
  CODIGO_CATEGORIA Codigo_RegimenFiscal RIESGO NOMBRE_CLIENTE INACTIVO:b CONTROL:b EN_ESTATUS_NO_VENTA_B
  EN_ESTATUS_NO_VENTA_POR_USUARIO EN_ESTATUS_NO_VENTA_DESDE_FECHA TEMP_NO_SALES_MEMO BLOQUEADOPEDIDOS
  BLOQUEADOREMISIONES LOCALIZACION_CLIENTE CODIGO_RUTA SUCURSAL ZONA GRUPO_DCTO_ID_CORP NAME_ALT_RAZON_SOCIAL
  RESPONSABLE_CUENTA TELEFONO TELEFONO_2 FAX E_MAIL EMAIL_FISCAL Codigo_pais CODIGO_ESTADO Codigo_ciudad CODIGO_SECTOR
  MUNICIPIO_S COLONIA_S LOCALIDAD_s DIRECCION_PRINCIPAL_1 DIRECCION_PRINCIPAL_2 DIRECCION_3 NOINTERIOR_S NOEXTERIOR_S
  REFERENCIA_s MEMO_CLIENTE IDENTIFICACION_MAGNETICA RECORD_DATE:d`
    .split(/\s+/)
    .map((una) => una.split(':') as [nombre: string, variable?: Columna['variable']]);

const cliente = Object.fromEntries(
  columnasCliente.map(([nombre, variable = 't']) => [nombre, { ...texto(nombre), variable }]),
);

const tablas = {
  Vendedores: 'id UNIQUE, nombre',
  Monedas: 'id UNIQUE, nombre',
  Bodegas: 'id UNIQUE, nombre',
  Clientes: Object.keys(cliente).join(', '),
};

const copias = abrirBase('pedidos2');

/** Copies of the server's lists take the place of those on the device. One that doesn't come leaves its table empty. */
export async function sincronizar(): Promise<void> {
  await copias.transaccion(
    Object.entries(tablas).flatMap(([tabla, columnas]) => [
      `DROP TABLE IF EXISTS ${tabla}`,
      `CREATE TABLE ${tabla} (${columnas})`,
    ]),
  );
  const callada = { callada: true };
  await Promise.allSettled([
    copiar('Vendedores', vendedoresSucursal(callada)),
    copiar('Monedas', monedasEmpresa(callada)),
    copiar('Bodegas', bodegasSucursal(callada)),
    copiar(
      'Clientes',
      leerTabla(cliente, sentencia`FROM CLNT_Ficha_Principal WHERE EMPRESA = ${empresa()} LIMIT 10`, callada),
    ),
  ]);
}

async function copiar(tabla: keyof typeof tablas, lista: Promise<object[] | undefined>): Promise<void> {
  const filas = ((await lista) ?? []).map((fila): string[] => Object.values(fila));
  await copias.transaccion(
    filas.map(
      (valores): SentenciaLocal => [
        `INSERT INTO ${tabla} VALUES (${valores.map(() => '?').join(', ')})`,
        ...valores,
      ],
    ),
  );
}
