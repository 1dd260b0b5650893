import { expect, test } from 'vitest';
import { porSucursal } from './detalle.reglas.ts';

const fila = (sucursal: string, hay: number, asignado: number, disponible: number) => ({
  sucursal,
  hay,
  asignado,
  disponible,
});

test('a branch has one line for all its warehouses, and its code where its name is unknown', () => {
  const saldos = [fila('002', 5, 1, 4), fila('001', 0.1, 0, 0.1), fila('001', 0.2, 0, 0.2)];
  const { lineas, total } = porSucursal(saldos, [{ codigo: '001', nombre: 'Matriz' }]);
  expect(lineas.map(({ sucursal }) => sucursal)).toEqual(['002', 'Matriz']);
  expect(lineas[1]?.hay).toBeCloseTo(0.3);
  expect(total).toMatchObject({ hay: expect.closeTo(5.3), asignado: 1, disponible: expect.closeTo(4.3) });
});
