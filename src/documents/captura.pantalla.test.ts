import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { elegirArchivo } from '../../tests/archivos.ts';
import { entrar } from '../../tests/entrar.ts';
import { dice, tocar } from '../../tests/manos.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const abrir = () => app.abrir('scan_documentos', { usuario: 'demo' });
const subidas = () =>
  app.kiv3.peticiones.filter(({ servicio }) => servicio === 'GAD_graba').map(({ valores }) => valores);

const elegir = (pagina: Page, nombre: string, contenido: string | number, boton = 'Elegir archivo') =>
  elegirArchivo(pagina, () => tocar(pagina, boton), { nombre, contenido });

async function fotografiar(pagina: Page): Promise<string> {
  const foto = await pagina.evaluate(() => {
    const hoja = document.createElement('canvas');
    hoja.getContext('2d')?.fillRect(10, 10, 50, 50);
    return hoja.toDataURL('image/jpeg').replace(/^.*,/, '');
  });
  await tocar(pagina, 'Tomar foto');
  await tocar(pagina, 'Tomar fotografía');
  await pagina.evaluate((foto) => window.aparato.fotografiar(foto), foto);
  await pagina.getByAltText('IMG.jpg').waitFor();
  return foto;
}

test('a photographed paper is stored, found again and downloaded as it was', async () => {
  const pagina = await abrir();
  await tocar(pagina, 'Guardar');
  await pagina.getByText('Falta').first().waitFor();
  expect(subidas()).toEqual([]);

  const foto = await fotografiar(pagina);
  await pagina.getByLabel('Comentario').fill('100% & más #1');
  await pagina.getByLabel('Referencia').fill('Recibo + taxi #2 & más');
  await dice(pagina, 'Se guarda como “Recibo + taxi #2 & más.jpg”');
  await pagina.getByLabel('Visualizar').check();
  await pagina.getByLabel('Repositorio').selectOption('Mis archivos no relacionados');
  await pagina.getByRole('heading', { name: 'Mis archivos no relacionados' }).waitFor();
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'Se guardó “Recibo + taxi #2 & más.jpg”.');
  expect([...(subidas()[0] ?? [])].slice(1)).toEqual([
    ['vDocCat', 'NO_RELACION'],
    ['vRegRel', '1'],
    ['vDocNom', 'Recibo + taxi #2 & más.jpg'],
    ['vExt', 'jpg'],
    ['vData', `data:image/png;base64,${foto}`],
    ['vPriv', '0'],
    ['vWeb', '1'],
    ['vCom', '100% & más #1'],
  ]);
  await tocar(pagina, 'Ver el documento');
  await pagina.locator('.ficha', { hasText: 'Recibo + taxi #2 & más.jpg' }).tap();
  await tocar(pagina, 'Descargar');
  await pagina.getByRole('button', { name: 'Abrir' }).waitFor();
  const copia = await pagina.evaluate(async () => {
    const { disco } = window.aparato;
    const archivo = await disco.leer((await disco.todas())[0] ?? '');
    return [...new Uint8Array((await archivo?.arrayBuffer()) ?? new ArrayBuffer())];
  });
  expect(Buffer.from(copia).toString('base64')).toBe(foto);
});

test('only a file that fits into one address is taken', async () => {
  const pagina = await abrir();
  // White pictures become much longer in an address than text does.
  await elegirArchivo(pagina, () => tocar(pagina, 'Elegir archivo'), {
    nombre: 'blanco.bmp',
    contenido: 600_000,
    relleno: 255,
  });
  await dice(pagina, '“blanco.bmp” pesa 585.94 Kb y solo se puede subir hasta 488.27 Kb.');
  await tocar(pagina, 'Ok');
  await elegir(pagina, 'grande.pdf', 3_000_000);
  await dice(pagina, '“grande.pdf” pesa 2.86 Mb y solo se puede subir hasta 1.43 Mb.');
  await tocar(pagina, 'Ok');
  await elegir(pagina, 'justo.pdf', 1_499_000);
  await pagina.getByLabel('Comentario').fill('Casi no cabe');
  await tocar(pagina, 'Guardar');
  await pagina
    .getByText('Se guardó “justo.pdf”. No aparece en “Mis archivos digitales”')
    .waitFor({ timeout: 25_000 });
  // Hidden from the system, it stands in the list of what is.
  await tocar(pagina, 'Ver el documento');
  await pagina.locator('.ficha', { hasText: 'justo.pdf' }).waitFor();
});

test('what the server doesn’t take stays in the form, and nothing is lost with the session', async () => {
  const pagina = await abrir();
  await elegir(pagina, 'Contrato.pdf', '%PDF-1.4');
  await pagina.getByLabel('Comentario').fill('Firmado');
  app.kiv3.averias.push({ en: 'GAD_graba', falla: 'corte' });
  await tocar(pagina, 'Guardar');
  await dice(pagina, 'hasta ahora no tiene “Contrato.pdf”');
  await tocar(pagina, 'Ok');

  app.kiv3.averias.length = 0;
  app.kiv3.averias.push({ en: 'GAD_graba', respuesta: [{ ERR: 'Sesion no valida' }] });
  await pagina.clock.install();
  await tocar(pagina, 'Guardar');
  // The last attempt may still be on its way for a while.
  await pagina.clock.fastForward(20_000);
  await dice(pagina, 'El Administrador KIV3 ha reiniciado el Servidor');
  await tocar(pagina, 'Ok');
  await pagina.waitForURL(/index/);
  await entrar(pagina);
  await pagina.goto(pagina.url().replace('inicio', 'scan_documentos'));
  await pagina.getByText('Contrato.pdf').first().waitFor();
  expect(await pagina.getByLabel('Comentario').inputValue()).toBe('Firmado');
});

test('a document leaves although the server says nothing of equal ones, and its user reads that it has not left yet', async () => {
  const pagina = await abrir();
  await dice(pagina, 'Así no aparecerá en “Mis archivos digitales”.');
  await elegir(pagina, 'Lento.pdf', '%PDF-1.4');
  await pagina.getByLabel('Comentario').fill('Firmado');
  await pagina.clock.install();
  app.kiv3.averias.push({ en: 'GAD_Lista', falla: 'silencio', veces: 1 });
  await tocar(pagina, 'Guardar');
  await pagina.getByText('Preparando “Lento.pdf”.').waitFor({ state: 'attached' });
  await expect.poll(() => app.kiv3.averias.length).toBe(0);
  await pagina.clock.fastForward(15_000);
  await dice(pagina, 'Se guardó “Lento.pdf”.');
});

test('a document is given up only after a question, by its button, the menu and the device’s own', async () => {
  const pagina = await abrir();
  await fotografiar(pagina);
  const pregunta = pagina.getByText('El documento no está guardado.');
  await tocar(pagina, 'Menú');
  await pagina.getByRole('link', { name: 'Inicio' }).last().tap();
  await pregunta.waitFor();
  await tocar(pagina, 'Seguir aquí');
  await pregunta.waitFor({ state: 'detached' });
  await pagina.evaluate(() => window.aparato.atras());
  await pagina.evaluate(() => window.aparato.atras());
  await pregunta.waitFor();
  await tocar(pagina, 'Descartar');
  await pagina.getByRole('button', { name: 'Tomar foto' }).waitFor();
});

test('in a browser a picture is chosen among files, below 10 MB', async () => {
  const pagina = await abrir();
  await pagina.addInitScript(() => {
    delete window.puente;
  });
  await pagina.reload();
  await pagina.getByLabel('Comentario').fill('Escrito antes');
  await elegir(pagina, 'foto.png', 10_485_760, 'Tomar foto');
  await dice(pagina, '¡Error! Tamaño máximo 10MB');
  await tocar(pagina, 'Ok');
  await elegir(pagina, 'foto.png', 'no soy una foto', 'Tomar foto');
  await dice(pagina, 'Este archivo no se puede leer como imagen.');
  expect(await pagina.getByLabel('Comentario').inputValue()).toBe('Escrito antes');
});

/** Scans a sheet whose picture is a large file, because nothing in it repeats. */
const escanearRuido = (pagina: Page, ancho: number, alto: number) =>
  pagina.evaluate(
    ([ancho, alto]) => {
      const hoja = Object.assign(document.createElement('canvas'), { width: ancho, height: alto });
      let azar = 1;
      const puntos = Uint32Array.from({ length: ancho * alto }, () => {
        azar ^= azar << 13;
        azar ^= azar >>> 17;
        azar ^= azar << 5;
        return azar | 0xff000000;
      });
      const imagen = new ImageData(new Uint8ClampedArray(puntos.buffer), ancho);
      hoja.getContext('2d')?.putImageData(imagen, 0, 0);
      window.aparato.fotografiar(hoja.toDataURL('image/jpeg').replace(/^.*,/, ''));
    },
    [ancho, alto] as const,
  );

test('a scanned sheet is made smaller by quarters until it fits; not every edition has the scanner', async () => {
  const pagina = await abrir();
  await tocar(pagina, 'Tomar foto');
  await tocar(pagina, 'Escanear documento');
  await escanearRuido(pagina, 1200, 960);
  const imagen = pagina.getByAltText('IMG.jpg');
  await imagen.waitFor();
  const medida = await imagen.evaluate((una: HTMLImageElement) => [una.naturalWidth, una.naturalHeight]);
  expect([
    [900, 720],
    [675, 540],
  ]).toContainEqual(medida);
  const [kb = ''] =
    (await pagina.locator('.dato', { hasText: 'Tamaño' }).innerText()).match(/[\d.]+(?= Kb)/) ?? [];
  expect(Number(kb)).toBeLessThanOrEqual(750_000 / 1024);

  await tocar(pagina, 'Volver a empezar');
  await tocar(pagina, 'Descartar');
  await pagina.evaluate(() => localStorage.setItem('app', 'standard'));
  await tocar(pagina, 'Tomar foto');
  expect(await pagina.getByRole('dialog').getByRole('button').allInnerTexts()).toEqual([
    'Capturar imagen',
    'Seleccionar desde galería',
    'Cancelar',
  ]);
});
