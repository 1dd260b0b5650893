import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();

test('a list is searched and used by keyboard alone, and read out by name', async () => {
  const pagina = await app.abrir('listado.muestra', { usuario: 'demo' });
  const tecla = (una: string) => pagina.keyboard.press(una);
  await pagina.getByText('Escribe 3 letras y pulsa Buscar').waitFor();
  await pagina
    .getByRole('searchbox', { name: 'Buscar proveedor', exact: true })
    .and(pagina.locator(':focus'))
    .waitFor();
  await pagina.keyboard.type('pr');
  await tecla('Enter');
  await pagina.getByText('Las búsquedas deben ser de más de 2 caracteres').waitFor();
  // Phones put a blank after a word that they propose.
  await pagina.keyboard.type('adera ');
  await tecla('Enter');
  await pagina.getByRole('button', { name: 'ID P004 Nombre Lácteos Pradera', exact: true }).waitFor();

  await pagina.getByRole('button', { name: 'Listar todos' }).press('Enter');
  await expect.poll(() => pagina.textContent('#cuenta')).toBe('12');
  await tecla('Tab');
  for (const una of ['ArrowDown', 'ArrowDown', 'ArrowUp', ' ']) await tecla(una);
  expect(await pagina.locator('[aria-expanded=true]').textContent()).toContain('Bright Foods');
  await tecla('Tab');
  await tecla('Enter');
  expect(await pagina.textContent('#hecho')).toBe('Ver P012');
});

test('a list says that it could not be loaded, tries again, and keeps its filter', async () => {
  const pagina = await app.abrir('listado.muestra', { usuario: 'demo' });
  const filas = pagina.locator('#lista .ficha');
  app.kiv3.averias.push({ en: /PROV_Ficha/, respuesta: [null], veces: 1 });
  await pagina.getByRole('button', { name: 'Listar todos' }).tap();
  await pagina.getByRole('button', { name: 'Ok' }).tap();
  await pagina.getByText('Solo con L').tap();
  await pagina.getByText('No se pudo cargar').waitFor();
  await pagina.getByRole('button', { name: 'Reintentar' }).tap();
  await expect.poll(() => filas.count()).toBe(2);

  // Rows stay when the next ones don't come.
  app.kiv3.averias.push({ en: /PROV_Ficha/, falla: 'error 500', veces: 1 });
  await pagina.getByRole('button', { name: 'Listar todos' }).tap();
  await pagina.getByRole('button', { name: 'Ok' }).tap();
  await pagina.getByRole('button', { name: 'Vistas' }).tap();
  expect(await pagina.locator('#lista').innerText()).toBe('L\nLaboratorios Alba\nLácteos Pradera');
  await pagina.getByText('Solo con L').tap();
  expect(await filas.count()).toBe(12);
});

test('one row at a time offers its options, in sight, and a second tap takes them away', async () => {
  const pagina = await app.abrir('listado.muestra', { usuario: 'demo', alto: 660 });
  await pagina.getByRole('button', { name: 'Listar todos' }).tap();
  const opcion = pagina.getByRole('button', { name: 'Quitar' });
  await pagina.getByText('Agrícola').tap();
  const ultima = pagina.getByText('Galletera');
  await ultima.tap();
  expect(await opcion.count()).toBe(1);
  const tira = await pagina.locator('.row_active').boundingBox();
  expect((tira?.y ?? 660) + (tira?.height ?? 0)).toBeLessThanOrEqual(660);
  await opcion.tap();
  expect(await pagina.textContent('#hecho')).toBe('Quitar P006');
  expect(await opcion.isVisible(), 'an action leaves the strip open').toBe(true);
  await ultima.tap();
  expect(await opcion.count()).toBe(0);
});
