import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { escanear, listo, tocar } from '../../tests/manos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

const abrir = (pagina: string, aparato = {}) =>
  app.abrir(pagina, { usuario: 'demo', aparato: { forma: 'terminal', ...aparato } });

/** Opens a product by its code. */
async function ver(pagina: Page, codigo: string): Promise<void> {
  await escanear(pagina, codigo);
  await pagina.locator('#modinv_detalles').getByText(codigo).first().waitFor({ state: 'attached' });
  await listo(pagina);
}

const elegirPestana = (pagina: Page, name: string) => pagina.getByRole('tab', { name }).tap();

const relacionar = (corp: string, tipo: string, notas: Record<string, string>) => {
  app.kiv3.ejecutar('DELETE FROM INVT_Produccion_Recetas WHERE [PRODUCT ID CORP] = ?', [corp]);
  for (const [codigo, nota] of Object.entries(notas))
    app.kiv3.ejecutar(
      'INSERT INTO INVT_Produccion_Recetas ([PROD ID DET], [PRODUCT ID CORP], ING_EGR, NOTES) VALUES (?, ?, ?, ?)',
      [codigo, corp, tipo, nota],
    );
};

test('a product shows its record, what goes with it, and its stock by branch', async () => {
  relacionar('ABA0001-01', 'ALT', { LAC0002: 'Con leche', 'NO-ESTA': 'Nada', ABA0003: 'Otro grano' });
  const pagina = await abrir('inventario');
  await ver(pagina, 'ABA0001');
  expect(await pagina.textContent('#modinv_d_titulo')).toBe('Arroz blanco súper extra Don Mateo 1 kg');
  await pagina.locator('#modinv_d_grupo').getByText('Abarrotes').waitFor();
  await pagina.locator('#modinv_d_subgrupo').getByText('Granos y harinas').waitFor();

  await elegirPestana(pagina, 'Relacionados');
  const alternativos = pagina.locator('#modinv_d_alternativos .producto');
  await alternativos.nth(1).waitFor();
  const notas = await alternativos.evaluateAll((filas) =>
    filas.map((fila) => [
      fila.querySelector('strong')?.textContent,
      fila.querySelector('.nota')?.textContent,
    ]),
  );
  expect(Object.fromEntries(notas)).toEqual({ LAC0002: 'Con leche', ABA0003: 'Otro grano' });
  await pagina.getByText('Sin productos complementarios').waitFor();
  await pagina.getByText('Ficha técnica').waitFor();

  await elegirPestana(pagina, 'Existencias');
  const [saldo] = app.kiv3.filas<{ oh: number; libre: number }>(
    `SELECT sum(OH) oh, sum(AVAILABLE) libre FROM INVT_Bodegas_Saldos WHERE PRODUCT_ID_CORP = 'ABA0001-01'`,
  );
  const pie = await pagina.locator('.existencias tfoot td').allInnerTexts();
  expect([pie[1], pie[3]]).toEqual([String(saldo?.oh), String(saldo?.libre)]);
  expect(await pagina.locator('.existencias tbody th').allInnerTexts()).toEqual([
    'León',
    'Zapopan',
    'Guadalajara Matriz',
  ]);
});

test('a related product opens in place of the first, and the way back leads to the document below', async () => {
  relacionar('ABA0001-01', 'ALT', { ABA0003: '' });
  const pagina = await abrir('transfer_bodegas');
  await tocar(pagina, 'Nueva transferencia');
  await listo(pagina);
  await pagina.tap('#tab1');
  await pagina.fill('#var_items_busq', 'ABA0001');
  await pagina.press('#var_items_busq', 'Enter');
  await pagina.locator('#modinv_b_items .producto').tap();
  await tocar(pagina, 'Agregar');
  await pagina.locator('#pn_productos .ficha').tap();
  await tocar(pagina, 'Ver producto');
  await elegirPestana(pagina, 'Relacionados');
  await pagina.locator('#modinv_detalles').getByText('ABA0003').click();
  await pagina.locator('#modinv_detalles').getByRole('button', { name: 'Ver producto' }).tap();
  await pagina.locator('#info_almacen').getByText('ABA0003').waitFor();
  await listo(pagina);
  await tocar(pagina, 'Volver');
  expect(await pagina.isVisible('#v_nevo_egreso'), 'not the picker that was closed').toBe(true);
});

test('what comes late of one product is not shown with the next', async () => {
  relacionar('ABA0001-01', 'ALT', { ABA0003: '' });
  const pagina = await abrir('inventario');
  const soltar = await retener(pagina, /ABA0001-01.*ALT/);
  await ver(pagina, 'ABA0001');
  await ver(pagina, 'ENL0001');
  await soltar();
  expect(await pagina.textContent('#modinv_d_alternativos')).not.toContain('ABA0003');
});

test('users who may not see stock see none, and no tab for it', async () => {
  relacionar('ABA0001-01', 'ALT', { ABA0003: '' });
  const pagina = await abrir('inventario');
  await pagina.evaluate(() => localStorage.setItem('ocultar_existencias', 'true'));
  await ver(pagina, 'ABA0001');
  expect(await pagina.getByRole('tab', { name: 'Existencias' }).isDisabled()).toBe(true);
  await elegirPestana(pagina, 'Relacionados');
  expect(await pagina.locator('#modinv_d_alternativos .producto').innerText()).not.toContain('KG');
});

test('a record that is missing, lost or full of holes leaves the user free', async () => {
  const pagina = await abrir('inventario');
  const vacio = Object.fromEntries(Array.from({ length: 19 }, (_, n) => [`c${n + 1}`, null]));
  for (const [averia, aviso] of [
    [{ respuesta: [] }, 'Este producto no existe.'],
    [{ falla: 'corte' }, 'No se pudo cargar'],
    [{ respuesta: [vacio] }, 'Facilidad de venta'],
  ] as const) {
    app.kiv3.averias.splice(0, 1, { en: /CATEGORY/, ...averia });
    await escanear(pagina, 'ABA0001');
    await pagina.locator('#info_almacen').getByText(aviso).waitFor();
    if ('falla' in averia) await tocar(pagina, 'Ok');
    await listo(pagina);
    await expect.poll(() => pagina.locator('#modinv_detalles [aria-label=Cargando]').count()).toBe(0);
    await tocar(pagina, 'Volver');
    expect(await pagina.isVisible('#modinv_busqueda')).toBe(true);
  }
});

/** Takes a picture that the page draws in one colour. */
async function fotografiar(pagina: Page, color: string): Promise<void> {
  await tocar(pagina, 'Cambiar foto');
  await tocar(pagina, 'Capturar imagen');
  await pagina.evaluate((color) => {
    const hoja = document.createElement('canvas');
    const pincel = hoja.getContext('2d') as CanvasRenderingContext2D;
    pincel.fillStyle = color;
    pincel.fillRect(0, 0, 300, 150);
    return window.aparato.fotografiar(hoja.toDataURL().replace(/^.*,/, ''));
  }, color);
  await pagina.getByRole('button', { name: 'Guardar fotos' }).waitFor();
}

/** Runs in the page: the colour of a picture's first point. */
async function coloresDe(direccion: string): Promise<number[]> {
  const imagen = new Image();
  imagen.src = direccion;
  await imagen.decode();
  const pincel = new OffscreenCanvas(1, 1).getContext('2d') as OffscreenCanvasRenderingContext2D;
  pincel.drawImage(imagen, 0, 0);
  return [...pincel.getImageData(0, 0, 1, 1).data].slice(0, 3);
}

const fotos = (codigo: string) =>
  app.kiv3
    .filas<{ Posicion: number; Fotografia: string }>(
      'SELECT Posicion, Fotografia FROM SIST_Imagenes WHERE Referencia = ? ORDER BY Posicion',
      [`${codigo}-01`],
    )
    .map(({ Posicion, Fotografia }) => [Posicion, Fotografia.startsWith('iVBOR')]);

async function abrirFotos(codigo: string): Promise<Page> {
  const pagina = await abrir('inventario?menu=15&tipo=ALMACEN');
  // The third photo stands where the stock does elsewhere.
  await pagina.evaluate(() => localStorage.setItem('ocultar_existencias', 'true'));
  await pagina.fill('#modinv_b_var', codigo);
  await pagina.press('#modinv_b_var', 'Enter');
  await pagina.locator('#modinv_b_items .producto').click();
  await pagina.locator('#camera_2').waitFor();
  await listo(pagina);
  return pagina;
}

test('no address lets a user keep up photos who has no right to it', async () => {
  const pagina = await abrir('inventario');
  await pagina.evaluate(() => localStorage.setItem('lista_accesos', '{"ADFotPro":0}'));
  await pagina.goto(`${pagina.url()}?menu=4&tipo=ALMACEN`);
  await ver(pagina, 'ABA0001');
  expect(await pagina.getByRole('tab', { name: 'Foto 2' }).count()).toBe(0);
});

test('photos are replaced and added together, and the product shows them', async () => {
  const pagina = await abrirFotos('LAC0002');
  expect(fotos('LAC0002')).toEqual([[1, false]]);
  await fotografiar(pagina, 'red');
  await elegirPestana(pagina, 'Foto 3');
  await pagina.locator('#circle_3.actual').waitFor();
  // A swipe leads to a photo as its tab does.
  await pagina.locator('.slider').evaluate((pista) => pista.scrollTo(pista.clientWidth, 0));
  await pagina.getByRole('tab', { name: 'Foto 2', selected: true }).waitFor();
  await elegirPestana(pagina, 'Foto 3');
  await fotografiar(pagina, 'blue');
  await tocar(pagina, 'Guardar fotos');
  await pagina.getByAltText('Foto 3').waitFor({ state: 'attached' });
  await listo(pagina);
  expect(fotos('LAC0002')).toEqual([
    [1, true],
    [3, true],
  ]);
  expect(await pagina.isVisible('#almacen_save')).toBe(false);
  expect(await pagina.getByAltText('Sin foto 2').count()).toBe(1);
});

test('a photo that didn’t arrive stays, and is not lost without a question', async () => {
  const pagina = await abrirFotos('LAC0003');
  await fotografiar(pagina, 'red');
  app.kiv3.averias.push({ en: /Web_SQL_Sist_Imagenes/, falla: 'corte', veces: 1 });
  await tocar(pagina, 'Guardar fotos');
  await pagina.getByText('hasta ahora no tiene la foto').waitFor();
  await tocar(pagina, 'Ok');
  await listo(pagina);
  await tocar(pagina, 'Volver');
  await pagina.getByText('Sus cambios se borrarán. ¿Está seguro?').waitFor();
  await tocar(pagina, 'Cancelar');
  await pagina.evaluate(() => window.aparato.escanear('BEB0003'));
  await pagina.getByText('Guarda las fotos nuevas').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.getByAltText('Foto 1').waitFor();
  await tocar(pagina, 'Guardar fotos');
  await pagina.locator('#almacen_save').waitFor({ state: 'hidden' });
  await tocar(pagina, 'Volver');
  await pagina.locator('#modinv_busqueda').waitFor();
});

test('a photo taken while the stored ones are still on their way shows at once, and stays', async () => {
  const pagina = await abrir('inventario', { edicion: 'warehouses' });
  const soltar = await retener(pagina, /Fotografia/);
  await ver(pagina, 'ABA0001');
  await fotografiar(pagina, 'red');
  await pagina.getByAltText('Foto 2 sin cargar').waitFor({ state: 'attached' });
  await soltar();
  await pagina.getByAltText('Foto 2', { exact: true }).waitFor({ state: 'attached' });
  const foto = await pagina.getByAltText('Foto 1').getAttribute('src');
  expect(await pagina.evaluate(coloresDe, foto ?? '')).toEqual([255, 0, 0]);
});

test('photos that were still on their way when another one was stored do not take its place', async () => {
  const respuesta = app.kiv3.filas(
    `SELECT Fotografia c1, Posicion c2 FROM SIST_Imagenes WHERE Referencia = 'ABA0003-01'`,
  );
  let llegar = () => {};
  const hasta = new Promise<void>((listo) => {
    llegar = listo;
  });
  app.kiv3.averias.push({ en: /Fotografia, Posicion/, respuesta, hasta, veces: 1 });
  const pagina = await abrir('inventario', { edicion: 'warehouses' });
  await ver(pagina, 'ABA0003');
  await fotografiar(pagina, 'red');
  await tocar(pagina, 'Guardar fotos');
  await tocar(pagina, 'Reemplazar');
  await pagina.locator('#almacen_save').waitFor({ state: 'hidden' });
  llegar();
  const foto = await pagina.getByAltText('Foto 1').getAttribute('src');
  expect(await pagina.evaluate(coloresDe, foto ?? '')).toEqual([255, 0, 0]);
});

test('where the stored photos could not be read, a new one replaces none of them unasked', async () => {
  const pagina = await abrir('inventario', { edicion: 'warehouses' });
  app.kiv3.averias.push({ en: /Fotografia, Posicion/, falla: 'error 500' });
  await ver(pagina, 'ABA0002');
  await pagina.getByText('No se pudieron cargar las fotos.').waitFor();
  await fotografiar(pagina, 'red');
  await pagina.getByAltText('Foto 1').waitFor();
  const antes = fotos('ABA0002');
  for (const respuesta of ['Cancelar', 'Reemplazar']) {
    expect(fotos('ABA0002')).toEqual(antes);
    await tocar(pagina, 'Guardar fotos');
    await pagina.getByText('Ya hay una foto guardada en el lugar 1.').waitFor();
    await tocar(pagina, respuesta);
  }
  await expect.poll(() => fotos('ABA0002')[0]).toEqual([1, true]);
});

test('the warehouses edition offers the camera, but not where products are only looked up', async () => {
  const pagina = await abrir('inventario', { edicion: 'warehouses' });
  await ver(pagina, 'ABA0002');
  expect(await pagina.isVisible('#almacen_camara')).toBe(true);
  await pagina.goto(pagina.url().replace('inventario.html', 'conteo_fisico.html?_Conteo'));
  await pagina.locator('#modconteo_conteos .ficha').first().tap();
  await pagina.locator('.tarjeta-linea .ficha').first().tap();
  await tocar(pagina, 'Ver producto');
  await pagina.locator('#modinv_detalles').waitFor();
  expect(await pagina.isVisible('#almacen_camara')).toBe(false);
});
