import { expect, test } from 'vitest';
import { clasificar, ultimaSemana } from './estadisticas.reglas.ts';

const puesto = (id: string, cantidad = 1, nombre = id) => ({ id, nombre, cantidad });

test.each([
  [
    'adds a code up under its first name',
    [puesto('A', 2.5, 'Ana'), puesto('A', 1, 'Anita')],
    [puesto('A', 3.5, 'Ana')],
  ],
  [
    'lists equal ones with whole numbers first',
    [puesto('B7'), puesto('A3'), puesto('120'), puesto('007')],
    [puesto('120'), puesto('B7'), puesto('A3'), puesto('007')],
  ],
  [
    'takes any code',
    [puesto('__proto__'), puesto('constructor')],
    [puesto('__proto__'), puesto('constructor')],
  ],
])('a ranking %s', (_, entradas, esperado) => {
  expect(clasificar(entradas)).toEqual(esperado);
});

test('a ranking ends with the tenth', () => {
  const doce = Array.from({ length: 12 }, (_, n) => puesto(`P${n}`, n));
  expect(clasificar(doce).map(({ cantidad }) => cantidad)).toEqual([11, 10, 9, 8, 7, 6, 5, 4, 3, 2]);
});

test('the week goes over the end of a month', () => {
  const semana = ultimaSemana(new Date(2024, 9, 3, 23, 59));
  expect(semana.map(({ etiqueta }) => etiqueta)).toEqual([
    'V 27',
    'S 28',
    'D 29',
    'L 30',
    'M 1',
    'X 2',
    'Hoy',
  ]);
  expect(semana[3]?.dia).toBe('30/09/2024');
});
