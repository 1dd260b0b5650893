import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const abrir = (referencia: string) => app.abrir(`fotos.muestra?de=${referencia}`, { usuario: 'demo' });
const tocar = (pagina: Page, name: string) => pagina.getByRole('button', { name }).click();
const resultado = (pagina: Page, texto: string) => pagina.getByRole('status').getByText(texto).waitFor();

/** A picture that the page itself draws, in base64. */
const dibujar = (pagina: Page, ancho: number, alto: number) =>
  pagina.evaluate(
    ([ancho, alto]) => {
      const hoja = document.createElement('canvas');
      Object.assign(hoja, { width: ancho, height: alto });
      hoja.getContext('2d')?.fillRect(0, 0, ancho / 2, alto);
      return hoja.toDataURL().replace(/^.*,/, '');
    },
    [ancho, alto] as const,
  );

async function elegir(pagina: Page, origen: string, ancho: number, alto: number): Promise<number[]> {
  const foto = await dibujar(pagina, ancho, alto);
  await tocar(pagina, 'Cambiar imagen');
  await tocar(pagina, origen);
  await pagina.evaluate((foto) => window.aparato.fotografiar(foto), foto);
  await resultado(pagina, 'Elegida');
  const imagen = pagina.getByAltText('Elegida');
  return imagen.evaluate((una) => [
    (una as HTMLImageElement).naturalWidth,
    (una as HTMLImageElement).naturalHeight,
  ]);
}

const filas = (referencia: string) =>
  app.kiv3.filas<{ Posicion: number; Fotografia: string }>(
    'SELECT Posicion, Fotografia FROM SIST_Imagenes WHERE Referencia = ?',
    [referencia],
  );

test('a picture from the gallery is made to fit, one from the camera stays as it is', async () => {
  const pagina = await abrir('NUEVO1-01');
  expect(await elegir(pagina, 'Seleccionar desde galeria', 1600, 1200)).toEqual([500, 375]);
  expect(await elegir(pagina, 'Seleccionar desde galeria', 300, 200)).toEqual([300, 200]);
  expect(await elegir(pagina, 'Capturar imagen', 1600, 1200)).toEqual([1600, 1200]);
  await tocar(pagina, 'Cambiar imagen');
  await tocar(pagina, 'Cancelar');
  await resultado(pagina, 'Sin foto');
});

test('the first picture of a record makes its row, and a lost answer makes no second one', async () => {
  const referencia = "L'ABA-01";
  const pagina = await abrir(referencia);
  await elegir(pagina, 'Capturar imagen', 40, 30);
  app.kiv3.averias.push({ en: /^INSERT/, falla: 'a medias' });
  await tocar(pagina, 'Guardar');
  await resultado(pagina, 'No guardada');
  app.kiv3.averias.length = 0;
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Guardar');
  await resultado(pagina, 'Guardada');
  expect(filas(referencia)).toEqual([{ Posicion: 1, Fotografia: expect.stringMatching(/^iVBOR/) }]);
});

test('a picture counts as stored only when the server says so', async () => {
  const pagina = await abrir('ABA0001-01');
  await elegir(pagina, 'Capturar imagen', 40, 30);
  for (const averia of [
    { falla: 'rechazo' },
    { falla: 'error 500' },
    { respuesta: [] },
    { respuesta: [{}] },
    { respuesta: [{ c1: 'ERR: sin espacio' }] },
    { falla: 'corte' },
  ] as const) {
    app.kiv3.averias.splice(0, 1, { en: /Web_SQL_Sist_Imagenes/, ...averia });
    await tocar(pagina, 'Guardar');
    await pagina.getByRole('dialog').getByText('la foto').waitFor();
    await tocar(pagina, 'Ok');
    await resultado(pagina, 'No guardada');
  }
});

test('a picture that a restarted server refuses is followed by the login', async () => {
  const pagina = await abrir('ABA0001-01');
  await elegir(pagina, 'Capturar imagen', 40, 30);
  app.kiv3.averias.push({ en: /Web_SQL_Sist_Imagenes/, respuesta: [{ ERR: 'Sesion no valida' }] });
  await tocar(pagina, 'Guardar');
  await resultado(pagina, 'No guardada');
  expect(await pagina.getByRole('dialog').allInnerTexts()).toEqual([expect.stringContaining('reiniciado')]);
});

test('pictures arrive behind a ring, and going back stops them', async () => {
  const pagina = await abrir('ABA0001-01');
  await pagina.evaluate(() => {
    const foto = document.getElementById('foto') as HTMLElement;
    new MutationObserver(() => {
      const anillo = foto.querySelector('.anillo');
      if (anillo) foto.title = anillo.textContent?.trim() ?? '';
    }).observe(foto, { childList: true });
  });
  await tocar(pagina, 'Leer');
  await resultado(pagina, 'respuesta: 3');
  expect(await pagina.locator('#foto').getAttribute('title')).toBe('100%');
  expect(await pagina.getByAltText('Guardada').count()).toBe(3);
  app.kiv3.averias.push({ en: /Fotografia/, espera: 5000 });
  await tocar(pagina, 'Leer');
  await tocar(pagina, 'Volver');
  await resultado(pagina, 'detenida: 0');
});

test('a desktop browser lets the user choose a file, which must be a picture', async () => {
  const pagina = await abrir('ABA0001-01');
  await pagina.addInitScript(() => {
    delete window.puente;
  });
  await pagina.reload();
  const elegirArchivo = async (name: string, buffer: Buffer) => {
    const eleccion = pagina.waitForEvent('filechooser');
    await tocar(pagina, 'Cambiar imagen');
    await (await eleccion).setFiles({ name, mimeType: 'image/png', buffer });
  };
  await elegirArchivo('foto.png', Buffer.from(await dibujar(pagina, 40, 30), 'base64'));
  await resultado(pagina, 'Elegida');
  await elegirArchivo('texto.png', Buffer.from('no soy una foto'));
  await pagina.getByText('Este archivo no se puede leer como imagen.').waitFor();
});
