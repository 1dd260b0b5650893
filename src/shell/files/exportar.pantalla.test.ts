import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../../tests/app.ts';
import { tocar } from '../../../tests/manos.ts';

const app = usarApp();

const visor = (pagina: Page) => pagina.evaluate(() => window.aparato.estado.visor);

/** A file of the device once it's there, with one character for each byte. */
async function leer(pagina: Page, ruta: string): Promise<string> {
  await pagina.waitForFunction((una) => window.aparato.disco.leer(una), ruta);
  return pagina.evaluate(async (una) => {
    const archivo = (await window.aparato.disco.leer(una)) as Blob;
    return Array.from(new Uint8Array(await archivo.arrayBuffer()), (uno) => String.fromCharCode(uno)).join(
      '',
    );
  }, ruta);
}

const enUtf8 = (bytes: string) => Buffer.from(bytes, 'latin1').toString();

test('a chart becomes a PDF under a safe name and opens, even while its tab is hidden', async () => {
  const pagina = await app.abrir('exportar.muestra?titulo=Ventas 01/2024');
  await pagina.locator('#grafico canvas').waitFor();
  expect(await leer(pagina, 'PanelEjecutivo/Al abrir.pdf')).toContain('DCTDecode');
  await tocar(pagina, 'Ocultar');
  await tocar(pagina, 'Apaisado');
  await expect.poll(() => visor(pagina)).toBe('PanelEjecutivo/Ventas 01-2024.pdf');

  const pdf = await leer(pagina, 'PanelEjecutivo/Ventas 01-2024.pdf');
  expect(pdf).toContain('(Ventas 01/2024) Tj');
  const [, foto = ''] = /DCTDecode[^>]*>>\nstream\n(.*?)\nendstream/s.exec(pdf) ?? [];
  // The tallest column stands on the left of the chart, in the colour of its series.
  const color = await pagina.evaluate(async (jpeg) => {
    const imagen = new Image();
    imagen.src = `data:image/jpeg;base64,${btoa(jpeg)}`;
    await imagen.decode();
    const lienzo = new OffscreenCanvas(imagen.width, imagen.height).getContext('2d');
    lienzo?.drawImage(imagen, 0, 0);
    return [...(lienzo?.getImageData(imagen.width * 0.25, imagen.height / 2, 1, 1).data ?? [])];
  }, foto);
  expect(color).toEqual([0x67, 0xc0, 0xab, 255].map((uno) => expect.closeTo(uno, -1)));
});

test('a table keeps all its columns, and a new export takes the place of the one before', async () => {
  const pagina = await app.abrir('exportar.muestra');
  const tabla = `Zona\tSubtotal\t%\tDías
Guadalajara\t182400.5\t61.25\t12
Zapopan Norte\t98200\t33\t15
León\t-1200\t-0.4\t
"'=HYPERLINK(""http://x"")"\t9\t-1,200.50\t'-1+2
`;
  const ruta = 'PanelEjecutivo/Ventas por zona.xls';
  await tocar(pagina, 'Tabla');
  expect(enUtf8(await leer(pagina, ruta))).toBe(`\ufeff${tabla}`);
  await tocar(pagina, 'Tabla');
  await tocar(pagina, 'Abrir tabla');
  await expect.poll(() => visor(pagina)).toBe(ruta);
  expect(enUtf8(await leer(pagina, ruta))).toBe(`\ufeff${tabla}`);
});

test('a signature is stored byte by byte', async () => {
  const pagina = await app.abrir('exportar.muestra');
  await tocar(pagina, 'Firma');
  const esperado = String.fromCharCode(...Array(256).keys());
  expect(await leer(pagina, 'rutas/foto_firma1.png')).toBe(esperado);
});

test('a signature is whole, whichever way the phone is held or turned meanwhile', async () => {
  const pagina = await app.abrir('exportar.muestra');
  const lienzo = pagina.getByLabel('Firma', { exact: true });
  /** Draws to the middle of the pad, and gives how much of the picture's width has ink. */
  const firmar = async () => {
    await lienzo.evaluate((uno) => uno.scrollIntoView());
    const { x, y, width } = (await lienzo.boundingBox()) ?? { x: 0, y: 0, width: 0 };
    await pagina.mouse.move(x + 5, y + 60);
    await pagina.mouse.down();
    await pagina.mouse.move(x + 5 + width / 2, y + 60, { steps: 9 });
    await pagina.mouse.up();
    return lienzo.evaluate((uno: HTMLCanvasElement) => {
      const { data } = uno.getContext('2d')?.getImageData(0, 0, uno.width, uno.height) ?? { data: [] };
      const pintados = [...data.keys()].filter((n) => n % 4 === 3 && data[n]);
      const columnas = pintados.map((n) => ((n - 3) / 4) % uno.width);
      return (Math.max(...columnas) - Math.min(...columnas)) / uno.width;
    });
  };
  await tocar(pagina, 'Firmar');
  expect(await firmar()).toBeCloseTo(0.5, 1);
  await pagina.setViewportSize({ width: 844, height: 390 });
  await tocar(pagina, 'Deshacer');
  expect(await firmar(), 'turned while it is open').toBeCloseTo(0.5, 1);
  await tocar(pagina, 'Volver');
  await tocar(pagina, 'Firmar');
  expect(await firmar(), 'opened again').toBeCloseTo(0.5, 1);
  expect(await lienzo.evaluate((uno: HTMLCanvasElement) => uno.width)).toBeGreaterThan(600);
});
