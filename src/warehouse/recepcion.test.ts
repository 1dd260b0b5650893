import { expect, test } from 'vitest';
import {
  conPendiente,
  contarEtiqueta,
  detalleRecepcion,
  type Linea,
  seRecibio,
  totalLotes,
} from './recepcion.reglas.ts';

const linea = (cambios: Partial<Linea> = {}): Linea => ({
  codigo: 'ABA0001',
  nombre: 'Arroz',
  pendiente: 20,
  cantidad: 30,
  recibir: 0,
  unidad: 'KG',
  porLotes: false,
  alterno: '1750123400001',
  ...cambios,
});
const otra = linea({ codigo: 'ABA0002', alterno: '1750123400002' });

/** Reads labels one after the other, and tells what came of the lines and why the last one didn't count. */
function leer(lineas: Linea[], ...codigos: string[]): [number[], string[]] {
  let cuenta: Parameters<typeof contarEtiqueta>[0] = { lineas, seriales: [] };
  let motivos: string[] = [];
  for (const codigo of codigos) {
    const { negados, leidas: _, ...resto } = contarEtiqueta(cuenta, codigo);
    cuenta = { ...cuenta, ...resto };
    motivos = negados.map(([motivo]) => motivo);
  }
  return [cuenta.lineas.map(({ recibir }) => recibir), motivos];
}

const caja = '0117501234000014';
const kilos = (n: number) => `3102${String(n * 100).padStart(6, '0')}`;
const noCabe = 'Debe digitar una cantidad menor o igual a la disponible (20)';

test.each([
  ['a weight', [`${caja}${kilos(12.5)}21S1`], [12.5, 0], []],
  [
    'the same label again',
    [`${caja}${kilos(12.5)}21S1`, `${caja}${kilos(12.5)}21S1`],
    [12.5, 0],
    ['¡El serial (S1) ya fue escaneado!'],
  ],
  ['labels without a serial number', [`${caja}3705`, `${caja}3705`], [10, 0], []],
  ['more than is to come', [`${caja}${kilos(12.5)}21S1`, `${caja}21S2\x1d3708`], [12.5, 0], [noCabe]],
  [
    'a label that did not fit',
    [`${caja}21S2\x1d3721`, `${caja}21S2\x1d3701`],
    [0, 0],
    ['¡El serial (S2) ya fue escaneado!'],
  ],
  [
    'a product of another document',
    ['011750123400009921S1\x1d3705'],
    [0, 0],
    ['¡No existe el producto escaneado!'],
  ],
  ['a box without a product', ['21S1\x1d3705'], [0, 0], ['¡No existe el producto escaneado!']],
  [
    'a label without a quantity',
    [`${caja}21S1`],
    [0, 0],
    ['Esta etiqueta no dice cuánto contiene. Escribe la cantidad.'],
  ],
  ['a code of another kind', ['7501234000017'], [0, 0], ['Este código no es de una caja:']],
  ['many small weights', Array(7).fill(`${caja}${kilos(0.1)}`), [0.7, 0], []],
])('counts boxes by their labels: %s', (_, codigos, cantidades, avisos) => {
  expect(leer([linea(), otra], ...codigos)).toEqual([cantidades, avisos]);
});

test('a product on several lines is counted on each, as far as each has room', () => {
  expect(leer([linea(), linea({ pendiente: 4 })], `${caja}3705`)).toEqual([
    [5, 0],
    ['Debe digitar una cantidad menor o igual a la disponible (4)'],
  ]);
  expect(contarEtiqueta({ lineas: [linea({ pendiente: 4 })], seriales: [] }, `${caja}3705`).negados).toEqual([
    [expect.any(String), 'Arroz'],
  ]);
  expect(
    leer([linea({ pendiente: Number.NaN })], `${caja}3705`)[0],
    'nobody knows how much is to come',
  ).toEqual([0]);
  expect(leer([linea({ pendiente: 17.6499996185 })], `${caja}3102001765`)[0]).toEqual([17.65]);
});

test('only what has come is sent, cut to two decimals', () => {
  const lineas = [12.5, 0, 2.349, 0.001].map((recibir) => linea({ recibir }));
  expect(detalleRecepcion(lineas).map(({ det_can, det_ser }) => [det_can, det_ser])).toEqual([
    [12.5, '12.5'],
    [2.34, '2.34'],
  ]);
});

test('batches count by whole units', () => {
  const lotes = ['2.9', '6'].map((neta) => ({ neta }));
  expect(totalLotes(lotes as Parameters<typeof totalLotes>[0])).toBe(8);
});

const unos = (...pendientes: number[]) => pendientes.map((pendiente) => linea({ pendiente }));
const salio = [linea({ pendiente: 10, recibir: 2.349 }), otra];

test.each([
  ['as much less is to come as was sent', salio, [...unos(7.66), otra], true],
  [
    'a server that keeps amounts in four bytes',
    [linea({ pendiente: 1062.35, recibir: 12 })],
    unos(Math.fround(1050.35)),
    true,
  ],
  ['nothing is less', salio, salio, false],
  ['somebody else has received too', salio, [...unos(7.66), { ...otra, pendiente: 19 }], undefined],
  ['all has come, and nothing is listed any more', [linea({ recibir: 20 })], [], true],
  ['a product in two lines counts as both together', [linea({ recibir: 20 }), ...unos(5)], unos(5), true],
])('whether a reception was made: %s', (_caso, enviadas, ahora, llego) => {
  expect(seRecibio(enviadas, ahora)).toBe(llego);
});

const contadas = [linea({ recibir: 5 }), linea(), otra];

test.each([
  ['somebody else had received as much before', unos(20, 15), unos(20, 15), false],
  ['it was made after that', unos(20, 15), unos(15, 15), true],
  ['its last ones came', unos(5), [], true],
  ['nobody knows what was to come', undefined, unos(20, 15), undefined],
])('a reception is told by what was to come when it left: %s', (_caso, antes, ahora, llego) => {
  expect(seRecibio(conPendiente(contadas, antes), ahora)).toBe(llego);
});
