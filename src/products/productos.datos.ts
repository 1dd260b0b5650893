import { direccion, pedir } from '../platform/red.ts';
import { alerta, alertDismissed } from '../shell/dialogs/dialogos.ts';
import { edicionActual } from '../shell/ediciones.ts';
import { bolean, indiceDe } from '../shell/listas.ts';
import { consultar, leerFilas, pedirFilas, pedirListado, servicioKiv } from '../shell/peticiones.ts';
import { Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { respiro } from '../shell/tandas.ts';

/** Flags come as the texts "true" and "false"; `bolean` reads them. */
export type Senal = string | boolean;

/** A product of a list. Every screen that picks products gets this row. */
export interface Producto {
  /** Code. */
  c1: string;
  /** Name. */
  c2: string;
  /** Unit of measure. */
  c3: string;
  /** Not kept in stock. */
  c4: Senal;
  /** Type: "Venta", "M Prima", "Consumo", "Servicio". */
  c5: string;
  /** Codes of its group and subgroup. */
  c6: string;
  c7: string;
  /** Available stock, in units of `c3`. */
  c8: number;
  /** Corporate code. */
  c9: string;
  /** Price; the server's sale price until the row is priced. */
  c10: number;
  /** Blocked. */
  c11: Senal;
  /** On promotion. */
  c12: Senal;
  /** Supplier's code or barcode. */
  c13: string;
  /** Long description. */
  c14: string;
  /** Code and name again, and the letter that the name is filed under. */
  id: string;
  nombre: string;
  indice: string;
  /** Price and the name of its currency, once the row is priced. */
  pu?: number;
  moneda?: string;
  /** Place in the digital catalogue. */
  posi?: number;
}

/** Which products the server offers, and how its services are told. */
export interface Filtro {
  /** Follows the searched text in the address. */
  prod_bloq: string;
  /** List type: "pedidos" for what may be sold. */
  modulo: string;
  /** Conditions for servers without the list service. */
  estatus_prod: Sentencia;
  tip_Prod: Sentencia;
}

/** A product as the server sends it. */
export type ProductoLeido = Omit<Producto, 'id' | 'nombre' | 'indice'>;

export const completar = (fila: ProductoLeido): Producto =>
  Object.assign(fila, { id: fila.c1, nombre: fila.c2, indice: indiceDe(fila.c2) });

export const buscarProductos = (texto: string, { prod_bloq }: Filtro): Promise<ProductoLeido[] | undefined> =>
  pedirFilas<ProductoLeido>(servicioKiv('v17_busq_prod', { vBusq: texto }) + prod_bloq);

/** The products of the company; nothing after the user has been told why there are none. */
export async function listarProductos(filtro: Filtro, consejo: string): Promise<ProductoLeido[] | undefined> {
  const lugar =
    edicionActual().edicion === 'labels'
      ? direccion(sesion.leer('ip_kiv'), 'kivmovil/movil_invt')
      : servicioKiv('movil_invt', { vtipo: filtro.modulo });
  const filas = await pedirListado(lugar, () => consultar<ProductoLeido>(listadoAntiguo(filtro)), consejo);
  // Reading thousands of products was long enough for one moment.
  if (filas) await respiro();
  return filas;
}

/** What a server without the list service is asked. */
const listadoAntiguo = ({ estatus_prod, tip_Prod }: Filtro) =>
  sentencia`SELECT PRODUCT_ID, PRODUCT_NAME, UM, NON_STOCK, PRODUCT_TYPE, GROUP_CODE, SUB_GROUP_CODE, AVAILABLE,
    PRODUCT_ID_CORP, SELL, ESTATUS_PRODUCTO, PROMOTION, CODE_PROV_O_ALT, DESCRIPTION FROM INVT_Ficha_Principal
    WHERE TEMP_MODIFY=FALSE AND corp=${sesion.leer('id_emp_kiv')} ${estatus_prod} ${tip_Prod} LIMIT 250
    INTO :atGen1,:atGen2,:atGen3,:abGen4,:atGen5,:atGen6,:atGen7,:arGen8,:atGen9,:arGen10,:abGen11,:abGen12,:atGen13,:atGen14`;

const todosLosTipos = ['Venta', 'M Prima', 'Consumo', 'Servicio'];

/** The product types that may be sold, by the company's parameter. */
const tiposPorNivel = [
  todosLosTipos,
  todosLosTipos,
  ['Venta', 'M Prima', 'Consumo'],
  ['Venta', 'M Prima', 'Servicio'],
  ['Venta', 'Servicio', 'Consumo'],
  ['Venta', 'Servicio'],
  ['Venta', 'M Prima'],
  ['Venta', 'Consumo'],
  ['Venta'],
];

/** The condition on the types that the company sells; nothing when it has set none. */
export async function tiposVendibles(): Promise<Sentencia | undefined> {
  const filas = await consultar<{ c1: number }>(
    sentencia`SELECT NivelBusquedaProd FROM [SIST_Parametros_1] WHERE corp=${sesion.leer('id_emp_kiv')} INTO :alGen1`,
  );
  const tipos = filas?.[0] && tiposPorNivel[filas[0].c1];
  return tipos && new Sentencia(`AND (${tipos.map((tipo) => `PRODUCT_TYPE='${tipo}'`).join(' OR ')})`);
}

/** For whom and when products are priced. Left out, they get the price list's public prices. */
export interface Condiciones {
  vCli_ID?: string;
  vCli_Lista?: string;
  /** "dd/mm/yyyy" */
  vFecha?: string;
  vCod_Mon?: string;
  /** Warehouse. */
  vBod?: string;
}

/**
 * Prices products, and names the currency that is shown beside the price. False when the server didn't price every
 * one of them: the user has been told and the rows are as they were.
 */
export async function ponerPrecios(
  filas: ProductoLeido[],
  condiciones: Condiciones = {},
  moneda = sesion.leer('nombre_moneda1'),
): Promise<boolean> {
  if (!filas.length) return true;
  const cuerpo = new URLSearchParams({
    vProd_ID: filas.map(({ c1 }) => c1).join(';'),
    vCli_ID: '',
    vCli_Lista: '1',
    vFecha: '',
    vCod_Mon: '',
    vCorp: sesion.leer('id_emp_kiv'),
    vSuc: sesion.leer('id_suc_kiv'),
    vBod: '',
    ...condiciones,
  });
  const lugar = direccion(sesion.leer('ip_kiv'), 'kivmovil/Produc_precio_Ped2');
  const solicitud = await pedir(lugar, { limite: 90_000, cuerpo }).desenlace;
  const precios = solicitud.estado === 200 ? leerFilas<{ c2: number }>(solicitud.texto) : undefined;
  // Prices belong to the rows by their place alone, so a missing one would shift the others.
  if (precios?.length !== filas.length) {
    alerta('No se pudieron consultar los precios. Inténtalo de nuevo en un momento.').then(alertDismissed);
    return false;
  }
  filas.forEach((fila, n) => {
    fila.pu = Number(precios[n]?.c2);
    fila.c10 = fila.pu;
    fila.moneda = moneda;
  });
  return true;
}

/** The available stock in words; nothing for users who may not see it. */
export function textoExistencia({ c3, c8 }: Pick<Producto, 'c3' | 'c8'>): string {
  if (bolean(sesion.leer('ocultar_existencias'))) return '';
  return Number(c8) === 0 ? 'Sin existencias' : `${c8} ${c3}`;
}
