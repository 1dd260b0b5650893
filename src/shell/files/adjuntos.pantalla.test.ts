import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const abrir = (edicion = 'full', maximo = 100_000) =>
  app.abrir(`adjuntos.muestra?maximo=${maximo}`, { usuario: 'demo', aparato: { edicion } });
const tocar = (pagina: Page, name: string) => pagina.getByRole('button', { name, exact: true }).click();
const dice = (pagina: Page, texto: string) => pagina.getByText(texto).waitFor();

async function elegirArchivo(pagina: Page, name: string, bytes: number, boton = 'Elegir archivo') {
  const eleccion = pagina.waitForEvent('filechooser');
  await tocar(pagina, boton);
  await (await eleccion).setFiles({ name, mimeType: 'text/plain', buffer: Buffer.alloc(bytes, 'a') });
}

test('a file is sent under a bar that shows how far it is, and which can stop it', async () => {
  const pagina = await abrir();
  await elegirArchivo(pagina, 'Notas.txt', 1536);
  await dice(pagina, '1.5Kb');
  app.kiv3.averias.push({ en: /CORP/, espera: 3000, veces: 1 });
  await tocar(pagina, 'Enviar');
  await pagina.getByRole('progressbar').getByText('100%').waitFor();
  await tocar(pagina, 'Detener');
  // It had left: the server may have it.
  await dice(pagina, 'Puede que el servidor ya lo tenga');
  await tocar(pagina, 'Ok');
  await dice(pagina, 'Sin guardar');
  await tocar(pagina, 'Enviar');
  await dice(pagina, 'puede que ya tenga “Notas.txt”');
  await pagina.getByRole('dialog').getByRole('button', { name: 'Enviar' }).click();
  await dice(pagina, 'Guardado');
});

test.each([
  ['drops the connection', { falla: 'corte' }, 'compruébalo antes de enviarlo de nuevo'],
  ['refuses', { falla: 'rechazo' }, 'El servidor no guardó “Notas.txt”'],
  ['fails', { falla: 'error 500' }, 'El servidor no guardó “Notas.txt”'],
  ['answers an error in words', { respuesta: 'Error: disco lleno' }, 'El servidor no guardó “Notas.txt”'],
] as const)('a file doesn’t count as sent when the server %s', async (_, averia, mensaje) => {
  const pagina = await abrir();
  await elegirArchivo(pagina, 'Notas.txt', 10);
  app.kiv3.averias.push({ en: /CORP/, ...averia });
  await tocar(pagina, 'Enviar');
  await dice(pagina, mensaje);
  await tocar(pagina, 'Ok');
  await dice(pagina, 'Sin guardar');
});

test('a file that can’t be taken leaves the one before it', async () => {
  const pagina = await abrir();
  await elegirArchivo(pagina, 'Notas.txt', 10);
  await elegirArchivo(pagina, 'Todo.txt', 2_000_001, 'Cambiar archivo');
  await dice(pagina, 'Muy grande');
  await tocar(pagina, 'Ok');
  await dice(pagina, 'Notas.txt');
});

/** A picture whose file is large, because nothing in it repeats. */
const ruido = (pagina: Page, ancho: number, alto: number) =>
  pagina.evaluate(
    ([ancho, alto]) => {
      const hoja = document.createElement('canvas');
      Object.assign(hoja, { width: ancho, height: alto });
      const pincel = hoja.getContext('2d') as CanvasRenderingContext2D;
      const puntos = pincel.createImageData(ancho, alto);
      for (let n = 0; n < puntos.data.length; n++)
        puntos.data[n] = n % 4 === 3 ? 255 : (Math.sin(n * 12.9898) * 43758.5453) & 255;
      pincel.putImageData(puntos, 0, 0);
      return hoja.toDataURL().replace(/^.*,/, '');
    },
    [ancho, alto] as const,
  );

test('a scanned sheet is made smaller by quarters until it fits', async () => {
  const pagina = await abrir();
  const foto = await ruido(pagina, 1000, 800);
  await tocar(pagina, 'Tomar foto');
  await tocar(pagina, 'Auto Scan de Documento');
  await pagina.evaluate((foto) => window.aparato.fotografiar(foto), foto);
  const imagen = pagina.getByAltText('IMG.jpg');
  await imagen.waitFor();
  const medida = await imagen.evaluate((una: HTMLImageElement) => [una.naturalWidth, una.naturalHeight]);
  expect([
    [750, 600],
    [562, 450],
    [421, 337],
    [316, 253],
  ]).toContainEqual(medida);
  const [bytes = '', tipo] = (await pagina.locator('p').innerText()).split(' ');
  expect(Number(bytes)).toBeLessThanOrEqual(100_000);
  expect(tipo).toBe('image/png');
});

test('editions without the scanner offer the camera and the gallery', async () => {
  const pagina = await abrir('standard');
  await tocar(pagina, 'Tomar foto');
  expect(await pagina.getByRole('dialog').getByRole('button').allInnerTexts()).toEqual([
    'Capturar imagen',
    'Seleccionar desde galeria',
    'Cancelar',
  ]);
});
