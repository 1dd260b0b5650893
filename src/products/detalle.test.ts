import { expect, test } from 'vitest';
import { porSucursal } from './detalle.reglas.ts';

const fila = (c1: string, c2: number, c3: number, c4: number) => ({ c1, c2, c3, c4 });

test('a branch has one line for all its warehouses, and its code where its name is unknown', () => {
  const saldos = [fila('002', 5, 1, 4), fila('001', 0.1, 0, 0.1), fila('001', 0.2, 0, 0.2)];
  const { lineas, total } = porSucursal(saldos, [{ c1: '001', c2: 'Matriz' }]);
  expect(lineas.map(({ c1 }) => c1)).toEqual(['002', 'Matriz']);
  expect(lineas[1]?.c2).toBeCloseTo(0.3);
  expect(total).toMatchObject({ c2: expect.closeTo(5.3), c3: 1, c4: expect.closeTo(4.3) });
});
