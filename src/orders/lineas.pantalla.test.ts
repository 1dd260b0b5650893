import { afterEach, expect, test } from 'vitest';
import { reabrir, usarApp } from '../../tests/app.ts';
import { listo, tocar } from '../../tests/manos.ts';
import { enviar, llenar, teclear, texto } from '../../tests/pedidos.ts';
import { retener } from '../../tests/retener.ts';

const app = usarApp();
afterEach(() => {
  app.kiv3.averias.length = 0;
});

test('what is asked for a line stays with that line', async () => {
  app.kiv3.ejecutar(`UPDATE SRV_Campos_Linea SET OBLIGATORIO = 'true' WHERE NUMERO = 7`);
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina, ['ABA0001', 'ABA0002']);
  await pagina.tap('#tab1');
  const lineas = pagina.locator('#pn_productos .linea');
  const abrir = async (n: number) => {
    await lineas.nth(n).locator('.producto').tap();
    await tocar(pagina, 'Datos adicionales');
    await pagina.locator('#nomb_der1').waitFor();
  };
  await abrir(0);
  const precio = Number.parseFloat((await texto(pagina, 'pd_prec_refer')) ?? '');
  await pagina.fill('#pn_soli', '.');
  expect(await pagina.inputValue('#pn_desc_sol'), 'no price asks for no discount').toBe('');
  await tocar(pagina, 'Guardar');
  const marca = pagina.getByText('No es un número');
  await marca.first().waitFor();
  await pagina.fill('#pn_soli', '1250');
  expect(await marca.count()).toBe(0);
  for (const tecla of ['Home', 'ArrowRight', '7', '8']) await pagina.press('#pn_soli', tecla, { delay: 60 });
  expect(await pagina.inputValue('#pn_soli'), 'the caret stays where the user writes').toBe('178250');
  await pagina.fill('#pn_desc_sol', '10');
  expect(Number(await pagina.inputValue('#pn_soli'))).toBeCloseTo(precio * 0.9, 1);
  await pagina.fill('#pn_mot_sol', 'Cliente nuevo');
  await Promise.all([pagina.waitForResponse(/WS_CamposAdicionalesLinea/), tocar(pagina, 'Guardar')]);
  await pagina.waitForTimeout(100);
  expect(await pagina.isVisible('#nomb_der1'), 'a required field is empty').toBe(true);
  await pagina.fill('#nomb_der1', 'Caja | doble');
  const contestar = await retener(pagina, /WS_CamposAdicionalesLinea/);
  await tocar(pagina, 'Guardar');
  // He goes back before the server has answered.
  await pagina.evaluate(() => window.aparato.atras());
  await contestar();
  await lineas.nth(0).getByText('Descuento solicitado').waitFor();
  await listo(pagina);

  await abrir(1);
  expect(await pagina.inputValue('#pn_mot_sol')).toBe('');
  await pagina.getByRole('button', { name: 'Volver' }).tap();
  await abrir(0);
  expect([await pagina.inputValue('#pn_mot_sol'), await pagina.inputValue('#nomb_der1')]).toEqual([
    'Cliente nuevo',
    'Caja  doble',
  ]);

  // Without the company's fields nothing is stored, or they would be lost.
  await pagina.getByRole('button', { name: 'Volver' }).tap();
  app.kiv3.averias.push({ en: 'WS_CamposAdicionalesLinea', falla: 'error 500', veces: 2 });
  await lineas.nth(0).locator('.producto').tap();
  await tocar(pagina, 'Datos adicionales');
  await tocar(pagina, 'Ok');
  await tocar(pagina, 'Guardar');
  await tocar(pagina, 'Ok');
  await pagina.getByRole('button', { name: 'Volver' }).tap();
  await abrir(0);
  expect(await pagina.inputValue('#nomb_der1')).toBe('Caja  doble');

  await pagina.fill('#pn_mot_sol', 'Pedido grande');
  const otra = await reabrir(pagina);
  await otra.tap('#tab1');
  await otra.locator('#pn_productos .linea .producto').first().tap();
  await tocar(otra, 'Datos adicionales');
  await expect.poll(() => otra.inputValue('#pn_mot_sol')).toBe('Pedido grande');
  await tocar(otra, 'Volver');
  await otra.getByText('Sus cambios se borrarán').waitFor();
  await tocar(otra, 'Cancelar');
  expect(await otra.inputValue('#pn_mot_sol')).toBe('Pedido grande');
});

test('a company whose stock has no decimals sells whole pieces, also when that came late', async () => {
  app.kiv3.ejecutar('UPDATE SIST_PARAMETROS_2 SET Num_Decimales_Inventario = 0');
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  app.kiv3.averias.push({ en: /Num_Decimales_Inventario/, falla: 'error 500', veces: 1 });
  await llenar(pagina);
  expect(await pagina.getByRole('dialog').count(), 'nothing that a user has to know').toBe(0);
  await pagina.tap('#tab1');
  await pagina.locator('#pn_productos button.cantidad').tap();
  for (const tecla of ['2', '.', '5', 'OK']) await tocar(pagina, tecla);
  await pagina.locator('#pn_productos .cantidad').getByText('25').waitFor();
  app.kiv3.ejecutar('UPDATE SIST_PARAMETROS_2 SET Num_Decimales_Inventario = 2');
});

test('a code that the handheld reads is a product to add, with the picker open or closed', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo', aparato: { forma: 'terminal' }, alto: 420 });
  await llenar(pagina, ['ABA0001']);
  await pagina.tap('#tab1');
  const productos = app.kiv3.filas<{ id: string; codigo: string }>(
    `SELECT PRODUCT_ID id, CODE_PROV_O_ALT codigo FROM INVT_Ficha_Principal WHERE PRODUCT_ID IN ('ABA0002', 'ABA0003')`,
  );
  for (const { id, codigo } of productos) {
    app.kiv3.peticiones.length = 0;
    await pagina.evaluate((leido) => window.aparato.escanear(leido), codigo);
    await pagina.locator('#modinv_b_items').getByText(id).waitFor();
  }
  expect(app.kiv3.peticiones.filter(({ servicio }) => servicio === 'v17_busq_prod')).toHaveLength(1);
  await pagina.locator('#modinv_b_items .producto').tap();
  await tocar(pagina, 'Agregar');
  await listo(pagina);
  const [linea, suma] = await Promise.all(
    ['#pn_productos .linea:nth-child(2)', '#pn_p_subtotal'].map((una) => pagina.locator(una).boundingBox()),
  );
  expect(await texto(pagina, 'pn_productos')).toContain('ABA0003');
  expect((linea?.y ?? 0) + (linea?.height ?? 0), 'the new line is in sight').toBeLessThanOrEqual(
    Math.ceil(suma?.y ?? 0),
  );

  await pagina.locator('#pn_productos .producto').first().tap();
  await tocar(pagina, 'Cantidad');
  await pagina.evaluate(() => window.aparato.escanear('ABA0002'));
  await pagina.waitForTimeout(200);
  expect(await pagina.isHidden('#modinv_busqueda'), 'the keypad is in front').toBe(true);
});

test('the list shows the product that was read last, with a price or not to be sold', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo', aparato: { forma: 'terminal' } });
  await llenar(pagina, ['ABA0001']);
  await pagina.tap('#tab1');
  // The picker asks for its own prices first, then the order for the customer's, which take long this time.
  let llegar = () => {};
  const tarde = new Promise<void>((listo) => {
    llegar = listo;
  });
  let preguntas = 0;
  await pagina.route(/Produc_precio_Ped2/, async (ruta) => {
    if (++preguntas === 2) await tarde;
    await ruta.continue();
  });
  await pagina.evaluate(() => window.aparato.escanear('ABA0002'));
  await expect.poll(() => preguntas).toBe(2);
  await pagina.evaluate(() => window.aparato.escanear('ABA0003'));
  const lista = pagina.locator('#modinv_b_items');
  await lista.getByText('ABA0003').waitFor();
  const respuesta = pagina.waitForResponse(/Produc_precio_Ped2/);
  llegar();
  await respuesta;
  await listo(pagina);
  expect(await lista.textContent()).not.toContain('ABA0002');

  app.kiv3.averias.push({ en: 'Produc_precio_Ped2', respuesta: [{ c1: 'x', c2: null }] });
  await pagina.evaluate(() => window.aparato.escanear('ABA0002'));
  await lista.getByText('ABA0002').tap();
  await tocar(pagina, 'Agregar');
  await pagina.getByText('Este producto no tiene precio').waitFor();
});

test('only prices of the document as it is count, and none is left unpriced', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina, ['ABA0001']);
  const total = Number(await texto(pagina, 'pn_fact_9'));
  await pagina.tap('#tab0');
  app.kiv3.averias.push({ en: 'WS_Pedido_Precios', espera: 500, veces: 1 });
  await pagina.fill('#pn_descuento_porc', '1');
  await pagina.fill('#pn_descuento_porc', '10');
  await listo(pagina);
  await pagina.tap('#tab2');
  expect(Number(await texto(pagina, 'pn_fact_9'))).toBeCloseTo(total * 0.9, 1);

  await pagina.tap('#tab0');
  for (const demasiado of ['26', '26-']) {
    await pagina.fill('#pn_descuento_porc', demasiado);
    expect(await pagina.inputValue('#pn_descuento_porc'), 'more than the user may give').toBe('');
  }
  await listo(pagina);
  // The field is left by this very tap, which must not be lost.
  await pagina.tap('#tab2');
  expect(Number(await texto(pagina, 'pn_fact_9'))).toBeCloseTo(total, 1);
  await pagina.tap('#tab0');
  expect(await pagina.inputValue('#pn_descuento_porc')).toBe('0');

  app.kiv3.peticiones.length = 0;
  await pagina.selectOption('#pn_transporte', { index: 1 });
  await expect
    .poll(() => app.kiv3.peticiones.filter(({ servicio }) => servicio === 'WS_Pedido_Precios').length)
    .toBe(1);
});

test('an order keeps its prices where the server leaves one of them empty, or says yes or no', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  app.kiv3.averias.push({
    en: 'WS_Pedido_Precios',
    alterar: (filas) => (filas as object[]).map((una) => ({ ...una, pr_precio_alt: null, pr_incimp: false })),
  });
  await llenar(pagina);
  await enviar(pagina);
  await pagina.getByText(/Pedido # \d+ enviado/).waitFor();
  const enviado = app.kiv3.peticiones.filter(({ servicio }) => servicio === 'movil_ped').at(-1);
  const [linea] = JSON.parse(enviado?.valores.get('vData2') ?? '');
  expect(linea).toMatchObject({ pr_incimp: 'false', pr_preciofinal_con_dscto: linea.precio_unit });
});

test('free units can be taken away, never added, and go with the quantity that they were granted for', async () => {
  const pagina = await app.abrir('pedidos', { usuario: 'demo' });
  await llenar(pagina, ['ABA0005']);
  await pagina.tap('#tab1');
  const cambiar = async (lugar: string, cantidad: string) => {
    await pagina.tap(`#${lugar} .cantidad`);
    await teclear(pagina, cantidad);
  };
  await cambiar('pn_productos', '15');
  await listo(pagina);
  await cambiar('pn_productos_promo', '4');
  await pagina.getByText('no puede ser mayor a la cantidad gratis').waitFor();
  await tocar(pagina, 'Ok');
  await cambiar('pn_productos_promo', '2');
  await listo(pagina);
  expect(await texto(pagina, 'pn_productos_promo')).toContain('2 PZA');

  // The server refuses an order that claims more than it grants.
  app.kiv3.averias.push({ en: 'WS_Pedido_Precios', falla: 'error 500' });
  await cambiar('pn_productos', '3');
  await pagina.getByText('No se pudieron calcular los precios').waitFor();
  await tocar(pagina, 'Ok');
  await pagina.tap('#tab2');
  await pagina.tap('#pn_confirmar');
  await tocar(pagina, 'OK');
  await pagina.getByText(/Pedido # \d+ enviado/).waitFor();
});
