import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { tocar } from '../../tests/manos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const filas = (pagina: Page) => pagina.locator('.rejilla .fila');
const cuenta = (pagina: Page) => pagina.locator('#comercial_cuenta');

async function buscar(pagina: Page, texto: string): Promise<void> {
  await pagina.getByRole('searchbox').fill(texto);
  await pagina.keyboard.press('Enter');
}

const valor = (pagina: Page, etiqueta: string) =>
  pagina.locator('.dato:visible', { has: pagina.getByText(etiqueta, { exact: true }) }).locator('dd');

const contar = (resto: string) =>
  String(app.kiv3.filas<{ n: number }>(`SELECT count(*) n FROM ${resto}`)[0]?.n);

test('opportunities stand under letters; a search keeps to the chosen records, and one opens with its files', async () => {
  app.kiv3.ejecutar(`UPDATE CRM_OPORTUNIDADES SET ID_Empresa = '02' WHERE id_oportunidad = 'OP0004'`);
  app.kiv3.ejecutar(
    `UPDATE CRM_OPORTUNIDADES SET User_Asig = 1, User_Super = 0 WHERE id_oportunidad = 'OP0002'`,
  );
  app.kiv3.ejecutar(`UPDATE CRM_PROSPECTOS SET Nombre_Comercial = '' WHERE id_prospecto = '1'`);
  app.kiv3.ejecutar(`UPDATE CRM_Oportunidades_Comenta SET Asunto = 'Error: no contesta'`);
  const pagina = await app.abrir('Crm_Comercial_Oportunidades', { usuario: 'demo' });
  const deEmpresa = `CRM_OPORTUNIDADES WHERE ID_Empresa = '01'`;
  await expect.poll(() => cuenta(pagina).innerText()).toBe(contar(`${deEmpresa} AND estatus = 1`));
  await expect.poll(() => filas(pagina).first().innerText()).toBe('Nombre oportunidad (No registrado)');
  // The rows keep the server's order.
  expect(await pagina.locator('.rejilla .grupo').allInnerTexts()).toEqual([
    '',
    ...['C', '#', 'Z', 'U', 'T', 'G', 'Ñ'],
  ]);

  await tocar(pagina, 'Vistas');
  await tocar(pagina, 'Mis Registros');
  await expect.poll(() => cuenta(pagina).innerText()).toBe(contar(`${deEmpresa} AND User_Asig = 1`));
  const antes = app.kiv3.peticiones.length;
  await buscar(pagina, 'OP');
  await pagina.getByText('Las búsquedas deben ser de más de 2 caracteres').waitFor();
  expect([await cuenta(pagina).innerText(), app.kiv3.peticiones.length]).toEqual(['--', antes]);
  await buscar(pagina, 'op000 ');
  await expect
    .poll(() => cuenta(pagina).innerText())
    .toBe(contar(`${deEmpresa} AND User_Asig = 1 AND id_oportunidad LIKE 'OP000%'`));

  await buscar(pagina, 'OP0002');
  await filas(pagina).getByText('Apertura de sucursal nueva').dblclick();
  await expect.poll(() => valor(pagina, 'Tipo de Oportunidad').innerText()).toBe('Venta directa');
  expect(await valor(pagina, 'U. Supervisor').innerText()).toBe('Ninguno');
  expect(await valor(pagina, 'Valor US').innerText()).toMatch(/^\$ [\d,]+\.00$/);
  await pagina.getByRole('tab', { name: 'Documentos' }).tap();
  const nota = pagina.locator('article', { hasText: 'Notas.txt' });
  await nota.getByRole('button', { name: 'Descargar' }).tap();
  await nota.getByRole('button', { name: 'Abrir' }).waitFor();
  await pagina.getByRole('tab', { name: 'Comentarios' }).tap();
  await expect.poll(() => valor(pagina, 'Asunto:').first().innerText()).toBe('Error: no contesta');
  await tocar(pagina, 'Volver');
  expect(await cuenta(pagina).innerText()).toBe('1');
});

test('prospects begin with the own ones; a search finds customers too, with contacts and comments', async () => {
  const pagina = await app.abrir('Crm_Comercial_prospectos', { usuario: 'demo' });
  await expect
    .poll(() => cuenta(pagina).innerText())
    .toBe(contar(`CRM_PROSPECTOS WHERE User_Asig = 1 AND cliente = 'false'`));
  app.kiv3.ejecutar(
    `UPDATE CRM_PROSPECTOS SET cliente = 'true', Estado_Prospecto = 'E1', pagina_web = '' WHERE id_prospecto = '2'`,
  );
  app.kiv3.averias.push({ en: /LIKE/, falla: 'error 500', veces: 1 });
  await buscar(pagina, 'súper');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Reintentar');
  await tocar(pagina, 'Abrir Cadena Súper Familia');
  // Another list has the same code.
  await expect.poll(() => valor(pagina, 'Estado del Prospecto').innerText()).toBe('Sin calificar');
  expect(await valor(pagina, 'Página Web').innerText()).toBe('www.');
  expect(await valor(pagina, 'Apellidos:').innerText()).toBe('Ibáñez');
  await pagina.getByRole('tab', { name: 'Comentarios' }).tap();
  await expect.poll(() => valor(pagina, 'Usuario:').first().innerText()).toBe('Mariana Robles Ibarra');
});
