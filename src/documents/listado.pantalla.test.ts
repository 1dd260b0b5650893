import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const nombres = async (pagina: Page) => {
  await pagina.locator('.ficha').first().waitFor();
  return pagina.locator('.ficha strong').allInnerTexts();
};
const buscar = async (pagina: Page, texto: string) => {
  await pagina.getByRole('searchbox').fill(texto);
  await pagina.keyboard.press('Enter');
};
const datos = async (pagina: Page) =>
  Object.fromEntries(
    await pagina
      .locator('.dato')
      .evaluateAll((todos) =>
        todos.map((uno) => [...uno.children].map((parte) => parte.textContent?.trim())),
      ),
  );

test('the address chooses what is listed: only what is the user’s and open', async () => {
  const pagina = await app.abrir('List_Documentos?mis_archivos', { usuario: 'demo' });
  await pagina.getByRole('heading', { name: 'Mis archivos no relacionados' }).waitFor();
  // The server sends the documents of all users, so nobody waits for them who may only want to search.
  await pagina.getByText('Escribe 3 letras y pulsa Buscar').waitFor();
  expect(app.kiv3.peticiones.filter(({ servicio }) => servicio === 'GAD_Lista')).toEqual([]);
  await pagina.getByRole('button', { name: 'Ver todos' }).tap();
  expect(await nombres(pagina)).toEqual(['Política de viáticos.xlsx']);
});

test('a document tells where it comes from, and its picture may take its time', async () => {
  const pagina = await app.abrir('List_Documentos?MIS_ARCHIVOS', { usuario: 'demo' });
  await pagina.getByRole('heading', { name: 'Mis archivos digitales' }).waitFor();
  await pagina.getByRole('button', { name: 'Listar todos' }).tap();
  expect(await nombres(pagina)).toEqual(['credencial.png', 'Recibo de luz marzo.pdf']);
  await buscar(pagina, 'CREDEN');
  app.kiv3.averias.push({ en: 'GAD_get', falla: 'silencio', veces: 1 });
  await pagina.locator('.ficha', { hasText: 'credencial.png' }).tap();
  await expect
    .poll(() => datos(pagina))
    .toMatchObject({
      Referencia: 'credencial.png',
      Usuario: 'Mariana Robles Ibarra',
      Departamento: 'Gerencia',
      Privado: 'No',
      'Permitir Visualizar / Descargar': 'Sí',
      'Fecha registro': expect.stringMatching(/^\d+\/\d+\/\d{4}$/),
      Descripción: 'Identificación de la empresa',
      Tamaño: expect.stringMatching(/^[\d.]+ Kb$/),
    });
  await pagina.getByRole('button', { name: 'Volver' }).tap();
  expect(await nombres(pagina)).toEqual(['credencial.png']);

  app.kiv3.averias.push({ en: 'GAD_get', falla: 'error 500', veces: 1 });
  await pagina.locator('.ficha', { hasText: 'credencial.png' }).tap();
  await pagina.locator('.tipo-documento').waitFor();
});

test('the older list never shows what others keep for themselves', async () => {
  const pagina = await app.abrir('mis_archivos', { usuario: 'demo' });
  await pagina.getByRole('button', { name: 'Listar todos' }).tap();
  expect(await nombres(pagina)).toEqual(['Comprobante de domicilio.pdf']);
  await buscar(pagina, 'contrato');
  await pagina.getByText('Sin registros').waitFor();
  await buscar(pagina, 'evaluación');
  await pagina.getByText('Evaluación anual.docx').tap();
  await expect.poll(async () => (await datos(pagina)).Privado).toBe('Sí');
});
