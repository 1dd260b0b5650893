import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { usarApp } from '../../tests/app.ts';
import { conLineasAnteriores } from '../../tests/borradores.ts';
import { cortados } from '../../tests/importes.ts';
import { esperarServidor, listo, pestana, tocar } from '../../tests/manos.ts';
import { texto } from '../../tests/pedidos.ts';

const app = usarApp();

async function agregar(pagina: Page, codigo: string, veces = 1): Promise<void> {
  await pagina.fill('#modinv_b_var', codigo);
  await pagina.press('#modinv_b_var', 'Enter');
  await pagina.locator('#modinv_b_items .producto').getByText(codigo).tap();
  for (let n = 0; n < veces; n++) await tocar(pagina, 'Agregar');
}

const facturas = () => app.kiv3.filas('SELECT * FROM SRV_Facturas ORDER BY NUMERO DESC');

/** The page has begun again, with an empty cart and the products in front. */
const empezada = (pagina: Page) => pagina.locator('#carrito_num_1').getByText('0', { exact: true }).waitFor();

test('a cart is filled and sent, and stays as it was when the server refuses it', async () => {
  const pagina = await app.abrir('catalogo?_NORMAL', { usuario: 'demo' });
  await agregar(pagina, 'ABA0001', 2);
  expect(await pagina.locator('.producto .burbuja_item').textContent()).toBe('2');
  await agregar(pagina, 'BEB0001');
  await pestana(pagina, 'Carrito');
  expect(await texto(pagina, 'carrito_num_2')).toBe('3');
  await tocar(pagina, 'Enviar');
  await pagina.locator('.campo.falta').waitFor();
  await pagina.fill('#carrito_referencia', 'Mesa 4 & 5');
  const respuesta = [{ c2: '' }, { c2: 'Error: TOKEN vencido' }];
  app.kiv3.averias.push({ en: 'movil_fac_no_confirm', respuesta, veces: 1 });
  for (const dicho of ['Error: TOKEN vencido', 'OK: factura sin confirmar']) {
    await tocar(pagina, 'Enviar');
    await pagina.getByText('¿Está seguro de enviar?', { exact: true }).waitFor();
    await tocar(pagina, 'OK');
    await pagina.getByText(dicho).waitFor();
    await tocar(pagina, 'Ok');
  }
  await empezada(pagina);
  expect(facturas()[0]).toMatchObject({ REFERENCIA: 'Mesa 4 & 5' });
});

test('a related product is the company’s own at its customer’s price, and none that is blocked gets into a cart or out of it', async () => {
  const receta =
    'INSERT INTO INVT_Produccion_Recetas ([PROD ID DET], [PRODUCT ID CORP], ING_EGR) VALUES (?, ?, ?)';
  for (const codigo of ['ENL0002', 'LAC0001']) app.kiv3.ejecutar(receta, [codigo, 'ABA0001-01', 'CMP']);
  const bloquear = (codigo: string) =>
    app.kiv3.ejecutar("UPDATE INVT_Ficha_Principal SET ESTATUS_PRODUCTO = 'true' WHERE PRODUCT_ID = ?", [
      codigo,
    ]);
  bloquear('ENL0002');
  // Another company sells something else under the same code.
  app.kiv3.ejecutar(
    "INSERT INTO INVT_Ficha_Principal (PRODUCT_ID, PRODUCT_ID_CORP, corp, PRODUCT_NAME, SELL) VALUES ('LAC0001', 'LAC0001-02', '02', 'Ajeno', 1.25)",
  );
  app.kiv3.ejecutar("UPDATE SRV_Precios SET PRECIO = 24.75 WHERE PRODUCT_ID = 'LAC0001'");
  const pagina = await app.abrir('catalogo', { usuario: 'demo' });
  await agregar(pagina, 'ABA0001', 0);
  app.kiv3.averias.push({ en: 'Produc_precio_Ped2', falla: 'error 500', veces: 1 });
  await tocar(pagina, 'Ver producto');
  await pagina.getByRole('tab', { name: 'Relacionados' }).tap();
  await tocar(pagina, 'Reintentar');
  const relacionados = pagina.locator('#modinv_d_complementarios .producto');
  await relacionados.getByText('ENL0002').tap();
  await tocar(pagina, 'Agregar');
  await pagina.getByText('Producto ENL0002 bloqueado').waitFor();
  await tocar(pagina, 'Ok');
  expect(await relacionados.getByText('LAC0001').count()).toBe(1);
  await relacionados.getByText('LAC0001').tap();
  await tocar(pagina, 'Agregar');
  await pagina.getByText('Agregado al carrito').waitFor();
  await tocar(pagina, 'Volver');
  await pestana(pagina, 'Carrito');
  const enCarrito = await pagina.textContent('#carrito_productos');
  expect(enCarrito).toContain('24.75');
  expect(enCarrito).not.toMatch(/ENL0002|1\.25/);

  const antes = facturas().length;
  bloquear('LAC0001');
  await pagina.fill('#carrito_referencia', 'Mesa 2');
  app.kiv3.averias.push({ en: /ESTATUS_PRODUCTO=true/, falla: 'error 500', veces: 1 });
  for (const dicho of ['El servidor no pudo responder', 'Producto LAC0001 bloqueado']) {
    await tocar(pagina, 'Enviar');
    await tocar(pagina, 'OK');
    await pagina.getByText(dicho).waitFor();
    await tocar(pagina, 'Ok');
  }
  expect(facturas().length).toBe(antes);
});

test('the digital catalogue shows what the cart holds of the product in front, and comes back after a sending', async () => {
  const pagina = await app.abrir('catalogo?_DIGITAL', { usuario: 'demo' });
  await pagina.locator('#modinv_b_items').getByText('CUI0007').waitFor();
  await tocar(pagina, 'Agregar al carrito');
  await tocar(pagina, 'Agregar al carrito');
  expect(await pagina.textContent('.burbuja_item')).toBe('2');
  await pagina.locator('.pasarela:visible').evaluate((tira) => tira.scrollBy(150, 0));
  await pagina.locator('#modinv_b_items').getByText('CUI0007').waitFor({ state: 'detached' });
  expect(await pagina.locator('.burbuja_item').count()).toBe(0);
  await pestana(pagina, 'Carrito');
  await pagina.fill('#carrito_referencia', 'Luis');
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'OK');
  await tocar(pagina, 'Ok');
  await empezada(pagina);
  expect(pagina.url()).toMatch(/_DIGITAL$/);
  expect(facturas()[0]).toMatchObject({ REFERENCIA: 'Luis' });
});

test('a kept cart is sent from its own branch, and again only by a user who knows that it may have arrived', async () => {
  // Its first start was cut short, and this page has no databases yet that could mend that.
  const pagina = await app.abrir('1', { usuario: 'demo' });
  await pagina.evaluate(async () => {
    const raiz = await navigator.storage.getDirectory();
    const pozo = await raiz.getDirectoryHandle('.opfs-sahpool', { create: true });
    const archivos = await pozo.getDirectoryHandle('.opaque', { create: true });
    await archivos.getFileHandle('uno', { create: true });
  });
  await pagina.goto(pagina.url().replace('1.html', 'catalogo.html?_NORMAL'));
  await agregar(pagina, 'ABA0001');
  await pestana(pagina, 'Carrito');
  await pagina.fill('#carrito_referencia', 'Mesa 19');
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Aceptar');
  await pagina.waitForURL(/catalogo\.html$/);
  await pagina.goto(pagina.url().replace('catalogo', 'carritos'));
  await pagina.getByText('Mesa 19').tap();
  await pagina.locator('#carrito_productos').getByText('ABA0001').waitFor();
  expect(await pagina.isDisabled('#carrito_referencia')).toBe(true);

  const enSucursal = (sucursal: string) =>
    pagina.evaluate((sucursal) => localStorage.setItem('id_suc_kiv', sucursal), sucursal);
  await enSucursal('999');
  await pagina.goto(pagina.url().replace(/catalogo.*/, 'carritos.html'));
  await pagina.getByText('Guadalajara Matriz').waitFor();
  await pagina.getByText('Mesa 19').tap();
  await pagina.locator('#carrito_productos').getByText('ABA0001').waitFor();
  await tocar(pagina, 'Enviar');
  await pagina.getByText('cambia a su sucursal: Guadalajara Matriz, Distribuidora').waitFor();
  await tocar(pagina, 'Ok');
  await enSucursal('001');

  const antes = facturas().length;
  app.kiv3.averias.push({ en: 'movil_fac_no_confirm', falla: 'a medias', veces: 1 });
  // A company's network without internet is none to the device, yet leads to its server.
  await pagina.evaluate(() => Object.defineProperty(navigator, 'onLine', { get: () => false }));
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'OK');
  await pagina.getByText('Es posible que el servidor ya tenga').waitFor();
  await pagina.reload();
  await pagina.locator('#carrito_productos').getByText('ABA0001').waitFor();
  await esperarServidor(pagina);
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'Ya está en el KIV3');
  await tocar(pagina, 'Sí, está ahí');
  await pagina.waitForURL(/catalogo\.html$/);
  expect(facturas().length).toBe(antes + 1);
  await pagina.goto(pagina.url().replace('catalogo', 'carritos'));
  await pagina.getByText('Sin registros').waitFor();
});

test('kept carts are listed anew when their user comes back to them', async () => {
  const pagina = await app.abrir('carritos', { usuario: 'demo' });
  await pagina.getByText('Sin registros').waitFor();
  const otra = await pagina.context().newPage();
  await otra.goto(pagina.url().replace('carritos.html', 'catalogo.html?_NORMAL'));
  await agregar(otra, 'ABA0001');
  await pestana(otra, 'Carrito');
  await otra.fill('#carrito_referencia', 'Mesa 7');
  await tocar(otra, 'Guardar');
  await tocar(otra, 'Aceptar');
  await otra.waitForURL(/catalogo\.html$/);
  await pagina.evaluate(() => {
    localStorage.setItem('QS_MON', 'US');
    window.aparato.reanudar();
  });
  await pagina.getByText('Mesa 7').waitFor();
  await pagina.getByText(/\d US$/).waitFor();
});

test('a price and what it adds up to are read to their last digit on the narrowest phone', async () => {
  app.kiv3.ejecutar("UPDATE SRV_Precios SET PRECIO = 1234567890.12 WHERE PRODUCT_ID = 'ABA0002'");
  const pagina = await app.abrir('catalogo?_NORMAL', { usuario: 'demo', ancho: 320 });
  await agregar(pagina, 'ABA0002');
  expect(await cortados(pagina), 'catalogue').toEqual([]);
  await pestana(pagina, 'Carrito');
  await pagina.fill('#carrito_referencia', 'Mesa 21');
  expect(await cortados(pagina), 'cart').toEqual([]);
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Aceptar');
  await pagina.waitForURL(/catalogo\.html$/);
  await pagina.goto(pagina.url().replace('catalogo', 'carritos'));
  await pagina.getByText('890.12').waitFor();
  expect(await cortados(pagina), 'kept carts').toEqual([]);
});

test('what was added to a cart after it left without an answer stays to be sent', async () => {
  const pagina = await app.abrir('catalogo', { usuario: 'demo' });
  await agregar(pagina, 'ABA0001');
  await pestana(pagina, 'Carrito');
  await pagina.fill('#carrito_referencia', 'Mesa 20');
  app.kiv3.averias.push({ en: 'movil_fac_no_confirm', falla: 'a medias', veces: 1 });
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'OK');
  await tocar(pagina, 'Ok');
  await esperarServidor(pagina);
  await pestana(pagina, 'Catálogo');
  await agregar(pagina, 'BEB0001');
  await pestana(pagina, 'Carrito');
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'Ya está en el KIV3');
  await tocar(pagina, 'Sí, está ahí');
  await pagina.getByText('sin tus últimos cambios').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.locator('#carrito_productos').getByText('ABA0001').tap();
  await tocar(pagina, 'Quitar');
  await tocar(pagina, 'Aceptar');
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'OK');
  await pagina.getByText('OK: factura sin confirmar').waitFor();
  const enviadas = app.kiv3.peticiones.filter(({ servicio }) => servicio === 'movil_fac_no_confirm');
  expect(enviadas.slice(-2).map(({ valores }) => valores.get('vData2')?.split('|')[0])).toEqual([
    'ABA0001',
    'BEB0001',
  ]);
});

/** Runs in the page: the cart as the device keeps it by now. */
const enDisco = () =>
  new Promise<string>((listo) => {
    const apertura = indexedDB.open('carrito');
    apertura.onsuccess = () => {
      const lectura = apertura.result.transaction('carrito').objectStore('carrito').getAll();
      lectura.onsuccess = () => {
        apertura.result.close();
        listo(JSON.stringify(lectura.result));
      };
    };
  });

test('an unsaved cart outlives the app, until its user gives it up', async () => {
  const pagina = await app.abrir('inicio', { usuario: 'demo' });
  await pagina.goto(pagina.url().replace('inicio', 'catalogo'));
  await agregar(pagina, 'ABA0001');
  await pestana(pagina, 'Carrito');
  await pagina.fill('#carrito_referencia', 'Mesa 7');
  await expect.poll(() => pagina.evaluate(enDisco)).toContain('Mesa 7');
  // The device ended the app, and its user opens it again.
  await pagina.reload();
  await pagina.locator('#carrito_productos').getByText('ABA0001').waitFor();
  expect(await pagina.inputValue('#carrito_referencia')).toBe('Mesa 7');
  const atras = () => pagina.evaluate(() => window.aparato.atras());
  await atras();
  for (const respuesta of ['Cancelar', 'OK']) {
    await atras();
    await pagina.getByText('Sus cambios se borrarán').last().waitFor();
    await tocar(pagina, respuesta);
  }
  await pagina.waitForURL(/inicio/);
  await pagina.goto(pagina.url().replace('inicio', 'catalogo'));
  await pagina.locator('#modinv_b_var').waitFor();
  await listo(pagina);
  expect(await pagina.textContent('#carrito_productos')).toContain('Sin registros');
});

test('a cart that an earlier version left unsaved is sent with the lines that it had', async () => {
  const pagina = await app.abrir('catalogo', { usuario: 'demo' });
  await agregar(pagina, 'ABA0001');
  await pestana(pagina, 'Carrito');
  await pagina.fill('#carrito_referencia', 'Mesa 8');
  await expect.poll(() => pagina.evaluate(enDisco)).toContain('Mesa 8');
  const linea = { c1: 'ABA0002', c2: 'Frijol de antes', c3: 'PZA', c8: 90, c10: 31.5, pu: 31.5, cantidad: 4 };
  await conLineasAnteriores(pagina, 'carrito', [{ ...linea, num: 0, valor: 126 }]);
  await pagina.locator('#carrito_productos').getByText('Frijol de antes').waitFor();
  await tocar(pagina, 'Enviar');
  await tocar(pagina, 'OK');
  await tocar(pagina, 'Ok');
  const enviadas = app.kiv3.peticiones.filter(({ servicio }) => servicio === 'movil_fac_no_confirm');
  expect(enviadas.at(-1)?.valores.get('vData2')).toBe('ABA0002|4|31.5|0|0|0|');
});

test("the kiosk's catalogue has its name and no side menu", async () => {
  const pagina = await app.abrir('kiosko?_KIOSKO', { usuario: 'demo' });
  await pagina.getByRole('heading', { name: 'KIV3 Kiosco' }).waitFor();
  expect(await pagina.getByRole('button', { name: 'Menú' }).isVisible()).toBe(false);
  await agregar(pagina, 'ABA0001');
  expect(await texto(pagina, 'carrito_num_1')).toBe('1');
});
