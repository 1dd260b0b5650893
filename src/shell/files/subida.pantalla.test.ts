import type { Page } from 'playwright-core';
import { test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { elegirArchivo } from '../../../tests/archivos.ts';
import { tocar } from '../../../tests/pedidos.ts';

const app = usarApp();

const dice = (pagina: Page, texto: string) => pagina.getByText(texto).waitFor();
const elegir = (pagina: Page, nombre: string, contenido: number, boton = 'Elegir archivo') =>
  elegirArchivo(pagina, () => tocar(pagina, boton), { nombre, tipo: 'text/plain', contenido });

test('a file counts as sent only when the server says so, and the user follows it on its way', async () => {
  const pagina = await app.abrir('yek_oportunidades', { usuario: 'demo' });
  await pagina.getByRole('searchbox').fill('OP0004');
  await pagina.keyboard.press('Enter');
  await pagina.locator('#modclibusq .ficha').first().tap();
  await pagina.getByRole('tab', { name: 'Documentos' }).tap();
  await tocar(pagina, 'Agregar archivo');
  await elegir(pagina, 'Notas.txt', 1536);
  await elegir(pagina, 'Todo.txt', 41_943_041, 'Cambiar archivo');
  await dice(pagina, 'Maximo archivos de 40Mb');
  await tocar(pagina, 'Ok');
  await dice(pagina, '1.5Kb');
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

  app.kiv3.averias.push({ en, falla: 'silencio', veces: 1 });
  await tocar(pagina, 'Guardar');
  await pagina.getByRole('progressbar').getByText('100%').waitFor();
  await tocar(pagina, 'Detener');
  // It had left: the server may have it.
  await dice(pagina, 'Puede que el servidor ya lo tenga');
  await tocar(pagina, 'Ok');
  // The browser itself may try again once.
  app.kiv3.averias.push({ en, falla: 'corte' });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'puede que ya tenga “Notas.txt”');
  await tocar(pagina, 'Enviar');
  await dice(pagina, 'compruébalo antes de enviarlo de nuevo');
  await tocar(pagina, 'Ok');
  app.kiv3.averias.length = 0;
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Enviar');
  await pagina.locator('#modscandoc').waitFor({ state: 'hidden' });
  await pagina.locator('#modclidetal').getByText('Notas.txt').first().waitFor({ state: 'attached' });
});
