import { expect, test } from 'vitest';
import { metros } from './actividades.reglas.ts';
import {
  type Destino,
  deConfianza,
  destinos,
  enPiezas,
  escribirEstados,
  horaVisible,
  kilometrosDe,
  leerEstados,
  minutosDe,
  programar,
  repartir,
  type Tramo,
  ubicar,
} from './ruta.reglas.ts';

const parada = (direccion: string, lat: number, status = 'entregar') => ({
  direccion,
  status,
  location: { lat, lng: 0 },
  linea: direccion,
});
const tramo = (start_address: string, lat: number, distance = '10 km', duration = '30 min'): Tramo => ({
  start_address,
  start_location: { lat, lng: 0 },
  distance,
  duration,
  parada: { lat, lng: 0 },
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

test('whoever gets two orders is left once, and what has no place comes last without times', () => {
  const { location: _, ...sinLugar } = parada('Perdida', 50);
  const paradas = [sinLugar, { ...sinLugar, linea: ' ' }, parada('C', 3), parada('A', 1), parada('C', 3)];
  const entregas = programar(paradas, tramos, 10, new Date(2026, 0, 5, 8));
  expect(entregas.map(({ pos, distance }) => [pos, distance])).toEqual([
    [1, 1.5],
    [1, 0],
    [2, 10],
    [0, undefined],
    [0, undefined],
  ]);
  expect(entregas.map(({ llegada }) => llegada && horaVisible(llegada).hora)).toEqual([
    '09:15',
    '09:25',
    '10:05',
    undefined,
    undefined,
  ]);
  // The navigation app would lead to the middle of a city.
  expect(destinos(ubicar(paradas, tramos))).toBe('3,0+to:3,0+to:1,0+to:Perdida');
});

const enLinea = (lat: number): Destino => ({ direccion: `Calle ${lat}`, location: { lat, lng: 0 } });

test('each drive of a piece belongs to the stop that it leaves, though the vendor writes it otherwise', () => {
  const pieza = {
    origen: enLinea(0),
    paradas: [enLinea(1), enLinea(2), enLinea(2.001)],
    destino: enLinea(0),
  };
  const legs = [
    tramo('Depósito', 0),
    tramo('Calle 2', 2.001),
    tramo('C. dos', 2.001),
    tramo('C. uno', 1.0005),
  ];
  expect(repartir(legs, pieza).map(({ parada: una }) => una?.lat)).toEqual([0, 2, 2.001, 1]);
});

test('a long way is asked for in pieces that hang together, without turning back', () => {
  const deposito = enLinea(0);
  const largo = (cuantas: number) =>
    enPiezas(
      deposito,
      Array.from({ length: cuantas }, (_, n) => enLinea(((n * 7) % cuantas) + 1)),
    );
  for (const [cuantas, piezas] of [
    [0, 1],
    [25, 1],
    [26, 2],
    [51, 2],
    [52, 3],
  ] as const) {
    const hechas = largo(cuantas);
    expect(hechas).toHaveLength(piezas);
    expect(hechas.map(({ origen }) => origen)).toEqual([
      deposito,
      ...hechas.slice(0, -1).map(({ destino }) => destino),
    ]);
    expect(hechas.at(-1)?.destino).toBe(deposito);
    const lugares = hechas.flatMap(({ paradas, destino }) => [...paradas, destino]);
    expect(new Set(lugares).size).toBe(cuantas + 1);
    expect(Math.max(...hechas.map(({ paradas }) => paradas.length))).toBeLessThanOrEqual(25);
  }
  // Two streets, one walked up and the other down. Whoever only goes on to the nearest door leaves one behind.
  const cuadra = Array.from({ length: 30 }, (_, n) => ({
    direccion: '',
    location: { lat: 20 + (n % 2) / 100, lng: n / 1000 },
  }));
  const inicio = { direccion: '', location: { lat: 20.005, lng: -0.001 } };
  const vuelta = [
    inicio,
    ...enPiezas(inicio, cuadra).flatMap(({ paradas, destino }) => [...paradas, destino]),
  ];
  const largoTotal = vuelta.reduce(
    (suma, uno, n) => suma + (n ? metros((vuelta[n - 1] as Destino).location, uno.location) : 0),
    0,
  );
  expect(new Set(vuelta).size).toBe(31);
  expect(largoTotal).toBeLessThan(9000);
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
