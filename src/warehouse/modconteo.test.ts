import { expect, test } from 'vitest';
import {
  buscarEntrada,
  conteoDe,
  marcar,
  nuevasEntradas,
  type Producto,
  registroFinal,
  revisarConteo,
  sinContar,
} from './modconteo.reglas.ts';

const entradas = nuevasEntradas([
  { codigo: '12', cantidad: 1, packing: '' },
  { codigo: '', cantidad: 1, packing: '' },
  { codigo: '1234', cantidad: 1, packing: '' },
  { codigo: '2100777', cantidad: 1, packing: '' },
  { codigo: 'A.1+', cantidad: 1, packing: '' },
  { codigo: '045', cantidad: 44.1, packing: '122' },
  { codigo: '045', cantidad: 44.1, packing: '0123' },
  { codigo: '046', cantidad: 20.537, packing: '123' },
  { codigo: '047', cantidad: 17.6499996, packing: '123' },
]);

test.each([
  ['its own code, though another one is part of it', '1234', 2],
  ['a code within a longer one', 'XX1299', 0],
  ['a serial that looks like a label', '2100777', 3],
  ['the serial number on a label', '0117501234000017211234', 2],
  ['signs that stand for themselves', 'z-A.1+', 4],
  ['and for nothing else', 'Axx1', undefined],
  ['a box, by packing, number and weight', ']C1320200441021' + '0000123045', 6],
  ['a box that weighs more exactly than its label says', '3202002053210000123046', 7],
  ['a box of another weight', '3202004411210000123045', undefined],
  ['a label without a weight', '210000123045', undefined],
  ['a label without a box', '3202004410', undefined],
])('a read code finds %s', (_, codigo, pos) => {
  expect(buscarEntrada('S', entradas, codigo)?.pos).toBe(pos);
});

test('a box is found by its own code or label, and not by the code of its product or a serial on another label', () => {
  const pos = (codigo: string) => buscarEntrada('C', entradas, codigo)?.pos;
  const codigos = ['1234', '3202004410210000123045', '7501234000017', '0117501234000017211234'];
  expect(codigos.map(pos)).toEqual([2, 6, undefined, undefined]);
  // The label of an earlier version, which cut what the server tells, and one of today.
  expect(['3202001764210000123047', '3202001765210000123047'].map(pos)).toEqual([8, 8]);
});

const producto = (cambios: Partial<Producto>): Producto => ({
  codigo: 'P',
  nombre: '',
  registro: '7',
  existencia: '',
  ubicacion: '',
  control: 'S',
  obs: '',
  ...cambios,
});
const cajas = nuevasEntradas([
  { codigo: '1', cantidad: 20.1, packing: '5' },
  { codigo: '2', cantidad: 0.2, packing: '5' },
  { codigo: '3', cantidad: Number.NaN, packing: '5' },
]);
const pesadas = nuevasEntradas([
  { codigo: '4', cantidad: Math.fround(27.95), packing: '5' },
  { codigo: '5', cantidad: Math.fround(18.7), packing: '5' },
]);
const abiertas = marcar(marcar(cajas, 0, 'A'), 1, 'M');

test.each([
  ['nothing was found', producto({ entradas }), undefined, true],
  ['none is there, as was typed', producto({ entradas, tecleado: 0 }), 0, false],
  ['the boxes found', producto({ control: 'C', entradas: abiertas, tecleado: 0 }), 20.3, false],
  [
    'boxes whose weights the server keeps in four bytes',
    producto({ control: 'C', entradas: marcar(marcar(pesadas, 0, 'A'), 1, 'A') }),
    46.65,
    false,
  ],
  ['a box of unknown weight', producto({ control: 'C', entradas: marcar(cajas, 2, 'A') }), Number.NaN, true],
  [
    'the same, weighed by the user',
    producto({ control: 'C', entradas: marcar(cajas, 2, 'A'), tecleado: 9 }),
    9,
    false,
  ],
  ['lots are typed', producto({ control: 'L', entradas, tecleado: 40 }), 40, false],
])('the count of a product: %s', (_, uno, conteo, falta) => {
  expect([conteoDe(uno), sinContar(uno)]).toEqual([conteo, falta]);
});

test('of what is found piece by piece only a 0 can be typed, as long as none was found', () => {
  const motivo = expect.any(String);
  const con = (cambios: Partial<Producto>) =>
    [0, 3].map((numero) => revisarConteo(producto(cambios), numero));
  expect(con({ entradas })).toEqual([undefined, motivo]);
  expect(con({ entradas: marcar(entradas, 0, 'M') })).toEqual([motivo, motivo]);
  expect(con({ control: '' })).toEqual([undefined, undefined]);
});

test('what was found by hand stands first, and the finished count says how each was found', () => {
  const [{ listado = [] } = {}] = registroFinal([producto({ control: 'C', entradas: abiertas })]);
  expect(listado.map(({ pos, Lectura, Tipo, Cant, Ref }) => [pos, Lectura, Tipo, Cant, Ref])).toEqual([
    [1, 'M', 0, 0.2, '5'],
    [0, 'A', 0, 20.1, '5'],
    [2, '', 1, Number.NaN, '5'],
  ]);
});
