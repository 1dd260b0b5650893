/*
 * Answers three questions about orders already sent: which ones fit a search, what the lines of
 * one are worth, and which documents came after it. The services take their criteria through valor
 * and their rows through base, and write nothing. The tax flags of the lines come from preciosDe,
 * which gets the same codes in the same order, so the two lists are matched by position.
 */
import { centavos } from '../datos/azar.ts';
import type { Base } from '../motor/base.ts';
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';
import { preciosDe } from './precios.ts';

type Llamado = Llamada & { sesion: Sesion };

/** What became of an order, by how much of it is set aside. */
const estados = {
  Ro: 'Cerrado',
  Az: 'Pendiente de asignar',
  Am: 'Asignado en parte',
  Ve: 'Listo para surtir',
};

/** The branch's orders that fit; a criterion that is left out is no limit. */
function WS_PedidoConf({ valor, base }: Llamado) {
  // All of them but the branch end with a blank.
  const [desde, hasta, cliente, numero, empresa] = ['fecha1', 'fecha2', 'id_clnt', 'num_ped', 'emp'].map(
    (nombre) => valor(nombre).slice(0, -1).replace('undefined', ''),
  ) as [string, string, string, string, string];
  // A closed order is Ro whatever its quantities; otherwise the sums over its lines decide. With
  // 15 asked for, 0 set aside gives Az, 10 gives Am and 15 gives Ve. The inner join with the lines
  // leaves out an order that has none. Unlike the dates, customer and number, the company and the
  // branch have no escape for an empty value.
  const filas = base.filas<{ c6: keyof typeof estados }>(
    `SELECT client_id c1, NOMBRE_CLIENTE c2, contrato_id c3, fecha_pedido c4, '' c5,
       CASE WHEN PEDIDO_CERRADO = 'true' THEN 'Ro' WHEN total(ASIGNADO) = 0 THEN 'Az'
         WHEN total(ASIGNADO) < total(CANTIDAD) THEN 'Am' ELSE 'Ve' END c6
     FROM CLNT_Pedidos_Principal JOIN CLNT_Ficha_Principal ON CODIGO_CLIENTE_EMPRESA = CLIENT_ID_CORP
       JOIN SRV_Pedidos_Lineas ON CONTRATO_NUM = contrato_id
     WHERE Tipo_Doc_OC_PE_CT = 'PE' AND CONFIRMED = 'true' AND VOID = 'false' AND PedidoInterno = ''
       AND CORP = ? AND ORIGIN = ? AND (? = '' OR fecha_pedido >= ?) AND (? = '' OR fecha_pedido <= ?)
       AND ? IN ('', client_id) AND ? IN ('', CAST(contrato_id AS TEXT))
     GROUP BY contrato_id ORDER BY fecha_pedido DESC`,
    [empresa, valor('suc'), desde, desde, hasta, hasta, cliente, numero],
  );
  return filas.map((fila) => ({ ...fila, c7: estados[fila.c6] }));
}

interface Linea {
  codigo: string;
  nombre: string;
  unidad: string;
  cantidad: number;
  precio: number;
  promocion: string;
  descuento: number;
}

const iva = 0.16;
/** Soft drinks pay a duty that their price holds already. */
const especial = 0.08;

/** The lines with their value after the document's discount; what a promotion gives is worth nothing. */
function WS_Consu_Ped({ valor, base }: Llamado) {
  const numero = Number(valor('vPedido'));
  const lineas = base.filas<Linea>(
    `SELECT PRODUCT_ID codigo, PRODUCT_NAME nombre, UM unidad, CANTIDAD cantidad, PRECIO precio,
       PROMOCION promocion, iif(PROMOCION = '', DESCUENTO, 100) descuento
     FROM SRV_Pedidos_Lineas linea JOIN SRV_Pedidos USING (CONTRATO_NUM)
       JOIN CLNT_Pedidos_Principal pedido ON contrato_id = CONTRATO_NUM
       JOIN INVT_Ficha_Principal producto USING (PRODUCT_ID)
     WHERE CONTRATO_NUM = ? AND producto.corp = pedido.CORP ORDER BY linea.rowid`,
    [numero],
  );
  const gravados = conImpuesto(base, numero, lineas);
  return lineas.map((una, n) => {
    // The discount is what total leaves of bruto, so both parts come from one figure. For 10 units
    // at 20 with 10 percent off, bruto is 200, total 180 and pr_des 20; the taxes are then figured
    // on 180, giving 14.40 for a BEB code and 28.80 where the line is taxed.
    const bruto = una.cantidad * una.precio;
    const total = centavos(bruto * (1 - una.descuento / 100));
    return {
      pr_cod: una.codigo,
      pr_nom: una.nombre,
      pr_cant: una.cantidad,
      pr_pre_un: una.precio,
      pr_pre_tot: total,
      pr_des: centavos(bruto - total),
      pr_um: una.unidad,
      imp1: una.codigo.startsWith('BEB') ? centavos(total * especial) : 0,
      imp2: gravados[n] ? centavos(total * iva) : 0,
    };
  });
}

/**
 * Only the gravado flags of preciosDe are used here, so the empty currency doesn't matter. List 0
 * makes it take the customer's own list, or list 1 without one; a product with no price there
 * comes back without a group and counts as untaxed.
 */
function conImpuesto(base: Base, numero: number, lineas: Linea[]): boolean[] {
  const [pedido] = base.filas<{ empresa: string; cliente: string }>(
    'SELECT CORP empresa, client_id cliente FROM CLNT_Pedidos_Principal WHERE contrato_id = ?',
    [numero],
  );
  const codigos = lineas.map(({ codigo }) => codigo);
  return pedido
    ? preciosDe(base, { ...pedido, lista: 0, moneda: '' }, codigos).map(({ gravado }) => gravado)
    : [];
}

/** The documents that followed an order. */
function WS_Ped_Trasa({ valor, base }: Llamado) {
  const numero = Number(valor('vPedido'));
  const [pedido] = base.filas('SELECT 1 FROM CLNT_Pedidos_Principal WHERE contrato_id = ?', [numero]);
  // An unknown order gets a row with ERR, which tells it from a known order that nothing has
  // followed yet: that one gets an empty list.
  if (!pedido) return [{ ERR: 'Numero de Pedido no se encuentra en BD' }];
  return base.filas(
    `SELECT TIPO tr_tipo, NUMERO tr_num, FECHA tr_fec, HORA tr_hor, USUARIO tr_user
     FROM SRV_Pedidos_Rastro WHERE CONTRATO_NUM = ? ORDER BY rowid`,
    [numero],
  );
}

export const pedidosEnviados: Area = { servicios: { WS_PedidoConf, WS_Consu_Ped, WS_Ped_Trasa } };
