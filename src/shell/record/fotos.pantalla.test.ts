import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { reabrirConFoto, usarApp } from '../../../tests/app.ts';
import { escrituras } from '../../../tests/escrituras.ts';
import { tocar } from '../../../tests/manos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const avisa = async (pagina: Page, texto: string) => {
  await pagina.getByRole('dialog').getByText(texto).waitFor();
  await tocar(pagina, 'Ok');
};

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

async function elegir(pagina: Page, origen: string, ancho: number, alto: number): Promise<void> {
  const foto = await dibujar(pagina, ancho, alto);
  await tocar(pagina, /^(Cambiar|Agregar) (foto|imagen)$/);
  await tocar(pagina, origen);
  await pagina.evaluate((foto) => window.aparato.fotografiar(foto), foto);
}

test('a picture from the gallery is made to fit, one from the camera stays as it is', async () => {
  const pagina = await app.abrir('inventario?menu=15&tipo=ALMACEN', { usuario: 'demo' });
  await pagina.fill('#modinv_b_var', 'LAC0002');
  await pagina.press('#modinv_b_var', 'Enter');
  await pagina.locator('#modinv_b_items .producto').click();
  await pagina.locator('#camera_2').waitFor();
  const medidas = () =>
    pagina
      .getByAltText('Foto 1')
      .evaluateAll((fotos) =>
        fotos.flatMap((una) => [
          (una as HTMLImageElement).naturalWidth,
          (una as HTMLImageElement).naturalHeight,
        ]),
      );
  await elegir(pagina, 'Seleccionar desde galería', 800, 600);
  await expect.poll(medidas).toEqual([500, 375]);
  await elegir(pagina, 'Seleccionar desde galería', 300, 200);
  await expect.poll(medidas).toEqual([300, 200]);
  await elegir(pagina, 'Capturar imagen', 800, 600);
  await expect.poll(medidas).toEqual([800, 600]);
  await tocar(pagina, 'Cambiar foto');
  await tocar(pagina, 'Cancelar');
  expect(await medidas()).toEqual([800, 600]);
});

test('the first picture of a record has one row, and counts as stored only when the server says so', async () => {
  const pagina = await app.abrir('clientesedicion?query=C0010', { usuario: 'demo' });
  const guardar = () => pagina.getByRole('button', { name: 'Guardar', exact: true }).click();
  await tocar(pagina, 'Editar');
  await elegir(pagina, 'Capturar imagen', 40, 30);
  // The server has made the row although its answer broke off.
  app.kiv3.averias.push({ en: /^INSERT/, falla: 'a medias', veces: 1 });
  for (const averia of [
    { falla: 'rechazo' },
    { falla: 'error 500' },
    { respuesta: [] },
    { respuesta: [{}] },
    { respuesta: [{ c1: 'ERR: sin espacio' }] },
    { falla: 'corte' },
  ] as const) {
    app.kiv3.averias.splice(0, 1, { en: /Web_SQL_Sist_Imagenes/, ...averia });
    await guardar();
    await avisa(pagina, 'la foto');
    expect(await pagina.locator('#ecliimg.pendiente').isVisible()).toBe(true);
  }
  app.kiv3.averias.length = 0;
  await guardar();
  await pagina.locator('#modcli_imagen img').waitFor();
  expect(
    app.kiv3.filas(`SELECT Posicion, Fotografia FROM SIST_Imagenes WHERE Referencia = 'C0010-01'`),
  ).toEqual([{ Posicion: 1, Fotografia: expect.stringMatching(/^iVBOR/) }]);

  await tocar(pagina, 'Editar');
  await elegir(pagina, 'Capturar imagen', 40, 30);
  app.kiv3.averias.push({ en: /Web_SQL_Sist_Imagenes/, respuesta: [{ ERR: 'Sesion no valida' }] });
  await guardar();
  await pagina.getByRole('dialog').waitFor();
  expect(await pagina.getByRole('dialog').allInnerTexts()).toEqual([expect.stringContaining('reiniciado')]);
});

test.each([
  ['cliente', 'Cliente Abarrotes', '#ecliimg.pendiente img'],
  ['activo', 'Activo ', '.foto-editable.pendiente img'],
  ['gasto cambiado', 'GST000002', '.foto-editable.pendiente img'],
  ['foto de producto', 'Fotos del producto LAC0002', 'img[alt="Foto 1"]'],
  ['archivo de oportunidad', 'Archivo de ', '.adjuntado.imagen img'],
])('%s: the picture of a camera that ended the app is in its form again', async (nombre, dicho, foto) => {
  const { pagina: direccion, abrir } = escrituras[nombre] as (typeof escrituras)[string];
  const antes = await app.abrir(direccion, { usuario: 'demo', ancho: 360, alto: 800 });
  await abrir?.(antes);
  await tocar(antes, /^((Cambiar|Agregar) (foto|imagen)|Tomar foto)$/);
  await tocar(antes, /^(Capturar imagen|Tomar fotografía)$/);
  const pagina = await reabrirConFoto(antes);
  await pagina.getByRole('dialog').getByText(dicho).waitFor();
  await tocar(pagina, 'Entendido');
  await abrir?.(pagina);
  await pagina.locator(foto).waitFor();
});

test('a picture arrives behind a ring, and going back stops it', async () => {
  const pagina = await app.abrir('clientes', { usuario: 'demo' });
  await pagina.evaluate(() => {
    new MutationObserver(() => {
      const anillo = document.querySelector('.anillo');
      if (anillo) document.title = anillo.textContent?.trim() ?? '';
    }).observe(document.body, { childList: true, subtree: true });
  });
  await pagina.fill('#modcli_bus', 'C0002');
  await pagina.press('#modcli_bus', 'Enter');
  const ficha = pagina.locator('#modcli_clientes .ficha');
  await ficha.click();
  await pagina.locator('#modcli_imagen img').waitFor();
  expect(await pagina.title()).toBe('100%');
  await pagina.locator('#modclidetal [aria-label=Volver]').click();

  app.kiv3.averias.push({ en: /Fotografia/, falla: 'silencio' });
  const pedida = pagina.waitForRequest(/Fotografia/);
  await ficha.click();
  await pedida;
  const detenida = pagina.waitForEvent('requestfailed', (una) => /Fotografia/.test(una.url()));
  await pagina.locator('#modclidetal [aria-label=Volver]').click();
  await detenida;
});

test('a desktop browser lets the user choose a file, which must be a picture', async () => {
  const pagina = await app.abrir('clientesedicion?query=C0002', { usuario: 'demo' });
  await pagina.addInitScript(() => {
    delete window.puente;
  });
  await pagina.reload();
  await tocar(pagina, 'Editar');
  const elegirArchivo = async (name: string, buffer: Buffer) => {
    const eleccion = pagina.waitForEvent('filechooser');
    await tocar(pagina, /(Cambiar|Agregar) imagen/);
    const campo = (await eleccion).element();
    expect(await campo.evaluate((uno) => uno.isConnected), 'Safari forgets any other').toBe(true);
    await (await eleccion).setFiles({ name, mimeType: 'image/png', buffer });
  };
  await elegirArchivo('texto.png', Buffer.from('no soy una foto'));
  await avisa(pagina, 'Este archivo no se puede leer como imagen.');
  await elegirArchivo('foto.png', Buffer.from(await dibujar(pagina, 40, 30), 'base64'));
  await pagina.locator('#ecliimg.pendiente').waitFor();
});
