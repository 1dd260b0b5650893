import { expect, test } from 'vitest';
import { entrar, usarApp } from '../../tests/app.ts';

const app = usarApp();

test('a user comes from the server list to the home screen', async () => {
  const pagina = await app.abrir('index');
  await entrar(pagina);
  expect(await pagina.textContent('#nombre_empresa')).toBe('Distribuidora La Ceiba, S.A. de C.V.');
});
