/*
 * Lists the open instalments of customers or suppliers by due day, or adds them up by currency.
 * The module name picks a side of `lados`, whose columns and tables fill one common query, and the
 * kind of list picks two days from `plazos`. The values are bound by number, company and customer
 * first and then the two days, so their order must stay.
 */
import { dia } from '../datos/azar.ts';
import { filaDeError } from '../motor/http.ts';
import type { Area, Llamada, Sesion } from '../motor/servidor.ts';

/** Open instalments of one side. The service numbers its columns as the old statement did. */
const lados = {
  Cobros: {
    columnas: `c.CODIGO_CLIENTE c1, c.CODIGO_CLIENTE_EMPRESA c2, c.NOMBRE_CLIENTE c3, q.BALANCE c4, q.FECHA_FACTURA c5,
      q.fecha_vence c6, q.CUOTA_NUMERO c7, q.NumeroEnTextoFactura c8, q.CODIGO_MONEDA c9`,
    tablas: `CLNT_Factura_Cuotas q JOIN CLNT_Ficha_Principal c ON c.CODIGO_CLIENTE_EMPRESA = q.CODIGO_CLIENTE_EMPRESA
      WHERE c.EMPRESA = ?1 AND q.BALANCE <> 0 AND (?2 = '' OR q.CODIGO_CLIENTE_EMPRESA = ?2)`,
    vence: 'q.fecha_vence',
    moneda: 'q.CODIGO_MONEDA',
  },
  Pagos: {
    columnas: `q.[COMPANY ID] c1, c.CODIGO_PROVEEDOR_EMPRESA c2, c.VENDOR_NAME c3, q.BALANCE c4, q.INVOICE_DATE c5,
      q.[PAY DATE] c6, q.[DOC REFERENCE] c7, q.[PAYMENT N] c8, q.[CURRENCY TYPE] c9`,
    tablas: `PROV_Factura_Cuotas q JOIN PROV_Ficha_Principal c ON c.CODIGO_PROVEEDOR_EMPRESA = q.[COMPANY ID CORP]
      WHERE c.CORP = ?1 AND q.BALANCE <> 0 AND ?2 = ''`,
    vence: 'q.[PAY DATE]',
    moneda: 'q.[CURRENCY TYPE]',
  },
};

/**
 * Sunday is 0 in `getDay`, so 6 is added before the remainder: Wednesday gives (3 + 6) % 7 = 2
 * days back, Monday 0 and Sunday 6.
 */
const lunes = () => dia(-((new Date().getDay() + 6) % 7));

/** The first and the last due day of each kind of list. */
const plazos: Record<string, (desde: string, hasta: string) => [desde: string, hasta: string]> = {
  // Ends yesterday, as what is due today is not overdue.
  Vencidas: () => ['1/1/1900', dia(-1)],
  '7dias': () => [dia(0), dia(6)],
  '30dias': () => [lunes(), dia(30)],
  // Starts at the day asked for or its default, while `fechaSinVencer` ignores both and starts
  // tomorrow.
  sinvencer: (desde) => [desde, '31/12/2999'],
  fechas: (desde, hasta) => [desde, hasta],
  fechaSinVencer: () => [dia(1), '31/12/2999'],
};

function movil_AnalisisCobros({ valor, base, sesion }: Llamada & { sesion: Sesion }) {
  // 'analisisPagosResumTotal' gives 'Pagos' and a filled `resumen`. A name that does not fit
  // leaves `nombre` empty, which finds no side and ends in the error row.
  const [, nombre = '', resumen] = /^analisis(Cobros|Pagos)(ResumTotal)?$/.exec(valor('vModulo')) ?? [];
  const lado = lados[nombre as keyof typeof lados];
  if (!lado) return filaDeError(`Módulo desconocido: ${valor('vModulo')}`);
  // On the Pagos side a customer code empties the result, because its condition wants `?2` to be
  // empty.
  const deQuien = [sesion.empresa, valor('vCliente')];
  if (resumen) {
    // The condition begins with AND because `tablas` already ends inside a WHERE. Grouping by the
    // first column keeps amounts in different currencies apart.
    const totales = (condicion = '') =>
      base.filas(
        `SELECT ${lado.moneda} CodigoMoneda, round(sum(q.BALANCE), 2) total, count(*) TotalFact
         FROM ${lado.tablas} ${condicion} GROUP BY 1`,
        deQuien,
      );
    return [{ TotalCartera: totales(), TotalVencidas: totales(`AND ${lado.vence} < '${dia(0)}'`) }];
  }
  // What is due today is payable, but nobody has to be reminded of it yet.
  const primero = valor('vFechaDesde') || dia(nombre === 'Pagos' ? 0 : 1);
  const plazo = plazos[valor('vTipo')]?.(primero, valor('vFechaHasta'));
  if (!plazo) return filaDeError(`Tipo desconocido: ${valor('vTipo')}`);
  return base.filas(
    `SELECT ${lado.columnas} FROM ${lado.tablas} AND ${lado.vence} >= ?3 AND ${lado.vence} <= ?4 ORDER BY ${lado.vence}`,
    [...deQuien, ...plazo],
  );
}

export const cartera: Area = { servicios: { movil_AnalisisCobros } };
