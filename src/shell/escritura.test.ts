import { expect, test } from 'vitest';
import type { Desenlace } from '../platform/red.ts';
import { kiv3 } from './cambios.ts';
import { juzgar, type Nueva, type Paso, type Salida, siguiente, type Visto } from './escritura.reglas.ts';
import { leerYek } from './yek.ts';

const respuesta = (estado: number, texto: string) => ({ fin: 'respuesta', estado, texto }) as Desenlace;

test.each([
  // Only the server's own word says that it was done, or that it wasn't.
  [200, '[{"c1":"OK."}]', kiv3.leer, 'guardado'],
  [200, '[{"ERR":"La caja está cerrada"}]', kiv3.leer, 'rechazado'],
  [404, '', kiv3.leer, 'rechazado'],
  [414, '<html>Too long</html>', kiv3.leer, 'rechazado'],
  // None of these knows: the work may be done, or still go on.
  [200, '', kiv3.leer, 'dudoso'],
  [200, '[]', kiv3.leer, 'dudoso'],
  [200, '<html>Iniciar sesión en la red</html>', kiv3.leer, 'dudoso'],
  [502, '[{"c1":"OK."}]', kiv3.leer, 'dudoso'],
  [503, '', () => true as const, 'dudoso'],
  [500, '', kiv3.leer, 'dudoso'],
  [200, '1234', leerYek, 'guardado'],
  [200, '', leerYek, 'dudoso'],
  [502, 'Bad gateway', leerYek, 'dudoso'],
])('after %i with %s nobody claims more than is known', (estado, texto, leer, fin) => {
  expect(juzgar(respuesta(estado, texto), leer).fin).toBe(fin);
});

test('a request that was given up may still be done', () => {
  expect(juzgar({ fin: 'tiempo agotado', estado: 0, texto: '' }, kiv3.leer)).toMatchObject({
    fin: 'dudoso',
    respondio: false,
  });
});

const antes: Salida = { huella: 'A', marca: { valor: '111' }, hasta: 20_000 };
const cambio: Nueva = { huella: 'B', unaVez: false, buscable: true, corregible: false };
const alta: Nueva = { ...cambio, unaVez: true };
const otroFormulario = { formulario: 2 };

test.each<[string, Salida | undefined, Nueva, Visto | undefined, Paso]>([
  ['the first write of a record', undefined, cambio, undefined, 'enviar'],

  ['the same change again', antes, { ...cambio, huella: 'A' }, undefined, 'mirar'],
  ['the same change again, which has arrived', antes, { ...cambio, huella: 'A' }, 'está', 'hecha'],
  ['the same change again, which hasn’t', antes, { ...cambio, huella: 'A' }, 'no está', 'enviar'],
  ['another change', antes, cambio, undefined, 'vigilar'],
  ['another change after the first has arrived', antes, cambio, 'está', 'enviar'],
  ['another change, and nobody knows of the first', antes, cambio, 'sin respuesta', 'sin saber'],
  ['another change after two equal ones', { ...antes, sinPrueba: true }, cambio, undefined, 'esperar'],
  [
    'the same for a third time',
    { ...antes, sinPrueba: true },
    { ...cambio, huella: 'A' },
    undefined,
    'mirar',
  ],
  ['another change where nobody can look', { ...antes, marca: undefined }, cambio, undefined, 'esperar'],
  ['a removal after a change', antes, { ...cambio, hace: 'eliminar' }, undefined, 'esperar'],

  ['a new record again', antes, { ...alta, huella: 'A' }, undefined, 'vigilar'],
  ['a new record again, which has arrived', antes, { ...alta, huella: 'A' }, 'está', 'hecha'],
  ['a new record again, and nobody knows', antes, { ...alta, huella: 'A' }, 'sin respuesta', 'sin saber'],
  ['a corrected one that has arrived', antes, { ...alta, corregible: true }, 'está', 'corregir'],
  ['a corrected one that hasn’t', antes, { ...alta, corregible: true }, 'no está', 'enviar'],
  ['a corrected one that can’t be written over', antes, alta, 'está', 'sería otra'],
  ['one where nobody can look', { ...antes, marca: undefined }, alta, undefined, 'preguntar'],
  ['one that its user has found', { ...antes, marca: undefined }, { ...alta, huella: 'A' }, 'está', 'hecha'],
  ['one from the next form', antes, { ...alta, ...otroFormulario }, undefined, 'esperar'],
  [
    'an equal one from the next form',
    antes,
    { ...alta, ...otroFormulario, huella: 'A' },
    'está',
    'preguntar por otra',
  ],

  ['a stored record saved again', { ...antes, hecha: true }, { ...alta, huella: 'A' }, undefined, 'hecha'],
  [
    'a stored record that was changed',
    { ...antes, hecha: true },
    { ...alta, corregible: true },
    undefined,
    'corregir',
  ],
  [
    'one after a stored record',
    { ...antes, hecha: true },
    { ...alta, ...otroFormulario, huella: 'A' },
    undefined,
    'esperar',
  ],
])('%s', (_, previa, nueva, visto, paso) => {
  expect(siguiente(previa, nueva, visto)).toBe(paso);
});
