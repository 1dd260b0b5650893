import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { leerCampos } from '../../stand-ins/kiv3/motor/consulta.ts';
import {
  type Cobro,
  leerRegistro,
  payment_detail,
  receipt_application,
  receipt_header,
} from './envio.reglas.ts';
import {
  type CobroGuardado,
  cambiosRealizado,
  direccionGuardado,
  enDisco,
  leerCobro,
} from './guardados.datos.ts';
import { seguirCobro } from './seguimiento.ts';

const cobro: Cobro = {
  cliente: 'C|01',
  fecha: '05/03/2026',
  moneda: 'MN',
  forma: 'CK',
  subtipo: 'CKL',
  nombre: 'José & Núñez | Co',
  cedula: '17|04',
  telefono: '+52 33',
  observaciones: '50% "hoy" € 10+1',
  valor: '150.00',
  cobrador: '',
  facturas: [],
  detalle: { num_ck: '12', fecha: '06/03/2026', banco: 'Banco "Ñ" \\ & Cía' },
};

/** What the server finds in a part of the address. */
const llega = (parte: string) => leerCampos(`v=${parte}`, 'v');

test('every typed text arrives in its own field', () => {
  const datos = ['C01', '05/03/2026', 'MN', 'CK', 'CKL', 'José & Núñez / Co', '1704', '+52 33', 'web'];
  expect(llega(receipt_header(cobro, 'web', '001'))).toEqual([
    ...datos,
    '50% "hoy" € 10+1',
    '150.00',
    '001',
    ' ',
  ]);
  expect(JSON.parse(llega(payment_detail(cobro)).join('|'))).toEqual(cobro.detalle);
  const factura = { referencia: 'A"1&', clasePagada: 'FACT', cantidad: '20.00' };
  expect(JSON.parse(llega(receipt_application(factura, '001')).join('|'))).toEqual({
    ref: 'A"1&',
    cant: 20,
    cuota: 1,
    tipo_doc: 'FACT',
    suc: '001',
  });
});

test.each([
  ['', '|001| '],
  ['ninguno', '|001| '],
  [' ', '|001| '],
  ['K01', '|001|K01|'],
])('a head with the collector "%s" ends with "%s"', (cobrador, fin) => {
  expect(receipt_header({ ...cobro, cobrador }, 'web', '001').endsWith(fin)).toBe(true);
});

test('only the end of a card stays on the device once the server has the collection', () => {
  const tarjeta = { num_taj: '4111 1111 1111 1234', fecha: '05/03/2026', tipo: 'VISA', expi: '31/12/2028' };
  const { tarj_cred, tarj_deb } = cambiosRealizado('815', {
    tarj_cred: JSON.stringify(tarjeta),
    tarj_deb: '',
  });
  expect(JSON.parse(tarj_cred)).toEqual({ ...tarjeta, num_taj: '**** 1234', expi: '' });
  expect(tarj_deb).toBe('');
});

const hecho = `OK: Numero de Cobro : ${'-'.repeat(28)}`;

test.each([
  ['the place in the queue', ['OK: creado registro en SIST_API', '70001'], '70001'],
  ['the number itself', ['OK', `${hecho}815`], `${hecho}815`],
  ['nothing in an unknown answer', ['OK', '70001'], undefined],
  ['nothing in a queue without a place', ['OK: creado registro en SIST_API', ''], undefined],
] as const)('finds %s', (_, textos, hallado) => {
  expect(leerRegistro([...textos])).toBe(hallado);
});

const espera = 'Error: API todavia no se ha procesado. ';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('localStorage', { getItem: () => 'http://matriz' });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** What the server answers to each question, the last one for ever; nothing is a broken connection. */
async function seguir(cola: string, ...respuestas: (string | undefined)[]) {
  const preguntas = vi.fn(async () => {
    const respuesta = respuestas.length > 1 ? respuestas.shift() : respuestas[0];
    if (respuesta === undefined) throw new TypeError('red');
    return new Response(respuesta.startsWith('<') ? respuesta : JSON.stringify({ Resul1: respuesta }));
  });
  vi.stubGlobal('fetch', preguntas);
  const inicio = Date.now();
  const envio = seguirCobro(cola);
  await vi.runAllTimersAsync();
  return {
    ...(await envio),
    preguntas: preguntas.mock.calls.length,
    segundos: Math.round((Date.now() - inicio) / 1000),
  };
}

test.each([
  ['done at once', [`${hecho}815 `], { fin: 'aceptado', numero: '815 ', preguntas: 1, segundos: 3 }],
  ['done later', [espera, espera, `${hecho}815`], { numero: '815', preguntas: 3, segundos: 4 }],
  ['never done', [espera], { numero: 'Sin conexion', cola: '70001', preguntas: 12, segundos: 9 }],
  ['done without a number', ['OK: listo'], { fin: 'aceptado', numero: '' }],
  ['refused', [espera, 'Error: sin saldo'], { fin: 'rechazado', motivo: 'Error: sin saldo', preguntas: 2 }],
  [
    'out of reach for a moment',
    [espera, undefined, espera, '<html>', `${hecho}815`],
    { numero: '815', preguntas: 5, segundos: 10 },
  ],
  ['out of reach', [undefined], { fin: 'aceptado', numero: 'Sin conexion', preguntas: 2, segundos: 6 }],
])('follows a collection that is %s', async (_, respuestas, final) => {
  expect(await seguir('70001', ...respuestas)).toMatchObject(final);
});

test('invoices stay on the device by the places of their values, and are sent from there', () => {
  const facturas =
    '[{"c1":"A-7","c2":"01/02/2026","c3":"01/03/2026","c4":80.5,"c5":"D7","c6":"FACT","c7":"MN","c8":"FC","c9":"VTA","c10":"DEV","cantidad":"20.00","saldo":"60.50","num":3,"moneda":"Pesos"}]';
  const fila = {
    ...cobro,
    fecha_cobro: cobro.fecha,
    form_pago: '{"id":"EF"}',
    facturas,
  } as unknown as CobroGuardado;
  const { vData2 = '' } = Object.fromEntries(new URL(direccionGuardado(fila)).searchParams);
  expect(JSON.parse(vData2)).toMatchObject([{ ref: 'A-7', cant: 20, tipo_doc: 'DEV' }]);
  const leidas = leerCobro(fila).facturas;
  expect(leidas).toMatchObject([{ vence: '01/03/2026', deuda: 80.5, documento: 'D7', saldo: '60.50' }]);
  expect(JSON.parse(enDisco(leidas))).toEqual(JSON.parse(facturas));
});

test('asks nothing about a collection that has its number already', async () => {
  expect(await seguir(`${hecho}815`, 'Error')).toMatchObject({
    fin: 'aceptado',
    numero: '815',
    preguntas: 0,
  });
});
