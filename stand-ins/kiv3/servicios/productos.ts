import type { Area, Llamada } from '../motor/servidor.ts';
import { preciosDe } from './precios.ts';

/** The columns of a product in a list, in the order of the server's own. */
const columnas = `PRODUCT_ID c1, PRODUCT_NAME c2, UM c3, NON_STOCK c4, PRODUCT_TYPE c5, GROUP_CODE c6,
  SUB_GROUP_CODE c7, AVAILABLE c8, PRODUCT_ID_CORP c9, SELL c10, ESTATUS_PRODUCTO c11, PROMOTION c12,
  CODE_PROV_O_ALT c13, DESCRIPTION c14`;

const vendibles = `ESTATUS_PRODUCTO = 'false' AND INACTIVE = 'false'`;

/** Of a very long list the server sends only its beginning. */
const maximo = 5000;

function productos({ base }: Llamada, empresa: string, condicion: string, valores: string[] = []) {
  return base.filas(
    `SELECT ${columnas} FROM INVT_Ficha_Principal
     WHERE TEMP_MODIFY = 'false' AND corp = ? AND ${condicion} ORDER BY PRODUCT_ID LIMIT ${maximo}`,
    [empresa, ...valores],
  );
}

/** The kiosk lists the products of a group or a subgroup, and wants more of each. */
const paraKiosko = ({ valor, base, sesion }: Llamada & { sesion: { empresa: string } }) =>
  base.filas(
    `SELECT ${columnas}, 'M' || substr(GROUP_CODE, 1, 1) c15,
       (SELECT grupo.DESCRIPTION FROM INVT_Grupo_SubGrupo_Lista grupo
        WHERE [GROUP CODE] = GROUP_CODE AND [SUB GROUP] = 'false') c16,
       PRESENTACION c17, '' c18, CATEGORY = 'A' c19, PROMOTION c20
     FROM INVT_Ficha_Principal
     WHERE TEMP_MODIFY = 'false' AND corp = ? AND ${vendibles}
       AND (? = '' OR GROUP_CODE = ?) AND (? = '' OR SUB_GROUP_CODE = ?)
       AND (PRODUCT_ID LIKE ? OR CODE_PROV_O_ALT = ? OR PRODUCT_NAME LIKE ?) ORDER BY PRODUCT_ID`,
    [
      sesion.empresa,
      ...['gru', 'gru', 'subgru', 'subgru'].map(valor),
      `${valor('vBusq')}%`,
      valor('vBusq'),
      `%${valor('vBusq')}%`,
    ],
  );

/** Finds products by a code of theirs, or by words of their name in any order. */
const v17_busq_prod = (llamada: Llamada & { sesion: { empresa: string } }) => {
  if (llamada.valor('orig') === 'kios') return paraKiosko(llamada);
  const texto = llamada.valor('vBusq').trim();
  const palabras = texto.split(/\s+/);
  const enNombre = palabras.map(() => 'PRODUCT_NAME LIKE ?').join(' AND ');
  const soloVenta = llamada.valor('vNoBloq').trim() === '1' ? vendibles : 'TRUE';
  return productos(
    llamada,
    llamada.sesion.empresa,
    `${soloVenta} AND (PRODUCT_ID LIKE ? OR CODE_PROV_O_ALT = ? OR (${enNombre}))`,
    [`${texto}%`, texto, ...palabras.map((palabra) => `%${palabra}%`)],
  );
};

/** The price of each code, in the order of the codes; one that the list doesn't have costs nothing. */
function Produc_precio_Ped2({ valor, base }: Llamada) {
  const venta = {
    empresa: valor('vCorp'),
    cliente: valor('vCli_ID'),
    lista: Number(valor('vCli_Lista')) || 0,
    moneda: valor('vCod_Mon'),
  };
  return preciosDe(base, venta, valor('vProd_ID').split(';')).map(({ codigo, final }) => ({
    c1: codigo,
    c2: final,
  }));
}

export const productosYPrecios: Area = {
  abiertos: {
    // The labels edition asks without a session and gets the first company's.
    movil_invt: (llamada) => productos(llamada, '01', 'TRUE'),
    Produc_precio_Ped2,
  },
  servicios: {
    v17_busq_prod,
    movil_invt: (llamada) =>
      productos(llamada, llamada.sesion.empresa, llamada.valor('vtipo') === 'pedidos' ? vendibles : 'TRUE'),
  },
};
