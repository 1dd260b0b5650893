import { expect, test } from 'vitest';
import { conMoneda, sumarPorMoneda } from './dinero.reglas.ts';
import { cobrado, conCantidad, conPagos, diferencia, type Factura, porElTotal } from './facturas.reglas.ts';

const facturas = (...partes: [saldo: number, cantidad: number | string][]) =>
  partes.map(([deuda, cantidad]) => conCantidad({ deuda } as Factura, cantidad));

test.each<[string, [number, number | string][], number]>([
  [
    '100.30',
    [
      [80, '50.10'],
      [60, '50.20'],
      [9, 0],
    ],
    0,
  ],
  [
    '300.00',
    [
      [250, 250],
      [80, 80],
    ],
    -30,
  ],
  ['10.01', [[10.006, 10.006]], 0],
  ['100.00', [[Number.NaN, Number.NaN]], Number.NaN],
])('%s applied to %j leaves %d', (valor, partes, resta) => {
  expect(diferencia(valor, facturas(...partes))).toBe(resta);
});

test.each<[string, antes: number[], ahora: number[], boolean | undefined]>([
  ['each invoice owes less by what was paid', [100.1, 50, 80], [70, 50, 60.1], true],
  ['an invoice is paid to its end', [30.1, 0, 19.9], [], true],
  ['nothing changed', [100, 0, 80], [100, 0, 80], false],
  ['only one of both was paid', [100.1, 0, 80], [70, 0, 80], false],
  ['other money was booked too', [100.1, 0, 80], [40, 0, 60.1], undefined],
  ['the server does not say what is owed', [Number.NaN, 0, 80], [70, 0, 60.1], undefined],
])('whether money was booked where %s', (_, antes, ahora, esperado) => {
  // Two instalments of one invoice, and another invoice.
  const deudas = (saldos: number[]) =>
    saldos.map((deuda, n) => ({ referencia: ['A-1', 'A-1', 'A-2'][n] ?? '', deuda }));
  const pagadas = [
    { referencia: 'A-1', cantidad: '30.10' },
    { referencia: 'A-2', cantidad: 19.9 },
  ];
  expect(cobrado(pagadas, deudas(antes), deudas(ahora))).toBe(esperado);
});

test('the whole amount goes to an invoice, as far as it is owed', () => {
  const [factura] = facturas([250, 0]) as [Factura];
  expect([porElTotal(factura, '100.00'), porElTotal(factura, '1000.00')]).toEqual(['100.00', 250]);
  // It's shown as 500.50, and nobody pays more than he owes.
  const [exacta] = facturas([500.4987, 0]) as [Factura];
  expect(porElTotal(exacta, '500.50')).toBe(500.4987);
  expect(porElTotal(exacta, '500.4987'), 'once more').toBe(500.4987);
  expect(conCantidad({ ...factura, deuda: 2250 }, '100.00').saldo).toBe('2,150.00');
});

test('money is summed by currency and form of payment, within the days, the most first', () => {
  const cobro = (nomb_pago: string, valor: string, dia: number, moneda = 'pesos') => ({
    nomb_pago,
    valor,
    fecha_cobro: `0${dia}/03/2026`,
    moneda,
  });
  const cobros = [
    cobro('CK', '60.00', 2),
    cobro('EF', '2500.50', 3),
    cobro('EF', '0.25', 1),
    cobro('EF', '10.50', 3, 'dólares'),
    cobro('EF', '9.00', 4),
    cobro('XX', '9.00', 2),
  ];
  const en = (desde: string, hasta: string) => sumarPorMoneda(cobros, ({ moneda }) => moneda, desde, hasta);
  const dias = en('01/03/2026', '03/03/2026');
  expect(dias.map(({ total, moneda }) => conMoneda(total, moneda, dias))).toEqual([
    '$ 2,560.75 pesos',
    '$ 10.50 dólares',
  ]);
  expect(dias[0]?.sumas.slice(0, 3).map(({ forma, valor }) => [forma, valor])).toEqual([
    ['EF', 2500.75],
    ['CK', 60],
    ['TC', 0],
  ]);
  const [ninguno, otro] = en('03/03/2026', '01/03/2026');
  expect(ninguno?.sumas.map(({ forma }) => forma)).toEqual(['EF', 'TC', 'TD', 'TR', 'CK', 'OT']);
  expect(otro).toBeUndefined();
  expect(sumarPorMoneda([], () => '', '01/03/2026', '03/03/2026')).toEqual([]);
});

test('what was to be paid stays with its instalment, once, and never above what is owed now', () => {
  const una = (vence: string, deuda: number, cantidad: number | string = 0) =>
    conCantidad({ referencia: 'F1', vence, deuda } as Factura, cantidad);
  const antes = [una('01/03/2026', 80, '30.00'), una('01/03/2026', 80), una('01/04/2026', 80, 80)];
  const ahora = [una('01/03/2026', 80), una('01/03/2026', 80), una('01/04/2026', 50.25)];
  expect(conPagos(ahora, antes).map(({ cantidad }) => cantidad)).toEqual(['30.00', 0, 50.25]);
});
