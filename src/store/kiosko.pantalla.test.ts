import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { cortados } from '../../tests/importes.ts';
import { listo, tocar } from '../../tests/manos.ts';
import { texto } from '../../tests/pedidos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();

const abrir = (plataforma: 'Android' | 'iOS' = 'Android') =>
  app.abrir('kiosko?_KIOSKO', {
    usuario: 'demo',
    ancho: 768,
    alto: 1024,
    aparato: { edicion: 'kiosk', forma: 'tableta', plataforma },
  });

const enFicha = (pagina: Page, codigo: string) => pagina.locator('#codigo_prod').getByText(codigo).waitFor();

async function decir(pagina: Page, frase: string): Promise<void> {
  const boton = pagina.locator('#button_uxa');
  await boton.dispatchEvent('pointerdown', { pointerId: 1 });
  await pagina.evaluate((frase) => window.aparato.decir(frase), frase);
  await boton.dispatchEvent('pointerup', { pointerId: 1 });
}

test('a shopper looks through a shelf by touch and by voice', async () => {
  const pagina = await abrir();
  await pagina.evaluate(() => window.aparato.atras());
  await tocar(pagina, 'Bebidas');
  await enFicha(pagina, 'BEB');
  const primero = await texto(pagina, 'codigo_prod');
  expect(await texto(pagina, 'precio_prod')).toMatch(/\$ \d+\.\d\d/);
  await decir(pagina, 'siguiente');
  await expect.poll(() => texto(pagina, 'codigo_prod')).not.toBe(primero);
  await decir(pagina, 'imagen uno');
  await pagina.locator('#myModal img').waitFor();
  await decir(pagina, 'cerrar');
  await pagina.locator('#myModal').waitFor({ state: 'hidden' });
  await decir(pagina, 'ayuda');
  await pagina.locator('#uxa_modal').getByText('Código de barras').waitFor();
  await decir(pagina, 'siguiente imagen uno');
  await pagina.locator('#myModal img').waitFor();
  expect(await pagina.isVisible('#uxa_modal'), 'nothing lies over the picture').toBe(false);
  await decir(pagina, 'cerrar');
  await pagina.locator('#myModal').waitFor({ state: 'hidden' });
  expect(await texto(pagina, 'codigo_prod')).toBe(await pagina.locator('.portada').nth(1).getAttribute('id'));
  expect(app.kiv3.peticiones.some(({ servicio }) => servicio === 'Uxa')).toBe(false);
  expect(await pagina.evaluate(() => window.aparato.estado.delante)).toBe(true);

  await tocar(pagina, 'Jugos y tés');
  await listo(pagina);
  await expect.poll(() => texto(pagina, 'codigo_prod')).not.toBe(primero);
  const { valores } = app.kiv3.peticiones.filter(({ servicio }) => servicio === 'v17_busq_prod').at(-1) ?? {};
  expect([valores?.get('gru'), valores?.get('subgru')]).toEqual(['BEB', 'BEB2']);
});

test('a code or a text finds a product, and an answer that comes late changes nothing', async () => {
  const pagina = await abrir();
  await tocar(pagina, 'Escanear');
  expect(await pagina.evaluate(() => window.aparato.camara?.opciones)).toEqual({
    frontal: true,
    conCambio: false,
  });
  const dialogo = pagina.getByRole('dialog');
  const soltar = await retener(pagina, /v17_busq_prod.*BEB0001/);
  await pagina.evaluate(() => window.aparato.escanear('BEB0001'));
  await tocar(pagina, 'Buscar');
  await dialogo.getByRole('button', { name: 'Buscar' }).tap();
  await pagina.getByText('Ingrese nombre, descripción, código...').waitFor();
  await pagina.fill('dialog input', 'LAC0001');
  await dialogo.getByRole('button', { name: 'Buscar' }).tap();
  await enFicha(pagina, 'LAC0001');
  await soltar();
  expect(await texto(pagina, 'codigo_prod')).toBe('LAC0001');
  expect(await pagina.locator('.portada').count()).toBe(1);

  await tocar(pagina, 'Buscar');
  await pagina.fill('dialog input', 'no existe');
  await dialogo.getByRole('button', { name: 'Buscar' }).tap();
  await pagina.getByText('Producto no identificado').waitFor();
  await pagina.locator('#inicio').waitFor();
});

/** From now on only the test lets time pass. */
async function pararReloj(pagina: Page): Promise<void> {
  await pagina.clock.pauseAt((await pagina.evaluate(() => Date.now())) + 100);
}

test('a high price stands whole beside a barcode, and all that is said of its product is in sight', async () => {
  app.kiv3.ejecutar(
    "UPDATE INVT_Ficha_Principal SET PRODUCT_ID = '7501234567890' WHERE PRODUCT_ID = 'BEB0005'",
  );
  app.kiv3.ejecutar(
    "INSERT INTO SRV_Precios (PRODUCT_ID, CORP, LISTA, PRECIO) VALUES ('7501234567890', '01', 1, 1234567.5)",
  );
  app.kiv3.ejecutar(
    `INSERT INTO SIST_Imagenes (Version, Corp, Categoria, Posicion, Referencia, Fotografia)
     SELECT 1, '01', 'I', n.value, '7501234567890-01', Fotografia FROM SIST_Imagenes, json_each('[2,3]') n
     WHERE Referencia = 'BEB0005-01' AND Posicion = 1`,
  );
  const pagina = await abrir();
  const buscar = async (precio: string) => {
    await tocar(pagina, 'Buscar');
    await pagina.fill('dialog input', '7501234567890');
    await pagina.getByRole('dialog').getByRole('button', { name: 'Buscar' }).tap();
    await pagina.getByText(precio).waitFor();
    await pagina.locator('.fotos img').last().waitFor();
  };
  const cabe = async (width: number, height: number) => {
    await pagina.setViewportSize({ width, height });
    expect(await cortados(pagina)).toEqual([]);
    const oculto = await pagina
      .locator('#cuerpo_detalles .sigue')
      .evaluate((ficha) => [ficha.scrollHeight - ficha.clientHeight, ficha.scrollWidth - ficha.clientWidth]);
    expect(oculto, `${width}x${height}`).toEqual([0, 0]);
  };
  await buscar('$ 1,234,567.50');
  await cabe(800, 1280);
  await cabe(768, 1024);
  await cabe(1280, 800);
  await cabe(360, 800);

  app.kiv3.ejecutar(
    "UPDATE INVT_Ficha_Principal SET PRODUCT_NAME = 'Jugo de durazno con pulpa natural 1 L' WHERE PRODUCT_ID = '7501234567890'",
  );
  app.kiv3.ejecutar("UPDATE SRV_Precios SET PRECIO = 125.5 WHERE PRODUCT_ID = '7501234567890'");
  await buscar('$ 125.50');
  await cabe(768, 952);
});

test('a product without a price shows none, and a kiosk that is left begins anew', async () => {
  // The tablet is on before the server. Nobody is there to tap anything.
  app.kiv3.averias.push({ en: 'Geg_Prod_Cate', falla: 'corte', veces: 1 });
  const pagina = await abrir();
  await pagina.getByText('No se pudo cargar').waitFor();
  await pagina.clock.install();
  await pagina.locator('.portadas img').first().waitFor();
  await pararReloj(pagina);
  app.kiv3.averias.push({ en: 'Produc_precio_Ped2', falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Abarrotes');
  await enFicha(pagina, 'ABA');
  expect((await texto(pagina, 'precio_prod'))?.trim()).toBe('');
  await pagina.clock.runFor(20_000);
  await pagina.tap('#codigo_prod');
  await pagina.clock.runFor(29_000);
  expect(await pagina.isVisible('#codigo_prod')).toBe(true);
  await pagina.clock.runFor(1000);
  await pagina.locator('.portadas img').first().waitFor();

  await pagina.clock.resume();
  await tocar(pagina, 'Gestos');
  await tocar(pagina, 'Ok');
  await pagina.getByText('No se pudo usar la cámara').waitFor();
  await pararReloj(pagina);
  await pagina.tap('#panes');
  await pagina.clock.runFor(29_000);
  expect(pagina.url()).toMatch(/1\.html$/);
  await pagina.clock.runFor(1000);
  await pagina.waitForURL(/kiosko\.html\?_KIOSKO$/);
});
