import { direccion } from '../platform/red.ts';
import { alerta } from '../shell/dialogs/dialogos.ts';
import { esEtiquetas } from '../shell/ediciones.ts';
import { enOrden, filasDe, muchasFilasDe, real } from '../shell/filas.ts';
import { bolean } from '../shell/listas.ts';
import { cifra, sumar } from '../shell/numeros.ts';
import { leerTabla, pedirDatos, pedirListado, servicioKiv } from '../shell/peticiones.ts';
import { type Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import { pedirConSesion } from '../shell/solicitud.ts';
import { columnasProducto, type Producto } from './producto.reglas.ts';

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

/** Without its code nobody can open or take a product. */
const conCodigo = (filas?: Producto[]) => filas?.filter(({ codigo }) => codigo);

export const buscarProductos = (texto: string, { prod_bloq }: Filtro): Promise<Producto[] | undefined> =>
  pedirDatos(servicioKiv('v17_busq_prod', { vBusq: texto }) + prod_bloq, (respuesta) =>
    conCodigo(filasDe(respuesta, enOrden(columnasProducto))),
  );

/** The products of the company; nothing after the user has been told why there are none. */
export async function listarProductos(filtro: Filtro, consejo: string): Promise<Producto[] | undefined> {
  const lugar = esEtiquetas()
    ? direccion(sesion.leer('ip_kiv'), 'kivmovil/movil_invt')
    : servicioKiv('movil_invt', { vtipo: filtro.modulo });
  const leer = async (respuesta: string) =>
    conCodigo(await muchasFilasDe(respuesta, enOrden(columnasProducto)));
  return pedirListado(lugar, () => listadoAntiguo(filtro), consejo, leer);
}

/** What a server without the list service is asked. */
const listadoAntiguo = async ({ estatus_prod, tip_Prod }: Filtro) =>
  conCodigo(
    await leerTabla(
      columnasProducto,
      sentencia`FROM INVT_Ficha_Principal WHERE TEMP_MODIFY=FALSE AND corp=${sesion.leer('id_emp_kiv')}
        ${estatus_prod} ${tip_Prod} LIMIT 250`,
      { limite: 90_000 },
    ),
  );

/** For whom and when products are priced. Left out, they get the price list's public prices. */
interface Condiciones {
  vCli_ID?: string;
  vCli_Lista?: string;
  /** "dd/mm/yyyy" */
  vFecha?: string;
  vCod_Mon?: string;
  /** Warehouse. */
  vBod?: string;
}

/** Thousands of products take their time; a few that take as long will not come. */
export const limitePrecios = (productos: number): number => Math.min(90_000, 15_000 + 200 * productos);

/**
 * Prices products, and names the currency that is shown beside the price. Those that the server gives no price for have
 * none afterwards; false when that is all of them.
 */
export async function leerPrecios(
  filas: Pick<Producto, 'codigo' | 'precio' | 'moneda'>[],
  condiciones: Condiciones = {},
  moneda = sesion.leer('nombre_moneda1'),
): Promise<boolean> {
  if (!filas.length) return true;
  const cuerpo = new URLSearchParams({
    // A code that has one would count as two, and give the next products the prices of others.
    vProd_ID: filas.map(({ codigo }) => codigo.replaceAll(';', ' ')).join(';'),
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
  const limite = limitePrecios(filas.length);
  const { estado, texto: respuesta } = await pedirConSesion(lugar, { limite, cuerpo }).desenlace;
  const leidos = estado === 200 ? filasDe(respuesta, { precio: real('c2') }, { porLugar: true }) : undefined;
  // Prices belong to the rows by their place alone, so a missing one would shift the others.
  const precios = leidos && leidos.length >= filas.length ? leidos : undefined;
  filas.forEach((fila, n) => {
    // The answer to a changed code is about no product of the company.
    fila.precio = fila.codigo.includes(';') ? Number.NaN : (precios?.[n]?.precio ?? Number.NaN);
    fila.moneda = moneda;
  });
  return precios !== undefined;
}

/** The same for a document that can't go on without prices: when there are none, the user is told. */
export async function ponerPrecios(...pedido: Parameters<typeof leerPrecios>): Promise<boolean> {
  const hay = await leerPrecios(...pedido);
  if (!hay) alerta('No se pudieron consultar los precios. Inténtalo de nuevo en un momento.');
  return hay;
}

/** The available stock in words; nothing for users who may not see it. */
export function textoExistencia({ unidad, disponible }: Pick<Producto, 'unidad' | 'disponible'>): string {
  if (bolean(sesion.leer('ocultar_existencias'))) return '';
  const hay = sumar(disponible);
  return hay === 0 ? 'Sin existencias' : `${cifra(hay)} ${unidad}`;
}
