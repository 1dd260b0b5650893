import { centavos } from '../datos/azar.ts';
import type { Base } from '../motor/base.ts';

/** For whom something is priced. */
export interface Venta {
  empresa: string;
  cliente: string;
  /** Number of a price list; without one the customer's counts, and the public one for strangers. */
  lista: number;
  moneda: string;
}

export interface Precio {
  codigo: string;
  /** The customer's list price, the discount of the customer's group on it, and what is left. */
  original: number;
  descuento: number;
  final: number;
  gravado: boolean;
  promocion: boolean;
}

const pesosPorDolar = 18.5;

/** Food pays no tax. */
const gravados = ['BEB', 'GAL', 'LIM', 'CUI'];

/** What a customer's discount group takes off, by the group of products; "" is every other one. */
const descuentos: Record<string, Record<string, number>> = {
  'GD01-': { BEB: 5, LIM: 5 },
  'GD02-': { '': 3 },
};

interface Fila {
  codigo: string;
  grupo: string;
  promocion: string;
  precio: number;
}

/** The prices of products in the order of their codes; a code that the company doesn't sell costs nothing. */
export function preciosDe(
  base: Base,
  { empresa, cliente, lista, moneda }: Venta,
  codigos: string[],
): Precio[] {
  const [ficha] = base.filas<{ PRICELIST: number; GRUPO_DCTO_ID_CORP: string }>(
    'SELECT PRICELIST, GRUPO_DCTO_ID_CORP FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE = ? AND EMPRESA = ?',
    [cliente, empresa],
  );
  const grupoCliente = descuentos[ficha?.GRUPO_DCTO_ID_CORP.slice(0, -empresa.length) ?? ''] ?? {};
  const filas = base.filas<Fila>(
    `SELECT pedido.value codigo, coalesce(GROUP_CODE, '') grupo, coalesce(PROMOTION, 'false') promocion,
       coalesce(PRECIO, 0) precio
     FROM json_each(?) pedido
     LEFT JOIN SRV_Precios ON SRV_Precios.PRODUCT_ID = pedido.value AND SRV_Precios.CORP = ? AND LISTA = ?
     LEFT JOIN INVT_Ficha_Principal ficha ON ficha.PRODUCT_ID = pedido.value AND ficha.corp = SRV_Precios.CORP
     ORDER BY pedido.key`,
    [JSON.stringify(codigos), empresa, lista || ficha?.PRICELIST || 1],
  );
  return filas.map(({ codigo, grupo, promocion, precio }) => {
    const original = centavos(moneda === 'US' ? precio / pesosPorDolar : precio);
    const descuento = grupoCliente[grupo] ?? grupoCliente[''] ?? 0;
    return {
      codigo,
      original,
      descuento,
      final: centavos(original * (1 - descuento / 100)),
      gravado: gravados.includes(grupo),
      promocion: promocion === 'true',
    };
  });
}

const iva = 0.16;
/** A product on promotion gives one unit free for so many bought. */
const paraUnaGratis = 5;

export interface Renglon {
  codigo: string;
  cantidad: number;
}

interface RenglonValorado extends Precio {
  cantidad: number;
  gratis: number;
  promo: string;
}

/** Prices a whole document: every line, and the totals under the document's own discount. */
export function valorar(base: Base, venta: Venta, renglones: Renglon[], descuento: number) {
  const precios = preciosDe(
    base,
    venta,
    renglones.map(({ codigo }) => codigo),
  );
  const lineas = precios.map((precio, n): RenglonValorado => {
    const cantidad = renglones[n]?.cantidad ?? 0;
    return {
      ...precio,
      cantidad,
      gratis: precio.promocion ? Math.floor(cantidad / paraUnaGratis) : 0,
      promo: precio.promocion ? `${paraUnaGratis}X1-${precio.codigo}` : '',
    };
  });
  const suma = (unas: RenglonValorado[]) => unas.reduce((total, una) => total + una.final * una.cantidad, 0);
  const resto = 1 - descuento / 100;
  const subtotal = centavos(suma(lineas));
  const neto = centavos(subtotal * resto);
  const impuesto = centavos(suma(lineas.filter(({ gravado }) => gravado)) * resto * iva);
  return {
    lineas,
    totales: {
      sub_tot_1: subtotal,
      val_descuen: centavos(subtotal - neto),
      sub_tot_2: neto,
      tot_impuesto: impuesto,
      tot_fin: centavos(neto + impuesto),
    },
  };
}
