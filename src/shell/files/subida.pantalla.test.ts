import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { reabrir, usarApp } from '../../../tests/app.ts';
import { elegirArchivo } from '../../../tests/archivos.ts';
import { boton, dice, tocar } from '../../../tests/manos.ts';

const app = usarApp();

const elegir = (pagina: Page, nombre: string, contenido: number, boton = 'Elegir archivo') =>
  elegirArchivo(pagina, () => tocar(pagina, boton), { nombre, tipo: 'text/plain', contenido });

async function abrirFormulario(pagina: Page): Promise<void> {
  await pagina.getByRole('searchbox').fill('OP0004');
  await pagina.keyboard.press('Enter');
  await pagina.locator('#modclibusq .ficha').first().tap();
  await pagina.getByRole('tab', { name: 'Documentos' }).tap();
  await tocar(pagina, 'Agregar archivo');
}

test('a file counts as sent only when the server says so, and the user follows it on its way', async () => {
  let pagina = await app.abrir('yek_oportunidades', { usuario: 'demo' });
  await abrirFormulario(pagina);
  await elegir(pagina, 'Notas.txt', 1536);
  await elegir(pagina, 'Todo.txt', 41_943_041, 'Cambiar archivo');
  await dice(pagina, 'Máximo archivos de 40Mb');
  await tocar(pagina, 'Ok');
  await pagina.locator('#modscandoc').getByText('1.5 Kb').first().waitFor();
  await pagina.locator('#modscandoc').getByLabel('Comentario').fill('De la visita');

  const en = '4DACTION/Web_GetFile_Gen';
  for (const averia of [
    { falla: 'rechazo' },
    { falla: 'error 500' },
    { respuesta: 'Error: disco lleno' },
  ] as const) {
    app.kiv3.averias.push({ en, ...averia, veces: 1 });
    await tocar(pagina, 'Guardar');
    await dice(pagina, 'El servidor no guardó “Notas.txt”');
    await tocar(pagina, 'Ok');
  }

  // The server has it when its user loses patience, and the app finds that out.
  app.kiv3.averias.push({ en, falla: 'silencio', veces: 1 });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Enviando “Notas.txt”');
  await tocar(pagina, 'Detener');
  await pagina.locator('#modscandoc').waitFor({ state: 'hidden' });
  await pagina.locator('#modclidetal').getByText('Notas.txt').first().waitFor({ state: 'attached' });
  expect(
    app.kiv3.filas(`SELECT 1 FROM CRM_ARCHIVOS_EXTERNOS WHERE comentarios = 'De la visita'`),
  ).toHaveLength(1);

  // The next one begins with its entries, which are nothing that was left unfinished.
  await pagina.getByRole('tab', { name: 'Documentos' }).tap();
  await tocar(pagina, 'Agregar archivo');
  await boton(pagina, 'Cambiar archivo').waitFor();
  pagina = await reabrir(pagina);
  await abrirFormulario(pagina);
  await boton(pagina, 'Elegir archivo').waitFor();
});
