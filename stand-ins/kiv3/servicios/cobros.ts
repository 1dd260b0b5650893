/*
 * Takes in the money collected from customers, checks it against the tables and posts it.
 * movil_cob reads a request with leer, then either posts it at once through registrar or leaves it
 * as JSON in SRV_Cobros_Cola with the time when it falls due. The queue moves when
 * movil_cob_consul is called: that first posts what is due and then looks up the ID it was asked
 * about. An empty RESULTADO marks a row as waiting, so whatever text registrar returns takes the
 * row out of the queue.
 */
import { centavos } from '../datos/azar.ts';
import { formasCobro } from '../datos/cobros.ts';
import type { Base } from '../motor/base.ts';
import { leerCampos } from '../motor/consulta.ts';
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

type Llamado = Llamada & { sesion: Sesion };

/**
 * The place in this list is the place in vData, so the order can't change alone. The names also
 * serve as columns of SRV_Cobros, since registrar spreads the head into its row.
 */
const campos = [
  'CLIENTE',
  'FECHA',
  'MONEDA',
  'FORMA',
  'SUBTIPO',
  'NOMBRE',
  'CEDULA',
  'TELEFONO',
  'DISPOSITIVO',
  'NOTAS',
  'VALOR',
  'SUCURSAL',
  'COBRADOR',
] as const;

interface Aplicacion {
  ref: string;
  cant: number;
}

type Cobro = Record<(typeof campos)[number], string> & {
  /**
   * Comes from the session, not from the request.
   */
  EMPRESA: string;
  facturas: Aplicacion[];
  detalle: Record<string, string>;
};

/** What each form of payment must say of itself. */
const exigidos: Record<string, string[]> = {
  CK: ['num_ck', 'fecha', 'banco'],
  EF: ['fecha'],
  TC: ['num_taj', 'fecha', 'tipo', 'expi'],
  TD: ['num_taj', 'fecha', 'tipo'],
  OT: ['doc'],
  TR: ['doc'],
};

/** The collection in a request, or why it can't be read. */
function leer({ peticion: { consulta }, sesion }: Llamado): Cobro | string {
  const datos = leerCampos(consulta, 'vData');
  // The head ends with a blank, or with the collector and a bar.
  const conCobrador = datos.length === campos.length + 1 && datos.at(-1) === '';
  // With 13 names in campos, a head passes with 14 pieces of which the last is empty, or with 13
  // of which the last is one blank. That blank is trimmed to '' below, which rechazo takes as no
  // collector.
  if (!conCobrador && !(datos.length === campos.length && datos.at(-1) === ' '))
    return `no se esperaban ${datos.length} datos`;
  try {
    // A bar inside the JSON splits it like any separator, so the pieces are joined with bars again
    // before parsing.
    const [facturas, detalle] = ['vData2', 'vData3'].map((nombre) =>
      JSON.parse(leerCampos(consulta, nombre).join('|')),
    );
    const encabezado = Object.fromEntries(campos.map((campo, n) => [campo, datos[n]?.trim() ?? '']));
    return { ...encabezado, EMPRESA: sesion.empresa, facturas, detalle } as Cobro;
  } catch {
    return 'los datos no se pueden leer';
  }
}

/**
 * Customer C0002 of company 01 becomes C0002-01, the form that CODIGO_CLIENTE_EMPRESA has.
 */
const llave = ({ CLIENTE, EMPRESA }: Cobro) => `${CLIENTE}-${EMPRESA}`;

/** Why the server doesn't take a collection; nothing when it does. */
function rechazo(base: Base, uno: Cobro): string | undefined {
  const hay = (sql: string, ...valores: (string | number)[]) => base.filas(sql, valores).length > 0;
  const { EMPRESA, MONEDA, FORMA, SUBTIPO, COBRADOR, facturas, detalle } = uno;
  if (
    !hay(
      `SELECT 1 FROM CLNT_Ficha_Principal WHERE CODIGO_CLIENTE_EMPRESA = ? AND INACTIVO = 'false'`,
      llave(uno),
    )
  )
    return `el cliente ${uno.CLIENTE} no existe o está inactivo`;
  if (!/^\d\d\/\d\d\/\d{4}$/.test(uno.FECHA)) return 'la fecha no es válida';
  if (
    !hay(
      'SELECT 1 FROM SIST_Parametros_1 WHERE CORP = ? AND ? IN ([CURRENCY CODE 1], [CURRENCY CODE 2])',
      EMPRESA,
      MONEDA,
    )
  )
    return `la moneda ${MONEDA} no existe`;
  // An unknown FORMA gives undefined here and is refused as well.
  if (!formasCobro[FORMA]?.some(([codigo]) => codigo === SUBTIPO))
    return `la forma de cobro ${FORMA} no tiene el subtipo ${SUBTIPO}`;
  const falta = exigidos[FORMA]?.find((nombre) => !detalle[nombre]);
  if (falta) return `falta el dato ${falta}`;
  if (
    COBRADOR &&
    !hay(
      `SELECT 1 FROM SIST_LISTA_1 WHERE GROUP_CATEGORY = 'SELLm' AND BOL2 = 'true' AND CODE = ? AND CORP = ?`,
      COBRADOR,
      EMPRESA,
    )
  )
    return `el cobrador ${COBRADOR} no existe`;
  const valor = Number(uno.VALOR);
  // The comparison below is exact, while sums of fractions drift (0.1 + 0.2 isn't quite 0.3), so
  // the sum goes through centavos first.
  const aplicado = centavos(facturas.reduce((suma, { cant }) => suma + cant, 0));
  // The negated test also refuses NaN, which `valor <= 0` would let pass.
  if (!(valor > 0) || valor !== aplicado) return `se aplicaron ${aplicado} de ${uno.VALOR}`;
  const excedida = facturas.find(
    ({ ref, cant }) =>
      !(cant > 0) ||
      !hay(
        `SELECT 1 FROM CLNT_Factura_Cuotas WHERE NumeroEnTextoFactura = ? AND CODIGO_CLIENTE_EMPRESA = ?
         AND BALANCE >= ?`,
        ref,
        llave(uno),
        cant,
      ),
  );
  return excedida && `la factura ${excedida.ref} no tiene ese saldo`;
}

/** Numbers a collection and takes it off what the customer owes. The result is what the server says of it. */
function registrar(base: Base, uno: Cobro): string {
  const motivo = rechazo(base, uno);
  if (motivo) return `Error: ${motivo}`;
  const { facturas, detalle, ...columnas } = uno;
  // An empty table gives max(5000, 0) + 1, so the first number is 5001.
  const [{ numero = 0 } = {}] = base.filas<{ numero: number }>(
    'SELECT max(5000, coalesce(max(NUMERO), 0)) + 1 numero FROM SRV_Cobros',
  );
  // The collection, the balances of its invoices and the customer's balance belong together in one
  // transaction.
  base.transaccion(() => {
    base.insertar('SRV_Cobros', [
      {
        ...columnas,
        NUMERO: numero,
        DETALLE: JSON.stringify(detalle),
        FACTURAS: JSON.stringify(facturas),
      },
    ]);
    for (const { ref, cant } of facturas)
      base.ejecutar(
        `UPDATE CLNT_Factura_Cuotas SET BALANCE = round(BALANCE - ?, 2)
         WHERE NumeroEnTextoFactura = ? AND CODIGO_CLIENTE_EMPRESA = ?`,
        [cant, ref, llave(uno)],
      );
    // rechazo has matched VALOR with the sum of the invoices, so both kinds of balance fall by the
    // same amount.
    base.ejecutar(
      'UPDATE CLNT_Ficha_Principal SET balance = round(balance - ?, 2) WHERE CODIGO_CLIENTE_EMPRESA = ?',
      [Number(uno.VALOR), llave(uno)],
    );
  });
  return `OK: cobro registrado. Numero de Cobro : ${`Sucursal ${uno.SUCURSAL}, recibo`.padEnd(28)}${numero}`;
}

/** Does what is due in the queue. */
function atenderCola(base: Base): void {
  const pendientes = base.filas<{ ID: number; COBRO: string }>(
    `SELECT ID, COBRO FROM SRV_Cobros_Cola WHERE RESULTADO = '' AND TURNO <= ? ORDER BY ID`,
    [Date.now()],
  );
  // A refusal is a result too, so it isn't tried again. Going one by one lets each check see the
  // balances that the earlier collections left.
  for (const { ID, COBRO } of pendientes)
    base.ejecutar('UPDATE SRV_Cobros_Cola SET RESULTADO = ? WHERE ID = ?', [
      registrar(base, JSON.parse(COBRO)),
      ID,
    ]);
}

const filas = (...textos: [string, string]) => textos.map((c2) => ({ c1: '', c2 }));

/** Puts a collection into the queue, under a number of the queue's own. */
function movil_cob(llamado: Llamado) {
  const { base } = llamado;
  const uno = leer(llamado);
  if (typeof uno === 'string') return filas(`Error: ${uno}`, '');
  // Without a row of settings, collections are queued with no delay.
  const [{ ANTIGUO, DEMORA } = { ANTIGUO: 'false', DEMORA: 0 }] = base.filas<{
    ANTIGUO: string;
    DEMORA: number;
  }>('SELECT * FROM SRV_Cobros_Ajustes');
  // The first row says OK even if registrar refuses; the outcome is in the second.
  if (ANTIGUO === 'true') return filas('OK', registrar(base, uno));
  const [{ id = 0 } = {}] = base.filas<{ id: number }>(
    'SELECT max(70000, coalesce(max(ID), 0)) + 1 id FROM SRV_Cobros_Cola',
  );
  base.insertar('SRV_Cobros_Cola', [{ ID: id, COBRO: JSON.stringify(uno), TURNO: Date.now() + DEMORA }]);
  return filas('OK: creado registro en SIST_API', String(id));
}

function movil_cob_consul({ base, valor }: Llamado) {
  // Has to come before the lookup, or a collection that is already due would be reported as not
  // processed.
  atenderCola(base);
  const [uno] = base.filas<{ RESULTADO: string }>('SELECT RESULTADO FROM SRV_Cobros_Cola WHERE ID = ?', [
    Number(valor('vLong1')),
  ]);
  if (!uno) return { Resul1: `Error: no existe el registro ${valor('vLong1')}` };
  return { Resul1: uno.RESULTADO || 'Error: API todavia no se ha procesado. ' };
}

export const cobros: Area = { servicios: { movil_cob, movil_cob_consul } };
