import { codificarCampo, codificarEntreBarras, enDireccion, enJson } from '../shell/sending/envio.reglas.ts';
import type { Codigo, Documento, order_item } from './pedidos.tipos.ts';

type Encabezado = Omit<Documento, 'productos'>;

const unir = (codigos: string[]) => codigos.join('|');
const codigo = ({ id }: Codigo) => enDireccion(id);

export const order_header = (uno: Encabezado, dispositivo: string): string =>
  unir([
    codigo(uno.cliente),
    uno.fecha_pedido,
    uno.hora,
    codigo(uno.vendedor),
    codigo(uno.bodega),
    uno.fecha_entrega,
    codigo(uno.moneda),
    codificarEntreBarras(uno.contacto),
    codificarEntreBarras(uno.observaciones),
    uno.descuento,
    dispositivo,
    codigo(uno.transp),
  ]);

export const quotation_header = (una: Encabezado, dispositivo: string): string =>
  unir([
    codigo(una.cliente),
    una.fecha_pedido,
    una.fecha_entrega,
    codigo(una.vendedor),
    codigo(una.moneda),
    codigo(una.bodega),
    codigo(una.transp),
    codificarEntreBarras(una.contacto),
    codificarEntreBarras(una.observaciones),
    dispositivo,
  ]);

const texto = (valor: unknown) => `"${enDireccion(enJson(String(valor)))}"`;
/** A typed reason has the encoding of the notes; its quotes must still be quotes after the server decoded it. */
const motivo = (valor: unknown) => `"${codificarCampo(enJson(String(valor)))}"`;
/** The number in its shortest form; what the server never sent counts as 0. */
const numero = (valor: unknown) => String(Number(valor) || 0);
const objeto = (miembros: Record<string, string>) =>
  `{${Object.entries(miembros).map(([nombre, valor]) => `"${nombre}":${valor}`)}}`;

const sinMotivo = ({ motiv_solic }: order_item) => !motiv_solic || motiv_solic === 'undefined';

/**
 * A line as the server takes it. The server expects the word "undefined" where the line holds nothing, so missing
 * texts are written as they are. A line that was kept on the device goes without its tax mark.
 */
export function order_line(linea: order_item, guardada = false): string {
  const { motiv_solic, gratis } = linea;
  const pedido = (valor: unknown) => texto(valor === null && !guardada ? undefined : valor);
  return objeto({
    id_prod: texto(linea.codigo),
    cant: numero(linea.cantidad),
    precio_unit: numero(linea.precio),
    ...(!guardada && { imp1: numero(linea.imp1) }),
    info_adicional: texto(linea.info_adicional),
    descto_soli: pedido(linea.precio_descto),
    precio_soli: pedido(linea.precio_sol),
    motiv_solic: sinMotivo(linea) && Number(gratis) === 0 ? '""' : motivo(motiv_solic),
    promo: '"0"',
    cod_promo: '""',
    pr_incimp: texto(linea.pr_incimp),
    pr_precio_alt: numero(linea.pr_precio_alt),
    pr_tipo_precio: texto(linea.pr_tipo_precio),
    pr_preciovta_orig: numero(linea.pr_preciovta_orig),
    pr_desc_cliente: numero(linea.pr_desc_cliente),
    pr_dsctomaxlineagp: numero(linea.pr_dsctomaxlineagp),
    pr_dsctolineagp: numero(linea.pr_dsctolineagp),
    pr_preciofinal_con_dscto: numero(linea.pr_preciofinal_con_dscto),
  });
}

/** The free units of a line, as a line of their own. Only a kept line repeats what was requested for it. */
function free_goods_line(linea: order_item, guardada = false): string {
  const pedido = (valor: unknown) => (guardada ? texto(valor) : '""');
  return objeto({
    id_prod: texto(linea.codigo),
    cant: numero(linea.gratis),
    precio_unit: numero(linea.precio),
    info_adicional: pedido(linea.info_adicional),
    descto_soli: pedido(linea.precio_descto),
    precio_soli: pedido(linea.precio_sol),
    motiv_solic: '""',
    promo: texto(linea.promo),
    cod_promo: texto(linea.prom_cod),
    ...(!guardada && { cant_orig: numero(linea.cant_orig) }),
  });
}

const conGratis = ({ gratis }: order_item) => Number(gratis) >= 1;

/** The lines of a document that goes from the form to the server. A quotation has no free goods. */
export const lineasNuevas = (lineas: order_item[], esCotizacion: boolean): string =>
  `[${[
    ...lineas.map((una) => order_line(una)),
    ...(esCotizacion ? [] : lineas.filter(conGratis).map((una) => free_goods_line(una))),
  ]}]`;

/**
 * The lines of a document that was kept on the device. Free units count only where nothing was requested, and never in
 * a quotation: the customer would be quoted for them.
 */
export const lineasGuardadas = (lineas: order_item[], esCotizacion: boolean): string =>
  `[${[
    ...lineas.map((una) => order_line(una, true)),
    ...(esCotizacion
      ? []
      : lineas.filter((una) => conGratis(una) && sinMotivo(una)).map((una) => free_goods_line(una, true))),
  ]}]`;
