import { expect, test } from 'vitest';
import {
  deConfianza,
  destinos,
  escribirEstados,
  horaVisible,
  kilometrosDe,
  leerEstados,
  minutosDe,
  programar,
  type Tramo,
  ubicar,
} from './ruta.reglas.ts';

const parada = (direccion: string, lat: number, status = 'entregar') => ({
  direccion,
  status,
  location: { lat, lng: 0 },
});
const tramo = (start_address: string, lat: number, distance = '10 km', duration = '30 min'): Tramo => ({
  start_address,
  start_location: { lat, lng: 0 },
  distance,
  duration,
});
const tramos = [
  tramo('Depósito', 0),
  tramo('C', 3, '1,5 km', '1 h 5 min'),
  tramo('A', 1),
  tramo('B', 2, '850 m'),
];

test('the texts of the map vendor become numbers', () => {
  expect(['1 h 5 min', '2 h', '7 min', '1 día 2 h', ''].map(minutosDe)).toEqual([65, 120, 7, 1560, 0]);
  expect(['12,5 km', '850 m', '1.234 km', '3 km'].map(kilometrosDe)).toEqual([12.5, 0.85, 1234, 3]);
  expect(kilometrosDe('')).toBeNaN();
});

test('deliveries follow the route, and their times add up over those that remain', () => {
  const paradas = [parada('A', 1), parada('B', 2, 'suspendido'), parada('C', 3)];
  const entregas = programar(paradas, tramos, 10, new Date(2026, 0, 5, 22, 50));
  expect(entregas.map(({ direccion, orden }) => [direccion, orden])).toEqual([
    ['C', 1],
    ['A', 2],
  ]);
  expect(entregas.map(({ llegada }) => llegada !== undefined && horaVisible(llegada))).toEqual([
    { hora: '0:05', dias: 1 },
    { hora: '0:45', dias: 1 },
  ]);
  expect(entregas.map(({ recorrido }) => recorrido)).toEqual([1.5, 11.5]);
  expect([86_400, 36 * 3600, 8 * 3600 + 59].map((una) => horaVisible(una).hora)).toEqual([
    '0:00',
    '12:00',
    '08:00',
  ]);
});

test('a stop whose address is written otherwise is found by its place, and one that is nowhere comes last', () => {
  const paradas = [parada('Perdida', 50), parada('Calle B', 2.001), parada('A', 9), parada('A', 1)];
  const ubicadas = ubicar(paradas, tramos);
  expect(ubicadas.map(({ pos }) => pos)).toEqual([0, 3, 2, 2]);
  expect(destinos(ubicadas)).toBe('9,0+to:1,0+to:2.001,0+to:50,0');
  const [ultima] = programar(paradas, tramos, 0, new Date()).slice(-1);
  expect(ultima).toMatchObject({ direccion: 'Perdida', orden: 4, duration: '' });
  expect(ultima?.llegada).toBeUndefined();
});

test('what was delivered holds until the run is over, also past midnight', () => {
  const texto = escribirEstados({ 867: 'entregado' }, new Date(2026, 0, 31, 23, 50));
  expect(leerEstados(texto, new Date(2026, 1, 1, 0, 20))).toEqual({ 867: 'entregado' });
  expect(leerEstados(texto, new Date(2026, 1, 1, 6))).toEqual({});
  expect(leerEstados('', new Date())).toEqual({});
});

test('there is nowhere to go without a stop to deliver', () => {
  expect(destinos(ubicar([parada('A', 1, 'suspendido')], tramos))).toBe('');
});

test('only the script that nobody can change on its way comes into the page', () => {
  const buenos = ['https://mapas.example/js', 'http://127.0.0.1:8340/js'];
  const malos = [
    '',
    'js',
    'http://mapas.example/js',
    'http://127.0.0.1.example/js',
    'http://127.0.0.1@mapas.example/',
  ];
  expect([...buenos, ...malos].filter(deConfianza)).toEqual(buenos);
});
