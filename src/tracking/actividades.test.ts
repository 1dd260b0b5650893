import { expect, test } from 'vitest';
import {
  cuartosBateria,
  diasDe,
  generateGradient,
  lugaresEn,
  momentoDe,
  nivelesLugar,
  textoVelocidad,
  tramos,
} from './actividades.reglas.ts';

test('a row is read back as the local moment that it was written at', () => {
  const hora = 8 * 3600 + 5 * 60 + 9;
  expect(momentoDe({ dia: '3/5/2024', hora })).toEqual(new Date(2024, 2, 5, 8, 5, 9));
  expect(momentoDe({ dia: '', hora }).getTime()).toBeNaN();
});

test('speeds are rounded to hundredths, and what rounds to nothing stands still', () => {
  const textos = [0, -1, 0.001, 0.0042, 3.47222, Number.NaN].map(textoVelocidad);
  expect(textos).toEqual(['Estático', 'Estático', 'Estático', '0.02 km/h', '12.5 km/h', '—']);
});

test('a battery is as full as the lowest band that holds its charge', () => {
  const cargas = [100, 99, 50, 26, 25, 6, 5, 0, 101, Number.NaN];
  expect(cargas.map(cuartosBateria)).toEqual([4, 3, 2, 2, 1, 1, 0, 0, undefined, undefined]);
});

test('a track is cut where neighbours lie more than 300 m apart', () => {
  const grados = (distancia: number) => (distancia / 6_371_000) * (180 / Math.PI);
  const en = (...alturas: number[]) => alturas.map((una) => ({ lat: grados(una), lng: 0 }));
  expect(tramos(en(0, 299.9, 600.4, 601)).map(({ length }) => length)).toEqual([2, 2]);
  expect(tramos([])).toEqual([]);
});

test('the colours of a track go from one end to the other in whole steps', () => {
  const colores = (cuenta: number) => generateGradient('#3579a6', '#26b999', cuenta);
  expect(colores(1)[0]).toBe('#3579a6');
  expect(colores(2)).toEqual(['#3579a6', '#26b999']);
  expect(colores(3)).toEqual(['#3579a6', '#2d999f', '#26b999']);
  expect(colores(4)).toEqual(['#3579a6', '#308ea2', '#2ba39e', '#26b999']);
  expect(colores(21).slice(-2)).toEqual(['#22b293', '#26b999']);
});

test('a place is named from the country down, without its street and postal code', () => {
  const parte = (long_name: string, tipo = 'political') => ({ long_name, types: [tipo] });
  const [calle, ciudad, region, pais] = ['Calle 5', 'León', 'Guanajuato', 'México'].map((una) => parte(una));
  const codigos = [parte('37000', 'postal_code'), parte('12', 'postal_code_suffix')];
  const casos = [[calle, ciudad, region, pais, ...codigos], [region, pais, codigos[0]], [pais], []];
  expect(casos.map((partes) => nivelesLugar(partes.filter((una) => una !== undefined)))).toEqual([
    ['México', 'Guanajuato', 'León'],
    ['México'],
    [],
    [],
  ]);
  const dispositivos = [{ lugar: ['México', 'Jalisco'] }, { lugar: ['Desconocido'] }, { lugar: ['México'] }];
  expect(lugaresEn(dispositivos)).toEqual(['México', 'Desconocido']);
  expect(lugaresEn(dispositivos, 'México')).toEqual(['Jalisco']);
});

test('a window has the days that the server compares', () => {
  const marzo = new Date(2028, 2, 3, 23, 59);
  expect(diasDe('hoy', marzo)).toEqual({ desde: '03/03/2028', hasta: '03/03/2028' });
  expect(diasDe('semana', marzo)).toEqual({ desde: '25/2/2028', hasta: '3/3/2028' });
  expect(diasDe('mes', new Date(2028, 1, 10))).toEqual({ desde: '01/2/2028', hasta: '29/2/2028' });
});
