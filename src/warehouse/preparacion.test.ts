import { expect, test } from 'vitest';
import { excede, type Linea, ordenar, sumarUna, totales } from './preparacion.reglas.ts';

const linea = (lugar: number, cambios: Partial<Linea> = {}): Linea => ({
  lugar,
  codigo: `A${lugar}`,
  nombre: 'Arroz',
  unidad: 'PZA',
  cantidad: 3,
  barras: '750',
  ubicacion: '',
  nota: '',
  ...cambios,
});

test('a code adds one to each of its lines, as far as the order has them', () => {
  const lineas = [
    linea(0),
    linea(1, { preparada: 3 }),
    linea(2, { barras: '751' }),
    linea(3, { cantidad: Number.NaN }),
  ];
  const { lineas: sumadas, negados } = sumarUna(lineas, '750');
  expect(sumadas.map(({ preparada }) => preparada)).toEqual([1, 3, undefined, undefined]);
  expect(negados).toEqual([
    ['El pedido es de (3) unidades, no puede asignar (4)', 'Arroz'],
    ['El pedido es de (—) unidades, no puede asignar (1)', 'Arroz'],
  ]);
  expect(excede(3, 3)).toBeUndefined();
});

test('lines are sorted by character codes, and stay as they are where nothing tells them apart', () => {
  const lineas = [linea(0, { nombre: 'b' }), linea(1, { nombre: 'Ñ' }), linea(2, { nombre: 'B' })];
  const lugares = (orden: Parameters<typeof ordenar>[1]) => ordenar(lineas, orden).map(({ lugar }) => lugar);
  expect([lugares('nombre'), lugares('ubicacion')]).toEqual([
    [2, 0, 1],
    [0, 1, 2],
  ]);
});

test('a product counts as picked from the first unit on', () => {
  expect(
    totales([linea(0, { preparada: 0 }), linea(1, { preparada: 2 }), linea(2, { cantidad: 0.5 })]),
  ).toEqual({
    productos: 3,
    unidades: 6.5,
    preparados: 1,
    unidadesPreparadas: 2,
  });
});
