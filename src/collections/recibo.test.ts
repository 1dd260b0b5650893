import { expect, test } from 'vitest';
import { type Recibo, receipt_print, summary_print } from './recibo.reglas.ts';

const recibo: Recibo = {
  numero: '815',
  fecha: '05/03/2026',
  hora: '9:5',
  forma: 'Cheque',
  moneda: '',
  usuario: 'Joaquín',
  cliente: 'El Roble',
  total: '1500.00',
  facturas: [
    { referencia: 'A-1', deuda: 1200, cantidad: 1200, saldo: '0.00' },
    { referencia: 'A-2', deuda: 2000.5, cantidad: '300.00', saldo: '1,700.50' },
  ],
  notas: 'Pagó hoy',
};

/** The paper, line by line. */
const papel = (piezas: { texto: string }[]) =>
  piezas
    .map(({ texto }) => texto)
    .join('')
    .split('\n');

test('a receipt on Android has its total before the invoices', () => {
  const piezas = receipt_print(recibo, false);
  expect(piezas).toHaveLength(4);
  expect(papel(piezas)).toEqual([
    '',
    'RECIBO No.           815',
    'FECHA                05/03/2026',
    'HORA                 9:5',
    'FORMA PAGO           Cheque',
    'USUARIO:   Joaquín',
    'CLIENTE           El Roble',
    '--------------------------------',
    'VALOR TOTAL:    1,500.00',
    '--------------------------------',
    'NUM FACT.            A-1',
    'VALOR ORG. FACT      1,200.00',
    'VALOR PAGO.          1,200.00',
    'SALDO DEUDA.         0.00',
    '',
    'NUM FACT.            A-2',
    'VALOR ORG. FACT      2,000.50',
    'VALOR PAGO.          300.00',
    'SALDO DEUDA.         1,700.50',
    '',
    '',
    '',
    ' Firma:   _________________    ',
    '',
    'OBS: Pagó hoy',
    ...['', '', '', ''],
  ]);
});

test('a receipt on iOS has it after them', () => {
  const piezas = receipt_print({ ...recibo, numero: '', facturas: recibo.facturas.slice(1) }, true);
  expect(piezas).toHaveLength(5);
  expect(papel(piezas)).toEqual([
    '',
    'RECIBO No.           ',
    'FECHA                05/03/2026',
    'HORA                 9:5',
    'FORMA PAGO           Cheque',
    'USUARIO:   Joaquín   ',
    'CLIENTE: El Roble',
    '',
    'NUM FACT.            A-2',
    'VALOR ORG FACT.      2,000.50',
    'VALOR PAGO.          300.00',
    'SALDO DEUDA.         1,700.50',
    '',
    '-----------------------------',
    'VALOR TOTAL:    1,500.00',
    '-----------------------------',
    '',
    '',
    ' Firma:   _________________    ',
    '',
    'OBS: Pagó hoy',
    ...['', '', '', ''],
  ]);
});

const resumen = {
  desde: '01/03/2026',
  hasta: '05/03/2026',
  hoy: '05/03/2026',
  hora: '14:5',
  usuario: 'Joaquín',
  moneda: '',
  sumas: { CK: 60, EF: 2500.75, TC: 0, TD: 0, OT: 0, TR: 0 },
  total: 2560.75,
};
const formas = [
  'CHEQUE.              60.00',
  'EFECTIVO.            2,500.75',
  'TARJETA DE CREDITO.  0.00',
  'TARJETA DE DEBITO.   0.00',
  'OTROS.               0.00',
  'TRANSFERENCIA.       0.00',
];
const periodo = [
  '',
  '        RESUMEN DE COBROS ',
  '',
  'FECHA DESDE          01/03/2026',
  'FECHA HASTA          05/03/2026',
];

test.each([
  [
    'Android',
    false,
    [
      ...periodo,
      'FECHA        05/03/2026 14:5',
      'USUARIO    Joaquín',
      '',
      ...formas,
      '--------------------------------',
      'VALOR COBRADO:    2,560.75',
      '--------------------------------',
      ...['', '', ' Firma:   _________________    ', '', ' ', '', ''],
    ],
  ],
  [
    'iOS',
    true,
    [
      ...periodo,
      'FECHA       05/03/2026 14:5',
      'Usuario       Joaquín',
      ...formas,
      '-----------------------------',
      'VALOR COBRADO:    2,560.75',
      '-----------------------------',
      ...['', '', ' Firma:   _________________    ', '', '', '', ''],
    ],
  ],
])('the summary of the money on %s', (_, enIOS, lineas) => {
  expect(papel(summary_print(resumen, enIOS))).toEqual(lineas);
});
