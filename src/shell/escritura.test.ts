import { expect, test } from 'vitest';
import type { Desenlace } from '../platform/red.ts';
import { kiv3 } from './cambios.ts';
import { juzgar } from './escritura.reglas.ts';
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
  [502, '[{"c1":"OK."}', kiv3.leer, 'dudoso'],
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
