import { expect, test } from 'vitest';
import { clienteVacio } from './cliente.datos.ts';
import {
  cambios,
  claveLista,
  escribir,
  type Formulario,
  formularioDe,
  valorDe,
} from './modclienteedicion.reglas.ts';

const zona = (id: string) => ({ id, label: id });

/** A customer of Guadalajara, in an editor that knows the states of two countries. */
const abierto = (): Formulario => ({
  ...formularioDe({
    ...clienteVacio('C1'),
    pais: zona('MX'),
    estado: zona('JAL'),
    ciudad: zona('GDL'),
    sector: zona('N'),
  }),
  listas: { 'estado|MX': [['JAL', 'Jalisco']], 'estado|US': [['TX', 'Texas']] },
});

function con(uno: Formulario, ...escritos: [Parameters<typeof valorDe>[1], string][]): Formulario {
  for (const [nombre, valor] of escritos) Object.assign(uno, escribir(uno, nombre, valor));
  return uno;
}

test('another country empties state and city, and the stored one brings them back', () => {
  const fuera = con(abierto(), ['pais', 'US']);
  expect(cambios(fuera)).toEqual([
    ['pais', 'US'],
    ['estado', ''],
    ['ciudad', ''],
  ]);
  expect(valorDe(fuera, 'sector')).toBe('');
  expect(claveLista(fuera, 'ciudad')).toBe('ciudad|US|');
  expect(cambios(con(fuera, ['estado', 'TX'], ['pais', 'MX']))).toEqual([]);
});

test('a sector that was chosen can be taken back', () => {
  expect(cambios(con(abierto(), ['sector', '']))).toEqual([['sector', '']]);
});
