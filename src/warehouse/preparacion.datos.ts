import { bandera, enOrden, entero, type Fila, fecha, filasDe, real, texto } from '../shell/filas.ts';
import { leerServicio, leerTabla, pedirListado, servicioKiv } from '../shell/peticiones.ts';
import { entero as enteroSql, Sentencia, sentencia } from '../shell/sentencia.ts';
import { sesion } from '../shell/sesion.ts';
import type { Linea } from './preparacion.reglas.ts';

const columnas = {
  numero: entero('CONTRATO_ID'),
  codigoCliente: texto('CLIENT_ID'),
  fecha: fecha('FECHA_DESDE'),
  entrega: fecha('FECHA_ENTREGA'),
  /** Its picking sheet has been printed, under that number. */
  impreso: bandera('Preparacion_Impreso'),
  transporte: texto('Codigo_Transporte'),
  preparacion: entero('preparacion_numero'),
  /** Four flags: warning (1 or 2), transport, shipping date, changed. */
  estado: texto('Status'),
  mensaje1: texto('Mensaje_1'),
  mensaje2: texto('Mensaje_2'),
  mensaje3: texto('Mensaje_3'),
  mensaje4: texto('Mensaje_4'),
  mensaje5: texto('Mensaje_5'),
  mensaje6: texto('Mensaje_6'),
  cliente: texto('NOMBRE_CLIENTE'),
  /** Ready for shipping. */
  listo: bandera('embarque_listo'),
};

/** An order that waits to be picked. */
export type Pedido = Fila<typeof columnas>;

const sucursal = () => sesion.leer('id_suc_kiv');

const desdeVersion = (version: number): boolean => Number(sesion.leer('KIV_comp')) >= version;

/** The branch's open orders, or only those whose picking sheet is printed. */
export function leerPedidos(soloImpresos: boolean): Promise<Pedido[] | undefined> {
  const antiguo = () => pedidosAntiguos(soloImpresos);
  if (!desdeVersion(21)) return antiguo();
  const valores = { vTipo: '', vOrigin: sucursal(), vPrepImp: soloImpresos ? 'True' : '' };
  return pedirListado(servicioKiv('movil_list_prepaPedidos', valores), antiguo, '', (respuesta) =>
    filasDe(respuesta, enOrden(columnas)),
  );
}

const pedidosAntiguos = (soloImpresos: boolean) =>
  leerTabla(
    columnas,
    sentencia`FROM CLNT_Pedidos_Principal JOIN CLNT_Ficha_Principal ON CLIENT_ID_CORP = CODIGO_CLIENTE_EMPRESA
      WHERE CORP = ${sesion.leer('id_emp_kiv')} AND ORIGIN = ${sucursal()} AND Pedido_Cerrado_Despachos = FALSE
      AND Tipo_Doc_OC_PE_CT = 'PE' AND PEDIDO_CERRADO = FALSE AND CONFIRMED = TRUE AND PedidoInterno = ''
      AND VOID = FALSE ${new Sentencia(soloImpresos ? 'AND Preparacion_Impreso = TRUE' : '')} ORDER BY CONTRATO_ID`,
  );

export const buscarPedidos = (buscado: string, soloImpresos: boolean): Promise<Pedido[] | undefined> =>
  leerServicio(
    'movil_list_prepaPedidos',
    { vBusq: buscado, vTipo: 'busqueda', vOrigin: sucursal(), vPrepImp: soloImpresos ? 'True' : '' },
    enOrden(columnas),
  );

const linea = {
  codigo: texto('PRODUCT_ID'),
  nombre: texto('PRODUCT_NAME'),
  unidad: texto('UM'),
  cantidad: real('QUANTITY'),
};

const lineaCompleta = {
  ...enOrden(linea),
  /** What a reader finds on it. */
  barras: texto('c5'),
  ubicacion: texto('c6'),
  /** What the warehouse says of its place. */
  nota: texto('c12'),
};

const numerar = (lineas: Omit<Linea, 'lugar'>[]): Linea[] => lineas.map((una, lugar) => ({ ...una, lugar }));

/** What an order has. Older servers tell neither where a product lies nor which code is on it. */
export async function leerLineas(numero: number): Promise<Linea[] | undefined> {
  const antiguo = () => lineasAntiguas(numero);
  if (!desdeVersion(20)) return antiguo();
  const valores = { vNUm: numero, vOrigin: sucursal() };
  return pedirListado(servicioKiv('movil_prepaPedidosINVT', valores), antiguo, '', (respuesta) => {
    const lineas = filasDe(respuesta, lineaCompleta);
    return lineas && numerar(lineas);
  });
}

async function lineasAntiguas(numero: number): Promise<Linea[] | undefined> {
  const pedido = enteroSql(numero);
  const lineas =
    pedido &&
    (await leerTabla(
      linea,
      sentencia`FROM CLNT_Pedidos_Detalle WHERE CONTRATO_NUM = ${pedido} ORDER BY PRODUCT_NAME`,
    ));
  return lineas && numerar(lineas.map((una) => ({ ...una, barras: una.codigo, ubicacion: '', nota: '' })));
}

/** The products that a code may stand for. */
export const buscarProducto = (codigo: string) =>
  leerServicio('v17_busq_prod', { vBusq: codigo }, { nombre: texto('c2'), alterno: texto('c13') });
